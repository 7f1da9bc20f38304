import { awaitStep, type Cancellable } from '../step/awaitStep'

export const cancelled = () => new Error('登录已取消')
export const TOO_LATE = '登录授权超时，请重试'

/** Waits for something that the other app may never answer. */
export const runLoginStep = <T>(start: () => Promise<T>, limit: number, token: Cancellable): Promise<T> =>
  awaitStep(start, { limit, lateText: TOO_LATE, cancellation: cancelled, token })
