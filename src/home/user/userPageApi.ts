import type { ApiClient } from '@/core/api/client'
import { querySubscription } from '@/core/learning/subscription'
import { createPointsApi } from '@/core/points/api'
import { fetchProfile, fetchStudySummary } from '@/core/profile/lookups'
import { api, storage } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import type { ShareDetail } from '@/core/share/details'

/** Something for pupils or their parents, and where to get it. */
export interface WelfareTask {
  _id?: string
  image?: string
  title?: string
  desc?: string
  action_text?: string
  /** A page of the app, or a web address. */
  target_url_yw?: string
}

/** What the "mine" tab asks the server for. */
export class UserPageApi {
  constructor(private client: Pick<ApiClient, 'request'> = api, private store: typeof storage = storage) {}

  profile = () => fetchProfile(this.client)
  summary = (userid: UserRecord['userid']) => fetchStudySummary(this.client, userid)
  subscribed = (unionid?: string) => querySubscription(this.client, this.store, unionid)
  points = (user: UserRecord) => createPointsApi(this.client).getUserInfo(user)

  async tasks(unionid?: string): Promise<WelfareTask[]> {
    const { data } = await this.client.request('/api/product/tasks/list', { user_union_id: unionid })
    return Array.isArray(data) ? data : []
  }

  async share(): Promise<ShareDetail> {
    const { data } = await this.client.request<ShareDetail | null>('/api/product/share/detail', { type: 1 })
    return data ?? {}
  }
}
