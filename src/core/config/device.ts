/*
 * Gathers what the platform tells of window and device into one snapshot, with defaults for what
 * is missing. captureDeviceSnapshot asks a provider, which can be replaced, and derives the title
 * bar, notch and proportions from its answers. The default provider reads the window through a
 * module-wide cache, so a later snapshot repeats old sizes unless readWindowInfo was called with
 * force.
 */
import { type DeviceInfo, getDeviceInfo, getWindowInfo, type WindowInfo } from '@/platform/device'

export interface MenuButtonRect { top: number, height: number, bottom?: number, left?: number, width?: number }

export interface DeviceSnapshot extends WindowInfo {
  platform: string
  deviceInfo: Partial<DeviceInfo>
  menuButtonRect: MenuButtonRect
  /** Top edge and height of the title bar that each page draws itself. */
  pagePaddingTop: number
  navtitleHeight: number
  /** A screen with a notch. */
  isHair: boolean
  aspectRatio: number
}

const TITLE_HEIGHT = 44
const NOTCH_FROM = 20

let windowInfo: WindowInfo | null = null

export function readWindowInfo(force = false): Partial<WindowInfo> {
  if (force || !windowInfo) windowInfo = getWindowInfo()
  return windowInfo ?? {}
}

const DeviceInfoProvider = {
  getWindowInfo: (): Partial<WindowInfo> => readWindowInfo(),
  getDeviceInfo: (): Partial<DeviceInfo> => ({ ...getDeviceInfo() }),
  getMenuButtonRect(): MenuButtonRect {
    const { statusBarHeight = 0, windowWidth = 0 } = readWindowInfo()
    // A button without width at the window's right edge, as high as the title bar and right below
    // the status bar.
    return { top: statusBarHeight, height: TITLE_HEIGHT, bottom: statusBarHeight + TITLE_HEIGHT, left: windowWidth, width: 0 }
  },
}

/**
 * Null and undefined count as no answer, as does an exception. Questions are called without their
 * object, so they can't use "this".
 */
function ask<T>(question: () => T, fallback: T): T {
  try {
    return question() ?? fallback
  }
  catch {
    return fallback
  }
}

/**
 * Turns undefined, and text that is no number, into 0.
 */
const numberOf = (value: unknown): number => Number(value) || 0

export function captureDeviceSnapshot(provider = DeviceInfoProvider): DeviceSnapshot {
  const info = ask<Partial<WindowInfo>>(provider.getWindowInfo, {})
  const deviceInfo = ask<Partial<DeviceInfo>>(provider.getDeviceInfo, {})
  const statusBarHeight = numberOf(info.statusBarHeight)
  // With a status bar of 20 the fallback starts at 24.
  const menuButtonRect = ask(provider.getMenuButtonRect, { top: statusBarHeight + 4, height: 32 })
  const screenWidth = numberOf(info.screenWidth)
  const screenHeight = numberOf(info.screenHeight)
  return {
    platform: deviceInfo.platform ?? '',
    deviceInfo,
    windowWidth: numberOf(info.windowWidth),
    windowHeight: numberOf(info.windowHeight),
    screenWidth,
    screenHeight,
    statusBarHeight,
    menuButtonRect,
    pagePaddingTop: menuButtonRect.top,
    navtitleHeight: menuButtonRect.height,
    isHair: statusBarHeight > NOTCH_FROM,
    aspectRatio: screenHeight > 0 ? Math.round(screenWidth / screenHeight * 100) / 100 : 0,
  }
}
