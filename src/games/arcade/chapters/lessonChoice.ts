import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { readBookHistory } from '@/core/books/history'
import { isPositiveId } from '@/core/books/textbook'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { tryToKeep } from '@/core/storage/tryToKeep'
import { wordBookSource, wordChapterApi } from '@/literacy/chapters'
import type { WordUnit } from '@/literacy/chapters/wordChapterClient'
import { buildChapterPathSections, type ChapterPathItem, type ChapterPathSection } from '../../shared/path/chapterPath'
import { gameByKey, type LessonGameKey } from '../lessonGames'
import { gamePage } from '../pages'
import { gameReportApi } from '../reports/gameReportApi'

interface Parts {
  user?(): { userid: number | string } | null
  chapters?: Pick<typeof wordChapterApi, 'chapters'>
  books?: Pick<typeof wordBookSource, 'book'>
  reports?: Pick<typeof gameReportApi, 'completed'>
}

const START = '#bottom-path-section'
const THREE_DAYS = 259_200_000

function playableChapters(chapters: readonly WordUnit[], leastPhrases: number): WordUnit[] {
  if (!leastPhrases) return [...chapters]
  return chapters
    .map(chapter => ({ ...chapter, children: chapter.children?.filter(({ phrases = [] }) => phrases.length >= leastPhrases) }))
    .filter(({ children = [] }) => children.length > 0)
}

/** Where the pupil left off: at the last finished lesson. Who has finished all of them, or none, needs no such place. */
function placeToGoOn(sections: readonly ChapterPathSection[]): string {
  // The road begins at its lower end.
  const lessons = sections.flatMap(({ list }) => list).filter(({ isChapter }) => !isChapter)
  if (lessons.every(({ complete }) => complete)) return ''
  const last = lessons.find(({ complete }) => complete)
  return last ? `#catalog_${last.id}` : START
}

/** The lessons of a textbook on the road on which an arcade game is begun. */
export function createLessonChoice({ user = currentUser, chapters: source = wordChapterApi, books = wordBookSource, reports = gameReportApi }: Parts = {}) {
  const state = shallowReactive({
    bookId: 0,
    game: '' as LessonGameKey | '',
    loading: false,
    /** Null until they are known. */
    chapters: null as WordUnit[] | null,
    completed: [] as (number | string)[],
    failure: '',
    /** Grows whenever the road is to be brought to its target. */
    layout: 0,
    scrollTarget: '',
  })
  const session = new PageSession(user)
  const sections = computed(() => buildChapterPathSections(state.chapters ?? [], state.completed, 'article_id'))

  function bringIntoView(): void {
    const scrollTarget = placeToGoOn(sections.value)
    if (!state.layout || scrollTarget !== state.scrollTarget) Object.assign(state, { scrollTarget, layout: state.layout + 1 })
  }

  async function loadRoad(isWanted: () => boolean): Promise<void> {
    const game = gameByKey(state.game)
    if (!state.bookId || !game) throw new DeadEnd('缺少课本或游戏信息')
    // Without the marks the road can be played all the same.
    const marks = reports.completed(state.bookId, game.gameType).catch(() => null)
    if (state.chapters) {
      const completed = await marks
      if (isWanted() && completed) state.completed = completed
    }
    else {
      const [{ word_chapter = [] }, book, completed] = await Promise.all([source.chapters(state.bookId), books.book(state.bookId), marks])
      if (!isWanted()) return
      Object.assign(state, {
        chapters: playableChapters(word_chapter, game.leastPhrases),
        completed: completed ?? [],
        bookId: isPositiveId(book.book_id) ? Number(book.book_id) : state.bookId,
      })
    }
    if (isWanted()) bringIntoView()
  }

  return withSession(session, {
    state,
    sections,

    load({ book_id = '', game = '' }: Record<string, string>): void {
      // Whoever comes from a task or a report without a textbook finds the lessons of their own.
      Object.assign(state, { bookId: Number(book_id) || Number(readBookHistory()?.book_id) || 0, game: gameByKey(game)?.game ?? '', chapters: null, completed: [] })
    },

    /** The lessons wait on the device when the app has started. */
    prepare(): void {
      if (state.bookId) Promise.all([source.chapters(state.bookId), books.book(state.bookId)]).catch(() => {})
    },

    async show(): Promise<void> {
      if (user()) await loadPage(state, session, loadRoad, '加载失败，请重试')
    },

    hide(): void {
      state.loading = false
    },
    forget: () => void (state.completed = []),

    open({ id, isChapter, article_id }: ChapterPathItem): void {
      const { game, bookId } = state
      const needsCatalog = game === 'wordTowerDefense'
      if (!session.visible || isChapter || !game || !(article_id || needsCatalog)) return
      tryToKeep(storage, `${game}_${bookId}_${id}`, { catalog_id: id }, THREE_DAYS)
      void navigate('navigateTo', { url: gamePage(game), params: { ...needsCatalog && { catalog_id: id }, article_id, book_id: bookId, from: `${game}_chapterSelect` } })
    },

    share: () => ({
      title: '快来选课闯关，一起挑战吧！',
      path: gamePage('chapterSelect'),
      params: { game: state.game, book_id: state.bookId, from: `${state.game}_chapterSelect` },
    }),
  }) satisfies PageModel & Record<string, unknown>
}
