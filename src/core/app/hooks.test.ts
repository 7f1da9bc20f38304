/*
 * Sends app events to the installed hooks and watches which services they reach before and after
 * the consent. The hooks are installed once for the whole file, while the stored data is cleared
 * and the services are stubbed before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { emitApp } from '@/platform/appEvents'
import { useAppStore } from '../appStore'
import { releaseConsent, recordConsent } from '../consent/consent'
import { reporter, runtimeServices, storage } from '../services'
import { StorageService } from '../storage/service'
import { installAppHooks } from './hooks'

vi.mock('@/platform/http', () => ({ httpRequest: () => Promise.reject({ errMsg: 'request:fail' }) }))
vi.mock('../share', () => ({ setShareAppVisible: () => {} }))

setActivePinia(createPinia())
installAppHooks()

beforeEach(() => {
  localStorage.clear()
  vi.spyOn(runtimeServices, 'onShow').mockReturnValue()
  vi.spyOn(runtimeServices, 'onHide').mockReturnValue()
  vi.spyOn(reporter, 'report').mockResolvedValue(undefined)
})

async function accept(): Promise<void> {
  recordConsent()
  releaseConsent()
  // Waits for a timer, so that what hangs on the released promise has run before a test looks at
  // the result.
  await new Promise(resolve => setTimeout(resolve))
}

// The last state counts, not the number of events: an app that is hidden when the consent comes
// has nothing to catch up on.
test.each([
  ['shown', ['show'], 1],
  ['shown and hidden', ['show', 'hide'], 0],
  ['shown, hidden and shown again', ['show', 'hide', 'show'], 1],
] as const)('an app that was %s before the consent catches up %o', async (_, events, routines) => {
  for (const event of events) emitApp(event)
  expect(runtimeServices.onShow).not.toHaveBeenCalled()
  await accept()
  expect(runtimeServices.onShow).toHaveBeenCalledTimes(routines)
})

test('faults are reported only after the consent', async () => {
  emitApp('error', new Error('early'))
  expect(reporter.report).not.toHaveBeenCalled()
  await accept()
  emitApp('unhandledRejection', { reason: 'late' })
  // The reason is taken out of the event and reported as the error itself.
  expect(reporter.report).toHaveBeenCalledWith(expect.objectContaining({ error: 'late', data: 'app.onUnhandledRejection' }))
})

test('coming back to a window whose pupil was replaced in another one begins anew', async () => {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  await accept()
  useAppStore().completeBootstrap({} as never)
  // The first show finds no token and sets what later ones are compared with.
  emitApp('show')
  expect([storage.getRaw('token'), reload.mock.calls.length]).toEqual([null, 0])
  // The other window has a driver of its own over the same storage.
  new StorageService().setRaw('token', 'of another pupil')
  emitApp('show')
  // A browser sends this event only to the other windows, so it is sent by hand here. Together
  // with the show before it, it must lead to one reload, not two.
  dispatchEvent(new Event('storage'))
  expect(reload).toHaveBeenCalledOnce()
})
