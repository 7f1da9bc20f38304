/*
 * Tests the list of received likes: paging, shortened dates, a change of pupil and leaving during
 * a request. The fake likes function and the userid are shared, so both are reset before each
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createLikeRecords } from './likeRecords'

const likes = vi.fn()
let userid = 7
const some = (count: number, created_at = '2026-03-01 08:00:00') => Array.from({ length: count }, () => ({ record_id: 1, created_at }))

beforeEach(() => {
  userid = 7
  likes.mockReset()
})

async function openLikes() {
  const page = createLikeRecords(() => ({ userid }), { likes })
  await page.show()
  return page
}

test('pages follow each other until one isn\'t full', async () => {
  // Ten records make a full page, so the list goes on. The failed second page isn't counted and is
  // asked for again; its empty answer ends the list, and the last more sends nothing.
  likes.mockResolvedValueOnce(some(10)).mockRejectedValueOnce(new Error('网络异常')).mockResolvedValueOnce(some(0))
  const page = await openLikes()
  await page.more()
  expect(page.state).toMatchObject({ failure: expect.stringMatching(/./), finished: false, loading: false })
  await page.more()
  await page.more()
  expect(likes.mock.calls).toEqual([[7, 1], [7, 2], [7, 2]])
  expect(page.state).toMatchObject({ failure: '', finished: true })
  expect(page.state.records).toHaveLength(10)
})

test('only dates are shown of times that begin with one', async () => {
  likes.mockResolvedValue([...some(1), ...some(1, '昨天 2026-03-01')])
  const { state } = await openLikes()
  expect(state.records.map(({ created_at }) => created_at)).toEqual(['2026-03-01', '昨天 2026-03-01'])
})

test('another pupil begins with an empty list', async () => {
  likes.mockResolvedValueOnce(some(10)).mockResolvedValueOnce(some(2))
  const page = await openLikes()
  userid = 8
  page.hide()
  // Without forget, show would find a page already loaded and ask for nothing.
  page.forget()
  expect(page.state).toMatchObject({ records: [], finished: false })
  await page.show()
  expect(likes).toHaveBeenLastCalledWith(8, 1)
  expect(page.state.records).toHaveLength(2)
})

test('a page of the list that was asked for before leaving is asked for again', async () => {
  likes.mockResolvedValue(some(3))
  const page = createLikeRecords(() => ({ userid }), { likes })
  const showing = page.show()
  // Hiding comes before the answer, which is then discarded. No page was counted, so the next show
  // asks for the first one.
  page.hide()
  await showing
  expect(page.state).toMatchObject({ records: [], loading: false })
  await page.show()
  expect(page.state.records).toHaveLength(3)
})
