/*
 * Fetches the welfare tasks for a union id; an answer that is no list becomes an empty one.
 */
import type { ApiClient } from '@/core/api/client'
import type { WelfareTask } from './answers'

export async function fetchWelfareTasks(client: Pick<ApiClient, 'request'>, unionid?: string): Promise<WelfareTask[]> {
  const { data } = await client.request('/api/product/tasks/list', { user_union_id: unionid })
  return Array.isArray(data) ? data : []
}
