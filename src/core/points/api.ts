import type { ApiClient } from '../api/client'
import type { UserRecord } from '../session/user'
import type { PointsBalance, TaskCompletion } from './answers'

/** Takes a call to the server; nothing when that has to wait for the network. */
export type Deliver = (path: typeof COMPLETE_TASK, body: object) => Promise<TaskCompletion | undefined>

export const COMPLETE_TASK = '/api/product/user/point/task/complete'

/** The record of what earned the points lets the server pay for it once, whoever asks. */
export const taskCompletion = (task_slug: string, { unionid, is_vip }: UserRecord, record_id?: number | string) =>
  ({ task_slug, unionid, user_is_vip: is_vip, ...record_id && { record_id } })

export function createPointsApi(api: Pick<ApiClient, 'request'>) {
  return {
    async getUserInfo(user: UserRecord | null): Promise<PointsBalance> {
      const params = user ? { user_open_id: user.openid, user_union_id: user.unionid, user_id: user.userid } : {}
      return (await api.request('/api/product/user/point/info', params)).data
    },
    completeTask(task: ReturnType<typeof taskCompletion>, deliver: Deliver = async (path, body) => (await api.request(path, { ...body })).data) {
      return deliver(COMPLETE_TASK, task)
    },
  }
}

export type PointsApi = ReturnType<typeof createPointsApi>
