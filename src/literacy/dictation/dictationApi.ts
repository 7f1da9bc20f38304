import { outbox } from '@/study/outbox'
import type { Delivery } from '@/study/outbox/outbox'
import { COUNT_STUDY, NOTE_MISTAKES, STORE_DICTATION } from '@/study/outbox/paths'
import { wordsApi } from '../words'
import type { DictationRecord } from './answers'

const WRITING = 2

export const dictationApi = {
  query: (params: { catalog_id: number, word_ids: string[], word_group_id?: string }) => wordsApi.query(params),
  store: (record: DictationRecord, delivery: Delivery): Promise<{ record_id?: number | string } | null> =>
    outbox.send(STORE_DICTATION, record, delivery),
  /** Counts one more dictation of the pupil, also if somebody else has signed in meanwhile. */
  statistic: (userid: number | string): Promise<unknown> => outbox.leave(COUNT_STUDY, { userid, write_count: 1 }, { userid }),
}

export const onlineDictationApi = {
  ...dictationApi,
  /** Puts a character into the mistake book. */
  mistake: (word_id: number | string): Promise<unknown> => outbox.leave(NOTE_MISTAKES, { word_id, error_type: WRITING }),
}
