/*
 * Checks when the notice of a weak network appears and disappears, with faked timers and a mocked
 * network type. The runtime store drives the watcher, while `check` asks the device.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useRuntimeStore } from '@/core/consent/stores'
import * as device from '@/platform/device'
import { practiceModes } from './modes'
import { useNetworkNotice } from './networkNotice'

test('a slow network is told of when a reading starts, a lost one at once, and only where somebody sees it', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  vi.spyOn(device, 'getNetworkType').mockResolvedValue({ networkType: '3g' })
  let isShown = true
  const { text, check } = effectScope().run(() => useNetworkNotice(practiceModes.read, () => isShown, 2000))!
  const turnTo = async (type: string) => {
    useRuntimeStore().setNetwork(type !== 'none', type)
    await nextTick()
  }

  // The watcher passes over 3g, but `check` counts it as slow.
  await turnTo('3g')
  expect(text.value).toBe('')
  await check()
  expect(text.value).toBe('当前网络状况不佳，可能会影响朗读得分')
  await vi.advanceTimersByTimeAsync(2000)
  expect(text.value).toBe('')
  await turnTo('none')
  expect(text.value).not.toBe('')

  // Lets the notice for the lost line run out, so that the empty text below shows that 2g was held
  // back.
  await vi.advanceTimersByTimeAsync(2000)
  isShown = false
  await turnTo('2g')
  expect(text.value).toBe('')
})
