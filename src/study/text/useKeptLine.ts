import { watch } from 'vue'
import { watchSize } from '@/platform/canvas'

/** Who reads looks at about this part of the area's height. */
const EYE_LEVEL = 1 / 3
/** Milliseconds without scrolling after which the eyes rest on a line. */
const REST = 100

/**
 * Keeps the line that is being read in its place while `looks` changes the size of the letters or shows the pinyin, and when
 * the phone is turned, or a tablet's letters follow the window's height. The same offset would be another line then. `kept` may
 * look after it.
 */
export function useKeptLine(findArea: () => HTMLElement | null | undefined, looks: () => unknown = () => {}, kept = () => {}): void {
  /** A paragraph, its height, and how much of it stands above the eyes. */
  let line: { paragraph: number, height: number, part: number } | undefined

  const eyesOn = (area: HTMLElement) => area.getBoundingClientRect().top + area.clientHeight * EYE_LEVEL
  const placesIn = (area: HTMLElement) => [...area.querySelectorAll('.paragraph')].map(element => element.getBoundingClientRect())

  function note(): void {
    const area = findArea()
    line = undefined
    if (!area?.scrollTop) return
    const places = placesIn(area)
    const eyes = eyesOn(area)
    const paragraph = places.findIndex(({ bottom }) => bottom > eyes)
    if (paragraph < 0) return
    const { top, height } = places[paragraph]!
    line = { paragraph, height, part: Math.max(0, (eyes - top) / height) }
  }

  function keep(): void {
    const area = findArea()
    const place = area && line && placesIn(area)[line.paragraph]
    if (place) area.scrollTo({ top: area.scrollTop + place.top + line!.part * place.height - eyesOn(area), behavior: 'instant' })
    kept()
  }

  // At the very moment of the change the old lines are still there to be measured.
  watch(looks, note, { flush: 'sync' })
  watch(looks, keep, { flush: 'post' })

  // Who hears of a turned phone finds the new lines already.
  watch(findArea, (area, _, onCleanup) => {
    if (!area) return
    let width = area.clientWidth
    let pause: ReturnType<typeof setTimeout> | undefined
    const scrolled = () => {
      // Another text has begun, or the next part of this one, and may change the area's size at once.
      if (!area.scrollTop) line = undefined
      clearTimeout(pause)
      pause = setTimeout(note, REST)
    }
    area.addEventListener('scroll', scrolled, { passive: true })
    const unwatch = watchSize(area, () => {
      if (area.clientWidth === width && (!line || placesIn(area)[line.paragraph]?.height === line.height)) return
      width = area.clientWidth
      keep()
    })
    onCleanup(() => {
      clearTimeout(pause)
      area.removeEventListener('scroll', scrolled)
      unwatch()
    })
  }, { flush: 'post', immediate: true })
}
