import { awaitStep, type StartStep } from '../step/awaitStep'
import type { CancelScope } from '../step/cancelScope'

export { CancelScope } from '../step/cancelScope'

export const cancelled = () => new Error('登录已取消')

/** Waits for something that the other app may never answer. */
export const runLoginStep = <T>(start: StartStep<T>, timeoutMs: number, scope: CancelScope): Promise<T> => awaitStep(start, {
  limit: timeoutMs,
  lateText: '登录授权超时，请重试',
  cancellation: cancelled,
  token: { cancelled: scope.cancelled, register: giveUp => scope.watch(giveUp) },
})
