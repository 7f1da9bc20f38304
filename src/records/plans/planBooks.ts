import { sameId } from '@/core/books/textbook'
import type { CatalogBook, TextbookStage } from '@/core/books/answers'
import type { PlanKind } from './planKinds'

/** A catalog book whose names are settled. */
export interface PlanBook extends CatalogBook {
  book_name: string
  show_book?: string
  show_book_name?: string
  version_name?: string
}

export interface PlanStage extends TextbookStage { books: PlanBook[] }

const PRIMARY_SCHOOL = 1
const NEW = '新'

export const withoutNewMark = (name: string): string => name.replaceAll('【新】', '')

const text = (value: unknown): string => typeof value === 'string' ? value : ''
const isNew = ({ book, book_name, show_book }: CatalogBook) => [book, book_name, show_book].some(name => text(name).includes(NEW))

/** One book for each grade and term; the new edition takes the place of the old one. */
function newestOfEachTerm(books: CatalogBook[]): CatalogBook[] {
  const chosen = new Map<string, CatalogBook>()
  for (const book of books) {
    const term = `${book.grade_id}:${book.term}`
    const other = chosen.get(term)
    if (!other || (isNew(book) && !isNew(other))) chosen.set(term, book)
  }
  return [...chosen.values()]
}

function offeredBooks(books: CatalogBook[], kind: PlanKind, stage: number): CatalogBook[] {
  if (kind === 'final') return newestOfEachTerm(books)
  if (kind === 'winter') return books.filter(({ term }) => sameId(term, 2))
  // Senior middle schools have no fixed order of books.
  return stage < 2 ? books.filter(({ term }) => sameId(term, 1)) : books
}

function settleNames(book: CatalogBook, kind: PlanKind): PlanBook {
  const book_name = book.book_name || book.book || ''
  if (kind !== 'final') return { ...book, book_name, book: book.book || book.book_name } as PlanBook
  return {
    ...book,
    book_name: withoutNewMark(book_name),
    show_book: withoutNewMark(text(book.show_book) || book.book || book_name),
    book: withoutNewMark(book.book || book_name),
  }
}

/** The textbooks for which there is a plan of this kind. */
export function filterPlanBooks(stages: TextbookStage[], kind: PlanKind): PlanStage[] {
  return stages
    .filter(({ stage_id }) => kind !== 'final' || sameId(stage_id, PRIMARY_SCHOOL))
    .map((stage, index) => ({ ...stage, books: offeredBooks(stage.books, kind, index).map(book => settleNames(book, kind)) }))
    .filter(({ books }) => books.length)
}

/**
 * The book to begin with: the wanted one, or the other edition of it when the plan offers only that;
 * else the one of last time, else the first.
 */
export function choosePlanBook(offered: PlanStage[], catalog: TextbookStage[], wantedId: string, earlierId: unknown): { book: PlanBook, stage: PlanStage } | undefined {
  const choices = offered.flatMap(stage => stage.books.map(book => ({ book, stage })))
  const withId = (id: unknown) => choices.find(({ book }) => String(book.book_id) === String(id))
  const wanted = catalog.flatMap(({ books }) => books).find(({ book_id }) => String(book_id) === wantedId)
  const otherEdition = wanted && choices.find(({ book }) => sameId(book.grade_id, wanted.grade_id) && sameId(book.term, wanted.term))
  return withId(wantedId) ?? otherEdition ?? withId(earlierId) ?? choices[0]
}
