import { shallowRef } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import type { WordUnit } from '@/literacy/chapters/answers'
import type { ChapterPathItem, ChapterPathSection } from '../../shared/path/chapterPath'
import { createLessonRoad, LESSON_KEPT, ROAD_START, type RoadSources } from '../../shared/path/lessonRoad'
import { gameByKey, type LessonGameKey } from '../lessonGames'
import { gamePage } from '../pages'
import { gameReportApi } from '../reports/gameReportApi'

interface Parts extends RoadSources {
  reports?: Pick<typeof gameReportApi, 'completed'>
}

function playableChapters(chapters: WordUnit[], leastPhrases: number): WordUnit[] {
  if (!leastPhrases) return chapters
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
  return last ? `#catalog_${last.id}` : ROAD_START
}

/** The lessons of a textbook on the road on which an arcade game is begun. */
export function createLessonChoice({ reports = gameReportApi, ...sources }: Parts = {}) {
  const game = shallowRef<LessonGameKey | ''>('')
  const { state, session, sections, life } = createLessonRoad({
    ...sources,
    lack: () => state.bookId && game.value ? '' : '缺少课本或游戏信息',
    // Without the marks the road can be played all the same.
    completed: bookId => reports.completed(bookId, gameByKey(game.value)!.gameType).catch(() => null),
    idField: 'article_id',
    playable: chapters => playableChapters(chapters, gameByKey(game.value)!.leastPhrases),
    place: placeToGoOn,
    fallback: '加载失败，请重试',
  })

  return withSession(session, {
    ...life,
    state,
    game,
    sections,

    load(query: Record<string, string>): void {
      game.value = gameByKey(query.game ?? '')?.game ?? ''
      // Whoever comes from a task or a report without a textbook finds the lessons of their own.
      Object.assign(state, { bookId: Number(query.book_id) || Number(readBookHistory()?.book_id) || 0, chapters: null, completed: [] })
    },

    open({ id, isChapter, article_id }: ChapterPathItem): void {
      const key = game.value
      const needsCatalog = key === 'wordTowerDefense'
      if (!session.visible || isChapter || !key || !(article_id || needsCatalog)) return
      storage.setMark(`${key}_${state.bookId}_${id}`, { catalog_id: id }, LESSON_KEPT)
      void navigate('navigateTo', { url: gamePage(key), params: { ...needsCatalog && { catalog_id: id }, article_id, book_id: state.bookId, from: `${key}_chapterSelect` } })
    },

    share: () => ({
      title: '快来选课闯关，一起挑战吧！',
      path: gamePage('chapterSelect'),
      params: { game: game.value, book_id: state.bookId, from: `${game.value}_chapterSelect` },
    }),
  }) satisfies PageModel & Record<string, unknown>
}
