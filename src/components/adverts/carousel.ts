import { onScopeDispose, shallowReactive, watch } from 'vue'

/** Shows one item after the other, each for `stay` milliseconds, round and round, while there are several and `active` holds. */
export function useCarousel(count: () => number, active: () => boolean, stay = 4000) {
  const carousel = shallowReactive({ current: 0, previous: -1 })
  let timer: ReturnType<typeof setInterval> | undefined

  function moveOn(): void {
    carousel.previous = carousel.current
    carousel.current = (carousel.current + 1) % count()
  }

  watch(count, () => Object.assign(carousel, { current: 0, previous: -1 }))
  watch(() => active() && count() > 1, (moving) => {
    clearInterval(timer)
    if (moving) timer = setInterval(moveOn, stay)
  }, { immediate: true })
  onScopeDispose(() => clearInterval(timer))
  return carousel
}
