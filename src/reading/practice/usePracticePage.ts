import { shallowRef } from 'vue'
import { beginAgain } from '@/core/page/usePage'
import { useMembershipStore } from '@/core/session/stores'
import { usePageShare } from '@/core/share/usePageShare'
import type { PracticeMode } from './modes'
import type { PracticeOptions } from './options'
import type { ReadingPractice } from './practice'
import { useAssessmentOverlay } from './useAssessmentOverlay'
import { usePracticeTools } from './usePracticeTools'

type Options = ReturnType<typeof usePracticeTools>['options'] & Pick<PracticeOptions, 'user'>

interface PageTraits<Practice> {
  mode: PracticeMode
  /** Its route, as the error log names it. */
  route: string
  /** How long the notice of a weak network stays. */
  noticeDuration: number
  create(options: Options): Practice
}

/** The model of a page on which a text is practised. For use while a page is being set up. */
export function usePracticePage<Practice extends ReadingPractice>({ mode, route, noticeDuration, create }: PageTraits<Practice>) {
  const failure = shallowRef('')
  let isReady = false

  const { notice, options } = usePracticeTools({ mode, page: route, noticeDuration, isShown: () => practice.state.visible })
  const practice: Practice = create({ ...options, user: () => isReady ? useMembershipStore().effectiveUser : null })
  const { state } = practice
  // That the text is loading, the page itself says in its place.
  useAssessmentOverlay({ get visible() { return state.visible }, get phase() { return state.phase }, loading: false }, mode)
  usePageShare(() => practice.share())

  const page = {
    practice,
    /** Why the page couldn't begin. */
    failure,
    notice: notice.text,

    load(query: Record<string, string>): void {
      practice.load(query)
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
      return beginAgain(page)
    },

    /** Tells more about texts, or paragraphs, that are to be known by heart. */
    openPrompt(slice: boolean): void {
      Object.assign(state, { memory: true, slice })
    },
  }
  return page
}

export type PracticePage = ReturnType<typeof usePracticePage<ReadingPractice>>
