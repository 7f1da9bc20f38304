import type { Cancellable } from './cancelToken'

/** Nothing was saved, because the save was cancelled or is no longer wanted. */
export class SaveCancelledError extends Error {
  constructor() {
    super('保存已取消')
  }
}

type Executor<T> = (resolve: (value: T) => void, reject: (reason: unknown) => void) => void

function createStep(limit: number, lateText: string, cancellation: () => Error) {
  return <T>(executor: Executor<T>, token?: Cancellable): Promise<T> => new Promise((resolve, reject) => {
    if (token?.cancelled) return reject(cancellation())
    const settled = <V>(settle: (value: V) => void) => (value: V) => {
      clearTimeout(timer)
      forget?.()
      settle(value)
    }
    const fail = settled(reject)
    const timer = setTimeout(() => fail(new Error(lateText)), limit)
    const forget = token?.register(() => fail(cancellation()))
    try {
      executor(settled(resolve), fail)
    }
    catch (error) {
      fail(error)
    }
  })
}

/** Waits for something that the system asks the user about. */
export const awaitSystemCall = createStep(120_000, '等待系统保存超时，请重试', () => new SaveCancelledError())

/** Waits for one step of drawing a poster. */
export const awaitPosterStep = createStep(12_000, '海报生成超时，请重试', () => new Error('海报生成已取消'))
