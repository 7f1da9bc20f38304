/*
 * Each change of price stops the running roll and starts another from the price before, or from
 * displayPrice if there was none. The timer calls roll, which moves the shown number by one step
 * and starts the timer again until the price is reached.
 */
import { type ShallowRef, shallowRef, watch } from 'vue'
import { useTimer } from '@/core/ui/useTimer'

interface Roll { price: number, displayPrice: number, waitingTime: number, active: boolean }

const STEPS = 30
const STEP_TIME = 20

/** A number that counts up or down to each new price, from the one before it. */
export function usePriceRoll(source: () => Roll): ShallowRef<number> {
  const shown = shallowRef(0)
  let previous: number | undefined
  const timer = useTimer()

  function roll(price: number, step: number): void {
    const left = price - shown.value
    // The last step is cut to what is left, so the number never overshoots.
    shown.value = Math.abs(left) <= step ? price : shown.value + Math.sign(left) * step
    if (shown.value !== price) timer.start(() => roll(price, step), STEP_TIME)
  }

  watch([() => source().price, () => source().displayPrice, () => source().active], ([price, displayPrice, active]) => {
    timer.stop()
    const before = previous
    // Kept also when nothing rolls, as the next roll starts from here.
    previous = price
    const start = before ?? displayPrice
    // With NaN the number would never equal the price and the timer would go on for good.
    if (!active || before === price || ![start, price, displayPrice].every(Number.isFinite)) {
      shown.value = price
      return
    }
    shown.value = start
    // Without the minimum, a way of 10 would round to a step of 0 and never end.
    const step = Math.max(1, Math.round(Math.abs(shown.value - price) / STEPS))
    timer.start(() => roll(price, step), source().waitingTime)
  }, { immediate: true })

  return shown
}
