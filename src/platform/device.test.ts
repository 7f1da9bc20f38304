/*
 * Walks a fake connection through a series of network changes and records at which of them
 * `onNetworkBack` calls its listener.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { onNetworkBack } from './device'

const connection = Object.assign(new EventTarget(), { type: 'wifi', effectiveType: '4g' })

afterEach(() => void vi.unstubAllGlobals())

test('on the way a mobile network changes its pace all the time, which is no new network; one after WLAN is', () => {
  vi.stubGlobal('navigator', { onLine: true, connection })
  const heard: string[] = []
  let now = ''
  const stop = onNetworkBack(() => heard.push(now))
  // From wifi, the first step is new; 3g and 2g still count as mobile. `none` is no network, so
  // the 4g after it is new again. On wifi the pace isn't read, so the last step changes nothing.
  const steps = [['cellular', '4g'], ['cellular', '3g'], ['cellular', '2g'], ['none', '2g'], ['cellular', '4g'], ['wifi', '4g'], ['wifi', '3g']] as const
  for (const [type, effectiveType] of steps) {
    now = `${type} ${effectiveType}`
    Object.assign(connection, { type, effectiveType }).dispatchEvent(new Event('change'))
  }
  now = 'online'
  window.dispatchEvent(new Event('online'))
  expect(heard).toEqual(['cellular 4g', 'cellular 4g', 'wifi 4g', 'online'])
  stop()
})
