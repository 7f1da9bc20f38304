/*
 * Loads the list of insiders from the static host, keeps it on the device and tells whether a
 * unionid is on it. A load goes through `remember`, which asks the host when the store has
 * nothing; an answer of the wrong shape throws and so isn't stored.
 */
import { fetchJson, type Fetcher, JsonFetcher } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { storage } from '@/core/services'
import { remember } from '@/core/storage/remember'
import type { InsiderConfig } from './answers'

const KEY = 'json_user_config_v2'
const DAY = 24 * 60 * 60 * 1000

export class InsiderConfigLoader {
  constructor(
    private store: Pick<typeof storage, 'getCache' | 'setCache' | 'remove'> = storage,
    private fetcher: Fetcher = JsonFetcher,
    private random: () => number = Math.random,
  ) {}

  /** `force` asks the host even if the device knows the answer. */
  load(force = false): Promise<InsiderConfig> {
    if (force) this.store.remove(KEY)
    // Kept for 7 to just under 21 days. The random part spreads the renewals, so that devices
    // which fetched together don't all return together.
    return remember(this.store, KEY, 14 * DAY * (0.5 + this.random()), async () => {
      const config = await fetchJson<InsiderConfig>(`${urlBases.static}/qz-config/common/user-config.json`, this.fetcher)
      // The page of a captive portal must not be kept for weeks.
      if (!Array.isArray(config?.insider_unionid_list)) throw new Error('远程配置格式错误')
      return config
    })
  }
}

/**
 * Compared as text, since the list may hold numbers. Without an id the answer is false, whatever
 * the list contains.
 */
export const isInsider = ({ insider_unionid_list }: InsiderConfig, unionid?: string): boolean =>
  !!unionid && insider_unionid_list.some(({ value }) => String(value) === String(unionid))

export const insiderConfigLoader = new InsiderConfigLoader()
