/*
 * Gathers the requests behind the new word page, for createNewWordStudy to use. Reads go through
 * get(), which turns an answer without data into an error and decodes the rest. A lesson also
 * passes through storage, and the study credit is left in the outbox instead of being requested
 * here.
 */
import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { api, storage } from '@/core/services'
import { fetchShareDetail } from '@/core/share/details'
import { askUnlessAway } from '@/core/storage/remember'
import { outbox } from '@/study/outbox'
import { STORE_WORD_STUDY } from '@/study/outbox/paths'
import type { WordItem } from '../words/wordItem'
import { storeWordGroup } from '../words/wordsApi'
import type { NewWordGroupAnswer, NewWordLessonAnswer } from './answers'

const SHARED_WORDS = 10

function createNewWordApi(client: Pick<ApiClient, 'request'>) {
  // The failure text becomes the message of the thrown Error, so each caller names its own.
  async function get<Path extends CallPath>(path: Path, params: Record<string, unknown>, failure: string): Promise<AnswerOf<Path>> {
    const { data } = await client.request(path, params)
    if (!data) throw new Error(failure)
    return decodeResponsePayload(data)
  }

  return {
    // The key holds the catalog id, so that one lesson's stored words never answer for another's.
    lesson: (catalog_id: number): Promise<NewWordLessonAnswer> =>
      askUnlessAway(storage, `words:${catalog_id}`, () => get('/api/product/yw/new/words/get', { catalog_id }, '加载生字失败')),
    // Asked afresh each time; nothing is kept for when the network is away.
    group: (word_group_id: number): Promise<NewWordGroupAnswer> => get('/api/product/yw/words/details/by/group', { word_group_id }, '加载生字失败'),
    createGroup: (ids: readonly (number | string)[]) => storeWordGroup(ids, client),
    /** What a word means. */
    detail: (word: string): Promise<WordItem> => get('/api/product/yw/new/word/item', { word }, '加载失败'),
    /** Lights the lesson's star for looking at its words. */
    study: (userid: number | string, catalog_id: number): Promise<unknown> => outbox.leave(STORE_WORD_STUDY, { userid, catalog_id, action: 'study' }),
    shareInfo: () => fetchShareDetail(SHARED_WORDS),
  }
}

export type NewWordApi = ReturnType<typeof createNewWordApi>

export const newWordApi = createNewWordApi(api)
