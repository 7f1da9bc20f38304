/*
 * Keeps the state of the textbook shelf: the stages with their books, the chosen stage and the
 * book last opened. load() picks the stage from the query, show() reads the history and fetches
 * the catalog until it has once arrived, and selectBook() saves a book and opens it. Stage ids are
 * numbers throughout, as they are compared strictly.
 */
import { computed, reactive } from 'vue'
import { nameOf } from '@/components/textbooks/textbookPicker'
import { textbookCatalog } from '@/core/books'
import { type BookHistoryRecord, readBookHistory, saveBookHistory } from '@/core/books/history'
import { bookCoverUrl, type Textbook } from '@/core/books/textbook'
import type { CatalogBook } from '@/core/books/answers'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'

interface ShelfStage { stage_id: number, stage: string, books: CatalogBook[] }

const PRIMARY = 1
const SENIOR = 3
/**
 * Shown until the catalog arrives; the place in the list gives the ids 1 to 3.
 */
const emptyStages = (): ShelfStage[] => ['小学', '初中', '高中'].map((stage, index) => ({ stage_id: index + 1, stage, books: [] }))
const isStage = (id: number) => [1, 2, 3].includes(id)

/** All textbooks, stage by stage. A chosen one opens and becomes the current textbook. */
export function createBookShelf(catalog: Pick<typeof textbookCatalog, 'query'> = textbookCatalog) {
  const state = reactive({ stages: emptyStages(), stageId: PRIMARY, current: null as BookHistoryRecord | null, loading: false, loaded: false, failure: '' })
  const session = new PageSession()
  // Not part of the reactive state, as it just holds back a second tap.
  let isChoosing = false

  const fetchBooks = () => loadPage(state, session, async (isWanted) => {
    const stages = await catalog.query()
    // An answer no longer wanted leaves loaded false, so the next showing asks again.
    if (!isWanted()) return
    // Set before the length is looked at: an empty catalog keeps the built-in stages and isn't
    // asked for again.
    state.loaded = true
    // A stage_id of '3' becomes 3, or the strict comparison in books would find no stage.
    if (stages.length) state.stages = stages.map(stage => ({ ...stage, stage_id: Number(stage.stage_id), books: stage.books.map(book => ({ ...book, cover: bookCoverUrl(book.book_id) })) }))
  }, '教材列表加载失败，请检查网络后重试')

  /** The catalog names the stage only once for all its books. */
  const recordOf = (book: CatalogBook): Textbook => ({
    book_id: book.book_id,
    term: Number(book.term),
    grade_id: Number(book.grade_id),
    stage_id: state.stageId,
    stage: book.stage,
    book_name: nameOf(book),
    book_img: bookCoverUrl(book.book_id),
  })

  // Senior books go to the home page without a book_id; the saved history is what names them.
  const open = ({ stage_id, book_id }: Textbook) => stage_id === SENIOR
    ? navigate('switchTab', { url: '/pages/index/index' })
    : navigate('navigateTo', { url: '/pkgReading/pages/textbook_reading/index', params: { book_id } })

  return withSession(session, {
    state,
    books: computed(() => state.stages.find(({ stage_id }) => stage_id === state.stageId)?.books ?? []),
    load({ stage_id = '1' }: Record<string, string>) {
      const id = Number.parseInt(stage_id, 10)
      // '3' gives the senior stage; 'x' becomes NaN and '7' is out of range, so both give the
      // primary one.
      state.stageId = isStage(id) ? id : PRIMARY
    },
    show() {
      // Read even when the catalog is there, since another book may have been opened meanwhile.
      state.current = readBookHistory()
      return state.loaded ? undefined : fetchBooks()
    },
    selectStage(id: number) {
      if (session.visible && isStage(id)) state.stageId = id
    },
    async selectBook(book: CatalogBook) {
      if (!session.visible || isChoosing) return
      isChoosing = true
      const record = recordOf(book)
      // Saved before the navigation, so the page that opens already finds this book as the current
      // one.
      saveBookHistory(record)
      await open(record)
      isChoosing = false
    },
    share: () => ({ title: '【无需下载】高清语文电子课本在线阅读丨点读丨跟读 - Voxbell', path: '/pkgReading/pages/books/index' }),
  })
}
