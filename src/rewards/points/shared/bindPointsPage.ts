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
  /** Another channel has other goods. What the pupil is doing goes on. */
  renew?(): unknown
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

  // Not at once: what else is known of the channel arrives a line later.
  watch(() => distribution.assocDistributor?.channel, () => model.renew?.())
  useLoadingWatch(() => ({ active: page.inView, busy: !!model.state.busy }))
  return page
}
