import { loadQuietly, type PageFailure } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import { useLoadingToast } from '@/core/ui/useLoadingToast'
import { showToast } from '@/platform/dialogs'

interface RunOptions {
  /** Takes the place of a load that is still on its way. */
  force?: boolean
  title?: string
  /** Something stands there already: then nothing says that more is coming. */
  isQuiet?: boolean
}

/** Runs the loads of a page one at a time, shows that it is loading, and leaves in the page's state why nothing came. */
export function createRequestRunner(page: PageFailure) {
  const state = Object.assign(page, { loading: false })
  const indicator = useLoadingToast()
  // Not the page's own: a load may begin before the page is in view and its pupil known, and goes on while it is covered.
  const session = new PageSession(() => null)
  session.show()
  let isShowing = true

  async function run<T>(task: () => Promise<T>, onData: (answer: T) => void, { force = false, title = '加载中', isQuiet = false }: RunOptions = {}): Promise<boolean> {
    if (force) session.reset()
    if (state.loading || !session.visible) return false
    if (isShowing && !isQuiet) indicator.show(title, false)
    let hasCome = false
    await loadQuietly(state, session, async (isWanted) => {
      const answer = await task()
      if (!isWanted()) return
      onData(answer)
      hasCome = true
    }, '加载失败', () => {
      if (isShowing) showToast({ title: state.failure })
    })
    // Another load may have taken its place.
    if (!state.loading) indicator.clear()
    return hasCome
  }

  function cancel(): void {
    session.reset()
    indicator.clear()
  }

  return {
    get busy() { return state.loading },
    run,
    cancel,
    show(): void { isShowing = true },
    hide(): void {
      isShowing = false
      indicator.clear()
    },
    dispose(): void {
      cancel()
      session.dispose()
    },
  }
}

/** Ties a page to its runner. `begin` loads what the page needs, and nothing when that is there or on its way. */
export const loadedOnce = (runner: ReturnType<typeof createRequestRunner>, begin: () => Promise<void>) => ({
  prepare: begin,
  async show(): Promise<void> {
    runner.show()
    await begin()
  },
  hide: runner.hide,
  dispose: runner.dispose,
})
