import { watch } from 'vue'
import { useDistributionStore } from '@/core/entry/distribution'
import { type PageModel, type PageStart, usePage } from '@/core/page/usePage'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { showToast } from '@/platform/dialogs'

interface PointsPageModel extends PageModel {
  state: {
    visible: boolean
    /** A purchase is under way. */
    busy?: unknown
    /** A reward is being claimed. */
    receiving?: boolean
  }
  identityChanged(): unknown
}

/**
 * Ties the model of a points page to the life of its page. While points move, the screen takes no taps;
 * lists that load show that in their own place, for under a mask they would freeze beneath the finger.
 */
export function bindPointsPage(model: PointsPageModel): PageStart {
  const distribution = useDistributionStore()
  let isShown = false

  function startAnew(): void {
    const wasShown = isShown
    model.identityChanged()
    if (wasShown) void page.retry()
  }

  const page = usePage(() => ({
    load: (query: Record<string, string>) => model.load?.(query),
    prepare: () => model.prepare?.(),
    show() {
      isShown = true
      return model.show?.()
    },
    fail: () => showToast({ title: '加载失败请重试' }),
    hide() {
      isShown = false
      model.hide?.()
    },
    dispose: () => model.dispose?.(),
    identityChanged: startAnew,
  }))

  // Each return to the app brings new records of the same pupil and channel, which are no reason to empty the page.
  watch(() => distribution.assocDistributor?.channel, startAnew, { flush: 'sync' })
  useLoadingWatch(() => ({ active: model.state.visible, busy: !!model.state.busy || !!model.state.receiving }))
  return page
}
