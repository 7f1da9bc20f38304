/*
 * Checks how raw contents become sorted chapters and a list of distinct page numbers, and how a
 * page is found in them again.
 */
import { expect, test } from 'vitest'
import { normalizeEbookCatalog, placeOf } from './catalog'
import type { EbookChapter } from './answers'

const entry = (pns?: number | string, pne?: number | string, children?: EbookChapter[]): EbookChapter => ({ catalogName: `${pns}`, pns, pne, children })
const pages = (...entries: EbookChapter[]) => normalizeEbookCatalog(entries).pages

test('a group without pages of its own takes those of its lessons, and stands open at the start', () => {
  const { chapters } = normalizeEbookCatalog([entry(undefined, undefined, [entry(5, 8), entry(9, 12)]), entry('3', '4')])
  // The group was entered first, so it stands open though sorting puts it second. Its range runs
  // from its first lesson's start, 5, to its last one's end, 12.
  expect(chapters.map(({ pns, pne, expanded }) => [pns, pne, expanded])).toEqual([['3', '4', false], [5, 12, true]])
  expect(placeOf(chapters, 10)).toEqual({ chapter: 1, child: 1 })
  expect(placeOf(chapters, 4)).toEqual({ chapter: 0, child: null })
})

test('pages that several chapters share come once; the later chapter marks them', () => {
  // The entry with page 0 has neither a range nor children, so it adds no page instead of failing.
  expect(pages(entry(1, 5), entry(3, 8), entry(0))).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  expect(placeOf(normalizeEbookCatalog([entry(1, 5), entry(3, 8)]).chapters, 4).chapter).toBe(1)
})

// The text '0' fails where the number 0 would count as not given: a non-empty string is truthy.
test.each([[1.5, 3], ['0', 3], [4, undefined], [5, 4], [1, 10_001]])('pages from %s to %s are no pages', (first, last) => {
  expect(() => pages(entry(1, 2), entry(first, last))).toThrow('课本目录页码无效')
})

test('a book without a page can\'t be opened', () => {
  expect(() => pages()).toThrow('课本目录为空')
  expect(() => pages(entry(undefined, undefined, []))).toThrow('课本目录为空')
})
