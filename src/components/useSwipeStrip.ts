import EmblaCarousel, { type EmblaCarouselType } from 'embla-carousel'
import { onScopeDispose, watch } from 'vue'

interface Strip {
  root(): HTMLElement | null | undefined
  /** The slide that stands in the middle. */
  current(): number
  /** A finger moved it; what the page moves itself is no news. */
  swiped(index: number): void
}

/** Over more slides than this a jump would only flicker past. */
const FAR = 5
/** Pixels on a touchpad that are more than a trembling finger. */
const SWIPE = 20
/** Milliseconds of rest before the next swipe: one that comes in jerks pauses for over 100. */
const REST = 250

/** Slides side by side. The root holds one element, and that the slides. */
export function useSwipeStrip({ root, current, swiped }: Strip): void {
  let strip: EmblaCarouselType | undefined
  let isTouched = false
  /** Where the page believes the strip to be. */
  let known = current()
  /** How far a swipe on a touchpad has come, until it has turned a slide. It goes on when the fingers are gone. */
  let way: number | undefined
  let lastWheel = -Infinity

  function tell(index: number): void {
    if (index === known) return
    known = index
    swiped(index)
  }

  function build(element: HTMLElement): EmblaCarouselType {
    // One stop for each slide, also for those at the ends.
    const built = EmblaCarousel(element, { startIndex: current(), containScroll: false, duration: 20 })
    built.on('pointerDown', () => { isTouched = true })
    // The page may have turned by itself under the finger, which then drew it back.
    built.on('pointerUp', () => tell(built.selectedScrollSnap()))
    built.on('settle', () => { isTouched = false })
    built.on('select', () => {
      if (isTouched) tell(built.selectedScrollSnap())
    })
    element.addEventListener('wheel', event => swipeOnTouchpad(built, event), { passive: false })
    return built
  }

  function swipeOnTouchpad(built: EmblaCarouselType, event: WheelEvent): void {
    const { deltaX, deltaY, timeStamp } = event
    if (Math.abs(deltaX) <= Math.abs(deltaY)) return
    // Some browsers would go back to the page before.
    event.preventDefault()
    if (timeStamp - lastWheel > REST) way = 0
    lastWheel = timeStamp
    if (way === undefined) return
    way += deltaX
    if (Math.abs(way) < SWIPE) return
    isTouched = true
    if (way > 0) built.scrollNext()
    else built.scrollPrev()
    way = undefined
  }

  function moveTo(index: number): void {
    known = index
    if (!strip || strip.selectedScrollSnap() === index) return
    isTouched = false
    const isFar = Math.abs(index - strip.selectedScrollSnap()) > FAR
    strip.scrollTo(index, isFar)
  }

  watch(root, (element) => {
    strip?.destroy()
    strip = element ? build(element) : undefined
  }, { immediate: true, flush: 'post' })
  watch(current, moveTo, { flush: 'post' })
  onScopeDispose(() => strip?.destroy())
}
