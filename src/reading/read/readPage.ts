/*
 * Sets up the shared practice page for reading aloud and adds the ways to the ranking and to
 * reciting. All of them work on the state of the one practice that usePracticePage creates.
 */
import { goBack, navigate } from '@/core/router/router'
import { pageStack } from '@/platform/pages'
import { readService } from '@/study/lessons'
import { STORE_READING } from '@/study/outbox/paths'
import { memberOf } from '../practice/context'
import { ReadingPractice } from '../practice/practice'
import { usePracticePage } from '../practice/usePracticePage'

const CLASS_RANK = 'pkgHomework/pages/classRank/index'

/** The page on which a pupil reads a text aloud. */
export function useReadPage() {
  const page = usePracticePage({
    mode: 'read',
    route: '/pkgReading/pages/newRead/index',
    noticeDuration: 2000,
    create: options => new ReadingPractice({ ...options, service: readService, storePath: STORE_READING, planTask: 'poem-read' }),
  })
  const { practice } = page
  const { state } = practice

  return {
    ...page,

    prepare: () => practice.prepare(),

    async openRank(): Promise<void> {
      // Homework leads to the ranking of the class, any other text to the one of its article. If
      // the page just below this one is already the class ranking, going back reaches it without
      // stacking a second copy.
      const { homeworkId, id, group } = state
      const { article } = practice
      const { status } = homeworkId
        ? pageStack.value.at(-2)?.route === CLASS_RANK ? await goBack() : await navigate('navigateTo', { url: `/${CLASS_RANK}`, params: { homework_id: homeworkId, memberid: memberOf(state) } })
        : await navigate('navigateTo', { url: '/pkgReading/pages/rank/index', params: { id, article_id: article?.id, group, chapter_name: article?.title, levelIndex: state.level, from: 'newRead' } })
      // A way that failed leaves the pupil here, so the practice is reset only once the page has
      // really changed.
      if (status === 'success') practice.reset()
    },
    openRecite(): void {
      state.memory = false
      void navigate('navigateTo', { url: '/pkgReading/pages/recite/index', params: { id: state.id, group: state.group } })
    },
  }
}
