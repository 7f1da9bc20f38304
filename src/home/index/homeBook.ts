import { shallowRef } from 'vue'
import { useAppStore } from '@/core/appStore'
import { textbookCatalog } from '@/core/books'
import { DefaultTextbooks } from '@/core/books/defaultTextbooks'
import { type BookHistoryRecord, readBookHistory, saveBookHistory } from '@/core/books/history'
import { useBookStore } from '@/core/books/store'
import { sameId, type Textbook, textbookCover } from '@/core/books/textbook'
import type { CatalogBook } from '@/core/books/answers'
import { loadAppConfig } from '@/core/config/appConfig'
import type { AppConfig } from '@/core/config/answers'
import type { PageSession } from '@/core/page/pageSession'

const collaborators = {
  loadAppConfig,
  knownConfig: (): AppConfig | null => useAppStore().appConfig,
  readBookHistory,
  saveBookHistory,
  queryBook: (id: Textbook['book_id']): Promise<CatalogBook | undefined> => textbookCatalog.queryBook(id),
}
export type HomeBookParts = typeof collaborators

const isUsable = (book: BookHistoryRecord | null): book is BookHistoryRecord => !!book && Number(book.book_id) > 0 && Number(book.grade_id) > 0

/** The book that a link names, else the last one. What a link names is the sharer's, unless the pupil has the same one. */
function pickHomeBook(wanted: string | undefined, history: BookHistoryRecord | null): BookHistoryRecord | undefined {
  const named = DefaultTextbooks.find(book => sameId(book.book_id, wanted))
  if (named) return { ...named, isGuess: sameId(named.book_id, history?.book_id) ? history?.isGuess : true }
  return isUsable(history) ? history : undefined
}

/** Earlier versions and links brought ids as texts. */
const normalizeBook = (book: BookHistoryRecord): BookHistoryRecord =>
  ({ ...book, book_id: Number(book.book_id), grade_id: Number(book.grade_id), term: Number(book.term), stage_id: Number(book.stage_id) || 0, book_img: textbookCover(book) })

const present = (record: object) => Object.entries(record).filter(([, value]) => value !== undefined && value !== null)

function isSameRecord(one: object, other: object | null): boolean {
  if (!other) return false
  const theirs = new Map(present(other))
  const ours = present(one)
  return ours.length === theirs.size && ours.every(([key, value]) => theirs.get(key) === value)
}

/** The pupil's textbook, which the home page chooses for the whole app. */
export function createHomeBook(page: PageSession, parts: HomeBookParts = collaborators) {
  const current = shallowRef<BookHistoryRecord | null>(null)
  /** The written book that this page knows of. */
  let known: BookHistoryRecord | null = null
  let cover: { book: Textbook, listed: Promise<CatalogBook | undefined> } | null = null

  function apply(textbook: BookHistoryRecord, persist = true): void {
    const book = { ...textbook, book_img: textbookCover(textbook) }
    current.value = book
    if (persist) parts.saveBookHistory(book)
    known = parts.readBookHistory()
    useBookStore().select(book)
  }

  /** Takes over the written book, which is written again only where it was written in an older way. */
  function adopt(picked: BookHistoryRecord, history: BookHistoryRecord | null): void {
    const book = normalizeBook(picked)
    apply(book, !isSameRecord(book, history))
  }

  /** What another page has made the current textbook meanwhile; some only write it down. */
  function adoptChoice(before: BookHistoryRecord): boolean {
    const { selected } = useBookStore()
    const history = parts.readBookHistory()
    if (selected && selected.book_id !== before.book_id) apply(selected)
    // The same book, too: a brother has chosen it, while for his sister, who is signed in now, it is a guess.
    else if (isUsable(history) && !isSameRecord(history, known)) adopt(history, history)
    return !sameId(current.value?.book_id, before.book_id)
  }

  async function chooseFirst(wanted?: string): Promise<void> {
    const history = parts.readBookHistory()
    const picked = pickHomeBook(wanted, history)
    if (picked) return adopt(picked, history)
    const config = await parts.loadAppConfig().catch(() => parts.knownConfig() ?? {} as AppConfig)
    if (!page.visible || current.value) return
    const usual = DefaultTextbooks.find(book => sameId(book.term, config.term) && sameId(book.grade_id, config.grade)) ?? DefaultTextbooks[0]!
    apply(normalizeBook(pickHomeBook(wanted, parts.readBookHistory()) ?? { ...usual, isGuess: true }))
  }

  /** Covers change with each edition. Tells what the catalog knows of the book, which is asked once for each. */
  function refreshCover(): Promise<CatalogBook | undefined> {
    const book = current.value
    if (!book || !page.visible) return Promise.resolve(undefined)
    if (cover?.book === book) return cover.listed
    const run = { book, listed: parts.queryBook(book.book_id) }
    cover = run
    run.listed = run.listed.then((listed) => {
      const latest = listed?.cover || undefined
      if (listed && page.visible && cover === run && current.value === book && latest !== book.cover) {
        apply({ ...book, cover: latest })
        run.book = current.value!
      }
      return listed
    }, () => {
      if (cover === run) cover = null
      return undefined
    })
    return run.listed
  }

  return {
    current,
    apply,
    refreshCover,
    forgetCover: () => { cover = null },
    /** True when another book has taken the place of the current one. */
    async choose(wanted?: string): Promise<boolean> {
      if (current.value) return adoptChoice(current.value)
      await chooseFirst(wanted)
      return false
    },
  }
}
