import { shallowRef, watch } from 'vue'
import { useTimer } from '@/core/ui/useTimer'

type ContainerEvent = 'beforeenter' | 'enter' | 'afterenter' | 'beforeleave' | 'leave' | 'afterleave'

interface ContainerMotion {
  show: () => boolean
  duration: () => number
  tell: (event: ContainerEvent) => void
}

/** The way of an overlay panel in and out. It may also leave by itself; the page learns of it from the events. */
export function useContainerMotion({ show, duration, tell }: ContainerMotion) {
  const rendered = shallowRef(false)
  const leaving = shallowRef(false)
  const timer = useTimer()

  function move(wanted: boolean): void {
    const there = rendered.value && !leaving.value
    if (wanted === there) return
    leaving.value = !wanted
    if (wanted) {
      rendered.value = true
      tell('beforeenter')
      tell('enter')
    }
    else {
      tell('beforeleave')
      tell('leave')
    }
    timer.start(() => finish(wanted), Math.max(0, duration()))
  }

  function finish(entered: boolean): void {
    leaving.value = false
    rendered.value = entered
    tell(entered ? 'afterenter' : 'afterleave')
  }

  watch(show, move, { immediate: true })

  return { rendered, leaving, close: () => move(false) }
}
