/*
 * Asks the server for the pupil's own record, somebody's public details and the study counters,
 * through a client that the caller passes in. Failures of the request itself go on to the caller.
 */
import type { ApiClient } from '../api/client'
import { isUserRecord, type UserRecord } from '../session/user'
import type { PublicUserInfo, StudySummary } from './answers'

type Client = Pick<ApiClient, 'request'>

export async function fetchProfile(client: Client): Promise<UserRecord> {
  const { data } = await client.request('/api/product/user/info/get')
  if (!isUserRecord(data)) throw new Error('用户信息响应缺少 userid')
  return data
}

export async function fetchUsersInfo(client: Client, userid: number | string): Promise<PublicUserInfo | undefined> {
  const { data } = await client.request('/api/product/yw/users/info', { userids: String(userid) })
  // An empty list gives undefined here, whereas fetchProfile throws when its record lacks a
  // userid.
  return data[0]
}

export async function fetchStudySummary(client: Client, userid: number | string, share_key?: string): Promise<StudySummary> {
  const { data } = await client.request('/api/product/user/statistic/summary', { userid, share_key })
  return data ?? {}
}
