import { appVersion, getDeviceInfo, runtimeVersion } from '@/platform/device'
import { httpRequest } from '@/platform/http'
import { whenIdle } from '@/platform/idle'
import { pageStack } from '@/platform/pages'
import { makeRoomBy, windowStorage } from '@/platform/storage'
import { ApiClient } from './api/client'
import { ApiError } from './api/errors'
import { useAppStore } from './appStore'
import { apiConfig, logService } from './config/settings'
import { AnalyticsTracker } from './consent/analytics'
import { PrivacyGate } from './consent/privacyGate'
import { RuntimeServices } from './consent/runtime'
import { useRuntimeStore } from './consent/stores'
import { readTrail } from './log/breadcrumbs'
import { sanitizeRoute } from './log/redact'
import { ErrorReporter } from './log/reporter'
import { LogSink } from './log/sink'
import { AuthService } from './session/auth'
import { useSessionStore } from './session/stores'
import { StorageDriver } from './storage/driver'
import { StorageService } from './storage/service'

// The one instance of each service. They know one another only through the functions handed over here,
// so that client, session and log stay free of circles.

const routes = () => pageStack.value.map(page => page.route)
const userid = () => useSessionStore().userInfo?.userid ?? ''
const devicePlatform = () => useAppStore().device?.platform || getDeviceInfo().platform

export const storage = new StorageService()
makeRoomBy(() => storage.makeRoom())
/** For this window alone: another one may belong to another child. */
export const windowStore = new StorageService(new StorageDriver(windowStorage))

export const logSink = new LogSink((topic, body) => httpRequest({
  url: `${logService.endpoint}/tracklog?topic_id=${encodeURIComponent(logService.topics[topic])}`,
  method: 'POST',
  header: { 'content-type': 'application/json' },
  data: body,
  timeout: 6000,
}))

export const reporter = new ErrorReporter(logSink, {
  userid,
  page: () => routes().at(-1) ?? '/unknown',
  device: () => (useAppStore().device?.deviceInfo as Record<string, unknown> | undefined) ?? '',
  version: () => appVersion.name,
  platform: () => ({ android: 'app-android', ios: 'app-ios' })[devicePlatform()] ?? 'app',
  networkType: () => useRuntimeStore().networkType,
  diagnostics: () => ({
    sdkVersion: runtimeVersion(),
    clientVersion: appVersion.name,
    pages: routes().slice(-10).map(sanitizeRoute),
    ...readTrail(),
  }),
})

export const api: ApiClient = new ApiClient({
  config: apiConfig,
  transport: { request: httpRequest },
  storage,
  getToken: () => auth.getToken(),
  clearToken: sent => auth.clearToken(sent),
  authenticate: () => auth.login(),
  onAdmission: (objection) => { useAppStore().objection = objection },
  device: () => ({ platform: devicePlatform(), versionCode: appVersion.code }),
  clock: () => Date.now() / 1000,
  onRequestError(error, url, request) {
    // The task was done already: an everyday answer.
    if (error instanceof ApiError && error.code === 667 && url.endsWith('/api/product/user/point/task/complete')) return
    void reporter.report({ error, scene: 'request', data: { url, request } })
  },
})

export const auth: AuthService = new AuthService(api, storage)

export const runtimeServices = new RuntimeServices()

const ignore = () => {}

export const privacyGate: PrivacyGate = new PrivacyGate({
  storage,
  reportLaunch(options) {
    // The services start before the session is restored; the report waits for it.
    const report = () => {
      api.request('/api/product/yw/enter', { device_info: useAppStore().device?.deviceInfo ?? {} }).catch(ignore)
      analytics.report('wx_cn_scene', {
        open_path: options.path ?? '',
        open_scene: String(options.scene ?? '000000'),
        open_query: JSON.stringify(options.query ?? {}),
        open_referrerInfo: JSON.stringify(options.referrerInfo ?? {}),
      }, { reportSourcePage: false })
    }
    if (useSessionStore().userInfo) return report()
    const stop = auth.onUserReady(() => {
      stop()
      // Nobody waits for it, but everybody for the first page.
      whenIdle(report)
    })
  },
  reportOnlineDuration(milliseconds) {
    // Once another window has signed somebody in, the call would count for that pupil.
    if (userid() && !auth.isSuperseded) api.request('/api/product/user/statistic', { userid: userid(), online_duration: milliseconds }).catch(ignore)
  },
})

export const analytics = new AnalyticsTracker({
  isAllowed: () => privacyGate.isRuntimeAllowed(),
  routes,
  userid: () => String(userid()),
})
