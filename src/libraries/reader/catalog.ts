import { DeadEnd } from '@/core/api/errors'
import type { EbookChapter } from './answers'

const LAST_PAGE = 10_000

export interface EbookCatalog { chapters: EbookChapter[], pages: number[] }

/** 0 and an empty text say as little as nothing. */
const given = (page: EbookChapter['pns']) => page || undefined

function normalize(entry: EbookChapter, index: number): EbookChapter {
  const children = entry.children?.map(child => ({ ...child, expanded: false }))
  return {
    ...entry,
    ...children && { children },
    pns: given(entry.pns) ?? given(children?.[0]?.pns),
    pne: given(entry.pne) ?? given(children?.at(-1)?.pne),
    expanded: index === 0 && !given(entry.pns),
  }
}

function pagesOf({ pns, pne }: EbookChapter): number[] {
  const [first, last] = [Number(pns), Number(pne)]
  const isRange = Number.isInteger(first) && Number.isInteger(last) && first >= 1 && last >= first && last <= LAST_PAGE
  if (!isRange) throw new DeadEnd('课本目录页码无效')
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

/** The contents in the order of the pages, and every page once. */
export function normalizeEbookCatalog(entries: EbookChapter[]): EbookCatalog {
  const chapters = entries.map(normalize).sort((one, other) => Number(one.pns ?? 0) - Number(other.pns ?? 0))
  const ranges = chapters.flatMap(chapter => chapter.pns ? [chapter] : chapter.children ?? [])
  const pages = [...new Set(ranges.flatMap(pagesOf))]
  if (!pages.length) throw new DeadEnd('课本目录为空')
  return { chapters, pages }
}

const holds = (page: number | undefined) => ({ pns, pne }: EbookChapter) => page !== undefined && Number(pns) <= page && page <= Number(pne)

/** Where a page stands in the contents. Without children an entry has no child, and -1 is none of those that are there. */
export function placeOf(chapters: EbookChapter[], page: number | undefined): { chapter: number, child: number | null } {
  const chapter = chapters.map(holds(page)).lastIndexOf(true)
  return { chapter: Math.max(0, chapter), child: chapters[chapter]?.children?.findIndex(holds(page)) ?? null }
}
