import type { AnswerOf, ApiClient } from '../api/client'
import type { StorageService } from '../storage/service'
import { remember } from '../storage/remember'
import type { UserRecord } from '../session/user'

export type AdvertItem = AnswerOf<'/api/product/advert/get'>[number]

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
    private storage: Pick<StorageService, 'getCache' | 'setCache' | 'setMark'>,
    private random: () => number = Math.random,
  ) {}

  async load(code: string): Promise<AdvertItem[]> {
    const request = this.buildRequest(code)
    const key = `advert:code:${code}:context:${JSON.stringify(request)}`
    // Each placement asks again at a time of its own.
    return remember(this.storage, key, MINUTE * (30 + 30 * this.random()), async () => (await this.api.request('/api/product/advert/get', request)).data ?? [])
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
    if (intervalOf(item) > 0) this.storage.setMark(capKey(item), 1, intervalOf(item))
  }
}
