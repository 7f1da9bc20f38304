/*
 * Holds what the textbook picker shows. open selects the stage and fetches the catalogue if there
 * is none yet; tabs and books are computed from that state, the hidden stage and the selected
 * book. choose turns a book of the catalogue into the record that is handed out.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { textbookCatalog } from '@/core/books'
import { sameId, type Textbook, textbookCover } from '@/core/books/textbook'
import type { CatalogBook, TextbookStage } from '@/core/books/answers'

const NEW = '【新】'
const PRIMARY_SCHOOL = 1

/**
 * Ids are made numbers on arrival, as tabs and books compare them with ===.
 */
type Stage = TextbookStage & { stage_id: number }

export const nameOf = (book: CatalogBook): string => book.book || book.book_name || ''

/** What is shown of a book. The mark of a new edition becomes a tag. */
export const tileOf = (book: CatalogBook, selected?: Textbook | null) => ({
  book,
  name: nameOf(book).replaceAll(NEW, ''),
  isNew: nameOf(book).includes(NEW),
  cover: textbookCover(book),
  selected: sameId(book.book_id, selected?.book_id),
})

export function useTextbookPicker(selected: () => Textbook | null | undefined, hiddenStage: () => number | undefined, catalog = textbookCatalog) {
  const state = reactive({ stageId: PRIMARY_SCHOOL, stages: [] as Stage[], loading: false, failed: false })
  let alive = true
  onScopeDispose(() => { alive = false })

  const tabs = computed(() => state.stages.filter(stage => stage.stage_id !== hiddenStage()))
  const books = computed(() => state.stages.find(stage => stage.stage_id === state.stageId)?.books.map(book => tileOf(book, selected())) ?? [])

  async function open(): Promise<void> {
    // No selected book, or one without a usable stage, leads to primary school.
    const stageId = Number(selected()?.stage_id) || PRIMARY_SCHOOL
    state.stageId = stageId === hiddenStage() ? PRIMARY_SCHOOL : stageId
    // The stage above is set on every opening, the list fetched only while it is empty. After a
    // failure it still is, so calling open again is the retry.
    if (state.stages.length || state.loading) return
    state.loading = true
    try {
      const stages = await catalog.query()
      // The scope may have ended during the request; then the answer is dropped.
      if (!alive) return
      state.stages = stages.map(stage => ({ ...stage, stage_id: Number(stage.stage_id) }))
      // Cleared only by a success, so during a retry failed and loading are both true.
      state.failed = false
    }
    catch {
      state.failed = true
    }
    finally {
      state.loading = false
    }
  }

  function choose(book: CatalogBook): Textbook {
    return {
      book_id: Number(book.book_id),
      grade_id: Number(book.grade_id),
      term: Number(book.term),
      stage_id: state.stageId,
      stage: book.stage,
      book_name: nameOf(book),
      pvw_grade_id: book.pvw_grade_id,
      cover: book.cover,
      book_img: textbookCover(book),
    }
  }

  return { state, tabs, books, open, choose }
}
