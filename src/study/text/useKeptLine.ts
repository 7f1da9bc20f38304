import { watch } from 'vue'

/** Who reads looks at about this part of the area's height. */
const EYE_LEVEL = 1 / 3

/**
 * Keeps the line that is being read in its place while `looks` changes the size of the letters or shows the pinyin.
 * The same offset would be another line then.
 */
export function useKeptLine(findArea: () => HTMLElement | null | undefined, looks: () => unknown): void {
  /** A paragraph, and how much of it stands above the eyes. */
  let line: { paragraph: number, part: number } | undefined

  const eyesOn = (area: HTMLElement) => area.getBoundingClientRect().top + area.clientHeight * EYE_LEVEL
  const placesIn = (area: HTMLElement) => [...area.querySelectorAll('.paragraph')].map(element => element.getBoundingClientRect())

  // At the very moment of the change the old lines are still there to be measured.
  watch(looks, () => {
    const area = findArea()
    line = undefined
    if (!area?.scrollTop) return
    const places = placesIn(area)
    const eyes = eyesOn(area)
    const paragraph = places.findIndex(({ bottom }) => bottom > eyes)
    if (paragraph >= 0) line = { paragraph, part: Math.max(0, (eyes - places[paragraph]!.top) / places[paragraph]!.height) }
  }, { flush: 'sync' })

  watch(looks, () => {
    const area = findArea()
    const place = area && line && placesIn(area)[line.paragraph]
    if (place) area.scrollTo({ top: area.scrollTop + place.top + line!.part * place.height - eyesOn(area), behavior: 'instant' })
  }, { flush: 'post' })
}
