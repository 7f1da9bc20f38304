/*
 * Holds the chapters of one book and the list of books to switch to. The route parameters are kept
 * by loading, and the first fetch turns them into a book, with the default book where none was
 * named. Both fetches go through one runner that shares the state, and the computed lists follow
 * from what their answers put there.
 */
import { computed, reactive } from 'vue'
import { textbookCatalog } from '@/core/books'
import { currentBookId } from '@/core/books/currentBook'
import type { TextbookStage } from '@/core/books/answers'
import type { PageModel } from '@/core/page/usePage'
import { type DocumentApi, documentApi } from '../documentApi'
import type { DocumentBook, DocumentChapterGroup } from '../answers'
import { DOC_IMAGES } from '../images'
import { createRequestRunner, loadedOnce } from '../requestRunner'

const PRIMARY_SCHOOL = 1
const EVERY_LESSON = 1
/**
 * Takes off a bracket that holds nothing but four or more digits: "课文（2024）" becomes "课文", while
 * "课文（2024版）" stays whole.
 */
const YEAR = /[（(]\d{4,}[)）]/g

const named = (group: DocumentChapterGroup) => ({
  ...group,
  children: (group.children ?? []).map(chapter => ({ ...chapter, nameText: chapter.name.replace(YEAR, '') })),
})

type Group = ReturnType<typeof named>
type Chapter = Group['children'][number]

interface Parts {
  api?: Pick<DocumentApi, 'fetchDocChapters'>
  catalog?: { query(): Promise<TextbookStage[]> }
  defaultBook?(): Promise<number>
}

/** The units and lessons of a book for which there are documents. */
export function createDocChapters({ api = documentApi, catalog = textbookCatalog, defaultBook = currentBookId }: Parts = {}) {
  const state = reactive({
    book: { book_id: 0 } as DocumentBook,
    groups: [] as Group[],
    stages: [] as TextbookStage[],
    modal: false,
    ready: false,
    type: 0,
    failure: '',
  })
  const runner = createRequestRunner(state)
  let asked = 0

  // A book with a missing or zero stage counts as primary school. The list is empty until the
  // stages are loaded.
  const books = computed(() => state.stages.find(({ stage_id }) => Number(stage_id) === (state.book.stage_id || PRIMARY_SCHOOL))?.books ?? [])
  // Groups without chapters drop out. Except with type 1, a group keeps just its last chapter: of
  // five, the fifth.
  const displayed = computed(() => state.groups.filter(({ children }) => children.length)
    .map(group => state.type === EVERY_LESSON ? group : { ...group, children: group.children.slice(-1) }))

  // An id of 0 stands for no choice and leads to the default book. Book and groups are replaced
  // together, so they belong to one answer.
  const select = (bookId: number) => runner.run(async () => api.fetchDocChapters(bookId || await defaultBook()), ({ data }) => {
    state.book = data.book
    state.groups = (data.chapter ?? []).map(named)
    state.ready = true
    state.modal = false
  }, { force: true })

  const loadStages = () => runner.run(() => catalog.query(), (stages) => { state.stages = stages })

  async function begin(): Promise<void> {
    if (!state.ready && !runner.busy) await select(asked)
  }

  return {
    ...loadedOnce(runner, begin),
    state,
    runner,
    books,
    displayed,
    select,
    loadStages,

    load({ book_id, type }: Record<string, string>): void {
      state.type = Number(type) || 0
      asked = Number(book_id) || 0
    },

    async toggle(): Promise<void> {
      // Stages are fetched at an opening while there are none, so an opening after a failed fetch
      // asks again.
      state.modal = !state.modal
      if (state.modal && !state.stages.length) await loadStages()
    },

    /** Whether a chapter says that something can be downloaded. */
    isOffered: ({ state: offer, catalog }: Chapter): boolean =>
      state.book.stage_id !== PRIMARY_SCHOOL && (offer !== 'disable' || catalog === 'unit'),

    share: () => ({
      title: 'Voxbell - 免费小初高语文听、学、读、背、练',
      path: '/pkgDoc/pages/chapters/index',
      params: { book_id: state.book.book_id },
      imageUrl: DOC_IMAGES.share,
    }),
  } satisfies PageModel & Record<string, unknown>
}
