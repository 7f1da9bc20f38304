import type { ApiClient } from '../api/client'
import { isUserRecord, type UserRecord } from '../session/user'

type Client = Pick<ApiClient, 'request'>

/** What everybody may see of a pupil. */
export interface PublicUserInfo {
  userid: number | string
  /** Some answers carry `name` instead. */
  nickname?: string
  name?: string
  avatar?: string
}

/** A pupil's counters. A missing one is 0; durations are in milliseconds. */
export interface StudySummary {
  study_days?: number
  listen_count?: number
  read_count?: number
  recite_count?: number
  morning_read_days?: number
  download_count?: number
  online_duration?: number
  today_online_duration?: number
  today_record_count?: number
  /** Goes along when the pupil's records are shared, and lets others see them. */
  share_key?: string
}

export async function fetchProfile(client: Client): Promise<UserRecord> {
  const { data } = await client.request('/api/product/user/info/get')
  if (!isUserRecord(data)) throw new Error('用户信息响应缺少 userid')
  return data
}

export async function fetchUsersInfo(client: Client, userid: number | string): Promise<PublicUserInfo | undefined> {
  const { data } = await client.request('/api/product/yw/users/info', { userids: String(userid) })
  return data[0]
}

export async function fetchStudySummary(client: Client, userid: number | string, share_key?: string): Promise<StudySummary> {
  const { data } = await client.request('/api/product/user/statistic/summary', { userid, share_key })
  return data ?? {}
}
