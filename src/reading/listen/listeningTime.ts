import type { UserRecord } from '@/core/session/user'
import type { ListeningOptions } from './context'

/** Counts how long a pupil has the page in view. */
export function createListeningTime({ user, now, service }: Pick<ListeningOptions, 'user' | 'now' | 'service'>) {
  let running: { start: number, userid: UserRecord['userid'] } | undefined

  return {
    begin(): void {
      const userid = user()?.userid
      if (userid && !running) running = { start: now(), userid }
    },
    end(): void {
      if (!running) return
      const { start, userid } = running
      running = undefined
      const milliseconds = now() - start
      // A lost minute in the statistics is no reason to disturb anybody.
      if (milliseconds > 0) service.statistic(userid, { listen_textbook_duration: milliseconds }).catch(() => {})
    },
  }
}
