import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import { navigate, type NavigationOptions } from '@/core/router/router'
import { showToast } from '@/platform/dialogs'
import type { WaitingPage } from '@/study/outbox/outbox'

/** Takes a finished game to the server and tells where its report is. Called again it goes on where it stopped. */
export type Submit = (page: WaitingPage) => Promise<NavigationOptions>

/**
 * Brings finished games to the server, and their players to the report, which takes the place of the page. The page tells of a
 * game that is `held`. A toast tells what fails otherwise, unless the page itself shows the `reason`.
 */
export function createReportDelivery(session: Pick<PageSession, 'visible'>, texts: { unsent: string, unopened: string }, isOnPage = false) {
  const state = shallowReactive({
    /** A game is on its way. */
    saving: false,
    /** It didn't get there yet, or its report didn't open. */
    failed: false,
    reason: '',
    /** It waits for the network, and arrives by itself. */
    held: false,
  })
  let submit: Submit | null = null
  let report: NavigationOptions | null = null
  let sendNow: (() => void) | null = null

  /** For the next showing, and for the button under a game that didn't arrive. */
  async function goOn(): Promise<void> {
    if (!submit || !session.visible || state.saving) return
    Object.assign(state, { saving: true, failed: false, held: false })
    if (sendNow) return sendNow()

    const mine = submit
    const isCurrent = () => mine === submit
    try {
      report ??= await mine({
        held(retry) {
          if (!isCurrent()) return
          sendNow = retry
          Object.assign(state, { saving: false, failed: true, held: true })
        },
        isPageGone: () => !isCurrent(),
      })
      if (!isCurrent()) return
      sendNow = null
      state.held = false
      if (!session.visible) return void Object.assign(state, { saving: false, failed: false })
      const { status } = await navigate('redirectTo', report)
      if (status === 'failed') throw new Error(texts.unopened)
    }
    catch (error) {
      if (!isCurrent()) return
      // Refused, perhaps after it was held for long: another tap begins anew, and whoever looks learns why.
      sendNow = null
      const reason = messageOf(error, texts.unsent)
      Object.assign(state, { saving: false, failed: true, held: false, reason })
      if (session.visible && !isOnPage) showToast({ title: reason })
    }
  }

  /** What is on its way still arrives, but its report opens no more. */
  function forget(): void {
    submit = report = sendNow = null
    Object.assign(state, { saving: false, failed: false, held: false })
  }

  return {
    state,
    goOn,
    forget,
    begin(next: Submit): Promise<void> {
      forget()
      submit = next
      return goOn()
    },
  }
}
