import { awaitStep, type Cancellable } from '../step/awaitStep'

/** Nothing was saved, because the save was cancelled or is no longer wanted. */
export class SaveCancelledError extends Error {
  constructor() {
    super('保存已取消')
  }
}

/** A system that hasn't answered by then never will. */
export const LONGEST_CALL = 120_000

/** Waits for something that the system asks the user about. */
export const awaitSystemCall = <T>(start: () => Promise<T>, token?: Cancellable): Promise<T> =>
  awaitStep(start, { limit: LONGEST_CALL, lateText: '等待系统保存超时，请重试', cancellation: () => new SaveCancelledError(), token })

/** Waits for one step of drawing a poster. */
export const awaitPosterStep = <T>(start: () => Promise<T>, token?: Cancellable): Promise<T> =>
  awaitStep(start, { limit: 12_000, lateText: '海报生成超时，请重试', cancellation: () => new Error('海报生成已取消'), token })
