import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { useLoadingToast } from '@/core/ui/useLoadingToast'
import { showToast } from '@/platform/dialogs'

/** In the server's words, else in the error's own. */
export const explain = (error: unknown, fallback: string): string => (error as { msg?: string } | null)?.msg || messageOf(error, fallback)

interface RunOptions {
  /** Takes the place of a load that is still on its way. */
  force?: boolean
  title?: string
}

/** Runs the loads of a page one at a time, shows that it is loading, and says why nothing came. */
export function createRequestRunner(mask = false) {
  const state = shallowReactive({ busy: false, error: '' })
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
    Object.assign(state, { busy: true, error: '' })
    if (isShowing) indicator.show(title, mask)
    try {
      const answer = await task()
      if (!isWanted()) return false
      onData(answer)
      return true
    }
    catch (error) {
      if (!isWanted()) return false
      state.error = explain(error, '加载失败')
      indicator.clear()
      if (isShowing) showToast({ title: state.error })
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
    get error() { return state.error },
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
