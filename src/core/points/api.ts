import type { ApiClient } from '../api/client'
import type { UserRecord } from '../session/user'

interface PointsBalance {
  info?: { total_usable_point?: number | string, total_un_gain_point?: number | string }
}

/** The answer to a completed task; the reward cards read further members. */
export interface TaskCompletion {
  /** What the daily limit still allows. */
  can_gain_point?: number | string
  /** What this task earned. */
  un_gain_point?: number | string
  record_id?: number | string
  gift_goods?: unknown
  [member: string]: unknown
}

/** Takes a call to the server. */
export type Deliver = (path: string, body: object) => Promise<TaskCompletion>

export function createPointsApi(api: Pick<ApiClient, 'request'>) {
  return {
    async getUserInfo(user: UserRecord | null): Promise<PointsBalance> {
      const params = user ? { user_open_id: user.openid, user_union_id: user.unionid, user_id: user.userid } : {}
      return (await api.request<PointsBalance>('/api/product/user/point/info', params)).data
    },
    completeTask(slug: string, user: UserRecord, deliver: Deliver = async (path, body) => (await api.request<TaskCompletion>(path, { ...body })).data): Promise<TaskCompletion> {
      return deliver('/api/product/user/point/task/complete', { task_slug: slug, unionid: user.unionid, user_is_vip: user.is_vip })
    },
  }
}

export type PointsApi = ReturnType<typeof createPointsApi>
