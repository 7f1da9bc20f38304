import { api } from '@/core/services'
import { outbox } from '@/study/outbox'
import type { Delivery } from '@/study/outbox/outbox'
import { NOTE_MISTAKES, STORE_WORD_READING } from '@/study/outbox/paths'
import type { summarizeWordRead } from '../pronunciation/wordResult'
import { WordsApi } from '../words/wordsApi'

type Id = number | string

/** Words that were read aloud, one after the other, outside of homework. */
export interface WordReadRecord extends ReturnType<typeof summarizeWordRead> {
  userid: Id
  catalog_id: Id
  article_id?: string
  title: string
  word_group_id: string
}

const READ_ALOUD = 1

class WordReadApi extends WordsApi {
  store(record: WordReadRecord, delivery: Delivery): Promise<{ record_id?: Id } | null> {
    return outbox.send(STORE_WORD_READING, record, delivery)
  }

  /** Puts a word into the mistake book. */
  mistake(word_id: Id): Promise<unknown> {
    return outbox.leave(NOTE_MISTAKES, { word_id, error_type: READ_ALOUD })
  }
}

export const wordReadApi = new WordReadApi(api)
