/*
 * Runs the book shelf against a fake catalog and a replaced navigate, while the reading history is
 * the real one. Each case builds a shelf, loads its query and shows it, as the shelf has to be
 * visible before a tap counts.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { readBookHistory } from '@/core/books/history'
import * as router from '@/core/router/router'
import { createBookShelf } from './bookShelf'

/**
 * The senior stage has its id as text, so these cases also cover the conversion to a number.
 */
const stages = [
  { stage_id: 1, stage: '小学', books: [{ book_id: 5, book: '二年级上册', grade_id: 2, term: 1, stage: '小学', pvw_grade_id: 44 }] },
  { stage_id: '3', stage: '高中', books: [{ book_id: 9, book: '必修 上册', grade_id: 10, term: 1, stage: '高中', pvw_grade_id: 86 }] },
]
const query = vi.fn()
let navigate: ReturnType<typeof vi.spyOn>

beforeEach(() => {
  setActivePinia(createPinia())
  // The reset also drops one-time answers that an earlier case has left unused.
  query.mockReset().mockResolvedValue(stages)
  navigate = vi.spyOn(router, 'navigate').mockResolvedValue({ status: 'success', url: '' })
})

async function open(stage_id?: string) {
  const shelf = createBookShelf({ query })
  shelf.load(stage_id === undefined ? {} : { stage_id })
  await shelf.show()
  return shelf
}

test('a primary book is remembered, marked and opened, however often it is tapped', async () => {
  // 'x' is no stage, so the shelf falls back to the primary one.
  const shelf = await open('x')
  const [book] = shelf.books.value
  // The second tap comes while the first is still opening its book and is dropped.
  await Promise.all([shelf.selectBook(book!), shelf.selectBook(book!)])
  expect(navigate).toHaveBeenCalledExactlyOnceWith('navigateTo', { url: '/pkgReading/pages/textbook_reading/index', params: { book_id: 5 } })
  expect(readBookHistory()).toEqual({ book_id: 5, book_name: '二年级上册', book_img: expect.stringContaining('/5.png'), term: 1, grade_id: 2, stage_id: 1, stage: '小学' })
  shelf.hide()
  await shelf.show()
  // The mark comes from the history, which is read anew at each showing.
  expect(shelf.state.current?.book_id).toBe(5)
})

test('a senior book opens the home page', async () => {
  const shelf = await open('3')
  await shelf.selectBook(shelf.books.value[0]!)
  expect(navigate).toHaveBeenCalledWith('switchTab', { url: '/pages/index/index' })
  expect(readBookHistory()).toMatchObject({ book_id: 9, stage_id: 3 })
})

test('a catalog that failed is asked for again, an empty one is not', async () => {
  query.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce([])
  const shelf = await open()
  expect(shelf.state.failure).toBe('offline')
  for (let i = 0; i < 2; i++) {
    shelf.hide()
    await shelf.show()
  }
  // The first request fails, the second brings an empty list and counts as loaded; the second
  // round of the loop therefore asks nothing. The three built-in stages remain.
  expect(query).toHaveBeenCalledTimes(2)
  expect(shelf.state.stages.map(({ stage }) => stage)).toEqual(['小学', '初中', '高中'])
})
