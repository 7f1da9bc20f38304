import type { ApiClient } from '@/core/api/client'
import type { TextbookCatalog } from '@/core/books/catalog'
import { bookCoverUrl, sameId } from '@/core/books/textbook'
import type { CatalogBook, TextbookStage } from '@/core/books/answers'
import { withoutNewMark } from '@/records/plans/planBooks'
import type { TeachApi } from '@/study/classes/teachApi'
import type { LevelList, LevelPlanCheck } from '@/study/classes/teachRecords'
import { PLAN_DONE } from '@/study/outbox/paths'

/** The book whose levels a pupil climbs alone. */
export interface CampBook { book_id: number | string, book_name: string, version_name: string, book_image: string, tag: string }

export interface CampProgress extends LevelList { percentage: number }

/** What the summer plan of a pupil without a class needs beyond that of a class. */
export interface SummerCampAdapter {
  check(): Promise<LevelPlanCheck>
  books(): Promise<TextbookStage[]>
  progress(bookId: CampBook['book_id']): Promise<CampProgress>
  complete(taskId: number): Promise<unknown>
}

/** Books come from the catalog, from the server and from the device, and each names its fields in its own way. */
export function normalizeCampBook(book: unknown): CampBook | undefined {
  if (typeof book !== 'object' || !book) return undefined
  const fields = book as Record<string, string | undefined>
  const first = (...names: string[]) => names.map(name => fields[name]).find(Boolean) ?? ''
  return {
    book_id: first('book_id', 'id'),
    book_name: String(first('book_name', 'name', 'book')),
    version_name: first('version_name', 'version'),
    book_image: first('book_image', 'book_img', 'cover_url', 'cover'),
    tag: first('tag'),
  }
}

const SECOND_TERM = 2
/** Has no levels. */
const LEFT_OUT = 139276

const withoutVolume = (name: string) => name.replace(/[（(]?\s*[上下]册\s*[)）]?/g, '')
const nameOf = ({ book, book_name = '' }: CatalogBook) => book || book_name

/** Those that end the school year, under names without their volume. Two editions of one grade keep the mark that tells them apart. */
export function campStages(stages: TextbookStage[]): TextbookStage[] {
  const offered = stages.map(stage => ({ ...stage, books: stage.books.filter(({ term, book_id }) => sameId(term, SECOND_TERM) && !sameId(book_id, LEFT_OUT)) }))
  const plain = (name: string) => withoutNewMark(withoutVolume(name))
  const names = offered.flatMap(({ books }) => books.map(book => plain(nameOf(book))))
  return offered.filter(({ books }) => books.length).map(stage => ({
    ...stage,
    books: stage.books.map((book) => {
      const isTwin = names.filter(name => name === plain(nameOf(book))).length > 1
      const clean = isTwin ? withoutVolume : plain
      const name = clean(nameOf(book))
      return { ...book, book_img: bookCoverUrl(book.book_id), book: name, book_name: name, ...'show_book' in book && { show_book: clean(String(book.show_book)) } }
    }),
  }))
}

export class SummerCampClient implements SummerCampAdapter {
  constructor(private client: Pick<ApiClient, 'request'>, private teach: Pick<TeachApi, 'checkLevelPlan'>, private catalog: Pick<TextbookCatalog, 'query'>) {}

  check = () => this.teach.checkLevelPlan()
  books = async () => campStages(await this.catalog.query())

  progress = async (book_id: CampBook['book_id']): Promise<CampProgress> => {
    const { data } = await this.client.request('/api/product/yw/summer/challenge/progress', { book_id })
    if (!Array.isArray(data?.plans)) throw new Error('计划数据缺失')
    return {
      list: data.plans.map(({ day, ...level }) => ({ ...level, level_no: day })),
      percentage: Number(data.percentage) || 0,
      review_book: normalizeCampBook(data.review_book),
      preview_book: normalizeCampBook(data.preview_book),
    }
  }

  complete = (plan_id: number) => this.client.request(PLAN_DONE, { plan_id, record_id: 0, score: 0 })
}
