/*
 * Drives the chapter list through its public methods, with the learning service and the device
 * replaced by mocks, and reads the outcome from the shared state and the recorded calls. Pinia and
 * the membership store are real, because the list finds the signed-in pupil by itself. A list is
 * opened by `load` and then `show`, since `load` only fills in what the query says. The tests
 * about timing hold an answer back and let the page be hidden, shown again or given another pupil
 * before it comes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { textbookCatalog } from '@/core/books'
import type { ChapterItem } from '@/core/learning/chapterItem'
import { useMembershipStore } from '@/core/session/stores'
import { dialogs } from '@/platform/dialogs'
import { markOf } from './chapter'
import { createChapterList } from './chapterList'

/**
 * The key is the aid 5 of the only chapter below, not its id 70.
 */
const lit = { 5: { listen: true, read: false, recite: false } }
const bookOf = (id: number) => ({ book_id: id, book_name: `第${id}册`, stage_id: 1, grade_id: 2, term: 1, chapter: [{ id: 70, name: '静夜思', aid: 5 }] })
const text: ChapterItem = { id: 70, name: '静夜思', aid: 5, state: 'enable', has: 'speak' }

const learning = { book: vi.fn(), stars: vi.fn(), reset: vi.fn() }
/**
 * `idle` resolves at once, so `show` goes straight on from the chapters to the stars.
 */
const device = { loadAppConfig: vi.fn(), readBookHistory: vi.fn(), saveBookHistory: vi.fn(), navigate: vi.fn(), showToast: vi.fn(), idle: async () => {} }

// `mockReset` also drops one-time answers that a test has left unused, so the usual answers have
// to be set again here.
beforeEach(() => {
  setActivePinia(createPinia())
  useMembershipStore().syncUser({ userid: 7 })
  learning.book.mockReset().mockImplementation(async (id: number) => bookOf(id))
  learning.stars.mockReset().mockResolvedValue(lit)
  learning.reset.mockReset().mockResolvedValue({})
  device.readBookHistory.mockReset().mockReturnValue(null)
  device.loadAppConfig.mockReset().mockResolvedValue({ grade: 2, term: 1 })
  for (const call of [device.saveBookHistory, device.navigate, device.showToast]) call.mockReset()
})

async function openList(query: Record<string, string> = { book_id: '12' }) {
  const list = createChapterList({ learning, catalog: textbookCatalog, ...device } as never)
  list.load(query)
  await list.show()
  return list
}

/** An answer that the test gives when it likes. */
function late<T>() {
  // The promise runs its function at once, so `give` is the real resolver before `late` returns.
  let give = (_: T) => {}
  const answer = new Promise<T>((resolve) => { give = resolve })
  // Waiting for `setImmediate` lets the promise chain behind the answer run out, so the state can
  // be checked right after `give`.
  return { answer, give: async (value: T) => { give(value); await new Promise(setImmediate) } }
}

// The order of precedence: the id 12 of the link wins over the 34 of the history, and the
// configured grade is asked only when both are absent.
test.each([
  ['the book of the link', { book_id: '12' }, { book_id: 34 }, 12],
  ['the last book', {}, { book_id: 34 }, 34],
  ['the book for the configured grade', {}, null, 132948],
])('the list opens with %s', async (_, query, last, shown) => {
  device.readBookHistory.mockReturnValue(last)
  const { state } = await openList(query)
  // No query names a grade or term, so both are taken from the loaded book.
  expect(state).toMatchObject({ bookId: shown, grade: 2, term: 1, stars: lit, loading: false })
})

test('a book that can\'t be loaded leaves the old one with its stars', async () => {
  const list = await openList()
  // The failed load never gets to `apply`, so book 12 stays, while the picker has been closed
  // before the request.
  learning.book.mockRejectedValueOnce(new Error('教材加载失败'))
  list.togglePicker()
  await list.select({ book_id: 34 })
  expect(list.state).toMatchObject({ bookId: 12, stars: lit, picker: false, loading: false })
  // This is the real dialog state, not the `showToast` mock: a failed load is told on the way
  // through `loadPage`.
  expect(dialogs.toast?.title).toBe('教材加载失败')
  expect(device.saveBookHistory).not.toHaveBeenCalled()

  // The picked entry wins over the loaded book, which says grade 2 and term 1.
  await list.select({ book_id: 34, grade_id: 3, term: 2 })
  expect(list.state).toMatchObject({ bookId: 34, grade: 3, term: 2, stars: lit })
  expect(device.saveBookHistory).toHaveBeenCalledWith(expect.objectContaining({ book_id: 34, book_name: '第34册', stage_id: 1, grade_id: 3, term: 2 }))
})

// The history is written only if its book differs from the shown 12. With 34 it is replaced,
// marked as a guess.
test.each([
  ['the pupil\'s textbook stays as it was', { book_id: 12 }, []],
  ['a friend\'s textbook becomes the current one, though nobody has chosen it', { book_id: 34 }, [[expect.objectContaining({ book_id: 12, isGuess: true })]]],
])('after a lesson %s', async (_, last, written) => {
  device.readBookHistory.mockReturnValue(last)
  const list = await openList()
  list.open(text)
  expect(device.navigate).toHaveBeenCalledOnce()
  expect(device.saveBookHistory.mock.calls).toEqual(written)
})

test('stars that nobody knows yet aren\'t shown as dark ones', async () => {
  learning.stars.mockRejectedValueOnce({ errMsg: 'request:fail timeout' })
  const list = await openList()
  expect(list.state.stars).toBeNull()
  // The book is there already, so this showing asks for the stars alone.
  await list.show()
  expect(list.state.stars).toEqual(lit)
})

test('without any book the page tells why, and trying again helps', async () => {
  learning.book.mockRejectedValueOnce(new Error('网络异常'))
  const list = await openList()
  expect([list.state.failure, list.state.book]).toEqual(['网络异常', null])
  // No book has been kept, so showing the page again repeats the whole load.
  await list.show()
  expect(list.state).toMatchObject({ failure: '', stars: lit })
})

test('a page that was left while its book was loading loads it on return', async () => {
  const slow = late<unknown>()
  learning.book.mockReturnValueOnce(slow.answer)
  const list = createChapterList({ learning, catalog: textbookCatalog, ...device } as never)
  list.load({ book_id: '12' })
  void list.show()
  list.hide()
  // The answer comes while the page is hidden and is dropped; `loading` must end all the same, or
  // the list would stay blocked.
  await slow.give(bookOf(12))
  expect(list.state).toMatchObject({ book: null, loading: false })
  await list.show()
  expect(list.state.bookId).toBe(12)
})

test('a phone that locked while the first chapters were loading finds them with their stars', async () => {
  // Two answers are needed: both showings wait for the one preparation, then the first finds its
  // view outdated and the second loads the chapters again.
  const [first, second] = [late<unknown>(), late<unknown>()]
  learning.book.mockReturnValueOnce(first.answer).mockReturnValueOnce(second.answer)
  const list = createChapterList({ learning, catalog: textbookCatalog, ...device } as never)
  list.load({ book_id: '12' })
  list.prepare()
  void list.show()
  list.hide()
  void list.show()
  await first.give(bookOf(12))
  await second.give(bookOf(12))
  expect(list.state).toMatchObject({ bookId: 12, stars: lit })
})

test('stars that arrive for another pupil, or after newer ones, are dropped', async () => {
  const list = await openList()
  const slow = late<typeof lit>()
  learning.stars.mockReturnValueOnce(slow.answer).mockResolvedValueOnce({})
  void list.show()
  // `show` reaches the star request only after several awaits. Without this pause the request for
  // pupil 8 would take the slow answer.
  await new Promise(setImmediate)
  useMembershipStore().syncUser({ userid: 8 })
  list.identityChanged()
  await slow.give(lit)
  expect(learning.stars).toHaveBeenLastCalledWith(8, 12)
  expect(list.state.stars).toEqual({})
})

test('resetting puts the stars out, unless it is refused', async () => {
  const list = await openList()
  // An `ApiError` is shown in its own words, any other failure by the general sentence about the
  // network.
  learning.reset.mockRejectedValueOnce(new ApiError('今天已经重置过了', 500)).mockRejectedValueOnce({ errMsg: 'request:fail' })
  await list.reset()
  await list.reset()
  expect(list.state).toMatchObject({ stars: lit, resetting: false })
  learning.stars.mockResolvedValueOnce({})
  await list.reset()
  // A reset doesn't wait for the stars that it loads afterwards.
  await new Promise(setImmediate)
  expect(list.state.stars).toEqual({})
  expect(device.showToast.mock.calls.map(([{ title }]) => title)).toEqual(['今天已经重置过了', '网络开小差了，请稍后再试', '重置成功~'])
})

test('a reset that ends for another pupil says nothing', async () => {
  const list = await openList()
  const slow = late<unknown>()
  learning.reset.mockReturnValueOnce(slow.answer)
  void list.reset()
  useMembershipStore().syncUser({ userid: 8 })
  await slow.give({})
  expect(device.showToast).not.toHaveBeenCalled()
  // The flag is cleared even for an unwanted reset, otherwise no book could be picked any more.
  expect(list.state.resetting).toBe(false)
})

// Each entry is laid over `text`. A disabled one opens only as `unit` or `sync_unit`; null stands
// for no navigation.
test.each<[string, Partial<ChapterItem>, string | null]>([
  ['text', {}, '/pkgReading/pages/textbook/index'],
  ['text only for reading', { has: 'read' }, '/pkgReading/pages/newDetail/index'],
  ['unit reading', { catalog: 'unit', state: 'disable' }, '/pkgReading/pages/article/index'],
  ['unit of the reading book', { catalog: 'sync_unit', state: 'disable', unit_index: 0 }, '/pkgSyncRead/pages/index/index'],
  ['disabled entry', { state: 'disable' }, null],
])('a tap on a %s', async (_, entry, url) => {
  const list = await openList()
  list.open({ ...text, ...entry })
  expect(device.navigate.mock.calls.map(([, target]) => target.url)).toEqual(url ? [url] : [])
})

// Stages 1 and 2 can have stars, 0 and 3 give "study". A nested entry with "words" gets nothing,
// the same one unnested gets stars.
test.each<[Partial<ChapterItem>, number, boolean, string]>([
  [{}, 1, true, 'stars'], [{}, 2, false, 'stars'], [{}, 3, true, 'study'], [{}, 0, false, 'study'],
  [{ has: 'words' }, 1, true, ''], [{ has: 'words' }, 1, false, 'stars'], [{ state: 'disable' }, 1, false, ''], [{ state: 'disable', catalog: 'unit' }, 3, true, 'study'],
])('what stands beside %j in a book of stage %i, nested: %s', (entry, stage, nested, mark) => {
  expect(markOf({ ...text, ...entry }, stage, nested)).toBe(mark)
})
