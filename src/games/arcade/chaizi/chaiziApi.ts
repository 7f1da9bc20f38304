/*
 * Fetches the list of levels and a single character from the server, and hands on the `data` of
 * each response without checking its shape.
 */
import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'
import type { ChaiziLevelList, ChaiziWordItem } from './answers'

export class ChaiziApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  async list(): Promise<ChaiziLevelList> {
    return (await this.client.request('/api/product/yw/game/chaizi/level/list', {})).data
  }

  async word(word_id: number): Promise<ChaiziWordItem> {
    return (await this.client.request('/api/product/yw/chaizi/word/item', { word_id })).data
  }
}
