import { version } from '../../package.json'
import { deviceRecords } from './storage'

export interface WindowInfo {
  windowWidth: number
  windowHeight: number
  screenWidth: number
  screenHeight: number
  statusBarHeight: number
}

export interface DeviceInfo {
  platform: string
  brand: string
  model: string
  system: string
  deviceId: string
}

export interface NetworkState { isConnected: boolean, networkType: string }

/** The code is what the system compares packages by. */
export const appVersion = { name: version, code: Number(import.meta.env.VITE_VERSION_CODE) || 100 }
export const runtimeVersion = (): string => /(?:Chrome|Version)\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? ''

/**
 * In a frame or a desktop window the app's screen is the window itself. On a phone or tablet it is the real one,
 * because an open keyboard makes the window so low that a tablet would pass for a phone.
 */
export function getWindowInfo(): WindowInfo {
  const fillsScreen = window.self === window.top && Math.abs(screen.width - innerWidth) < 2
  return {
    windowWidth: innerWidth,
    windowHeight: innerHeight,
    screenWidth: fillsScreen ? screen.width : innerWidth,
    screenHeight: fillsScreen ? screen.height : innerHeight,
    statusBarHeight: readSafeTop(),
  }
}

/** In megabytes; 0 where the browser doesn't tell. */
export const deviceMemory = (): number => ((navigator as { deviceMemory?: number }).deviceMemory ?? 0) * 1024

/** The person asked the system for less motion. Stylesheets ask by themselves. */
export const wantsStillness = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches

function readSafeTop(): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--safe-top')) || 0
}

export function getDeviceInfo(): DeviceInfo {
  const agent = navigator.userAgent
  // An iPad calls itself a Macintosh, of which none has a touch screen.
  const apple = /iPhone|iPad|iPod/.test(agent) || (/Macintosh/.test(agent) && navigator.maxTouchPoints > 1)
  return {
    // Everything that isn't an Apple device follows the rules of Android, a desktop browser too.
    platform: apple ? 'ios' : 'android',
    brand: apple ? 'Apple' : /huawei/i.test(agent) ? 'HUAWEI' : '',
    model: /;\s*([^;)]+?)\s+Build\//.exec(agent)?.[1] ?? '',
    system: /\(([^)]+)\)/.exec(agent)?.[1] ?? '',
    deviceId: deviceId(),
  }
}

/** Only Apple's phones and tablets tell. */
export const isOnHomeScreen = (): boolean => !!(navigator as { standalone?: boolean }).standalone

/** Safari deletes what a site has stored after seven days without a visit. It spares apps on the home screen. */
export const isForgottenUnvisited = (): boolean =>
  getDeviceInfo().platform === 'ios' && /Version\/.+Safari\//.test(navigator.userAgent) && !isOnHomeScreen()

function deviceId(): string {
  const known = deviceRecords.get('id')
  if (known) return known
  const id = Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')
  deviceRecords.set('id', id)
  return id
}

interface Connection extends EventTarget { type?: string, effectiveType?: string }

const connection = (): Connection | undefined => (navigator as { connection?: Connection }).connection

function readNetwork(): NetworkState {
  if (!navigator.onLine) return { isConnected: false, networkType: 'none' }
  const { type, effectiveType = 'unknown' } = connection() ?? {}
  // That it is a mobile network says nothing of how quick it is.
  const isTold = type && type !== 'unknown' && type !== 'cellular'
  return { isConnected: true, networkType: isTold ? type : effectiveType.replace('slow-2g', '2g') }
}

export const getNetworkType = async (): Promise<{ networkType: string }> => ({ networkType: readNetwork().networkType })

/** Whether a mobile network is quick or slow, it is the same one. */
const kindOf = ({ networkType }: NetworkState) => networkType.replace(/^\dg$/, 'mobile')

/** A network `isNew` if there was none before, or one of another kind. */
export function onNetworkChange(listener: (state: NetworkState, isNew: boolean) => void): () => void {
  let last = readNetwork()
  const tell = ({ type }: Event) => {
    const state = readNetwork()
    const isNew = type === 'online' || state.networkType !== 'none' && kindOf(state) !== kindOf(last)
    // The connection also tells of every little change of its pace.
    if (type !== 'change' || state.networkType !== last.networkType) listener(state, isNew)
    last = state
  }
  const sources: [EventTarget | undefined, string][] = [[window, 'online'], [window, 'offline'], [connection(), 'change']]
  for (const [source, name] of sources) source?.addEventListener(name, tell)
  return () => {
    for (const [source, name] of sources) source?.removeEventListener(name, tell)
  }
}

/** For what failed and is worth another try at once: on the way through a town, mobile networks change their pace each minute. */
export const onNetworkBack = (listener: () => void): () => void => onNetworkChange((_, isNew) => isNew && listener())

export function onWindowResize(listener: () => void): () => void {
  addEventListener('resize', listener)
  return () => removeEventListener('resize', listener)
}

export const canLoadFonts = (): boolean => typeof FontFace === 'function' && !!document.fonts

let endWait: () => void
/** Resolves when the letters that a page is read in have come, or can't. What nobody waits for yet leaves them the line. */
export const lettersCame = new Promise<void>((resolve) => { endWait = resolve })

export async function loadFontFace(family: string, address: string): Promise<void> {
  const face = new FontFace(family, `url("${address}")`)
  document.fonts.add(await face.load().finally(endWait))
}

/** Opens a web page in a browser window of its own; false when that isn't possible. */
export function openInBrowser(address: string): boolean {
  if (!/^https?:\/\//i.test(new URL(address, location.href).href)) return false
  const opened = window.open(address, '_blank')
  if (opened) opened.opener = null
  return !!opened
}

/** Where this copy of the app was served from. */
export const ownOrigin = (): string => location.origin
