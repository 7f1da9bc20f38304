import { createPinia, setActivePinia } from 'pinia'
import { setBackPressHandler, startApp } from '@/platform/app'
import { emitApp } from '@/platform/appEvents'
import { onWindowResize } from '@/platform/device'
import { fetchQuietly } from '@/platform/fetchedLater'
import { setupPages } from '@/platform/pageRoutes'
import { whenIdle } from '@/platform/idle'
import { topPage } from '@/platform/pages'
import { createApp, mountApp } from '@/platform/renderer'
import { setupTabBar } from '@/platform/tabBar'
import type { CallPath } from '@/core/api/client'
import { carryCallsBy } from '@/core/api/leaveCall'
import { installAppHooks } from '@/core/app/hooks'
import { followIdentity } from '@/core/app/identity'
import { waitForConsent } from '@/core/consent/consent'
import { useDisplaySettingsStore } from '@/core/layout/displaySettings'
import { backHandlers } from '@/core/page/backHandlers'
import { pageToBegin } from '@/core/router/login'
import { appendQuery, decodeQuery } from '@/core/router/url'
import { tabItems } from '@/core/router/tabPages'
import { auth } from '@/core/services'
import App from './App.vue'
import { routes } from './routes'
import { loadView } from './screens'

const BOOT_PAGE = '/pages/appBoot/index'
const HOME_PAGE = '/pages/index/index'

declare module 'vue' {
  interface ComponentCustomProperties {
    /** The tablet layout is on. */
    $padEnabled: boolean
  }
}

const fetchOutbox = () => fetchQuietly(() => import('@/study/outbox'))

/** A link tells the same each time the app is shown: while that is on its way, once is enough. */
async function leaveOnce(path: CallPath, body: object): Promise<void> {
  const { outbox } = await fetchOutbox()
  const isSame = (other: object) => JSON.stringify(other) === JSON.stringify(body)
  if (!outbox.isExpected(path, isSame)) await outbox.leave(path, body)
}

export function startVoxbell(): void {
  const pinia = createPinia()
  setActivePinia(pinia)
  setupPages({ routes, loadView })
  setupTabBar(tabItems)
  setBackPressHandler(() => {
    const page = topPage()
    return !!page && backHandlers.back(page)
  })

  const app = createApp(App)
  app.use(pinia)
  // Vue keeps the faults of components to itself unless somebody asks for them.
  app.config.errorHandler = (error) => {
    console.error(error)
    emitApp('error', error)
  }

  const display = useDisplaySettingsStore()
  display.initialize()
  onWindowResize(() => display.updateDevice())
  Object.defineProperty(app.config.globalProperties, '$padEnabled', { get: () => display.padEnabled })

  carryCallsBy(leaveOnce)
  followIdentity()
  installAppHooks()
  mountApp(app)
  // What couldn't reach the server before the app was closed goes there now.
  auth.onUserReady(() => whenIdle(() => {
    void fetchOutbox().then(({ outbox }) => outbox.wake())
    void fetchQuietly(() => import('@/study/readings/waiting')).then(({ wakeReadings }) => wakeReadings())
  }))
  startApp(({ path, query }) => {
    // No page but the boot page may ask for the consent; it opens the wanted page afterwards.
    if (waitForConsent()) return BOOT_PAGE
    const wanted = '/' + path
    // Whoever gave it before sees the home page while the services start, not after.
    return pageToBegin(wanted === BOOT_PAGE ? HOME_PAGE : appendQuery(wanted, decodeQuery(query)))
  })
}
