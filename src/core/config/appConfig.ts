import { httpRequest } from '@/platform/http'
import { useAppStore } from '../appStore'
import type { AppConfig } from './answers'
import { urlBases } from './settings'

export interface Fetcher { get(address: string): Promise<{ statusCode: number, data: unknown }> }

const TIMEOUT = 10_000

export const JsonFetcher: Fetcher = {
  get: address => httpRequest({ url: address, timeout: TIMEOUT }),
}

/** Reads one of the static host's configuration files. */
export async function fetchJson<T = unknown>(address: string, fetcher: Fetcher = JsonFetcher): Promise<T> {
  const { statusCode, data } = await fetcher.get(address)
  if (statusCode !== 200) throw new Error(`远程配置请求失败: HTTP ${statusCode}`)
  return data as T
}

let loading: Promise<AppConfig> | null = null

/** The remote configuration, fetched once; a failed load is tried again by the next caller. */
export function loadAppConfig(fetcher: Fetcher = JsonFetcher): Promise<AppConfig> {
  const app = useAppStore()
  if (app.appConfigStatus === 'ready' && app.appConfig) return Promise.resolve(app.appConfig)
  loading ??= load(fetcher).finally(() => { loading = null })
  return loading
}

async function load(fetcher: Fetcher): Promise<AppConfig> {
  const app = useAppStore()
  app.beginAppConfigLoad()
  try {
    const config = await fetchJson(`${urlBases.static}/qz-config/vxbl/config.json`, fetcher)
    // A captive portal or a misconfigured host answers every address with a page of its own.
    if (typeof config !== 'object' || config === null) throw new Error('远程配置格式错误')
    app.completeAppConfigLoad(config as AppConfig)
    return config as AppConfig
  }
  catch (error) {
    app.failAppConfigLoad(error)
    throw error
  }
}
