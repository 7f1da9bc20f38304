/*
 * Feeds the network state into the runtime store and loads one font after the app has stayed in
 * view for 1500 ms. Initialization and each show ask for the font timer, hiding cancels it, and
 * the guards in scheduleFont allow one timer at a time and one load per instance.
 */
import { canLoadFonts, getNetworkType, loadFontFace, type NetworkState, onNetworkChange } from '@/platform/device'
import type { DeviceSnapshot } from '../config/device'
import { urlBases } from '../config/settings'
import { useRuntimeStore } from './stores'

const RuntimePlatform = {
  watchNetwork(callback: (state: NetworkState) => void): void {
    // Asks for the state at the start, as the listener below reports changes. A failed query
    // counts as being offline.
    getNetworkType().then(
      ({ networkType }) => callback({ isConnected: networkType !== 'none', networkType }),
      () => callback({ isConnected: false, networkType: 'unknown' }),
    )
    onNetworkChange(callback)
  },
  async loadFonts(): Promise<void> {
    if (!canLoadFonts()) throw new Error('当前运行时不支持动态字体')
    await loadFontFace('楷体', `${urlBases.static}/assets/vxbl/fonts/FZKTJW-subset.ttf`)
  },
}

const FONT_DELAY = 1500

/** Watches the network and fetches the Kai font once the app has been in view for a moment. */
export class RuntimeServices {
  private initialized = false
  private fontStarted = false
  private fontTimer: ReturnType<typeof setTimeout> | null = null
  private visible = true
  fontPlatform = ''

  constructor(private platform = RuntimePlatform) {}

  initialize(snapshot: DeviceSnapshot): void {
    if (this.initialized) return
    this.initialized = true
    const runtime = useRuntimeStore()
    runtime.markInitialized()
    this.platform.watchNetwork(({ isConnected, networkType }) => runtime.setNetwork(isConnected, networkType))
    this.fontPlatform = snapshot.platform
    this.scheduleFont()
  }

  onShow(): void {
    this.visible = true
    this.scheduleFont()
    useRuntimeStore().setForeground(true)
  }

  onHide(): void {
    this.visible = false
    // Without this a timer from before the hide would keep running, and time out of view would
    // count towards the delay.
    if (this.fontTimer !== null) clearTimeout(this.fontTimer)
    this.fontTimer = null
    useRuntimeStore().setForeground(false)
  }

  private scheduleFont(): void {
    if (!this.initialized || !this.visible || this.fontStarted || this.fontTimer !== null) return
    this.fontTimer = setTimeout(() => {
      this.fontTimer = null
      if (!this.visible || this.fontStarted) return
      // Set before loading begins and not taken back on failure, so a rejected load is recorded in
      // the store but not tried again by this instance.
      this.fontStarted = true
      const runtime = useRuntimeStore()
      this.platform.loadFonts().then(() => runtime.setFontReady(), error => runtime.setFontError(error))
    }, FONT_DELAY)
  }
}
