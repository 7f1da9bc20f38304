import { onScopeDispose, shallowRef, watch } from 'vue'
import { useTimer } from '@/core/ui/useTimer'

// A play bar counts with its times.
const TAPPABLE = 'button, a, input, textarea, select, label, .playbar, [role="button"]'
/** The page has come to rest. */
const REST = 150

/** Whether letters stand at this place, and not only the box of their paragraph. */
function isLettered(element: Element, x: number, y: number): boolean {
  const texts = [...element.childNodes].filter(node => node.nodeType === Node.TEXT_NODE && node.textContent?.trim())
  return texts.some((text) => {
    const range = document.createRange()
    range.selectNodeContents(text)
    return [...range.getClientRects()].some(({ left, right, top, bottom }) => x >= left && x <= right && y >= top && y <= bottom)
  })
}

const pageOf = (element: Element): Element => element.closest('.page') ?? document.body

/** Words that change in their place move nothing. */
const movesSomething = ({ type, addedNodes, removedNodes }: MutationRecord): boolean =>
  type === 'attributes' || [...addedNodes, ...removedNodes].some(node => node instanceof Element)

/** Whether something that can be tapped or read lies under the box. What floats itself, and the page's own parts around it, don't count. */
function coversTaps(floating: HTMLElement): boolean {
  // It may stand aside right now; what counts is its own place.
  const aside = floating.getBoundingClientRect().left - floating.offsetLeft
  const page = pageOf(floating)
  const isTaken = (x: number, y: number) => document.elementsFromPoint(x, y)
    .some(element => !floating.contains(element) && page.contains(element) && (element.closest(TAPPABLE) || isLettered(element, x, y)))
  // Its cross stands out over its picture.
  return [floating, ...floating.querySelectorAll('button')].some((part) => {
    const { left, top, width, height } = part.getBoundingClientRect()
    return [0, .5, 1].some(across => [0, .25, .5, .75, 1].some(down => isTaken(left - aside + across * (width - 1), top + down * (height - 1))))
  })
}

/** False while the advert would lie over something that can be tapped or read; it then has to be out of the way. */
export function useClearOfTaps(floating: () => HTMLElement | null, active: () => boolean) {
  const isClear = shallowRef(false)
  const timer = useTimer()

  function look(): void {
    const element = floating()
    if (element && active()) isClear.value = !coversTaps(element)
  }
  const lookSoon = () => timer.start(look, REST)

  const over = new AbortController()
  for (const event of ['scroll', 'click', 'resize', 'load']) addEventListener(event, lookSoon, { capture: true, passive: true, signal: over.signal })
  // What the server sends late moves the rest, too.
  const changes = new MutationObserver(records => records.some(movesSomething) && lookSoon())
  watch([floating, active], ([element, isActive]) => {
    changes.disconnect()
    if (element && isActive) changes.observe(pageOf(element), { childList: true, subtree: true, attributeFilter: ['class'] })
    lookSoon()
  }, { flush: 'post', immediate: true })
  onScopeDispose(() => {
    over.abort()
    changes.disconnect()
  })
  return isClear
}
