import { shallowRef } from 'vue'
import { ensureBootstrap } from '@/core/app/bootstrap'
import { goBack, navigate } from '@/core/router/router'
import { useMembershipStore, useSessionStore } from '@/core/session/stores'
import { pageStack } from '@/platform/pages'
import { ReadingPractice, usePracticeTools } from '../practice'
import { planCompletion, readService } from '../services'

const CLASS_RANK = 'pkgHomework/pages/classRank/index'

/** The page on which a pupil reads a text aloud. */
export function createReadPage() {
  const failure = shallowRef('')
  let isReady = false

  const { notice, options } = usePracticeTools({
    mode: 'read',
    page: '/pkgReading/pages/newRead/index',
    isShown: () => practice.state.visible,
    noticeDuration: 2000,
  })
  const practice: ReadingPractice = new ReadingPractice({
    ...options,
    service: readService,
    user: () => isReady ? useMembershipStore().effectiveUser : null,
    vacationV2: (recordId, articleId, score) => planCompletion.completeV2('poem-read', recordId, articleId, score),
  })
  const { state } = practice

  async function openRank(): Promise<void> {
    const { homeworkId, id, group } = state
    const { article } = practice
    const { status } = homeworkId
      ? pageStack.value.at(-2)?.route === CLASS_RANK ? await goBack() : await navigate('navigateTo', { url: `/${CLASS_RANK}`, params: { homework_id: homeworkId } })
      : await navigate('navigateTo', { url: '/pkgReading/pages/rank/index', params: { id, article_id: article?.id, group, chapter_name: article?.title, from: 'newRead' } })
    if (status === 'success') practice.reset()
  }

  const page = {
    practice,
    failure,
    notice: notice.text,

    load(query: Record<string, string>): void {
      practice.load(query)
      // With a session the text needn't wait for the start of the app.
      if (useSessionStore().userInfo) void practice.prepare()
    },
    show(): Promise<void> {
      failure.value = ''
      isReady = true
      return practice.show()
    },
    hide(): void {
      notice.clear()
      practice.hide()
    },
    dispose: () => practice.dispose(),
    async identityChanged(): Promise<void> {
      if (!isReady) return
      practice.identityChanged()
      if (state.visible) await practice.show()
    },

    fail(): void {
      failure.value = '加载失败，请重试'
    },
    async retry(): Promise<void> {
      if (!failure.value) return practice.show()
      failure.value = ''
      try {
        await ensureBootstrap()
        await page.show()
      }
      catch {
        page.fail()
      }
    },

    openRank,
    submit(): Promise<void> {
      state.modal = ''
      return practice.createReport()
    },
    readAgain(): void {
      state.modal = ''
      practice.reset()
    },
    openRecite(): void {
      state.memory = false
      void navigate('navigateTo', { url: '/pkgReading/pages/recite/index', params: { id: state.id, group: state.group } })
    },
    openPrompt(slice: boolean): void {
      Object.assign(state, { memory: true, slice })
    },
  }
  return page
}
