import { computed, ref, shallowRef, watch } from 'vue'
import { ensureBootstrap } from '@/core/app/bootstrap'
import { useDistributionStore } from '@/core/entry/distribution'
import { WeChatBridge } from '@/core/external/bridge'
import { ExternalOpener } from '@/core/external/opener'
import { useDisplaySettingsStore } from '@/core/layout/displaySettings'
import { plainMessageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { analytics } from '@/core/services'
import { getEnterOptions } from '@/platform/app'
import { getWindowInfo } from '@/platform/device'
import { OWN_CHANNEL, useHomeAudience } from '../shared/homeAudience'
import type { HomeEntryQuery } from '../shared/types'
import { toolboxApi } from './toolboxApi'
import type { ToolboxIcon, ToolboxPayload, ToolboxRow } from './answers'
import { buildToolboxView, OWN_APP } from './toolboxView'

const FAILED = '加载失败'

const UNKNOWN = '000000'
const TURNED_AT = 184

const pixels = (units: number) => units * (useDisplaySettingsStore().padEnabled ? 0.6 : getWindowInfo().windowWidth / 750)

/** The third tab: learning apps for all subjects, as the pupil's channel offers them. */
export function useToolbox({ api = toolboxApi, start = () => ensureBootstrap(), entryPath = () => getEnterOptions()?.path ?? '' } = {}) {
  const entry = useDistributionStore()
  const { user, ready, isPartner, channel } = useHomeAudience()

  const payload = shallowRef<ToolboxPayload | null>(null)
  const loading = ref(true)
  /** Why there are no tools. */
  const error = ref('')
  /** Which of its two dots is lit, for each app. */
  const tabs = ref<Record<string, number>>({})
  const external = ref(false)

  const page = new PageSession(() => null)
  const life = page.captureOperation()
  const isAlive = () => page.validOperation(life)
  /** The load under way. Its answer counts only until another one takes its place. */
  let run: Promise<void> | null = null
  let isOpening = false

  const view = computed(() => buildToolboxView(payload.value, {
    isPartner: isPartner.value,
    // Most pupils came by no distributor.
    needsHomework: Number(entry.assocDistributor?.channel_config?.need_homework_entry) === 1,
    isExternal: external.value,
  }))

  /** One load for each pupil and channel: what changes them empties the payload. */
  async function load(force = false): Promise<void> {
    if (!page.visible || !user.value || !ready.value) return
    if (!run && payload.value && !force) return
    const current: Promise<void> = run ??= fetchTools(() => run === current)
    await current
    if (run === current) run = null
  }

  async function fetchTools(isWanted: () => boolean): Promise<void> {
    loading.value = true
    error.value = ''
    let reason = ''
    const answer = await api.load(channel.value || OWN_CHANNEL).catch((failure) => { reason = plainMessageOf(failure, FAILED) })
    if (!isWanted()) return
    if (answer) {
      payload.value = answer
      tabs.value = {}
    }
    error.value = reason
    loading.value = false
  }

  /** Loads once the app has started. A page that was left meanwhile asks again when it is shown. */
  async function begin(force = false): Promise<void> {
    const showing = page.capture()
    try {
      await start()
      if (page.valid(showing)) await load(force)
    }
    catch (failure) {
      if (page.valid(showing)) [loading.value, error.value] = [false, plainMessageOf(failure, FAILED)]
    }
  }

  const stopWatching = watch([() => user.value?.userid, ready, channel], () => {
    run = payload.value = null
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
        if (isAlive()) await api.invite(query, user.value)
      }
      catch {
        // The pupil has come for the tools, not for the invitation.
      }
    },
    onShow() {
      page.show()
      return begin()
    },
    onHide: () => page.hide(),
    dispose() {
      page.dispose()
      run = null
      stopWatching()
    },
    tap(row: ToolboxRow, icon: ToolboxIcon = {}) {
      if (!isAlive() || isOpening) return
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
      const farthest = scrollWidth - scrollWidth / Math.max(1, pages)
      const dot = farthest > 0 && scrollLeft >= Math.min(farthest / 2, pixels(TURNED_AT)) ? 1 : 0
      if ((tabs.value[rowName] ?? 0) !== dot) tabs.value[rowName] = dot
    },
    retry: () => begin(true),
  }
}
