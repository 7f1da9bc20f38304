/*
 * Takes the start of the app through consent, failure and a second try, with the real store and a
 * session that is made to fail once.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useAppStore } from '../appStore'
import { recordConsent, releaseConsent } from '../consent/consent'
import { appRouter } from '../router/router'
import { auth } from '../services'
import { ensureBootstrap } from './bootstrap'

// The start goes on without the configuration, so a dead network does no harm here.
vi.mock('@/platform/http', () => ({ httpRequest: () => Promise.reject({ errMsg: 'request:fail' }) }))

test('everybody waits for the consent and then for one start, which can be tried again after a failure', async () => {
  setActivePinia(createPinia())
  const app = useAppStore()
  const setGuard = vi.spyOn(appRouter, 'setGuard')
  const initialize = vi.spyOn(auth, 'initialize').mockRejectedValueOnce(new Error('会话失败')).mockResolvedValue(null)

  const waiting = [ensureBootstrap({ path: 'pages/appBoot/index' }), ensureBootstrap()]
  await Promise.resolve()
  expect(initialize).not.toHaveBeenCalled()
  recordConsent()
  releaseConsent()
  expect((await Promise.allSettled(waiting)).map(result => result.status)).toEqual(['rejected', 'rejected'])
  // The boot page is replaced in the recorded options, or the app would be led back to it.
  expect(app).toMatchObject({ bootstrapStatus: 'error', bootstrapError: '会话失败', lastLaunchOptions: { path: 'pages/index/index' } })

  await Promise.all([ensureBootstrap(), ensureBootstrap()])
  // Four callers, but two starts: the failed one and its repeat. The guard is set once for both.
  expect(initialize).toHaveBeenCalledTimes(2)
  expect(setGuard).toHaveBeenCalledOnce()
  expect(app.bootstrapStatus).toBe('ready')
})
