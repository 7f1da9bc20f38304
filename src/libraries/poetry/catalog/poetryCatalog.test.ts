/*
 * Runs the catalog model against a fake api, from the address through loading, paging and
 * filtering to leaving and coming back. `open` loads the address and awaits the first show, so a
 * test begins with the first poems in place, while their stars may still be on their way. The
 * tests then count calls to the fakes and read the model's state. The pupil sits in a holder that
 * the model reads through a function, so a test can swap pupils halfway.
 */
import { expect, test, vi } from 'vitest'
import type { UserRecord } from '@/core/session/user'
import { dialogs } from '@/platform/dialogs'
import type { PoetryKind } from '../pages'
import type { PoemApi } from '../poemApi'
import type { PoemItem } from '../answers'
import { createPoetryCatalogModel } from './poetryCatalog'

/**
 * Titles carry the id, so a poem can be looked for by its number.
 */
const poem = (id: number, more: Partial<PoemItem> = {}): PoemItem => ({ id, title: `诗${id}`, author: '李白', ...more })
const lit = (star: string) => ({ listen: star === 'listen', read: star === 'read', recite: star === 'recite' })

/** A theme of 60 poems, and a textbook with one poem that belongs to no library. */
async function open(kind: PoetryKind, query: Record<string, string>) {
  const api = {
    summary: vi.fn(),
    authors: vi.fn(),
    classify: vi.fn(async () => ({ themes: [{ id: 1, title: '春天', intro: '花开了' }, { id: 2, title: '秋天' }] })),
    book: vi.fn(async () => ({ list: [poem(1), poem(2), { pv_chapter_id: 70, title: '无衣' }], book_id: 9, book_name: '二年级上册', desc: '六年', total_count: 3, recite_count: 1 })),
    author: vi.fn(async () => ({ list: [poem(1)], author: { name: '李白', intro: '李白字太白，李白爱月亮。' } })),
    theme: vi.fn(async (theme: number | string, page: number) => ({ list: page > 3 ? [] : Array.from({ length: 20 }, (_, index) => poem(Number(theme) * 1000 + page * 100 + index)) })),
    stars: vi.fn(async (_ids: number[]) => ({ 1: lit('recite'), 70: lit('read') })),
  }
  const user = { current: { userid: 7 } as UserRecord | null }
  const page = createPoetryCatalogModel(kind, { user: () => user.current, api: api as unknown as Pick<PoemApi, keyof PoemApi> })
  page.load(query)
  await page.show()
  return { page, state: page.state, api, user }
}

test('a theme grows page by page until an empty one, then asks no more', async () => {
  const { page, state, api } = await open('theme', { theme_id: '1' })
  // Opening took page 1. The calls here fetch pages 2 and 3, then page 4, which is empty and sets
  // `all`; the last two ask for nothing. That makes 4 requests and 60 poems. The themes are kept
  // after the first answer, hence one `classify`.
  for (let n = 0; n < 5; n++) await page.more()
  expect([state.list.length, state.all, api.theme.mock.calls.length, api.classify.mock.calls.length]).toEqual([60, true, 4, 1])
  expect(state.info).toMatchObject({ desc: '花开了', book_id: '' })
})

test('poems that were on their way when the page was left come afterwards', async () => {
  const { page, state } = await open('theme', { theme_id: '1' })
  // Leaving while page 2 is loading marks the model as interrupted, and the dropped answer doesn't
  // advance the page number. Showing again therefore fetches page 2 once more instead of only the
  // stars: 20 + 20 = 40.
  const coming = page.more()
  page.hide()
  await coming
  expect(state.list).toHaveLength(20)
  await page.show()
  expect(state.list).toHaveLength(40)
})

test('what is looked for is found on the last page, and "nothing" is only said at the end', async () => {
  const { page, state } = await open('theme', { theme_id: '1' })
  // Number 1319 is theme 1, page 3, index 19: 1 * 1000 + 3 * 100 + 19, the last poem before the
  // empty page.
  state.keyword = '诗1319'
  expect([page.filtered.length, page.isComplete]).toEqual([0, false])
  // Each letter that is typed asks for more.
  await Promise.all([page.more(), page.more()])
  // With a keyword set, a page that arrives starts the next fetch without anyone awaiting it, so
  // the end has to be polled for.
  await vi.waitFor(() => expect(page.isComplete).toBe(true))
  expect(page.filtered).toHaveLength(1)
})

test('another theme begins anew, without the old poems and the old word; the same one stays', async () => {
  const { page, state, api } = await open('theme', { theme_id: '1' })
  state.keyword = '诗1'
  // Not awaited yet: the old poems and the keyword are cleared before the first request is
  // answered. The themes survive, so theme 2 is already found at index 1.
  const switched = page.select(2)
  expect([state.list, state.keyword, page.themeIndex]).toEqual([[], '', 1])
  await switched
  expect(api.theme).toHaveBeenLastCalledWith(2, 1)
  // A theme that is chosen and loaded returns early, so the count stays at one request for each of
  // the two themes.
  await page.select(2)
  expect(api.theme).toHaveBeenCalledTimes(2)
})

test('a poem that stands in a textbook only has its stars, too', async () => {
  const { page, api } = await open('textbook', { book_id: '9' })
  // Stars are fetched after the poems without being awaited, hence the wait. Without an `id`, the
  // lesson's 70 serves as the key, both in the request and in the lookup.
  await vi.waitFor(() => expect(page.starsOf({ pv_chapter_id: 70, title: '无衣' })).toEqual(lit('read')))
  expect(api.stars).toHaveBeenCalledWith([1, 2, 70], 7)
})

test('poems that are known by heart can be hidden, but only where the switch stands', async () => {
  const { page, state } = await open('primary', { book_id: '93' })
  await vi.waitFor(() => expect(page.starsOf(poem(1))).toEqual(lit('recite')))
  // Only poem 1 has its recite star. The lesson 70 is lit for reading alone, so it stays in the
  // list.
  state.onlyUnrecited = true
  expect(page.filtered.map(({ title }) => title)).toEqual(['诗2', '无衣'])

  // Without a theme in the address the id is 0 and the switch is offered. Choosing a theme turns
  // the filter to 'search', and the switch, though still on, no longer counts: the recited poem
  // 1100 stays among the 20.
  const theme = await open('theme', {})
  theme.state.onlyUnrecited = true
  expect(theme.page.filter).toBe('unrecited')
  await theme.page.select(1)
  theme.state.stars = { 1100: lit('recite') }
  expect([theme.page.filter, theme.page.filtered.length]).toEqual(['search', 20])
})

test('coming back brings a book\'s progress up to date, but a poet\'s stars only', async () => {
  const book = await open('textbook', { book_id: '9' })
  book.page.hide()
  // Kinds addressed by `book_id` fetch everything again on return, since the progress comes with
  // the list. State is replaced only when an answer arrives, so this failure leaves the 3 poems
  // standing.
  book.api.book.mockRejectedValueOnce(undefined)
  const coming = book.page.show()
  expect(book.state.list).toHaveLength(3)
  await coming
  expect([book.state.list.length, book.state.loaded, dialogs.toast?.title]).toEqual([3, true, '加载失败，请重试'])
  expect(book.state.info).toMatchObject({ title: '课本必背古诗', desc: '二年级上册', cover: '/yw-static/images/book-images/9.png' })
  expect(Math.round(book.page.progress)).toBe(33)

  const poet = await open('author', { author_id: '1225' })
  poet.page.hide()
  await poet.page.show()
  // A poet's poems were fetched once, but the stars twice: on opening and on coming back.
  expect([poet.api.author.mock.calls.length, poet.api.stars.mock.calls.length]).toEqual([1, 2])
  // Only the first mention of the name is cut from the introduction; the second one stays.
  expect(poet.state.info.desc).toBe('字太白，李白爱月亮。')
})

test('what arrives for a page that was left, or for another pupil, is dropped', async () => {
  const { page, state, user } = await open('author', { author_id: '1225' })
  page.hide()
  page.forget()
  // The request starts for pupil 7, and the pupil changes before its answer is handled, so nothing
  // of it may reach the state.
  const showing = page.show()
  user.current = { userid: 8 } as UserRecord
  await showing
  expect(state).toMatchObject({ list: [], loaded: false })
})
