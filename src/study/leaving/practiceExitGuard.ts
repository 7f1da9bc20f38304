import { inject, onScopeDispose, watch } from 'vue'
import { useBackHandler } from '@/core/page/useBackHandler'
import { goBack } from '@/core/router/router'
import { showModal } from '@/platform/dialogs'
import { pageKey } from '@/platform/usePage'

interface Guarded {
  /** A game is being played, or work stands on the page, that the pupil would lose. */
  enabled(): boolean
  /** The page is shown, and nothing else on it asks the pupil something. */
  active(): boolean
  /** A page that is opened above this one costs as much as leaving it, and is asked about, too. */
  endsWhenCovered?(): boolean
  /** The system's own back press is caught, too, unless this says otherwise. */
  nativeBackEnabled?(): boolean
  /** The question comes up: the game stands still. */
  intercept?(): void
  /** The pupil stays. */
  continue?(): void
  /** The pupil quits; without it the page is left. */
  exit?(): unknown
}

/** So many seconds nobody wants to read aloud once more because a finger slipped. */
export const isLongReading = (seconds: number): boolean => seconds >= 10

/** Whatever else lies over the page takes a back press first. */
const PRIORITY = -1
const nothing = () => {}

/** Asks before a game or a practice is left. For use while its view is being set up. */
export function usePracticeExitGuard({ enabled, active, endsWhenCovered, nativeBackEnabled = () => true, intercept = nothing, continue: goOn = nothing, exit = () => goBack() }: Guarded) {
  const isOn = () => enabled() && active()
  let question: AbortController | null = null

  /** The game that is asked about is hidden or over: the question goes with it, and nothing stands still any more. */
  function takeBack(): void {
    question?.abort()
    if (question) goOn()
    question = null
  }

  async function ask(quit: () => unknown = exit, quitText = '退出练习'): Promise<void> {
    if (question) return
    const mine = question = new AbortController()
    intercept()
    const { cancel } = await showModal({ content: '学习贵在坚持，别轻易放弃，继续练习吧！', cancelText: quitText, confirmText: '继续学习', signal: mine.signal })
    if (mine !== question) return
    question = null
    // Another back press closes the question without an answer: only who chooses to quit leaves.
    if (cancel) quit()
    else goOn()
  }

  /** False when there is nothing to lose: whoever wanted to leave then goes on. */
  function requestLeave(quit?: () => unknown, quitText?: string): boolean {
    if (!isOn()) return false
    void ask(quit, quitText)
    return true
  }

  const page = inject(pageKey, null)
  if (page) page.guard = { holdsWork: enabled, asksFirst: requestLeave, endsWhenCovered }
  watch(isOn, takeBack, { flush: 'sync' })
  useBackHandler(() => isOn() && nativeBackEnabled(), () => void ask(), () => PRIORITY)
  onScopeDispose(takeBack)

  /** For the page's own back button, and for whatever else ends a game. */
  return { requestLeave }
}

export type PracticeExitGuard = ReturnType<typeof usePracticeExitGuard>
