import { awaitStep, type Cancellable } from '../step/awaitStep'

export const cancelled = () => new Error('登录已取消')

/** Waits for something that the other app may never answer. */
export const runLoginStep = <T>(start: () => Promise<T>, limit: number, token: Cancellable): Promise<T> =>
  awaitStep(start, { limit, lateText: '登录授权超时，请重试', cancellation: cancelled, token })
