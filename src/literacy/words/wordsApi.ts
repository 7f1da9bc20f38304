/*
 * Asks the server for words by their ids, as a set with its lesson or as a plain list, and can
 * store several as a group. Only `query` goes through the device's storage.
 */
import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { api, storage } from '@/core/services'
import { askUnlessAway } from '@/core/storage/remember'
import { parseWordIds } from '@/study/text/queryLists'
import type { WordItem, WordSet } from './wordItem'

type Client = Pick<ApiClient, 'request'>

/** Looks words up. */
export class WordsApi {
  constructor(protected client: Client) {}

  query(params: { word_ids: unknown, [field: string]: unknown }): Promise<WordSet> {
    // The ids are parsed first, so the storage key and the request are built from the same values.
    const wanted = { ...params, word_ids: parseWordIds(params.word_ids) }
    return askUnlessAway(storage, `word-set:${JSON.stringify(wanted)}`, async () => {
      const { data } = await this.client.request('/api/product/yw/words/get', wanted)
      if (!data) throw new Error('请求失败')
      return decodeResponsePayload(data)
    })
  }

  /** The words alone, or a set of them. */
  async byIds(ids: readonly (number | string)[]): Promise<WordItem[] | WordSet | null> {
    // Callers must tell a list from a set themselves, and expect null.
    return (await this.client.request('/api/product/yw/words/multi/get', { word_ids: ids.join(',') })).data
  }
}

/** Makes one group of several words and tells its id. */
export async function storeWordGroup(ids: readonly (number | string)[], client: Client = api): Promise<number | undefined> {
  // Here the ids go as an array, not joined by commas; without data the result is undefined.
  const { data } = await client.request('/api/product/yw/word/group/store', { ids })
  return data?.id
}
