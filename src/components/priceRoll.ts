import { onScopeDispose, type ShallowRef, shallowRef, watch } from 'vue'

interface Roll { price: number, displayPrice: number, waitingTime: number, active: boolean }

const STEPS = 30
const STEP_TIME = 20

/** A number that counts up or down to each new price, from the one before it. */
export function usePriceRoll(source: () => Roll): ShallowRef<number> {
  const shown = shallowRef(0)
  let previous: number | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function roll(price: number, step: number): void {
    const left = price - shown.value
    shown.value = Math.abs(left) <= step ? price : shown.value + Math.sign(left) * step
    if (shown.value !== price) timer = setTimeout(roll, STEP_TIME, price, step)
  }

  watch([() => source().price, () => source().displayPrice, () => source().active], ([price, displayPrice, active]) => {
    clearTimeout(timer)
    const before = previous
    previous = price
    const start = before ?? displayPrice
    if (!active || before === price || ![start, price, displayPrice].every(Number.isFinite)) {
      shown.value = price
      return
    }
    shown.value = start
    const step = Math.max(1, Math.round(Math.abs(shown.value - price) / STEPS))
    timer = setTimeout(roll, source().waitingTime, price, step)
  }, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))

  return shown
}
