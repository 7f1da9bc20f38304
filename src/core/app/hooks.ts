import { startAnewOn } from '@/platform/address'
import { getEnterOptions, openEntry } from '@/platform/app'
import { onApp } from '@/platform/appEvents'
import { idle } from '@/platform/idle'
import { keepOnDevice } from '@/platform/offline/registration'
import { pageStack } from '@/platform/pages'
import { onStorageChanged } from '@/platform/storage'
import { type LaunchOptions, useAppStore } from '../appStore'
import { waitForConsent } from '../consent/consent'
import { entryProcessor } from '../entry'
import { recordBreadcrumb, recordMemoryWarning } from '../log/breadcrumbs'
import { sanitizeRoute } from '../log/redact'
import { checkLoginForPage, isLoginOpen, pageForSuccessor } from '../router/login'
import { recoverMissingPage } from '../router/recover'
import { auth, logSink, privacyGate, reporter, runtimeServices, storage } from '../services'
import { setShareAppVisible } from '../share/instances'
import { ensureBootstrap } from './bootstrap'

// A show that comes before the consent is made up for on acceptance, unless the app was hidden again by then.
let deferredShow: 'none' | 'waiting' | 'hidden' = 'none'

const crumb = ({ path, scene }: LaunchOptions) => ({ path: sanitizeRoute(path), scene: scene ?? 0 })

export function installAppHooks(): void {
  onApp('launch', (options) => {
    recordBreadcrumb('app.launch', crumb(options))
    onApp('memoryWarning', recordMemoryWarning)
    useAppStore().recordLaunchOptions(options)
    queueMicrotask(() => {
      ensureBootstrap(options).catch(error => console.error('[app bootstrap failed]', error))
    })
  })
  onApp('show', onShow)
  onApp('hide', onHide)
  onApp('error', error => report(error, 'app.onError'))
  onApp('unhandledRejection', ({ reason }) => report(reason, 'app.onUnhandledRejection'))
  onApp('pageNotFound', recover)
  onStorageChanged(restartForOther)
  void Promise.resolve(waitForConsent()).then(keepOnDevice)
}

function report(error: unknown, data: string): void {
  if (!waitForConsent()) void reporter.report({ error, data, scene: 'default' })
}

function onShow(): void {
  setShareAppVisible(true)
  const consent = waitForConsent()
  if (!consent) return showRoutine()
  if (deferredShow === 'none') {
    void consent.then(() => {
      const wanted = deferredShow === 'waiting'
      deferredShow = 'none'
      if (wanted) showRoutine()
    })
  }
  deferredShow = 'waiting'
}

let isRestarting = false

/** Another window has signed somebody in or out: what this one shows belongs to a session that is gone. */
function restartForOther(): boolean {
  // Each value that the other window stores is told by itself, also while this one is on its way already.
  if (isRestarting) return true
  storage.forget()
  auth.heedOther()
  isRestarting = useAppStore().bootstrapStatus === 'ready' && auth.isSuperseded
  if (isRestarting) startAnewOn(pageForSuccessor())
  return isRestarting
}

function showRoutine(): void {
  if (restartForOther()) return
  const entry: LaunchOptions = getEnterOptions() ?? {}
  recordBreadcrumb('app.show', crumb(entry))
  useAppStore().recordShowOptions(entry)
  runtimeServices.onShow()
  storage.scheduleCleanup()
  privacyGate.onShow(entry)
  ensureBootstrap()
    // The first page is painted before anybody looks at the link through which the pupil came.
    .then(idle)
    .then(() => {
      checkLoginForPage()
      return entryProcessor.onShow(entry)
    })
    .catch(error => reporter.report({ error, data: 'globalBusinessService.onShow', scene: 'default' }))
}

function onHide(): void {
  setShareAppVisible(false)
  if (waitForConsent()) {
    if (deferredShow !== 'none') deferredShow = 'hidden'
    return
  }
  logSink.flush()
  recordBreadcrumb('app.hide')
  runtimeServices.onHide()
  privacyGate.onHide()
  storage.pauseCleanup()
}

async function recover(event: { path: string, query: Record<string, string> }): Promise<void> {
  const data = 'app.onPageNotFound'
  recordBreadcrumb('route.missing', { path: sanitizeRoute(event.path) })
  try {
    const { status, url, error } = await recoverMissingPage(event)
    recordBreadcrumb('route.recovered', { path: sanitizeRoute(url), status })
    if (status !== 'failed') return
    void reporter.report({ error: error ?? new Error('历史入口跳转失败'), data })
    // To a guest the login may have opened instead.
    if (!pageStack.value.length && !isLoginOpen()) openEntry(url)
  }
  catch (error) {
    void reporter.report({ error, data })
  }
}
