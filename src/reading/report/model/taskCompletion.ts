import type { PointsService, TaskCompletionRequest, TaskCompletionResult } from '@/core/points/service'
import type { StorageService } from '@/core/storage/service'

/** Under this key stands the last report that asked for its reward: a browser that reloads the page opens it as fresh as before. */
const REWARDED = 'rewarded_report'

interface Fresh {
  userid: unknown
  scoreId: string
  taskSlug: string
  isShowGoods: boolean
}

/** Completes the points task of a fresh report once, however often that is shown. Never fails: without an answer there is no reward. */
export function createTaskCompletion({ points, storage }: { points: Pick<PointsService, 'completeTask'>, storage: Pick<StorageService, 'getRaw' | 'setRaw'> }) {
  const completions = new Map<string, Promise<TaskCompletionResult | null>>()

  async function completeOnce(key: string, task: TaskCompletionRequest): Promise<TaskCompletionResult | null> {
    if (storage.getRaw(REWARDED) === key) return null
    const completion = points.completeTask(task)
    // From here on the points are on their way, whatever becomes of this page.
    storage.setRaw(REWARDED, key)
    return completion
  }

  return {
    complete({ userid, scoreId, taskSlug, isShowGoods }: Fresh): Promise<TaskCompletionResult | null> {
      const key = [userid, scoreId, taskSlug].join(':')
      const completion = completions.get(key) ?? completeOnce(key, { taskSlug, recordId: scoreId, isShowGoods }).catch(() => null)
      completions.set(key, completion)
      return completion
    },
    forget: () => completions.clear(),
  }
}
