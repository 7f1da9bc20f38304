import { httpRequest } from '@/platform/http'
import { ApiError } from '../api/errors'
import { urlBases } from '../config/settings'
import type { ErrorReporter } from '../log/reporter'
import { storage } from '../services'
import { askUnlessAway, isCopy } from '../storage/remember'
import { type DefaultTextbook, DefaultTextbooks } from './defaultTextbooks'
import { isPositiveId, sameId } from './textbook'
import type { CatalogBook, TextbookStage } from './answers'

/** No longer than for any other call: without an answer a copy serves. */
const PATIENCE = 10_000
const CATALOG = `${urlBases.static}/qz-config-build/vxbl/stagebook.json`

export const StagebookLoader = {
  async load(): Promise<unknown> {
    const { statusCode, data } = await httpRequest({ url: CATALOG, header: { 'content-type': 'application/json' }, timeout: PATIENCE })
    // A text is the page of a network that wants a login first: there, too, a copy serves.
    if (statusCode < 200 || statusCode > 299 || typeof data === 'string') throw new ApiError(`教材清单加载失败(${statusCode})`, 0, data)
    return data
  },
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** Keeps what can be used of the file; without a single usable book it isn't a catalog. */
function validate(body: unknown): TextbookStage[] {
  const stages = (Array.isArray(body) ? body : [])
    .filter((stage): stage is TextbookStage => isRecord(stage) && isPositiveId(stage.stage_id) && Array.isArray(stage.books))
    .map(stage => ({ ...stage, books: stage.books.filter(book => isRecord(book) && isPositiveId(book.book_id)) }))
  if (!stages.some(stage => stage.books.length)) throw new Error('教材清单数据异常')
  return stages
}

/** All textbooks, loaded once by whoever asks first. */
export class TextbookCatalog {
  private data: TextbookStage[] | null = null
  private pending: Promise<TextbookStage[]> | null = null

  constructor(private loader: { load(): Promise<unknown> }, private reporter: Pick<ErrorReporter, 'report'>) {}

  async loadCatalog(): Promise<TextbookStage[]> {
    if (this.data) return this.data
    this.pending ??= this.load().finally(() => { this.pending = null })
    return this.pending
  }

  /** A copy that the caller may change. */
  async query(): Promise<TextbookStage[]> {
    return structuredClone(await this.loadCatalog())
  }

  async queryBook(bookId: number | string): Promise<CatalogBook | undefined> {
    const stages = await this.loadCatalog()
    const book = stages.flatMap(stage => stage.books).find(book => sameId(book.book_id, bookId))
    return book && { ...book }
  }

  findBook(bookId: unknown): DefaultTextbook | null {
    return DefaultTextbooks.find(book => sameId(book.book_id, bookId)) ?? null
  }

  getDefaultBook(gradeId?: unknown, term?: unknown): DefaultTextbook {
    return DefaultTextbooks.find(book => sameId(book.grade_id, gradeId) && sameId(book.term, term)) ?? DefaultTextbooks[0]!
  }

  private async load(): Promise<TextbookStage[]> {
    try {
      const stages = await askUnlessAway(storage, 'textbooks', async () => validate(await this.loader.load()))
      // Whoever asks after a copy may have a network again.
      if (!isCopy(stages)) this.data = stages
      return stages
    }
    catch (error) {
      void this.reporter.report({ error, scene: 'request', data: CATALOG })
      throw error
    }
  }
}
