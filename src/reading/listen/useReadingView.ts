import { nextTick, watch } from 'vue'
import { useKeptLine } from '@/study/text/useKeptLine'
import { useSectionTabs } from '@/study/text/useSectionTabs'
import type { ListeningController } from './controller'

/** So far below the top of the screen the line that is being read comes to rest, but never lower than a third of what is seen of the text. */
const REST = 300
const LOWEST = 1 / 3

/** Ties the tabs and the reading to what is in view. */
export function useReadingView(controller: ListeningController, findArea: () => HTMLElement | null | undefined) {
  const { state, text } = controller
  const tabs = useSectionTabs(findArea)
  let isTouched = false
  useKeptLine(findArea, () => [state.font, state.showPy])

  watch(() => text.article, async () => {
    await nextTick()
    findArea()?.scrollTo({ top: 0, behavior: 'instant' })
    tabs.touched()
    tabs.active.value = 0
    const wanted = text.catalogs.findIndex(({ type }) => type === state.defaultType)
    state.defaultType = ''
    if (wanted > 0) tabs.open(wanted)
  })

  return {
    tabs,

    /** Keeps the line in view, unless a finger moves the text or the pupil has gone on to what stands below it. */
    follow(top: number): void {
      const area = findArea()
      const isBelowText = tabs.active.value > text.catalogs.findIndex(({ type }) => type === 'full_text')
      if (!area || isTouched || isBelowText) return
      const rest = Math.min(REST, area.getBoundingClientRect().top + area.clientHeight * LOWEST)
      area.scrollTo({ top: area.scrollTop + top - rest })
    },

    touchStart(y: number): void {
      isTouched = true
      tabs.touched()
      controller.touchStart(y)
    },
    touchEnd(y: number): void {
      isTouched = false
      controller.touchEnd(y)
    },
  }
}
