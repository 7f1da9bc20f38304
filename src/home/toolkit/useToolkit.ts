/*
 * Holds whether the panel is open and which apps the server offers, and lets a tap on the header
 * toggle it. The first tap fetches the list and the panel's code side by side; later taps use what
 * is kept until the channel or the partner state changes. Leaving the page, such a change or the
 * end of the scope stops a running load and closes the panel. The owner hears of real changes
 * through `changed`.
 */
import { onScopeDispose, shallowRef, watch } from 'vue'
import { useBackHandler } from '@/core/page/useBackHandler'
import { analytics } from '@/core/services'
import { useLoadingToast } from '@/core/ui/useLoadingToast'
import { answerMissingPart } from '@/platform/fetchedLater'
import { withinTime } from '@/platform/timeLimit'
import { HomeDataService } from '../shared/homeDataService'
import type { OfferedTool } from '../shared/types'

interface ToolkitProps { channel: string, isPartner: boolean, active: boolean }

const ABOVE_THE_PAGE = 10_050
const LONGEST_FETCH = 15_000

export const reportToolkit = (item_name: string) => analytics.report('index_drainage_item_click', { item_name }, { reportSourcePage: false })

/** Opens and closes the panel under the header. Which apps it offers is asked once for each channel. */
export function useToolkit(
  props: ToolkitProps,
  changed: (open: boolean) => void,
  fetchPanel: () => Promise<unknown>,
  data: Pick<HomeDataService, 'toolkit'> = new HomeDataService(),
) {
  const isOpen = shallowRef(false)
  /** Null when the server didn't say. */
  const offered = shallowRef<OfferedTool[] | null>()
  const indicator = useLoadingToast()
  let isLoading = false
  // Raised by `stop`. A load remembers the number it began with and gives up when it finds another
  // one after waiting.
  let turn = 0

  // Calls that change nothing are silent, so `stop` may run on a closed panel without a false
  // `changed`.
  function setOpen(open: boolean): void {
    if (open === isOpen.value) return
    isOpen.value = open
    changed(open)
  }

  /** Whatever is under way ends without effect. */
  function stop(): void {
    turn++
    isLoading = false
    indicator.clear()
    setOpen(false)
  }

  async function toggle(): Promise<void> {
    if (isLoading) return
    if (isOpen.value) return setOpen(false)
    const mine = turn
    // Undefined means not asked yet, null means asked in vain. So a failed list isn't requested
    // again for this channel, while missing panel code leaves undefined and the next tap loads
    // both anew.
    if (offered.value === undefined) {
      isLoading = true
      indicator.show('加载中')
      // Both failures are turned into values, null and false, so one of them can't hide the result
      // of the other.
      const [list, hasPanel] = await Promise.all([
        data.toolkit(props.channel).catch(() => null),
        withinTime(LONGEST_FETCH, fetchPanel()).then(() => true, () => false),
      ])
      // `stop` has already reset the flag and the indicator. By now they may belong to a newer
      // load, so an outdated one must not touch them.
      if (mine !== turn) return
      isLoading = false
      indicator.clear()
      // An open state without a panel would only take the tab bar away.
      if (!hasPanel) return answerMissingPart()
      offered.value = list
    }
    if (!props.active) return
    setOpen(true)
    reportToolkit('入口')
  }

  watch(() => [props.channel, props.isPartner], () => {
    stop()
    offered.value = undefined
  })
  // Has to be sync: if the page is left and entered again within one tick, a batched watcher would
  // compare true with true and miss it.
  watch(() => props.active, active => active || stop(), { flush: 'sync' })
  onScopeDispose(stop)
  useBackHandler(() => props.active && isOpen.value, () => setOpen(false), () => ABOVE_THE_PAGE)

  return { isOpen, offered, toggle }
}
