import { nextTick, shallowRef, watch } from 'vue'
import { sectionIndexAt } from '../text'
import type { ListeningController } from './controller'

/** So far below the top of the screen the line that is being read comes to rest. */
const REST = 300

/**
 * Ties the tabs and the reading to what is in view. Places are measured when they are needed, so pinyin,
 * font size and pictures may change them at any time.
 */
export function useReadingView(controller: ListeningController, findArea: () => HTMLElement | null | undefined) {
  const { state, text } = controller
  const tabIndex = shallowRef(0)
  /** A chosen tab stays marked, though a short last section can't reach the top. */
  let isChosen = false
  let isTouched = false

  const sections = () => [...findArea()?.querySelectorAll(':scope > section') ?? []].map(section => section.getBoundingClientRect())
  const topOf = (area: HTMLElement) => area.getBoundingClientRect().top

  function openTab(index: number): void {
    const area = findArea()
    const section = sections()[index]
    if (!area || !section) return
    isChosen = true
    tabIndex.value = index
    area.scrollTo({ top: area.scrollTop + section.top - sections()[0]!.top })
  }

  watch(() => text.article, async () => {
    await nextTick()
    findArea()?.scrollTo({ top: 0, behavior: 'instant' })
    tabIndex.value = 0
    const wanted = text.catalogs.findIndex(({ type }) => type === state.defaultType)
    state.defaultType = ''
    if (wanted > 0) openTab(wanted)
  })

  return {
    tabIndex,
    openTab,

    scrolled(): void {
      const area = findArea()
      if (area && !isChosen) tabIndex.value = sectionIndexAt(sections().map(({ bottom }) => bottom), topOf(area))
    },

    /** Keeps the line in view, unless a finger moves the text or the pupil has gone on to what stands below it. */
    follow(top: number): void {
      const area = findArea()
      const isBelowText = tabIndex.value > text.catalogs.findIndex(({ type }) => type === 'full_text')
      if (area && !isTouched && !isBelowText) area.scrollTo({ top: area.scrollTop + top - REST })
    },

    touchStart(y: number): void {
      isTouched = true
      isChosen = false
      controller.touchStart(y)
    },
    touchEnd(y: number): void {
      isTouched = false
      controller.touchEnd(y)
    },
  }
}
