/*
 * Finds out whether a newer version is on offer, from the App Store, the app's own server or the
 * phone's store, depending on the provider. All three ways come to the same result: an UpdateInfo,
 * or null when there is nothing to offer. A store lookup that fails rejects instead, so that the
 * caller doesn't take it for a settled null. Only the phone's store uses the request number and
 * the abort signal.
 */
import { appVersion } from '@/platform/device'
import { httpRequest } from '@/platform/http'
import { storeUpdatePlugin } from '@/platform/updates'
import { appUpdates } from '../config/settings'
import { api } from '../services'
import { isNewerVersion, trustedDownloadLinkPattern } from './versions'

/** "device": the browser has fetched the newer version already. */
export type UpdateProvider = 'ios' | 'huawei' | 'harmony' | 'apk' | 'device'

/**
 * `url` comes with ios and apk, `nativeId` with the phone's own store; install.ts relies on this
 * where it asserts them.
 */
export interface UpdateInfo {
  provider: UpdateProvider
  /** For the pupil to read; may be empty. */
  name: string
  /** What a refusal refers to. */
  version: string
  url?: string
  /** Number of the request to the phone's own store. */
  nativeId?: number
}

const STORE_TIMEOUT = 15_000
const LOOKUP_TIMEOUT = 8000
const SERVER_TIMEOUT = 5000

const shortName = (name: unknown) => typeof name === 'string' ? name.trim().slice(0, 32) : ''

export function checkForUpdate(provider: UpdateProvider, requestId: number, signal?: AbortSignal): Promise<UpdateInfo | null> {
  if (provider === 'ios') return askAppStore()
  if (provider === 'apk') return askServer()
  return askPhoneStore(provider, requestId, signal)
}

async function askAppStore(): Promise<UpdateInfo | null> {
  const { appStoreId, bundleId, lookupAddress, appStorePageUrl } = appUpdates
  const { statusCode, data } = await httpRequest({ url: `${lookupAddress}?id=${appStoreId}&country=cn`, timeout: LOOKUP_TIMEOUT })
    .catch(() => ({ statusCode: 0, data: null }))
  const results = (data as { results?: { trackId?: unknown, bundleId?: unknown, version?: unknown }[] } | null)?.results
  // A numeric trackId has to match the configured text, hence the String. Both ids must fit, or
  // the entry is passed over.
  const entry = Array.isArray(results) && results.find(app => String(app.trackId) === appStoreId && app.bundleId === bundleId)
  // A request that failed arrives here as status 0 and ends in the same error as an unknown app.
  if (statusCode !== 200 || !entry) throw new Error('App Store 查询失败')
  const version = String(entry.version)
  return isNewerVersion(version, appVersion.name) ? { provider: 'ios', name: version, version, url: appStorePageUrl } : null
}

async function askServer(): Promise<UpdateInfo | null> {
  const { data } = await api.request('/api/product/app/update/query', {}, { authRetries: 0, timeout: SERVER_TIMEOUT })
  const code = Number(data?.version_code)
  const url = String(data?.download_link ?? '').trim()
  // A missing code becomes NaN and fails the integer test. "230" against an installed 100 passes;
  // an equal code does not.
  const newer = Number.isSafeInteger(appVersion.code) && appVersion.code > 0 && Number.isSafeInteger(code) && code > appVersion.code
  if (!newer || !trustedDownloadLinkPattern.test(url) || /[\\\s]/.test(url)) return null
  return { provider: 'apk', name: shortName(data?.version_name), version: String(code), url }
}

/** Ends with nothing when it is given up. */
function askPhoneStore(provider: UpdateProvider, requestId: number, signal?: AbortSignal): Promise<UpdateInfo | null> {
  const plugin = storeUpdatePlugin()
  return new Promise((resolve, reject) => {
    const settle = () => {
      clearTimeout(timer)
      signal?.removeEventListener('abort', giveUp)
    }
    const giveUp = () => {
      settle()
      plugin?.cancelStoreUpdate(requestId)
      resolve(null)
    }
    const timer = setTimeout(() => {
      // The rejection has to come first: giveUp resolves with null, and only the first settling of
      // a promise counts.
      reject(new Error('检查商店更新超时'))
      giveUp()
    }, STORE_TIMEOUT)
    signal?.addEventListener('abort', giveUp)
    try {
      plugin!.checkStoreUpdate(requestId, (id, available, versionName, error) => {
        // A late answer to an earlier request must not settle this one.
        if (id !== requestId) return
        settle()
        if (error) return reject(new Error(error))
        const name = shortName(versionName)
        // Without a name the refusal is tied to the installed code, say "installed:100", and so
        // stops matching once the app has been updated.
        resolve(available ? { provider, name, version: name || `installed:${appVersion.code}`, nativeId: requestId } : null)
      })
    }
    catch {
      // A missing plugin ends here too, since the assertion above does nothing at run time and the
      // call throws.
      settle()
      reject(new Error('无法检查商店更新'))
    }
  })
}
