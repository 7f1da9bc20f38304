/*
 * Checks the hub model with a fake api and a fixed book 5: which book it asks about, what is
 * fetched again on return, and what remains after a failure or a change of pupil. Each call of
 * `create` brings fresh mocks, so call counts belong to one test.
 */
import { expect, test, vi } from 'vitest'
import type { UserRecord } from '@/core/session/user'
import { createPoetryHubModel } from './poetryHub'

const summary = { book: { book_id: 5, recite_count: 2, total_count: 8 }, recommend: [{ book_id: 93 }], summary: { total_count: 30 } }

function create() {
  const api = { summary: vi.fn(async () => summary), classify: vi.fn(async () => ({ authors: [{ id: 1, name: '李白' }], themes: [{ id: 2, title: '春天' }] })) }
  const user = { current: { userid: 7 } as UserRecord }
  return { api, user, page: createPoetryHubModel({ user: () => user.current, api, resolveBook: async () => 5 }) }
}

test('without a book in its address the hub takes the pupil\'s own, and shares it', async () => {
  const { api, page } = create()
  page.load({})
  await page.show()
  expect(api.summary).toHaveBeenCalledWith(5)
  expect(page.share().params).toEqual({ book_id: 5 })
})

test('coming back asks for the progress only, and poets that never came are asked for again', async () => {
  const { api, page } = create()
  // The first show gets its progress but no poets, the second fetches both, and the third skips
  // the poets it has: 3 summaries, 2 classifications.
  api.classify.mockRejectedValueOnce(new Error('offline'))
  for (let n = 0; n < 3; n++) {
    await page.show()
    page.hide()
  }
  expect([api.summary.mock.calls.length, api.classify.mock.calls.length, page.state.authors.length]).toEqual([3, 2, 1])
})

test('after a failure nothing is known, which isn\'t the same as 0', async () => {
  const { api, page } = create()
  api.summary.mockRejectedValueOnce(new Error('offline'))
  await page.show()
  // `loaded` is true even now; the null summary is what tells "unknown" from a count of 0.
  expect(page.state).toMatchObject({ loaded: true, failure: expect.stringMatching(/./), summary: null })
  await page.refresh()
  expect(page.state).toMatchObject({ failure: '', summary: { total_count: 30 } })
})

test('another pupil sees nothing of the first one\'s progress, but the same poets', async () => {
  const { page } = create()
  await page.show()
  page.hide()
  page.forget()
  // The book stays chosen, with its counts gone, and the poets are kept because they don't depend
  // on the pupil.
  expect(page.state).toMatchObject({ book: { book_id: 5 }, recommend: [], summary: null, authors: [{ id: 1 }] })
})
