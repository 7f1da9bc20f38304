import { fetchWelfareTasks } from '@/components/rewards/welfareTasks'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'

export interface WelfareListItem { id: number | string, title?: string, thumbnail?: string }

/** Study material that is free for who brings enough new users. */
export interface WelfareItem {
  id?: number | string
  /** Markup. */
  content?: string
  /** New users who came through this pupil so far. */
  invite_count?: number
  /** So many are needed. */
  user_amount?: number
  share_title?: string
  share_image?: string
  share_path?: string
}

export class MemberService {
  constructor(private client: Pick<typeof api, 'request'> = api) {}

  tasks = (unionid?: string) => fetchWelfareTasks(this.client, unionid)

  async welfare(gradeId: number | string): Promise<WelfareListItem[]> {
    const { data } = await this.client.request('/api/product/welfare/list', { page: 1, perPage: 10, grade_id: gradeId })
    return Array.isArray(data) ? data : []
  }

  async detail(id: string, userid: UserRecord['userid']): Promise<WelfareItem> {
    const { data } = await this.client.request('/api/product/welfare/item', { id, userid })
    return data ?? {}
  }
}
