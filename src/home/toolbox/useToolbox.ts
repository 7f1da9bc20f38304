import { computed, ref, shallowRef, watch } from 'vue'
import { ensureBootstrap } from '@/core/app/bootstrap'
import { useDistributionStore } from '@/core/entry'
import { ExternalOpener, WeChatBridge } from '@/core/external'
import { useDisplaySettingsStore } from '@/core/layout/displaySettings'
import { navigate } from '@/core/router/router'
import { analytics } from '@/core/services'
import { getEnterOptions } from '@/platform/app'
import { getWindowInfo } from '@/platform/device'
import type { HomeEntryQuery } from '../data'
import { useHomeAudience } from '../index/homeAudience'
import { type ToolboxIcon, type ToolboxPayload, type ToolboxRow, toolboxApi } from './toolboxApi'
import { buildToolboxView, OWN_APP } from './toolboxView'

const DEFAULT_CHANNEL = 'dalvo'
const UNKNOWN = '000000'
const STRIP_WIDTH = 630
const TURNED_AT = 184

const pixels = (units: number) => units * (useDisplaySettingsStore().padEnabled ? 0.6 : getWindowInfo().windowWidth / 750)

/** The third tab: learning apps for all subjects, as the pupil's channel offers them. */
export function useToolbox({ api = toolboxApi, start = () => ensureBootstrap(), entryPath = () => getEnterOptions()?.path ?? '' } = {}) {
  const entry = useDistributionStore()
  const { user, ready, pmwq, channel } = useHomeAudience()

  const payload = shallowRef<ToolboxPayload | null>(null)
  const loading = ref(true)
  const error = ref(false)
  /** Which of its two dots is lit, for each app. */
  const tabs = ref<Record<string, number>>({})
  const external = ref(false)

  let alive = true
  let visible = false
  let showing = 0
  let generation = 0
  let loadedChannel = ''
  let inFlight: { channel: string, promise: Promise<void> } | null = null
  let isOpening = false

  const view = computed(() => buildToolboxView(payload.value, {
    isPartner: pmwq.value,
    // Most pupils came by no distributor.
    needsHomework: Number(entry.assocDistributor?.channel_config?.need_homework_entry) === 1,
    isExternal: external.value,
  }))

  async function load(force = false): Promise<void> {
    if (!visible || !user.value || !ready.value) return
    const wanted = channel.value || DEFAULT_CHANNEL
    if (inFlight?.channel === wanted) return inFlight.promise
    if (!force && loadedChannel === wanted) return
    const request = { channel: wanted, promise: fetchTools(wanted, ++generation) }
    inFlight = request
    await request.promise
    if (inFlight === request) inFlight = null
  }

  async function fetchTools(wanted: string, current: number): Promise<void> {
    loading.value = true
    error.value = false
    const answer = await api.load(wanted).catch(() => null)
    if (!alive || current !== generation) return
    if (answer) {
      payload.value = answer
      tabs.value = {}
      loadedChannel = wanted
    }
    error.value = !answer
    loading.value = false
  }

  function forget(): void {
    generation++
    inFlight = null
    loadedChannel = ''
  }

  /** Loads once the app has started. A page that was left meanwhile asks again when it is shown. */
  async function begin(force = false): Promise<void> {
    const current = showing
    const isWanted = () => visible && current === showing
    try {
      await start()
    }
    catch {
      if (!isWanted()) return
      loading.value = false
      error.value = true
      return
    }
    if (isWanted()) await load(force)
  }

  const stopWatching = watch([() => user.value?.userid, ready, channel], () => {
    forget()
    payload.value = null
    void load()
  }, { flush: 'sync' })

  async function openMiniProgram(appId: string, path: string): Promise<void> {
    isOpening = true
    // A failure has been told already.
    await WeChatBridge.openMiniProgram({ appId, path, extraData: {}, allowFullScreen: false }).catch(() => {})
    isOpening = false
  }

  return {
    payload,
    view,
    loading,
    error,
    tabs,
    async onLoad(query: HomeEntryQuery & { from_share?: string }) {
      external.value = Number(query.from_share) === 1 || entryPath().includes('pages/olvo/index')
      if (!query.invite_user) return
      try {
        await start()
        if (alive && user.value) await api.invite(query, user.value)
      }
      catch {
        // The pupil has come for the tools, not for the invitation.
      }
    },
    onShow() {
      visible = alive
      showing++
      return begin()
    },
    onHide() {
      visible = false
      showing++
    },
    dispose() {
      alive = visible = false
      showing++
      forget()
      stopWatching()
    },
    tap(row: ToolboxRow, icon: ToolboxIcon = {}) {
      if (!alive || isOpening) return
      const name = icon.name || row.name
      const target = icon.path || row.target || ''
      const appId = icon.appid || row.appid || ''
      const { reportClickName } = view.value
      if (reportClickName) {
        const title = icon.title || icon.name || row.title
        analytics.report(reportClickName, { 'mini-program_name': title, 'distributor_id': entry.assocDistributor?.fid || UNKNOWN }, { sourcePage: 'current' })
      }
      if (name === OWN_APP) void navigate('switchTab', { url: '/pages/index/index' })
      else if (/^https?:\/\//i.test(target)) void ExternalOpener.openWebview(target)
      else if (appId) void openMiniProgram(appId, target)
    },
    /** Lights the second dot once a row has been moved far enough. */
    scroll(rowName: string, { scrollLeft, scrollWidth }: { scrollLeft: number, scrollWidth: number }, pages = 2) {
      const pageWidth = scrollWidth ? scrollWidth / Math.max(1, pages) : pixels(STRIP_WIDTH)
      const farthest = Math.max(0, (scrollWidth || pageWidth) - pageWidth)
      const dot = farthest > 0 && scrollLeft >= Math.min(farthest / 2, pixels(TURNED_AT)) ? 1 : 0
      if ((tabs.value[rowName] ?? 0) !== dot) tabs.value[rowName] = dot
    },
    retry: () => begin(true),
  }
}
