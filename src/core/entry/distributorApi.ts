import { api } from '../services'
import type { UserRecord } from '../session/user'
import type { ChannelConfig } from './answers'

const HOUR = 3_600_000

export const DistributorApi = {
  async bind(distributorId: string, user: UserRecord): Promise<void> {
    await api.request('/api/product/distributor/bind', { distributor_id: distributorId, unionid: user.unionid, openid: user.openid })
  },
  /** Kept for three to six hours, so that not everybody asks again at the same moment. */
  async getChannelSetting(channel: string): Promise<ChannelConfig> {
    const cache = { durationMs: (3 + 3 * Math.random()) * HOUR, keyFields: ['channel'] }
    const { data } = await api.request('/api/product/distributor/channel/setting', { channel }, { cache })
    return data ?? {}
  },
}
