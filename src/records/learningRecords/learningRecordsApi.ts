/*
 * Fetches and changes a pupil's learning records through the shared client. Profile lookups go to
 * functions that other code can use too, and likes go through the reading tools. The lists come
 * back as arrays even when the answer has no data, so the page can map them unchecked. Nothing is
 * caught here: a refused or failed request reaches the caller, who decides what to show.
 */
import type { ApiClient } from '@/core/api/client'
import { fetchStudySummary, fetchUsersInfo } from '@/core/profile/lookups'
import type { PublicUserInfo, StudySummary } from '@/core/profile/answers'
import { readingApi } from '@/reading/report/tools'
import { api } from '@/core/services'
import { likeSourceOf } from '../actionRecord'
import type { ActionRecord, ActionRecordGroup, FamilyMember } from '../answers'

export type Id = number | string

class LearningRecordsApi {
  constructor(private client: Pick<ApiClient, 'request'>, private readings: Pick<typeof readingApi, 'like'> = readingApi) {}

  summary = (userid: Id, share_key?: string): Promise<StudySummary> => fetchStudySummary(this.client, userid, share_key)
  user = (userid: Id): Promise<PublicUserInfo | undefined> => fetchUsersInfo(this.client, userid)

  async family(): Promise<FamilyMember[]> {
    const { data } = await this.client.request('/api/product/family/for/inviter', {})
    return data?.members ?? []
  }

  /** The days of the range on which something was studied. */
  async dates(userid: Id, start_date: string, end_date: string, share_key?: string): Promise<string[]> {
    const { data } = await this.client.request('/api/product/yw/user/learning/date/query', { userid, start_date, end_date, share_key })
    // An empty list clears the calendar's marks, whereas a rejected request leaves the old ones
    // standing.
    return Array.isArray(data) ? data : []
  }

  async records(userid: Id, date: string, share_key?: string): Promise<ActionRecordGroup[]> {
    const { data } = await this.client.request('/api/product/yw/user/action/record/query', { userid, date, share_key })
    // Groups without records are dropped, so no tab stands for an empty list. Likes become
    // numbers: "3" gives 3, a missing count 0. A "0" left as text would be truthy and block
    // liking.
    return (data?.list ?? []).filter(({ records }) => records?.length).map(group => ({
      ...group,
      records: group.records.map(record => ({ ...record, like_count: Number(record.like_count) || 0 })),
    }))
  }

  async remove(userid: Id, id: Id): Promise<void> {
    await this.client.request('/api/product/yw/user/action/record/delete', { id, userid })
  }

  async like(userid: Id, record: ActionRecord): Promise<void> {
    await this.readings.like({ userid, record_id: record.record_id, from: likeSourceOf(record) })
  }
}

export const learningRecordsApi = new LearningRecordsApi(api)
