import { watch } from 'vue'
import { useDistributionStore } from '@/core/entry/distribution'
import { type PageModel, type PageStart, usePage } from '@/core/page/usePage'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'

interface PointsPageModel extends PageModel {
  state: {
    loading: boolean
    /** Points are on their way. */
    busy?: boolean
  }
  show(): Promise<unknown>
  hide(): void
  forget(): void
}

/**
 * Ties the model of a points page to the life of its page. While points move, the screen takes no taps;
 * lists that load show that in their own place, for under a mask they would freeze beneath the finger.
 */
export function bindPointsPage<Model extends PointsPageModel>(model: Model): Model & PageStart {
  const distribution = useDistributionStore()
  let isBegun = false

  const page = usePage(() => ({
    ...model,
    /** With a stored session the page begins while the app still starts. */
    prepare() {
      isBegun = true
      return model.show()
    },
    async show() {
      if (!isBegun) await model.show()
      isBegun = false
    },
    hide() {
      isBegun = false
      model.hide()
    },
  }))

  // Each return to the app brings new records of the same pupil and channel, which are no reason to empty the page.
  watch(() => distribution.assocDistributor?.channel, () => {
    model.forget()
    if (page.visible) void page.retry()
  }, { flush: 'sync' })
  useLoadingWatch(() => ({ active: page.visible, busy: !!model.state.busy }))
  return page
}
