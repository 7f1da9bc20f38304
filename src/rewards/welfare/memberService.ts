/*
 * Fetches the welfare tasks, the materials for a grade and the details of one material, all
 * through the same client.
 */
import { fetchWelfareTasks } from '@/components/rewards/welfareTasks'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import type { WelfareItem, WelfareListItem } from './answers'

export class MemberService {
  constructor(private client: Pick<typeof api, 'request'> = api) {}

  tasks = (unionid?: string) => fetchWelfareTasks(this.client, unionid)

  /**
   * Asks for the first page of ten only. Data that isn't an array becomes an empty list.
   */
  async welfare(gradeId: number | string): Promise<WelfareListItem[]> {
    const { data } = await this.client.request('/api/product/welfare/list', { page: 1, perPage: 10, grade_id: gradeId })
    return Array.isArray(data) ? data : []
  }

  async detail(id: string, userid: UserRecord['userid']): Promise<WelfareItem> {
    const { data } = await this.client.request('/api/product/welfare/item', { id, userid })
    // Without data the caller gets an object with no fields.
    return data ?? {}
  }
}
