import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { BookHistoryRecord } from '@/core/books/history'
import { useBookStore } from '@/core/books/store'
import { PageSession } from '@/core/page/pageSession'
import { createHomeBook } from './homeBook'

const known = { book_id: 132948, book_name: '二年级上册', stage_id: 1, term: 1, grade_id: 2, book_img: 'cover' }

let history: BookHistoryRecord | null
const parts = {
  loadAppConfig: vi.fn(),
  knownConfig: () => null,
  readBookHistory: () => history,
  saveBookHistory: vi.fn((book: BookHistoryRecord) => { history = book }),
  queryBook: vi.fn(),
}

function openHome() {
  const page = new PageSession(() => null)
  page.show()
  return { page, book: createHomeBook(page, parts) }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  history = null
  parts.loadAppConfig.mockResolvedValue({ grade: '2', term: '1' })
  parts.queryBook.mockResolvedValue(undefined)
})

test.each<[string, string | undefined, BookHistoryRecord | null, number, boolean, boolean]>([
  ['the one that a link names, as a guess', '145366', known, 145366, true, true],
  ['the pupil\'s own, which a link names, too', '132948', known, 132948, true, false],
  ['a guess, which a link names, too', '132948', { ...known, isGuess: true }, 132948, true, true],
  ['the last one, whatever an unknown link says', '5', { ...known, cover: 'cover' }, 132948, false, false],
  ['the last one, with ids as numbers', undefined, { ...known, book_id: '139442', grade_id: '2' as never }, 139442, true, false],
  ['the configured one when the last one has no grade', undefined, { ...known, book_id: 145366, grade_id: 0 }, 132948, true, true],
  ['the configured one, as a guess', undefined, null, 132948, true, true],
])('the textbook is %s', async (_, wanted, last, expected, written, isGuess) => {
  history = last
  const { book } = openHome()
  await book.choose(wanted)
  expect(book.current.value?.book_id).toBe(expected)
  expect(useBookStore().selected?.book_id).toBe(expected)
  expect(parts.saveBookHistory).toHaveBeenCalledTimes(written ? 1 : 0)
  expect(!!history?.isGuess).toBe(isGuess)
})

test('without a configuration it is the first known one, unless the page was left meanwhile', async () => {
  parts.loadAppConfig.mockRejectedValue(new Error('offline'))
  const { page, book } = openHome()
  const choice = book.choose()
  page.hide()
  await choice
  expect(book.current.value).toBeNull()
  page.show()
  await book.choose()
  expect(book.current.value?.book_name).toBe('一年级上册')
})

test('a textbook chosen on another page takes its place on the next showing', async () => {
  history = known
  const { book } = openHome()
  await book.choose()
  expect(await book.choose()).toBe(false)
  useBookStore().select({ ...known, book_id: 139442 })
  expect(await book.choose()).toBe(true)
  history = { ...known, book_id: 145366 }
  expect(await book.choose()).toBe(true)
  expect(book.current.value?.book_id).toBe(145366)
})

test('a brother\'s choice stays a guess for his sister, who comes after him and has the same textbook', async () => {
  history = known
  const { book } = openHome()
  await book.choose()
  history = { ...known, isGuess: true }
  expect(await book.choose()).toBe(false)
  parts.queryBook.mockResolvedValue({ book_id: 132948, cover: 'new' })
  await book.refreshCover()
  expect(history).toMatchObject({ cover: 'new', isGuess: true })
})

test('on a full device the choice holds all the same', async () => {
  history = known
  const { book } = openHome()
  await book.choose()
  parts.saveBookHistory.mockImplementationOnce(() => {})
  book.apply({ ...known, book_id: 139442 })
  expect(await book.choose()).toBe(false)
  expect(book.current.value?.book_id).toBe(139442)
})

test('a new cover comes from the catalog, which is asked once for each book', async () => {
  history = known
  parts.queryBook.mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ book_id: 132948, cover: 'new' })
  const { book } = openHome()
  await book.choose()
  await book.refreshCover()
  await Promise.all([book.refreshCover(), book.refreshCover()])
  await book.refreshCover()
  expect(parts.queryBook).toHaveBeenCalledTimes(2)
  expect(history).toMatchObject({ cover: 'new', book_img: 'new' })
})
