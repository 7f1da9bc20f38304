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

  watch(() => text.article, async () => {
    await nextTick()
    findArea()?.scrollTo({ top: 0, behavior: 'instant' })
    tabs.release()
    tabs.active.value = 0
    const wanted = text.catalogs.findIndex(({ type }) => type === state.defaultType)
    state.defaultType = ''
    if (wanted > 0) tabs.open(wanted)
  })

  const isAtFilm = () => text.catalogs[0]?.type === 'video' && tabs.isChosen(0)
  // Whoever lets the text go on after a pause wants to see it. A loop asks for nothing new.
  watch(() => state.starting, (isStarting) => {
    if (isStarting && isAtFilm()) tabs.release()
  })

  /** Keeps what is being read in view, unless a finger moves the text or the pupil has gone on to the film or to what stands below the text. */
  function follow(behavior?: ScrollBehavior): void {
    const area = findArea()
    const item = controller.currentItem && area?.querySelector(`#${controller.currentItem}`)
    const isBelowText = tabs.active.value > text.catalogs.findIndex(({ type }) => type === 'full_text')
    if (!area || !item || isTouched || isBelowText || isAtFilm()) return
    const rest = Math.min(REST, area.getBoundingClientRect().top + area.clientHeight * LOWEST)
    area.scrollTo({ top: area.scrollTop + item.getBoundingClientRect().top - rest, behavior })
  }
  watch(() => state.visible && controller.currentItem, () => follow(), { flush: 'post' })
  useKeptLine(findArea, () => [state.font, state.showPy], () => follow('instant'))

  return {
    tabs,

    touchStart(y: number): void {
      isTouched = true
      controller.touchStart(y)
    },
    touchEnd(y: number): void {
      isTouched = false
      controller.touchEnd(y)
    },
  }
}
