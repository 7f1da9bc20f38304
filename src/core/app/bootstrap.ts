import { isTooOldFor, TOO_OLD } from '@/platform/oldBrowser'
import { type LaunchOptions, useAppStore } from '../appStore'
import { loadAppConfig } from '../config/appConfig'
import { captureDeviceSnapshot } from '../config/device'
import { waitForConsent } from '../consent/consent'
import { loginGuard, requireNewSession } from '../router/login'
import { appRouter } from '../router/router'
import { auth, privacyGate, runtimeServices } from '../services'
import { useMembershipStore, useSessionStore } from '../session/stores'

let started: Promise<void> | null = null
let guarded = false

/** The start of the app's services, once for everybody who waits for it. After a failure the next caller tries again. */
export function ensureBootstrap(options?: LaunchOptions): Promise<void> {
  if (started) return started
  const consent = waitForConsent()
  if (consent) return consent.then(() => ensureBootstrap(options))
  started = bootstrap(options).catch((error) => {
    started = null
    useAppStore().failBootstrap(error)
    throw error
  }).catch((error) => {
    // Also where the lines above are beyond an old browser.
    throw isTooOldFor(error) ? new Error(TOO_OLD, { cause: error }) : error
  })
  return started
}

async function bootstrap(options?: LaunchOptions): Promise<void> {
  const app = useAppStore()
  guardPages()
  app.beginBootstrap()

  const launch = { ...options ?? app.lastLaunchOptions }
  if (launch.path === 'pages/appBoot/index') launch.path = 'pages/index/index'
  app.recordLaunchOptions(launch)

  const device = captureDeviceSnapshot()
  app.recordDevice(device)
  runtimeServices.initialize(device)
  privacyGate.initialize(launch)
  // Nobody has to wait for the configuration: whoever needs it asks again.
  loadAppConfig().catch(() => {})

  const session = auth.initialize()
  // The stored pupil counts until the server has answered, which may take long.
  const stored = useSessionStore().userInfo
  useMembershipStore().syncUser(stored)
  // The browser has thrown away the agreement, too, with which every login begins.
  if (await session && !stored) privacyGate.authorize()
  app.completeBootstrap(device)
}

function guardPages(): void {
  if (guarded) return
  guarded = true
  auth.setLoginRequired(requireNewSession)
  appRouter.setGuard(loginGuard)
}
