/*
 * Runs the catalog against a mocked loader, and the real loader against a mocked HTTP request.
 * Each test starts with a catalog that has no data in memory. Stored copies outlast an instance,
 * so the tests without a network query once and then build a second catalog.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import * as http from '@/platform/http'
import { StagebookLoader, TextbookCatalog } from './catalog'
import { isPositiveId } from './textbook'

/**
 * Of these five stages two pass validation: the first loses all three books, the second keeps its
 * one. "2.0" is no id, stage 3 has no list of books, and null is no record.
 */
const file = [
  { stage_id: 1, stage: '小学', books: [{ book_id: 0 }, null, { book_name: '没有编号' }] },
  { stage_id: ' 2 ', stage: '初中', books: [{ book_id: '534', book: '七年级上册', pv_book_id: 9 }] },
  { stage_id: '2.0', books: [{ book_id: 1 }] },
  { stage_id: 3 },
  null,
]
const load = vi.fn()
const reporter = { report: vi.fn() }
let catalog: TextbookCatalog

beforeEach(() => {
  load.mockReset().mockResolvedValue(file)
  reporter.report.mockReset()
  catalog = new TextbookCatalog({ load }, reporter)
})

// Texts must be digits once trimmed, so "2.0" fails though it equals 2; 2 ** 53 is one above the
// largest safe integer.
test.each([
  [7, true], ['2', true], [' 2 ', true],
  [0, false], ['0', false], [-1, false], [1.5, false], ['2.0', false], ['x', false], ['', false], [undefined, false], [2 ** 53, false],
])('%j as an id: %s', (value, expected) => {
  expect(isPositiveId(value)).toBe(expected)
})

test('only usable stages and books are kept, and everybody gets a copy of their own', async () => {
  const [first, second] = await Promise.all([catalog.query(), catalog.query()])
  expect(first.map(stage => [stage.stage, stage.books.length])).toEqual([['小学', 0], ['初中', 1]])
  first[1]!.books.length = 0
  expect(second[1]!.books).toHaveLength(1)
  expect(await catalog.queryBook(534)).toEqual({ book_id: '534', book: '七年级上册', pv_book_id: 9 })
  expect(await catalog.queryBook(5)).toBeUndefined()
  expect(load).toHaveBeenCalledOnce()
})

test.each([['an HTML page', '<html>'], ['no usable book', file.slice(0, 1)]])('%s is no catalog, and the next caller tries again', async (_, body) => {
  load.mockResolvedValueOnce(body)
  // Both callers share one pending load, hence the single report; it is dropped once it fails, so
  // the next query loads anew.
  const [failed] = await Promise.allSettled([catalog.query(), catalog.query()])
  expect(failed).toMatchObject({ reason: new Error('教材清单数据异常') })
  expect(reporter.report).toHaveBeenCalledOnce()
  expect(await catalog.query()).toHaveLength(2)
})

test('without a network the last catalog serves, until there is one again', async () => {
  await catalog.query()
  const later = new TextbookCatalog({ load }, reporter)
  // An unusable answer is an error in spite of the stored copy; the failed request falls back on
  // it.
  load.mockResolvedValueOnce('<html>').mockRejectedValueOnce({ errMsg: 'request:fail' })
  await expect(later.query()).rejects.toThrow('教材清单数据异常')
  expect(await later.query()).toHaveLength(2)
  // The copy wasn't kept in memory, so this query loads again and gets the single stage.
  load.mockResolvedValueOnce(file.slice(1, 2))
  expect(await later.query()).toHaveLength(1)
})

test.each([['a hotel\'s login page', 200], ['a proxy', 502]])('the last catalog serves, too, where %s answers in the server\'s place', async (_, statusCode) => {
  await catalog.query()
  vi.spyOn(http, 'httpRequest').mockResolvedValue({ statusCode, data: '<html>' })
  expect(await new TextbookCatalog(StagebookLoader, reporter).query()).toHaveLength(2)
})

test('a refused file says so', async () => {
  vi.spyOn(http, 'httpRequest').mockResolvedValue({ statusCode: 404, data: [] })
  await expect(StagebookLoader.load()).rejects.toThrow('教材清单加载失败(404)')
})

test('the default books: the older edition first, and the first of all for everybody else', () => {
  // Book 3002381 has the same grade and term, but stands later in the list.
  expect(catalog.getDefaultBook('2', 1)).toMatchObject({ book_id: 132948, book_name: '二年级上册' })
  expect(catalog.getDefaultBook(12, 1).book_id).toBe(119480)
  expect(catalog.getDefaultBook().book_id).toBe(119480)
  expect(catalog.findBook('534')?.book_name).toBe('七年级上册')
  expect(catalog.findBook(undefined)).toBeNull()
})
