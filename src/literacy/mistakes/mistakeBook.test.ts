/*
 * Tests the merging of pages, the mistake book's page model and its client. `open` sets up a small
 * server in memory whose entries shift when one is removed, and shows the page on it. Most cases
 * interleave loading, removing and refreshing, because page numbers then no longer match what was
 * loaded before. The rest cover ticks, practices, failures and the shape of the answers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { mergeMistakePages } from './mergeMistakePages'
import { MistakeBookClient } from './mistakeBookClient'
import type { Mistake } from './answers'
import { createMistakeBook } from './mistakeBookModel'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

// The dialog queue is shared by the tests and would carry open questions over. The reset also
// drops the mock's result, so success has to be set again.
beforeEach(() => {
  dialogs.queue.length = 0
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
})

const SIZE = 2
/**
 * Entry id and word id differ on purpose: ticks go by the entry, 2, while a group is made from
 * words, 102.
 */
const mistake = (id: number): Mistake => ({ id, word_id: 100 + id, word: '思', error_types: [] })

/** A server with so many entries, two a day and a page. */
async function open(count = 5) {
  // Five entries make the pages [1, 2], [3, 4] and [5]. `remove` cuts into this same array, so
  // after removing 1 the pages are [2, 3] and [4, 5].
  const stored = Array.from({ length: count }, (_, index) => index + 1)
  const client = {
    list: vi.fn(async (page: number) => ({
      list: mergeMistakePages([], stored.slice((page - 1) * SIZE, page * SIZE).map(id => ({ date: `day ${Math.ceil(id / SIZE)}`, words: [mistake(id)] }))),
      current_page: page,
      last_page: Math.max(1, Math.ceil(stored.length / SIZE)),
    })),
    remove: vi.fn(async (id: number | string) => void stored.splice(stored.indexOf(Number(id)), 1)),
    group: vi.fn(async (_: unknown) => 12),
  }
  // Kept in an object so that a test can switch the pupil while the page lives on.
  const user = { current: { userid: 7 } }
  const page = createMistakeBook({ client, user: () => user.current, scrollToTop() {} })
  await page.show()
  return { page, state: page.state, client, user, stored, ids: () => page.rows.value.map(({ id }) => id) }
}

const answer = (index: number) => dialogs.queue[0]!.answer(index)
async function remove(page: Awaited<ReturnType<typeof open>>['page'], id: number) {
  // The promise is awaited only after the answer, since it stays open until the question is
  // answered.
  const removing = page.confirm(id)
  answer(1)
  await removing
}

test('a page adds to the days that are there, and an entry that comes again is replaced', () => {
  const groups = [{ date: 'a', words: [mistake(1), mistake(2)] }]
  const again = { ...mistake(1), word: '明' }
  expect(mergeMistakePages(groups, [{ date: 'a', words: [again, mistake(3)] }, { date: 'b', words: [mistake(4)] }])).toEqual([
    { date: 'a', words: [again, mistake(2), mistake(3)] }, { date: 'b', words: [mistake(4)] },
  ])
  // The merge must leave its input untouched and build new groups.
  expect(groups).toEqual([{ date: 'a', words: [mistake(1), mistake(2)] }])
})

// With all of 1 and 2 ticked, page two brings the count to 4. Unticking 1 leaves 3, and entry 5
// then arrives unticked, so the count stays at 3.
test('new entries of a full selection come ticked, those of a part of it don\'t', async () => {
  const { page, state } = await open()
  page.all()
  await page.more()
  expect([page.selected.size, page.isAllSelected.value]).toEqual([4, true])
  page.toggle(1)
  await page.more()
  expect([page.selected.size, state.page, page.isAllSelected.value]).toEqual([3, 3, false])
})

test('what is removed hides nothing of what comes after it', async () => {
  const { page, ids, client, state } = await open()
  await remove(page, 1)
  expect(ids()).toEqual([2])
  // After the removal the server's second page is [4, 5]. Asking for that page alone would skip 3,
  // which has moved up to the first.
  await page.more()
  expect(ids()).toEqual([2, 3, 4, 5])
  await remove(page, 2)
  await page.more()
  expect([ids(), state.page, client.list.mock.calls.length]).toEqual([[3, 4, 5], 2, 3])
})

test('an emptied list goes on with what the server still has', async () => {
  const { page, ids } = await open(3)
  await remove(page, 1)
  await remove(page, 2)
  // No test call asks for entry 3; the page fetches it by itself once its list is empty, hence the
  // waiting.
  await vi.waitFor(() => expect(ids()).toEqual([3]))
  await remove(page, 3)
  expect([page.state.groups, page.state.loading]).toEqual([[], false])
})

test('a load never brings a removed entry back', async () => {
  const { page, ids, client } = await open()
  // This is page two as it was before the removal, with 3 and 4. It is held back until 2 is gone,
  // and the list of just [1] shows that the outdated answer is dropped whole; the next `more`
  // brings the entries.
  const late = await client.list(2)
  let arrive = () => {}
  client.list.mockReturnValueOnce(new Promise((resolve) => { arrive = () => resolve(late) }))
  const loading = page.more()
  await remove(page, 2)
  arrive()
  await loading
  expect(ids()).toEqual([1])
  await page.more()
  expect(ids()).toEqual([1, 3, 4, 5])
})

test('a mistake that arrives late joins the list, whatever is asked or removed meanwhile', async () => {
  const { page, ids, stored } = await open(3)
  await page.more()
  page.toggle(2)
  const removing = page.confirm(1)
  stored.unshift(9)
  await page.refresh()
  // The question about entry 1 is still open, so this one adds no second dialog. The refresh
  // before it has brought in 9 and kept the tick on 2.
  void page.confirm(2)
  expect([ids(), [...page.selected], dialogs.queue.length]).toEqual([[9, 1, 2, 3], ['2'], 1])

  // The removal is confirmed while this refresh is under way, and 8 is added besides. The end
  // result must contain 8 and lack 1, whichever finishes first.
  const refreshing = page.refresh()
  answer(1)
  stored.unshift(8)
  await Promise.all([removing, refreshing])
  expect(ids()).toEqual([8, 9, 2, 3])
})

test('a later page that failed hides nothing, though something was removed before it is tried again', async () => {
  const { page, ids, client } = await open()
  // Page two fails, then removing 1 shifts the entries, so trying the same page again would miss
  // 3.
  client.list.mockRejectedValueOnce({ errMsg: 'request:fail' })
  await page.more()
  await remove(page, 1)
  await page.loadAgain()
  expect(ids()).toEqual([2, 3, 4, 5])
})

test('coming back keeps the ticks and all pages', async () => {
  const { page, ids, client } = await open()
  await page.more()
  // Ticks the second day, entries 3 and 4. Coming back fetches both loaded pages again, and the
  // ticks, kept as strings, survive it.
  page.column(1)
  page.hide()
  await page.show()
  expect([ids(), [...page.selected]]).toEqual([[1, 2, 3, 4], ['3', '4']])
  expect(client.list.mock.calls.flat()).toEqual([1, 2, 1, 2])
})

test('the same ticks make one group for all practices', async () => {
  const { page, client } = await open()
  await page.run('read')
  expect(dialogs.toast?.title).toBe('请选择错词')
  page.toggle(2)
  await page.run('read')
  await page.run('dictation')
  page.toggle(1)
  await page.run('elimination')
  // Reading and dictation share the group made for [102]; only the changed ticks need a second
  // one. Its words follow the order of the list, although 2 was ticked before 1.
  expect(client.group.mock.calls).toEqual([[[102]], [[101, 102]]])
  expect(vi.mocked(navigate).mock.calls.map(([, { url, params }]) => [url.split('/').at(-2), params])).toEqual([
    ['wordRead', { word_group_id: 12 }], ['dictationOnline', { word_group_id: 12 }], ['wordXxl', { word_group_id: 12 }],
  ])
})

test('a practice opens at once, also while the list is still being renewed', async () => {
  const { page, client } = await open()
  page.toggle(2)
  page.hide()
  // This answer never comes, so the practice would hang if it waited for the list.
  client.list.mockReturnValueOnce(new Promise(() => {}))
  void page.show()
  await vi.waitFor(() => expect(page.state.loading).toBe(true))
  await page.run('read')
  expect(navigate).toHaveBeenCalledOnce()
})

test('a failed page can be loaded again, and another pupil sees nothing of it', async () => {
  const { page, state, ids, client, user } = await open()
  client.list.mockRejectedValueOnce({ errMsg: 'request:fail' })
  await page.more()
  // The failure leaves the entries already loaded in place.
  expect([state.failure, dialogs.toast?.title, ids()]).toEqual(['网络不太好，请稍后再试', '网络不太好，请稍后再试', [1, 2]])
  await page.loadAgain()
  expect(ids()).toEqual([1, 2, 3, 4])
  page.all()
  user.current = { userid: 8 }
  page.hide()
  page.forget()
  expect([ids(), page.selected.size]).toEqual([[], 0])
})

test('the practices come as a list or as a map', async () => {
  const entry = { id: 1, word_id: 2, word: '思' }
  // One word has its practices as a map and the other has none: they become a list with the key
  // "1" as value, and an empty list. The answer has no paging, so the requested page 3 is taken as
  // current and the last page is 0.
  const request = vi.fn(async () => ({ data: { list: [{ date: 'a', words: [{ ...entry, error_types: { 1: '跟读' } }, entry] }] } }))
  const page = await new MistakeBookClient({ request } as never).list(3)
  expect(page).toEqual({ current_page: 3, last_page: 0, list: [{ date: 'a', words: [{ ...entry, error_types: [{ value: '1', name: '跟读' }] }, { ...entry, error_types: [] }] }] })
})
