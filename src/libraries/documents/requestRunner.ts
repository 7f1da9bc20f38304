import { shallowReactive } from 'vue'
import { noteFailure, type PageFailure } from '@/core/page/loadPage'
import { useLoadingToast } from '@/core/ui/useLoadingToast'
import { showToast } from '@/platform/dialogs'

interface RunOptions {
  /** Takes the place of a load that is still on its way. */
  force?: boolean
  title?: string
}

/** Runs the loads of a page one at a time, shows that it is loading, and leaves in the page's state why nothing came. */
export function createRequestRunner(page: PageFailure, mask = false) {
  const state = shallowReactive({ busy: false })
  const indicator = useLoadingToast()
  let generation = 0
  let isShowing = true
  let isDisposed = false

  function end(): void {
    state.busy = false
    indicator.clear()
  }

  async function run<T>(task: () => Promise<T>, onData: (answer: T) => void, { force = false, title = '加载中' }: RunOptions = {}): Promise<boolean> {
    if (isDisposed || (state.busy && !force)) return false
    const own = ++generation
    const isWanted = () => !isDisposed && own === generation
    state.busy = true
    page.failure = ''
    if (isShowing) indicator.show(title, mask)
    try {
      const answer = await task()
      if (!isWanted()) return false
      onData(answer)
      return true
    }
    catch (error) {
      if (!isWanted()) return false
      noteFailure(page, error, '加载失败')
      indicator.clear()
      if (isShowing) showToast({ title: page.failure })
      return false
    }
    finally {
      if (isWanted()) end()
    }
  }

  function cancel(): void {
    generation++
    end()
  }

  return {
    get busy() { return state.busy },
    run,
    cancel,
    show(): void { isShowing = true },
    hide(): void {
      isShowing = false
      indicator.clear()
    },
    dispose(): void {
      isDisposed = true
      cancel()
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
