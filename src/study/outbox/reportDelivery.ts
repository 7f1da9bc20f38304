import { shallowReactive, shallowRef } from 'vue'
import { messageOf } from '@/core/messageOf'
import type { PageSession } from '@/core/page/pageSession'
import { navigate, type NavigationOptions, type PageMove } from '@/core/router/router'
import { untilFalse } from '@/core/untilFalse'
import { showToast } from '@/platform/dialogs'
import type { WaitingPage } from './outbox'

/** It takes the place of the page, unless its `type` says otherwise. */
export type Report = NavigationOptions & { type?: PageMove }

/** Takes finished work to the server and tells where its report is. Called again it goes on where it stopped. */
export type Submit = (page: WaitingPage) => Promise<Report>

const noScene = () => false

/** Sends the work at once, and tells what comes of it when the last scene is over. */
const behind = (isLastSceneOn: () => boolean, submit: Submit): Submit => async (page) => {
  const sceneEnds = untilFalse(isLastSceneOn)
  let isUnderWay = true
  const held: WaitingPage['held'] = retry => void sceneEnds.then(() => isUnderWay && page.held(retry))
  try {
    return await submit({ ...page, held })
  }
  finally {
    isUnderWay = false
    await sceneEnds
  }
}

/**
 * Brings finished games, dictations and word lists to the server, and their pupils to the report. The page tells of work that is `held`.
 * A toast tells what fails otherwise, unless the page itself shows the `reason`.
 */
export function createReportDelivery(session: Pick<PageSession, 'visible'>, texts: { unsent: string, unopened: string }, isOnPage = false) {
  const isLastSceneOn = shallowRef(noScene)
  const state = shallowReactive({
    /** The work is on its way, or its last scene is on. */
    saving: false,
    /** There is still something to be seen: nobody waits for the report yet. */
    get ending() { return isLastSceneOn.value() },
    /** It didn't get there yet, or its report didn't open. */
    failed: false,
    reason: '',
    /** It waits for the network, and arrives by itself. */
    held: false,
    /** Its report has opened. Whoever comes back from there begins anew. */
    reported: false,
  })
  let submit: Submit | null = null
  let report: Report | null = null
  let sendNow: (() => void) | null = null

  /** For the next showing, and for the button under work that didn't arrive. Nothing waits for its page to be in view but the report. */
  async function goOn(): Promise<void> {
    if (!submit || state.saving) return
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
      const { type = 'redirectTo', ...route } = report
      const { status } = await navigate(type, route)
      if (status === 'failed') throw new Error(texts.unopened)
      if (isCurrent()) Object.assign(state, { saving: false, reported: true })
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
    isLastSceneOn.value = noScene
    Object.assign(state, { saving: false, failed: false, held: false, reported: false })
  }

  return {
    state,
    get hasBegun() { return !!submit },
    goOn,
    forget,
    /** A game begins this with its last answer, for its pupil may be gone before the last scene is over. That one only holds up the report. */
    begin(next: Submit, isSceneOn = noScene): Promise<void> {
      forget()
      isLastSceneOn.value = isSceneOn
      submit = behind(isSceneOn, next)
      return goOn()
    },
  }
}
