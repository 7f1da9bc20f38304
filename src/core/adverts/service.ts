import type { ApiClient } from '../api/client'
import type { StorageService } from '../storage/service'
import { remember } from '../storage/remember'
import { tryToKeep } from '../storage/tryToKeep'
import type { UserRecord } from '../session/user'

export interface AdvertItem {
  id: number | string
  name?: string
  image_url: string
  /** As high as the other, and much wider: a banner in a wide place shows as much of it as there is room for, from the left. */
  wide_image_url?: string
  /** In design units. */
  width: number
  height: number
  /** "custom" is left to the page that shows the advert. */
  nav_type: 'navigate' | 'switchTab' | 'redirect' | 'miniapp' | 'follow_official' | 'group_chat' | 'custom'
  nav_path?: string
  nav_appid?: string
  /** Seconds until the advert may be shown again; without a number it always may. */
  frequency?: number | string
  /** Of the home page's popup: its place, whether it lacks a close button (2), and whether it is held instead of tapped (1). */
  pos?: 'top' | 'bottom' | 'center'
  show_close?: number
  can_longpress?: number
}

/** What the server chooses the adverts by. */
export interface AdvertAudience {
  user: UserRecord | null
  channel?: string
  distributorId?: number | string
  outm?: string
  adfn?: string
  platform?: string
}

const MINUTE = 60_000
const PLATFORMS = ['ios', 'android', 'ohos']

const intervalOf = ({ frequency }: AdvertItem) => Number.parseInt(String(frequency), 10) * 1000 || 0
const capKey = ({ id }: AdvertItem) => `banner:frequency:${id}`

/** The adverts of each placement, and how often each of them may be shown. */
export class AdvertService {
  constructor(
    private api: Pick<ApiClient, 'request'>,
    private audience: () => AdvertAudience,
    private storage: Pick<StorageService, 'getCache' | 'setCache'>,
    private random: () => number = Math.random,
  ) {}

  async load(code: string): Promise<AdvertItem[]> {
    const request = this.buildRequest(code)
    const key = `advert:code:${code}:context:${JSON.stringify(request)}`
    // Each placement asks again at a time of its own.
    return remember(this.storage, key, MINUTE * (30 + 30 * this.random()), async () => (await this.api.request<AdvertItem[] | null>('/api/product/advert/get', request)).data ?? [])
  }

  /** The adverts that may be shown now. They count as shown. */
  filterByFrequency(items: AdvertItem[]): AdvertItem[] {
    return items.filter((item) => {
      if (intervalOf(item) > 0 && this.isCapped(item)) return false
      this.markShown(item)
      return true
    })
  }

  /** One of the adverts that may be shown now. It counts as shown. */
  selectPopup(items: AdvertItem[]): AdvertItem | null {
    const candidates = items.filter(item => intervalOf(item) === 0 || (intervalOf(item) > 0 && !this.isCapped(item)))
    const chosen = candidates[Math.min(candidates.length - 1, Math.floor(this.random() * candidates.length))]
    if (!chosen) return null
    this.markShown(chosen)
    return chosen
  }

  private buildRequest(code: string) {
    const { user, channel, distributorId, outm = '', adfn = '', platform = '' } = this.audience()
    if (!user) throw new Error('用户信息未就绪')
    return {
      code,
      openid: user.openid,
      unionid: user.unionid,
      userid: user.userid,
      is_teacher: 0,
      createtime: user.createtime,
      channel,
      distributor_id: distributorId,
      outm,
      adfn,
      device_platform: PLATFORMS.includes(platform) ? platform : '',
    }
  }

  private isCapped(item: AdvertItem): boolean {
    return this.storage.getCache(capKey(item)) !== null
  }

  private markShown(item: AdvertItem): void {
    if (intervalOf(item) > 0) tryToKeep(this.storage, capKey(item), 1, intervalOf(item))
  }
}
