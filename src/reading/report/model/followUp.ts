import type { PageSession } from '@/core/page/pageSession'

const PATIENCE = 1000

interface SharedPage {
  state: {
    sharing: boolean
    /** There is an offer, */
    welfare?: boolean
    /** which is shown. */
    shared?: boolean
  }
  session: PageSession
}

/** Whoever shared the report gets the offer a moment later, also when the messaging app was in front meanwhile. */
export function createShareFollowUp({ state, session }: SharedPage, now: () => number = Date.now) {
  /** When the offer is due; 0 when none is. */
  let deadline = 0

  /** Waits for what is left of the time. Leaving the page stops the clock. */
  function wait(): void {
    const due = deadline
    if (!due) return
    session.later(() => {
      if (deadline !== due) return
      deadline = 0
      if (state.welfare) state.shared = true
      else state.sharing = false
    }, Math.max(0, due - now()))
  }

  return {
    begin(): void {
      state.sharing = true
    },
    end(isSent: boolean): void {
      if (!isSent) {
        state.sharing = false
        return
      }
      deadline = now() + PATIENCE
      wait()
    },
    wait,
    drop(): void {
      deadline = 0
    },
  }
}
