import { analytics, reporter } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { usePageShare } from '@/core/share/usePageShare'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { showToast } from '@/platform/dialogs'
import { refuseTwice } from '@/study/outbox/homeworkHandIn'
import { microphonePermission } from '@/study/permission'
import { readings } from '@/study/readings'
import { type PracticeMode, practiceModes } from './modes'
import { useNetworkNotice } from './networkNotice'
import type { PracticeOptions } from './options'
import { createRecordingPlayer } from './playback'
import type { ReadingPractice } from './practice'
import type { PracticePhase } from './state'

interface PageTraits<Practice> {
  mode: PracticeMode
  /** Its route, as the error log names it. */
  route: string
  /** How long the notice of a weak network stays. */
  noticeDuration: number
  /** Adds what only this page knows. */
  create(options: ReturnType<typeof usePracticeOptions> & Pick<PracticeOptions, 'user' | 'warning'>): Practice
}

/** The model of a page on which a text is practised. For use while a page is being set up. */
export function usePracticePage<Practice extends ReadingPractice>({ mode, route, noticeDuration, create }: PageTraits<Practice>) {
  let isReady = false

  const isShown = () => practice.state.visible
  const notice = useNetworkNotice(practiceModes[mode], isShown, noticeDuration)
  const practice: Practice = create({
    ...usePracticeOptions(mode, route, isShown),
    warning: () => void notice.check(),
    user: () => isReady ? currentUser() : null,
  })
  const { state } = practice
  useOverlay(practice, mode)
  usePageShare(() => practice.share())

  return {
    practice,
    state,
    notice: notice.text,

    load(query: Record<string, string>): void {
      practice.load(query)
    },
    show(): Promise<void> {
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

    /** Tells more about texts, or paragraphs, that are to be known by heart. */
    openPrompt(slice: boolean): void {
      Object.assign(state, { memory: true, slice })
    },
  }
}

export type PracticePage = ReturnType<typeof usePracticePage<ReadingPractice>>

/** What every practice brings along in the same way. */
function usePracticeOptions(mode: PracticeMode, page: string, isShown: () => boolean) {
  const player = createRecordingPlayer((title) => {
    // Reciting, the button alone tells that the recording stopped.
    if (mode === 'read' && isShown()) showToast({ title })
  })

  return {
    mode,
    route: page,
    permission: () => microphonePermission.ensure(),
    readings,
    refuseTwice,
    play: player.play,
    stopAudio: player.stop,
    track: (event, data) => void analytics.report(event, data, { sourcePage: 'current' }),
    report: (error, data) => void reporter.report({ userid: currentUser()?.userid, page, scene: 'soe', error, data }),
  } satisfies Partial<PracticeOptions>
}

/** Covers the page with what the practice is busy with. That the text is loading, the page itself says in its place. */
function useOverlay({ state }: ReadingPractice, mode: PracticeMode): void {
  useLoadingWatch(() => {
    const titles: Partial<Record<PracticePhase, string>> = { preparing: '准备中...', opening: '准备中...', assessing: `正在评测${practiceModes[mode].word}结果`, saving: '正在保存成绩' }
    const title = titles[state.phase] ?? ''
    return { active: state.visible, busy: !!title, title }
  })
}
