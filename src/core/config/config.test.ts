/*
 * Tests the device snapshot, the loading of the remote configuration and the sizes in inline
 * styles. Loading goes through a fake fetcher whose answers are used up in order. Each test gets a
 * fresh Pinia, since a configuration already marked ready would be returned without a fetch.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAppStore } from '../appStore'
import { padStyle, rpxToPadCalc } from '../layout/padStyle'
import { loadAppConfig } from './appConfig'
import { captureDeviceSnapshot } from './device'

beforeEach(() => setActivePinia(createPinia()))

const provider = (statusBarHeight: number, screenHeight = 812) => ({
  getWindowInfo: () => ({ statusBarHeight, screenWidth: 375, screenHeight }),
  getDeviceInfo: () => { throw new Error('not now') },
  getMenuButtonRect: () => ({ top: statusBarHeight, height: 44 }),
})

test('the snapshot tells a notch and the proportions, and survives a device that answers nothing', () => {
  // A status bar of 24 is above the limit of 20, and 375 / 812 rounds to 0.46; platform is empty
  // because getDeviceInfo throws.
  expect(captureDeviceSnapshot(provider(24))).toMatchObject({ isHair: true, pagePaddingTop: 24, navtitleHeight: 44, aspectRatio: 0.46, platform: '' })
  expect(captureDeviceSnapshot(provider(20, 0))).toMatchObject({ isHair: false, aspectRatio: 0 })
})

test('the configuration is fetched once for all, and again after a failure', async () => {
  const get = vi.fn()
    .mockResolvedValueOnce({ statusCode: 503, data: null })
    .mockResolvedValueOnce({ statusCode: 200, data: '<html>login</html>' })
    .mockResolvedValue({ statusCode: 200, data: { grade: 2 } })
  await expect(loadAppConfig({ get })).rejects.toThrow('远程配置请求失败: HTTP 503')
  expect(useAppStore()).toMatchObject({ appConfigStatus: 'error', appConfigError: '远程配置请求失败: HTTP 503' })
  await expect(loadAppConfig({ get })).rejects.toThrow()
  // These two share the third fetch, and the call after them is answered from the store.
  await Promise.all([loadAppConfig({ get }), loadAppConfig({ get })])
  expect(await loadAppConfig({ get })).toEqual({ grade: 2 })
  expect(get).toHaveBeenCalledTimes(3)
})

test('sizes in inline styles are fixed on tablets', () => {
  // A tablet gets 0.6px for each rpx: 25rpx becomes 15px and -5rpx becomes -3px.
  expect(rpxToPadCalc('25rpx -5rpx')).toBe('calc(var(--pad-metric, 0) * 15px + var(--phone-metric, 1) * 25rpx) calc(var(--pad-metric, 0) * -3px + var(--phone-metric, 1) * -5rpx)')
  expect(padStyle({ top: '20.0rpx', opacity: 1 })).toEqual({ top: 'calc(var(--pad-metric, 0) * 12px + var(--phone-metric, 1) * 20rpx)', opacity: 1 })
  expect(padStyle(undefined)).toBeUndefined()
})
