import { shallowRef, watch } from 'vue'
import { findActiveSection } from './findActiveSection'

/** Who reads looks at what is so far below the top, as a part of the height. */
const EYE_LEVEL = 0.2

/** By a finger or a mouse, a wheel, or a key. */
const TOUCHES = ['pointerdown', 'wheel', 'keydown']

/**
 * Ties tabs to the sections of a scrolled area. Places are measured when they are needed, so texts and pictures may change them at any time.
 * `findBar`: tabs that scroll with the area and stick to its top. What stands above them belongs to no section.
 */
export function useSectionTabs(findArea: () => HTMLElement | null | undefined, findBar: () => HTMLElement | null | undefined = () => null) {
  const active = shallowRef(0)
  /** A tapped tab stays marked until the pupil moves the area, though a short last section can't reach the top. */
  let isChosen = false
  /** By a tap that moves nothing, or at the beginning of a movement. */
  let isTouched = false

  const placeOf = (element: Element) => element.getBoundingClientRect()
  const sections = () => [...findArea()?.querySelectorAll('[data-section]') ?? []].map(placeOf)

  function touch(): void {
    isTouched = true
  }
  function scrolled(): void {
    const area = findArea()
    if (isTouched) isChosen = false
    if (area && !isChosen) active.value = findActiveSection(sections().map(({ bottom }) => bottom), placeOf(area).top + area.clientHeight * EYE_LEVEL)
  }
  watch(findArea, (area) => {
    area?.addEventListener('scroll', scrolled, { passive: true })
    for (const type of TOUCHES) area?.addEventListener(type, touch, { passive: true })
  }, { flush: 'post', immediate: true })

  return {
    active,
    isChosen: (index: number) => isChosen && active.value === index,

    open(index: number): void {
      const area = findArea()
      const section = sections()[index]
      if (!area || !section) return
      isChosen = true
      isTouched = false
      active.value = index
      const bar = findBar()
      const top = section.top - placeOf(area.firstElementChild!).top - (bar?.offsetHeight ?? 0)
      // Without a bar between them, what stands above the first section belongs to it.
      area.scrollTo({ top: index || bar ? top : 0 })
    },

    /** What is in view tells the tab again. */
    release(): void {
      isChosen = false
    },
  }
}
