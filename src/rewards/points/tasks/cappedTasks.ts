import { storage as sharedStorage } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import type { StorageService } from '@/core/storage/service'
import type { PointsTask } from '../shared/records'

type Memory = Record<string, string[] | undefined>

const ONCE = 'once_task'

const today = () => {
  const now = new Date()
  return [now.getFullYear(), now.getMonth() + 1, now.getDate()].join('-')
}

/**
 * Tasks whose reward was put aside because the day's limit was reached. The server still reports them as claimable,
 * but another claim brings nothing today; what can be done only once has been done for good.
 */
export function createCappedTasks(storage: Pick<StorageService, 'getRaw' | 'setRaw'> = sharedStorage) {
  const keyOf = ({ userid }: UserRecord) => `yw-mirel-daily-tasks-completed-info:${userid}`
  const read = (user: UserRecord) => storage.getRaw<Memory>(keyOf(user)) ?? {}

  return {
    of(user: UserRecord): Set<string> {
      const memory = read(user)
      return new Set([...memory[today()] ?? [], ...memory[ONCE] ?? []])
    },

    add(user: UserRecord, { freq, slug }: PointsTask): void {
      const list = { daily: today(), once: ONCE }[freq ?? '']
      if (!list) return
      const memory = read(user)
      // Earlier days are forgotten.
      const kept: Memory = { [today()]: memory[today()] ?? [], [ONCE]: memory[ONCE] ?? [] }
      kept[list] = [...new Set([...kept[list]!, slug])]
      storage.setRaw(keyOf(user), kept)
    },
  }
}
