import { sharedPictures } from '@/core/config/settings'
import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'
import { storeWordGroup, WordsApi } from '@/literacy/words/wordsApi'
import type { WordItem } from '@/literacy/words/wordItem'
import { fetchHomeworkSections } from '@/study/classes/homeworkSections'
import { outbox as sharedOutbox } from '@/study/outbox'
import type { Delivery, Outbox, WaitingPage } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK, NOTE_MISTAKES, STORE_ELIMINATION } from '@/study/outbox/paths'
import type { EliminationRecord, Id } from './answers'

/** For cards without a picture from the service. */
export const eliminationSharePicture = `${sharedPictures}share/words.png`

const WRONG_PAIR = 4

/** What the elimination game asks and tells the server. */
export class EliminationApi extends WordsApi {
  constructor(client: Pick<ApiClient, 'request'> = api, private outbox: Pick<Outbox, 'send' | 'rejoin'> = sharedOutbox) {
    super(client)
  }

  group = (ids: readonly Id[]): Promise<Id | undefined> => storeWordGroup(ids, this.client)

  /** Which words a teacher chose: ids, records with an id, or a group. */
  sections = (homework_id: Id, memberid: string) => fetchHomeworkSections(this.client, homework_id, memberid)

  store(record: EliminationRecord, delivery?: Delivery): Promise<{ id?: Id } | null> {
    return this.outbox.send(STORE_ELIMINATION, record, delivery)
  }

  /** The class's answer to a game that has just been stored, and is on its way there. */
  handedIn(record_id: Id, page: WaitingPage): Promise<{ record_id?: Id } | null> | undefined {
    return this.outbox.rejoin(HAND_IN_HOMEWORK, body => body.record_id === record_id, page)
  }

  mistake(word_id: WordItem['id']): Promise<unknown> {
    return this.outbox.send(NOTE_MISTAKES, { word_id, error_type: WRONG_PAIR })
  }
}

export const eliminationApi = new EliminationApi()
