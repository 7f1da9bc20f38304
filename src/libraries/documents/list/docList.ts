/*
 * Keeps a paged list of documents under a row of tags, for one chapter or one zone. load takes the
 * ids, begin settles the book and its tags, and more then fetches the first page and appends the
 * later ones. select empties the list and starts again at page 1 under another tag. Requests go
 * through one runner, and lastPage moves on only when a page has come, so a failed page is asked
 * for again.
 */
import { reactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { currentBookId } from '@/core/books/currentBook'
import type { PageModel } from '@/core/page/usePage'
import { type CatalogsQuery, type DocumentApi, documentApi } from '../documentApi'
import type { DocumentBook, DocumentItem, DocumentTag } from '../answers'
import { appendImageProcess, webpSuffix } from '../images'
import { createRequestRunner, loadedOnce } from '../requestRunner'

const PAGE = 10
/**
 * Placed before the server's tags, so index 0 means all documents and the server's first tag has
 * index 1.
 */
const ALL: DocumentTag = { tag_id: 0, name: '全部' }

/**
 * Lowers file_type, as typeIcon compares with small letters: 'PDF' becomes 'pdf'. Without previews
 * the image stays an empty string, with no suffix added.
 */
function normalized({ previews = [], file_type, ...document }: DocumentItem) {
  return {
    ...document,
    previews,
    file_type: (file_type ?? '').toLowerCase(),
    preview_image: appendImageProcess(previews[0] ?? '', `?x-oss-process=image/resize,w_560,h_720,g_center${webpSuffix()}`),
  }
}

type ListedDocument = ReturnType<typeof normalized>

interface Parts {
  api?: Pick<DocumentApi, 'fetchDocCatalogs' | 'fetchDocuments'>
  defaultBook?(): Promise<number>
}

/** The documents of one chapter, or of one zone such as the final review. */
export function createDocList({ api = documentApi, defaultBook = currentBookId }: Parts = {}) {
  const state = reactive({
    book: { book_id: 0 } as DocumentBook,
    tags: [] as DocumentTag[],
    documents: [] as ListedDocument[],
    selected: 0,
    /** The first page of the chosen tag has come. */
    ready: false,
    total: 0,
    /** Changes whenever the list has to begin at its top again. */
    scrollTop: 0,
    /** What is listed is known. */
    catalog: false,
    failure: '',
  })
  const runner = createRequestRunner(state)
  let bookId = 0
  let chapterId = 0
  let zoneId = 0
  let lastPage = 0
  let isEnded = false

  // A chapter takes precedence: chapter 7 with zone 9 asks for action 'chapter' and tag_id 9, zone
  // 9 alone for action 'zone' and an empty chapter_id.
  function catalogsQuery(): CatalogsQuery {
    if (!bookId) return {}
    if (chapterId) return { chapter_id: chapterId, action: 'chapter', book_id: bookId, tag_id: zoneId || '' }
    return zoneId ? { chapter_id: '', action: 'zone', book_id: bookId, tag_id: zoneId } : {}
  }

  // Two kinds of tag meet here: tag_id is the one chosen in the row, column_id the zone that load
  // read from the query's tag_id.
  function documentsQuery(page: number) {
    const { stage_id, subject_id, book_id, book_version_id, pv_grade_id, pv_term } = state.book
    const asked = { stage_id, subject_id, tag_id: state.tags[state.selected]?.tag_id ?? 0, page, count: PAGE, is_contain_ear_audio: 0 }
    return chapterId
      ? { ...asked, book_id, chapter_id: chapterId }
      : { ...asked, book_version_id, column_id: zoneId, grade_id: pv_grade_id, term: pv_term }
  }

  async function more(force = false): Promise<void> {
    if (!state.catalog || !bookId || !(chapterId || zoneId)) return
    // An empty page or a reached total ends the list. Before the first page ready is false,
    // otherwise 0 of 0 documents would already count as complete.
    if (!force && state.ready && (isEnded || state.documents.length >= state.total)) return
    const page = lastPage + 1
    // The flag tests chapterId just as documentsQuery does, which keeps endpoint and fields in
    // step.
    await runner.run(() => api.fetchDocuments(!chapterId, documentsQuery(page)), ({ data }) => {
      const rows = (data.documents ?? []).map(normalized)
      state.documents = page === 1 ? rows : [...state.documents, ...rows]
      state.total = data.total
      lastPage = page
      isEnded = !rows.length
      state.ready = true
    }, { force, isQuiet: state.ready })
  }

  async function begin(): Promise<void> {
    if (state.ready || runner.busy) return
    // When only the documents failed, the catalog is still there and is not fetched a second time.
    const isKnown = state.catalog || await runner.run(async () => {
      bookId ||= await defaultBook()
      return api.fetchDocCatalogs(catalogsQuery())
    }, ({ data: { book, tagList = [] } }) => {
      // Thrown before the state is touched, so catalog stays false and more asks for nothing.
      if (!book?.book_id || !book.stage_id || !book.subject_id) throw new DeadEnd('教材信息不完整，请重新选择教材')
      Object.assign(state, { book, tags: [ALL, ...tagList], catalog: true })
    })
    if (isKnown) await more()
  }

  return {
    ...loadedOnce(runner, begin),
    state,
    runner,
    more,

    load({ book_id, chapter_id, tag_id }: Record<string, string>): void {
      // Missing or non-numeric values turn into 0, which the checks above read as unknown.
      bookId = Number(book_id) || 0
      chapterId = Number(chapter_id) || 0
      zoneId = Number(tag_id) || 0
    },

    async select(index: number): Promise<void> {
      if (!state.tags[index] || index === state.selected) return
      lastPage = 0
      isEnded = false
      // The documents of another tag would be wrong ones under this, whether its own come or not.
      Object.assign(state, { selected: index, scrollTop: 1 - state.scrollTop, documents: [], total: 0, ready: false })
      // Forced, because a request for the previous tag may still be running and its answer no
      // longer fits.
      await more(true)
    },

    share() {
      // Names default to empty strings, so a missing one leaves no 'undefined' in the title. When
      // a zone is known, title and params name it and leave the chapter out.
      const { book_id, version_name = '', book_name = '', subject_name = '', tag_name = '', chapter_name = '' } = state.book
      const about = zoneId ? `${tag_name}测试卷` : `${chapter_name}同步练习知识点`
      return {
        title: `${version_name}${book_name}${subject_name}${about}-Voxbell`,
        path: '/pkgDoc/pages/docList/index',
        params: zoneId ? { book_id, tag_id: zoneId } : { book_id, chapter_id: chapterId },
      }
    },
  } satisfies PageModel & Record<string, unknown>
}
