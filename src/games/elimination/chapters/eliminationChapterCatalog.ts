/*
 * Builds the page model on which a pupil picks a lesson for the elimination game. A shared lesson
 * road loads and lays out the stations; this code adds the textbook id, the place to scroll to,
 * the share card and the way into the game. Opening a lesson stores its id per book, and the next
 * new page reads it back to find its place. The book id must be loaded before the page is shown,
 * as the road's requests and the storage key depend on it.
 */
import { shallowRef } from 'vue'
import { withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import type { ShareDetail } from '@/core/share/answers'
import { wordChapterApi } from '@/literacy/chapters'
import type { ChapterPathItem } from '../../shared/path/chapterPath'
import { createLessonRoad, LESSON_KEPT, ROAD_START, type RoadSources } from '../../shared/path/lessonRoad'
import { eliminationSharePicture } from '../eliminationApi'
import type { Id } from '../answers'

interface Parts extends Omit<RoadSources, 'chapters'> {
  api?: Pick<typeof wordChapterApi, 'chapters' | 'completed' | 'shareInfo'>
}

const lastKey = (bookId: Id) => `xxlword_list_index_${bookId}`

/** The lessons of a textbook on the road on which the elimination game is chosen. */
export function createEliminationChapterCatalog({ api = wordChapterApi, ...sources }: Parts = {}) {
  const road = createLessonRoad({
    ...sources,
    chapters: api,
    // `state` is taken from the road only further down, so this may run only after
    // createLessonRoad has returned.
    lack: () => state.bookId ? '' : '缺少课本信息',
    completed: bookId => api.completed(bookId),
    /** At the lesson that was opened last, as long as the book still has it. Who comes back from a game finds the road where it was. */
    place(sections) {
      // Once laid out, the road keeps its target, even though opening a lesson has stored a newer
      // one.
      if (state.layout) return state.scrollTarget
      const id = storage.getCache<{ catalog_id?: Id }>(lastKey(state.bookId))?.catalog_id
      // Chapters are passed over, since the stored id is a lesson's. Both ids are compared as text
      // because either may be a number or a string.
      const isThere = sections.some(({ list }) => list.some(station => !station.isChapter && String(station.id) === String(id)))
      return isThere ? `#catalog_${id}` : ROAD_START
    },
  })
  const { state, session, life } = road
  const shared = shallowRef<ShareDetail>({})

  async function loadShare(): Promise<void> {
    const view = session.capture()
    // A failed request leaves the card as it was and can't make show() fail. An answer that
    // arrives after its session view has ended is dropped.
    const share = await api.shareInfo().catch(() => null)
    if (share && session.valid(view)) shared.value = share
  }

  // The road's own life comes first, so that the show and forget below replace its versions and
  // call them in turn.
  return withSession(session, {
    ...life,
    state,
    sections: road.sections,

    load(query: Record<string, string>): void {
      // A missing or unreadable id becomes 0, which the road reports as lacking: "12" gives 12,
      // "abc" gives 0.
      state.bookId = Number(query.book_id) || 0
    },

    async show(): Promise<void> {
      await Promise.all([life.show(), loadShare()])
    },

    fallback: '请求失败',

    forget(): void {
      life.forget()
      shared.value = {}
    },

    open({ id, isChapter, parentChapterIndex }: ChapterPathItem): void {
      if (!session.visible || isChapter) return
      // Stored before leaving, so that a page opened later can scroll to this lesson.
      storage.setMark(lastKey(state.bookId), { catalog_id: id }, LESSON_KEPT)
      void navigate('navigateTo', { url: '/pkgLiteracy/pages/wordXxl/index', params: { catalog_id: id, chapter: parentChapterIndex } })
    },

    // Title and picture fall back separately, so the card is complete even before the share
    // details have come.
    share: () => ({
      title: shared.value.content || '一个记汉字的PK战场，邀请你来挑战!(无需下载)',
      path: '/pkgLiteracy/pages/wordXxlChapterList/index',
      params: { book_id: state.bookId },
      imageUrl: shared.value.image_url || eliminationSharePicture,
    }),
  }) satisfies PageModel & Record<string, unknown>
}
