import { onScopeDispose } from 'vue'

/** One thing that a view does later. Whatever is planned next takes its place, and nothing of it outlives the view. */
export function useTimer() {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)

  return {
    start(run: () => void, delay: number): void {
      stop()
      timer = setTimeout(run, delay)
    },
    stop,
  }
}
