/*
 * Checks that the runner lets one load through at a time, words failures for the reader, and holds
 * back what a hidden or disposed page shouldn't get. The tests build a runner on a fresh page
 * object and read the outcome from the promise of `run`, from the page's `failure` and from the
 * shared `dialogs`, which is why the toast is cleared beforehand.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import type { PageFailure } from '@/core/page/loadPage'
import { dialogs } from '@/platform/dialogs'
import { createRequestRunner } from './requestRunner'

/**
 * A promise that the test settles by hand, so that two loads can overlap in a chosen order.
 */
function pending<T>() {
  let resolve = (_: T) => {}
  const promise = new Promise<T>((done) => { resolve = done })
  return { promise, resolve }
}

let page: PageFailure
beforeEach(() => {
  dialogs.toast = null
  page = { failure: '' }
})

test('a second load is refused, unless it takes the place of the first', async () => {
  const runner = createRequestRunner(page)
  const [first, second] = [pending<string>(), pending<string>()]
  const applied: string[] = []
  const apply = (text: string) => void applied.push(text)
  const unforced = vi.fn()
  const one = runner.run(() => first.promise, apply)
  expect([await runner.run(unforced, apply), unforced.mock.calls.length]).toEqual([false, 0])
  // Force resets the session, so the first answer is unwanted when it comes: its run gives false,
  // applies nothing and leaves the loading toast to the second.
  const two = runner.run(() => second.promise, apply, { force: true })
  first.resolve('first')
  expect([await one, runner.busy, dialogs.loading?.title]).toEqual([false, true, '加载中'])
  second.resolve('second')
  expect([await two, runner.busy, dialogs.loading, applied]).toEqual([true, false, null, ['second']])
})

test.each([
  ['the server\'s words', new ApiError('没有找到', 404), '没有找到'],
  ['nothing that only a developer understands', { errMsg: 'request:fail Failed to fetch' }, '网络不太好，请稍后再试'],
  ['a plain sentence when nothing is said', {}, '加载失败'],
])('a failure tells %s', async (_, error, text) => {
  const runner = createRequestRunner(page)
  // The task succeeds and the error comes from applying its answer, which counts as a failed load
  // all the same.
  await runner.run(async () => {}, () => { throw error })
  expect([page.failure, dialogs.toast?.title, runner.busy]).toEqual([text, text, false])
})

test('a hidden page keeps its failure to itself, and one that is gone gets nothing', async () => {
  const runner = createRequestRunner(page)
  runner.hide()
  await runner.run(() => Promise.reject(new Error('忙')), () => {})
  expect([page.failure, dialogs.toast]).toEqual(['忙', null])
  const apply = vi.fn()
  const answer = pending<void>()
  const late = runner.run(() => answer.promise, apply)
  runner.dispose()
  answer.resolve()
  expect([await late, await runner.run(async () => {}, apply), apply.mock.calls.length]).toEqual([false, false, 0])
})
