import { showModal } from '@/platform/dialogs'
import type { GameRuntime } from '../../runtime/gameRuntime'

/** Asks the pupil something while the game stands still. */
export function createGameQuestion({ state }: Pick<GameRuntime, 'state'>) {
  let open: AbortController | null = null

  return {
    /** Resolves with neither button when the question was taken back. */
    async ask(pause: 'hint' | 'exit', texts: NonNullable<Parameters<typeof showModal>[0]>): Promise<{ confirm: boolean, cancel: boolean }> {
      open?.abort()
      const mine = open = new AbortController()
      state[pause] = true
      const answer = await showModal({ ...texts, signal: mine.signal })
      if (mine !== open) return { confirm: false, cancel: false }
      open = null
      state[pause] = false
      return answer
    },

    /** Nobody sees the question any more, or its game is over. */
    takeBack(): void {
      open?.abort()
      if (open) Object.assign(state, { hint: false, exit: false })
      open = null
    },
  }
}

export type GameQuestion = ReturnType<typeof createGameQuestion>
