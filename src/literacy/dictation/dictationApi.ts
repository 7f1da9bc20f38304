import { outbox } from '@/study/outbox'
import type { Delivery } from '@/study/outbox/outbox'
import { STORE_DICTATION } from '@/study/outbox/paths'
import { wordsApi } from '../words'

/** Errors are counted online only; on paper the pupil checks alone. */
interface Checked { error_count: number, value: string }

export interface DictatedCharacter extends Checked { py: string }

export interface DictatedWord extends Checked {
  id: number | string
  /** Syllables online, their text as it came on paper. */
  py: string | string[]
  words: DictatedCharacter[]
}

/** A finished dictation. */
export interface DictationRecord {
  userid: number | string
  /** 0 for words that no single lesson gave. */
  catalog_id: number
  title: string
  /** Seconds. */
  duration: number
  /** 1 was written on the screen, 2 on paper. */
  type: 1 | 2
  error_count: number
  words: DictatedWord[]
  word_group_id?: string
}

const WRITING = 2

export const dictationApi = {
  query: (params: { catalog_id: number, word_ids: string[], word_group_id?: string }) => wordsApi.query(params),
  store: (record: DictationRecord, delivery: Delivery): Promise<{ record_id?: number | string } | null> =>
    outbox.send(STORE_DICTATION, record, delivery),
  /** Counts one more dictation of the pupil. */
  statistic: (userid: number | string): Promise<unknown> => outbox.leave('/api/product/user/statistic', { userid, write_count: 1 }),
}

export const onlineDictationApi = {
  ...dictationApi,
  /** Puts a character into the mistake book. */
  mistake: (word_id: number | string): Promise<unknown> => outbox.leave('/api/product/yw/word/mistake/store', { word_id, error_type: WRITING }),
}
