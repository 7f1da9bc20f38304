/*
 * Drives the catalog of new words through its page life with fake lessons, stars and books, and
 * then the client that fetches the lessons. The storage is real, so it carries the open unit and
 * kept answers from one step to the next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import { createWordChapterCatalog } from './wordChapterCatalog'
import { WordChapterClient } from './wordChapterClient'

// The rest of the router stays real; navigate alone is replaced, so a case can see where a tap
// leads.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

beforeEach(() => {
  // A stored unit or kept lessons from an earlier case would change what the next one sees.
  localStorage.clear()
  setActivePinia(createPinia())
  vi.mocked(navigate).mockReset()
})

/**
 * Eight characters, one more than a preview shows. The second lesson drops the first of them and
 * has exactly seven, so nothing is left to announce with hasMore.
 */
const words = [...'思前光低故床疑霜']
const units = [{ id: 1, name: '第一单元', children: [{ id: 600101, name: '静夜思', words }] }, { id: 2, name: '第二单元', children: [{ id: 600102, name: '春晓', words: words.slice(1) }] }]

async function open(query: Record<string, string> = { book_id: '12' }) {
  // The second lesson has no entry among the stars, which has to read as dark, not as an error.
  const api = { chapters: vi.fn(async () => ({ word_chapter: units })), stars: vi.fn(async () => ({ 600101: ['study'] })) }
  // The stage id is text here and a number in the book, so the two have to be matched by sameId.
  const source = {
    book: vi.fn(async (id: number) => ({ chapter: [], book_name: `教材${id}`, stage_id: 1 })),
    stages: vi.fn(async () => [{ stage_id: '1', stage: '小学', books: [{ book_id: 12 }, { book_id: 13 }] }]),
    defaultBook: vi.fn(async () => 7),
  }
  const user = { current: { userid: 7 } }
  const page = createWordChapterCatalog({ user: () => user.current, api, source })
  page.load(query)
  await page.show()
  return { page, state: page.state, api, source, user }
}

/**
 * show() doesn't wait for the stars and select() waits for nothing, so the cases let pending
 * promises run out first.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

test('the seven first words and the stars of each lesson', async () => {
  const { page, api } = await open()
  await settled()
  expect(page.units.value.flatMap(({ children }) => children).map(({ preview, hasMore }) => [preview.length, hasMore])).toEqual([[7, true], [7, false]])
  expect([page.isLit(600101, 'study'), page.isLit(600101, 'read'), page.isLit(600102, 'study')]).toEqual([true, false, false])
  page.hide()
  await page.show()
  // Showing the page again keeps the lessons and asks for the stars alone: one request for
  // chapters, two for stars.
  expect([api.chapters.mock.calls.length, api.stars.mock.calls.length]).toEqual([1, 2])
})

// With two units, the whole numbers from -1 to 1 are kept. 5 is past the end, 1.5 is no index and
// undefined is nothing stored, so all three open the first unit.
test.each([[undefined, 0], [5, 0], [1.5, 0], [1, 1], [-1, -1]])('with %j stored the open unit is %i', async (chapter_index, index) => {
  storage.setCache('newword_list_index_12', { chapter_index }, 1000)
  expect((await open()).state.index).toBe(index)
})

test('a unit opens and closes, also for the next time', async () => {
  const { page, state } = await open()
  // Unit 0 is open at first; the first tap moves to 1, the second closes it and stores -1.
  page.expand(1)
  page.expand(1)
  expect([state.index, storage.getCache('newword_list_index_12')]).toEqual([-1, { chapter_index: -1 }])
})

// For 'xxl' the chapter is the open unit's index, 0 here. An empty type leads to the plain word
// list.
test.each([
  ['write', 'wordSelect', { study_type: 'online_write' }],
  ['read', 'wordSelect', { study_type: 'read' }],
  ['xxl', 'wordXxl', { chapter: 0 }],
  ['study', 'newWord', {}],
  ['', 'wordList', {}],
])('who came for "%s" gets to %s', async (type, name, params) => {
  const { page } = await open({ book_id: '12', type })
  page.open(600101)
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: `/pkgLiteracy/pages/${name}/index`, params: { catalog_id: 600101, ...params } })
})

test('a book that can\'t be loaded can be tried again, or left for another one', async () => {
  const { page, state, api, source } = await open({})
  // Neither the query nor the history names a book, so the default one, 7, is loaded.
  expect([state.bookId, source.book.mock.calls]).toEqual([7, [[7]]])
  api.chapters.mockRejectedValueOnce(new ApiError('没有找到这本教材', 404, null))
  // Emptied to show that the list is filled from the stages even when the lessons fail: the stage
  // that has book 13 offers two books.
  state.books = []
  page.select(13)
  await settled()
  expect([state.failure, dialogs.toast?.title, state.book, state.books.length]).toEqual(['没有找到这本教材', '没有找到这本教材', null, 2])
  page.select(12)
  await settled()
  // Loading another book clears the earlier failure.
  expect([state.failure, state.book?.book_name]).toEqual(['', '教材12'])
})

test('everybody who wants the words of a book shares one request and keeps the answer', async () => {
  const request = vi.fn(async () => ({ code: 200, msg: '', data: JSON.stringify({ word_chapter: units }) }))
  const client = new WordChapterClient({ request } as never, storage, () => 0.5)
  // The second call comes before the first is answered and joins it; the third, below, gets the
  // kept answer. The text in data comes back parsed.
  await Promise.all([client.chapters(12), client.chapters(12)])
  expect(await client.chapters(12)).toEqual({ word_chapter: units })
  expect(request).toHaveBeenCalledOnce()
  request.mockRejectedValueOnce(new Error('断网'))
  await expect(client.chapters(13)).rejects.toThrow('断网')
  await client.chapters(13)
  // A failure isn't kept: one request for book 12, then a failed and a repeated one for book 13.
  expect(request).toHaveBeenCalledTimes(3)
})
