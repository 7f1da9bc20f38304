import type { ApiClient } from '@/core/api/client'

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

export async function fetchWelfareTasks(client: Pick<ApiClient, 'request'>, unionid?: string): Promise<WelfareTask[]> {
  const { data } = await client.request('/api/product/tasks/list', { user_union_id: unionid })
  return Array.isArray(data) ? data : []
}
