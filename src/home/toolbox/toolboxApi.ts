/*
 * Fetches a channel's tools together with the file of their icons, and hands invitations on to the
 * home page's data service. Callers share one instance; another client or file loader can be
 * passed in.
 */
import type { ApiClient } from '@/core/api/client'
import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { HomeDataService } from '../shared/homeDataService'
import type { HomeEntryQuery } from '../shared/types'
import type { ToolboxPayload } from './answers'

const ICONS = `${urlBases.static}/qz-config/common/olvo-v3.json`

export class ToolboxApi {
  constructor(private client: Pick<ApiClient, 'request'> = api, private fetchFile: (address: string) => Promise<unknown> = fetchJson) {}

  /** What a channel offers. Without the icons the apps are still worth showing. */
  async load(channel: string): Promise<ToolboxPayload> {
    // Both requests start at once. Only a failure of the icons is caught, so a failed list rejects
    // the whole load.
    const [{ data }, icons] = await Promise.all([
      this.client.request('/api/product/olvo/query/v2', { channel }),
      this.fetchFile(ICONS).catch(() => []),
    ])
    // An empty list passes; a missing one is a failure.
    if (!Array.isArray(data?.list)) throw new Error('工具清单无效')
    return { data: { ...data, list: data.list }, icons: Array.isArray(icons) ? icons : [] }
  }

  /** Tells who invited the pupil. Nobody is disturbed when that fails. */
  invite(query: HomeEntryQuery, user: UserRecord | null): Promise<void> {
    // The invitation is kept in storage, not in the instance, so a new service can finish what an
    // earlier one began.
    return new HomeDataService(this.client).handleEntry(query, user)
  }
}

export const toolboxApi = new ToolboxApi()
