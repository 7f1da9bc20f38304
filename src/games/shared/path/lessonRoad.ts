import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { isPositiveId } from '@/core/books/textbook'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { wordBookSource, wordChapterApi } from '@/literacy/chapters'
import type { WordUnit } from '@/literacy/chapters/answers'
import { buildChapterPathSections, type ChapterPathSection } from './chapterPath'

type Id = number | string

export interface RoadSources {
  user?(): Pick<UserRecord, 'userid'> | null
  chapters?: Pick<typeof wordChapterApi, 'chapters'>
  books?: Pick<typeof wordBookSource, 'book'>
}

interface RoadParts extends RoadSources {
  /** Why there can be no road; empty when there can be one. */
  lack(): string
  /** The finished lessons; null when they aren't known and the road can do without them. */
  completed(bookId: number): Promise<Id[] | null>
  /** What the finished lessons are named by. */
  idField?: 'id' | 'article_id'
  playable?(chapters: WordUnit[]): WordUnit[]
  /** Where the pupil goes on; asked after the lessons have come, and after every game. */
  place(sections: readonly ChapterPathSection[]): string
  fallback?: string
}

export const ROAD_START = '#bottom-path-section'
/** So long a device remembers which lesson was opened. */
export const LESSON_KEPT = 259_200_000

/** The lessons of a textbook along the road on which a game is chosen, with marks on those that were played. */
export function createLessonRoad({ user = currentUser, chapters: source = wordChapterApi, books = wordBookSource, lack, completed: marks, idField, playable = chapters => chapters, place, fallback }: RoadParts) {
  const state = shallowReactive({
    bookId: 0,
    loading: false,
    /** Null until they are known. */
    chapters: null as WordUnit[] | null,
    completed: [] as Id[],
    failure: '',
    /** Grows whenever the road is to be brought to its target. */
    layout: 0,
    scrollTarget: '',
  })
  const session = new PageSession(user)
  const sections = computed(() => buildChapterPathSections(state.chapters ?? [], state.completed, idField))

  async function load(isWanted: () => boolean): Promise<void> {
    const { bookId } = state
    if (lack()) throw new DeadEnd(lack())
    if (state.chapters) {
      const completed = await marks(bookId).catch(() => null)
      if (!isWanted()) return
      if (completed) state.completed = completed
    }
    else {
      const [{ word_chapter = [] }, { book_id }, completed] = await Promise.all([source.chapters(bookId), books.book(bookId), marks(bookId)])
      if (!isWanted()) return
      Object.assign(state, { chapters: playable(word_chapter), completed: completed ?? [], bookId: isPositiveId(book_id) ? Number(book_id) : bookId })
    }
    const scrollTarget = place(sections.value)
    if (!state.layout || scrollTarget !== state.scrollTarget) Object.assign(state, { scrollTarget, layout: state.layout + 1 })
  }

  return {
    state,
    session,
    sections,

    /** For the page's model, with its session. */
    life: {
      /** The lessons wait on the device when the app has started. */
      prepare(): void {
        if (state.bookId) Promise.all([source.chapters(state.bookId), books.book(state.bookId)]).catch(() => {})
      },
      async show(): Promise<void> {
        if (user()) await loadPage(state, session, load, fallback)
      },
      forget(): void {
        state.completed = []
      },
    },
  }
}
