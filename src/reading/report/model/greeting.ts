import { urlBases } from '@/core/config/settings'
import type { PointsService, TaskCompletionRequest, TaskCompletionResult } from '@/core/points/service'
import type { StorageService } from '@/core/storage/service'

const SENIOR_SCHOOL = 3
const ENCOURAGED_FROM = 80
/** From these scores on the spoken tip is a praise, by level of difficulty. */
const praisedFrom = (level: number) => level >= 2 ? 85 : 90
/** Under this key stands the last report that asked for its reward: a browser that reloads the page opens it as fresh as before. */
const REWARDED = 'rewarded_report'

/** What is said about a new score. */
export const spokenTip = (score = 0, level = 1): string => `${urlBases.cos}/yw-static/mp3/read-tips-00${score >= praisedFrom(level) ? 1 : 2}.mp3`

/** The picture that greets it; seniors are too old for one. */
export function encouragementFor(score = 0, stage: unknown): '' | 'high' | 'low' {
  if (Number(stage) === SENIOR_SCHOOL) return ''
  return score >= ENCOURAGED_FROM ? 'high' : 'low'
}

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
