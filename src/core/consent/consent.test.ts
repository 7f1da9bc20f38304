/*
 * Checks how consent is stored, when PrivacyGate starts and times its services, and how
 * RuntimeServices schedules the font. Each test begins with fake timers, an empty localStorage and
 * a new Pinia, since both classes keep part of their state in stores. Time moves only when a test
 * advances it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DeviceSnapshot } from '../config/device'
import { StorageService } from '../storage/service'
import { storage } from '../services'
import { recordConsent } from './consent'
import { PrivacyGate } from './privacyGate'
import { RuntimeServices } from './runtime'
import { useRuntimeStore } from './stores'

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  localStorage.clear()
  setActivePinia(createPinia())
})

function gate() {
  const reportLaunch = vi.fn()
  const reportOnlineDuration = vi.fn()
  return { reportLaunch, reportOnlineDuration, gate: new PrivacyGate({ storage: new StorageService(), reportLaunch, reportOnlineDuration }) }
}

// The mocked setItem refuses to write while a single key is left, so the cached lesson has to go
// before the agreement fits. The last check finds the '1' of the agreement alone.
test('a device full of answers makes room for the agreement, which nobody is asked for twice', () => {
  storage.setCache('lessons', '读'.repeat(3000), 1000)
  const setItem = localStorage.setItem.bind(localStorage)
  vi.spyOn(localStorage, 'setItem').mockImplementation((name, value) => {
    if (Object.keys(localStorage).length) throw new Error('QuotaExceededError')
    setItem(name, value)
  })
  recordConsent()
  expect(Object.values(localStorage)).toEqual(['1'])
})

// The options given to initialize are kept until authorize starts the services; the empty ones
// from onShow must not replace them. The later onShow finds the services running and reports no
// second launch.
test('the launch is reported once the pupil agrees, with the options of the start', () => {
  const { gate: privacy, reportLaunch } = gate()
  privacy.initialize({ path: 'pages/index/index' })
  privacy.onShow({})
  expect(reportLaunch).not.toHaveBeenCalled()
  privacy.authorize()
  privacy.onShow({})
  expect(reportLaunch).toHaveBeenCalledExactlyOnceWith({ path: 'pages/index/index' })
})

// The first visit lasts 999 ms and is dropped. Setting the system time moves Date but not
// performance.now, so the second visit still measures 5000. The repeated onHide finds no visit
// open.
test('the time online runs from show to hide; a glance of less than a second does not count', () => {
  const { gate: privacy, reportOnlineDuration } = gate()
  privacy.authorize()
  vi.advanceTimersByTime(999)
  privacy.onHide()
  privacy.onShow({})
  // Somebody puts the device's clock right.
  vi.setSystemTime(Date.now() + 365 * 24 * 60 * 60 * 1000)
  vi.advanceTimersByTime(5000)
  privacy.onHide()
  privacy.onHide()
  expect(reportOnlineDuration).toHaveBeenCalledExactlyOnceWith(5000)
})

// Hiding after 1000 of the 1500 ms cancels the timer, and showing starts the full delay again. The
// rejected load still counts as the one attempt.
test('the font is fetched once, after the app has been in view for a moment', async () => {
  const platform = { watchNetwork: vi.fn(callback => callback({ isConnected: false, networkType: '' })), loadFonts: vi.fn().mockRejectedValue(new Error('no font')) }
  const services = new RuntimeServices(platform)
  services.initialize({ platform: 'android' } as DeviceSnapshot)
  vi.advanceTimersByTime(1000)
  services.onHide()
  vi.advanceTimersByTime(5000)
  expect(platform.loadFonts).not.toHaveBeenCalled()
  services.onShow()
  await vi.advanceTimersByTimeAsync(1500)
  services.onHide()
  services.onShow()
  await vi.advanceTimersByTimeAsync(5000)
  expect(platform.loadFonts).toHaveBeenCalledOnce()
  expect(useRuntimeStore()).toMatchObject({ isConnected: false, networkType: 'unknown', fontReady: false, fontError: 'no font' })
})
