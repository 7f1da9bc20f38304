import { shallowReactive } from 'vue'
import type { GameReport, StoredGameReport } from '../reports/gameReport'
import { gameWordService, type GameWordService } from '../words/gameWordService'

/**
 * Takes passed levels to the server, for games that stay on their page. A level arrives in any case, also when the page is left:
 * the game only has to know whether it has arrived yet.
 */
export function createLevelSaving(service: Pick<GameWordService, 'create'> = gameWordService) {
  const state = shallowReactive({
    /** An attempt is under way. */
    saving: false,
    /** It didn't get there yet. */
    failed: false,
    /** It waits for the network, and arrives by itself. */
    held: false,
    stored: null as StoredGameReport | null,
  })
  let attempt: Promise<boolean> | undefined
  let settle = (_isStored: boolean) => {}
  /** Begins the next attempt at once. */
  let sendNow: (() => void) | undefined
  let level = 0

  function finish(stored: StoredGameReport | null, held = false): void {
    Object.assign(state, { saving: false, failed: !stored, held, stored })
    attempt = undefined
    settle(!!stored)
  }

  function send(report: GameReport): void {
    const mine = level
    const page = {
      held(retry: () => void) {
        if (mine !== level) return
        sendNow = retry
        finish(null, true)
      },
      isPageGone: () => mine !== level,
    }
    service.create(report, { page }).catch(() => null).then((stored) => {
      if (mine !== level) return
      sendNow = undefined
      finish(stored)
    })
  }

  return {
    state,

    /** Resolves with the end of an attempt: true when the level is stored. Another call makes the next attempt, or waits for the one under way. */
    save(report: GameReport): Promise<boolean> {
      if (state.stored) return Promise.resolve(true)
      if (attempt) return attempt
      Object.assign(state, { saving: true, failed: false, held: false })
      attempt = new Promise((resolve) => { settle = resolve })
      if (sendNow) sendNow()
      else send(report)
      return attempt
    },

    /** Another level begins. What is on its way still arrives. */
    forget(): void {
      level++
      attempt = sendNow = undefined
      Object.assign(state, { saving: false, failed: false, held: false, stored: null })
    },
  }
}

export type LevelSaving = ReturnType<typeof createLevelSaving>
