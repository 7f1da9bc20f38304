/*
 * Binds the requests behind the "mine" tab to one client and one store, so that a caller passes
 * only what identifies the pupil or family. Both default to the shared services, and the
 * constructor takes others in their place.
 */
import { fetchWelfareTasks } from '@/components/rewards/welfareTasks'
import type { ApiClient } from '@/core/api/client'
import { querySubscription } from '@/core/learning/subscription'
import { createPointsApi } from '@/core/points/api'
import { fetchProfile, fetchStudySummary } from '@/core/profile/lookups'
import { api, storage } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { fetchShareDetail } from '@/core/share/details'

/** What the "mine" tab asks the server for. */
export class UserPageApi {
  constructor(private client: Pick<ApiClient, 'request'> = api, private store: typeof storage = storage) {}

  profile = () => fetchProfile(this.client)
  summary = (userid: UserRecord['userid']) => fetchStudySummary(this.client, userid)
  subscribed = (unionid?: string) => querySubscription(this.client, this.store, unionid)
  points = (user: UserRecord) => createPointsApi(this.client).getUserInfo(user)
  tasks = (unionid?: string) => fetchWelfareTasks(this.client, unionid)
  /**
   * Isn't handed the client, so one given to the constructor has no effect here.
   */
  share = () => fetchShareDetail(1)
}
