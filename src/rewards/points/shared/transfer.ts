import { noteChange, type PageFailure } from '@/core/page/loadPage'
import type { PageSession } from '@/core/page/pageSession'
import { pointsService } from '@/core/points'

interface Ending<Answer> {
  /** `isBack` when the pupil was away as it ended. */
  done(answer: Answer, isBack: boolean): void
  failed(error: unknown, isBack: boolean): void
}

/**
 * Points on their way, one thing at a time. They arrive whether or not the pupil still looks at the page,
 * and whoever doesn't hear how it ended might pay again: so that is told at once, or on coming back.
 */
export function createTransfer<Kind>(session: PageSession, state: PageFailure & { loading: boolean, busy: Kind | false }) {
  let untold: ((isBack: boolean) => void) | null = null

  return {
    async run<Answer>(kind: Kind, work: Promise<Answer>, { done, failed }: Ending<Answer>): Promise<void> {
      const life = session.captureOperation()
      state.busy = kind
      const tell = await work.then(answer => (isBack: boolean) => done(answer, isBack), (error: unknown) => (isBack: boolean) => failed(error, isBack))
      // Whichever page the pupil looks at by now, it may show the balance.
      if (!session.visible) void pointsService.askAnew()
      if (!session.validOperation(life)) return
      state.busy = false
      if (session.visible) noteChange(state, () => tell(false))
      else untold = tell
    },

    /** The pupil is back. */
    show(): void {
      const tell = untold
      untold = null
      tell?.(true)
    },

    forget(): void {
      untold = null
      state.busy = false
    },
  }
}
