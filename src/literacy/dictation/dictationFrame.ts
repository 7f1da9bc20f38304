import { computed } from 'vue'
import type { PageSession } from '@/core/page/pageSession'
import type { BackgroundAudioOwner } from '@/study/audio/owner'
import type { DictationRecord } from './dictationApi'
import { createHandingIn, type HandingInParts } from './handingIn'
import type { createSeconds } from './seconds'

interface Dictation {
  page: 'dictationOnline' | 'dictationOffline'
  state: { visible: boolean, loading: boolean, tips: boolean, started: boolean, words: readonly unknown[] }
  clock: ReturnType<typeof createSeconds>
  /** Under which it speaks. */
  voice: symbol
  load(): Promise<void>
  record(userid: number | string): DictationRecord
  /** The task of a study plan that it fulfils. */
  task(): string
  /** Back to the first word. */
  reset(): void
  /** The pupil comes from the report, and begins anew. */
  beginAnew(): void
  /** The words are there, and the pupil goes on with them. */
  goOn?(): void
  /** It is over. */
  end?(): void
  hide?(): void
}

/** What a dictation on the screen and one on paper have in common: how they begin, wait for their pupil, and are handed in. */
export function createDictationFrame(parts: HandingInParts & { player: Pick<BackgroundAudioOwner, 'release'> }, session: PageSession, dictation: Dictation) {
  const { user, player } = parts
  const { state, clock, voice } = dictation
  const handingIn = createHandingIn(parts, session, dictation.page)
  let owner = user()?.userid

  function reset(): void {
    handingIn.reset()
    dictation.reset()
  }

  async function finish(): Promise<void> {
    const userid = user()?.userid
    if (!userid || !session.visible || !state.started || !state.words.length || handingIn.state.saving) return
    clock.stop()
    player.release(voice)
    dictation.end?.()
    await handingIn.finish(dictation.record(userid), dictation.task())
  }

  async function goOn(): Promise<void> {
    if (handingIn.isUnderWay) return finish()
    if (handingIn.isReported) {
      reset()
      dictation.beginAnew()
    }
    if (!state.started) return
    dictation.goOn?.()
    clock.start()
  }

  const page = {
    saving: computed(() => handingIn.state.saving),
    /** It waits for the network. */
    held: computed(() => handingIn.state.held),
    finish,
    handInAgain: finish,

    show(): Promise<void> {
      session.show()
      state.visible = true
      return state.words.length ? goOn() : dictation.load()
    },

    hide(): void {
      session.hide()
      clock.stop()
      handingIn.hide()
      Object.assign(state, { visible: false, loading: false })
      dictation.hide?.()
    },

    dispose(): void {
      page.hide()
      session.dispose()
      player.release(voice)
    },

    /** Another pupil begins with the first word. */
    identityChanged(): void {
      // An ended session takes nobody's dictation away: who signs in next decides whose it was.
      if (!user() || user()?.userid === owner) return
      owner = user()?.userid
      const wasVisible = session.visible
      page.hide()
      player.release(voice)
      Object.assign(state, { words: [], started: false, tips: false })
      reset()
      if (wasVisible) void page.show()
    },
  }

  return {
    page,
    reset,
    /** A finished dictation is changed no more, also while it waits for the network. */
    isOpen: () => session.visible && state.started && !state.tips && !handingIn.state.saving && !handingIn.state.held,
  }
}
