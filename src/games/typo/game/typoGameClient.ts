/*
 * Talks to the service for one hunt for typos: it fetches the article, hands in the finished
 * record and exchanges points for goods. Reading goes straight through the API client, whereas a
 * record is sent through the study outbox and an exchange runs inside payOnce.
 */
import type { ApiClient } from '@/core/api/client'
import { exchangeOf, payOnce } from '@/core/api/payOnce'
import { api } from '@/core/services'
import { outbox as sharedOutbox } from '@/study/outbox'
import type { Outbox, WaitingPage } from '@/study/outbox/outbox'
import { STORE_TYPO_GAME } from '@/study/outbox/paths'
import type { TypoArticle } from '../answers'

type Id = number | string

export interface TypoRecordBody {
  level_id: number
  article_id: number
  /** Seconds, penalties included. */
  duration: number
  /** Places in the article's list of typos. */
  found_indexes: number[]
  error_count: number
}

export class TypoGameClient {
  constructor(private client: Pick<ApiClient, 'request'> = api, private outbox: Pick<Outbox, 'send'> = sharedOutbox) {}

  async article(level_id: number): Promise<TypoArticle | null> {
    return (await this.client.request('/api/product/yw/typo/article/get', { level_id })).data
  }

  /** Tells the record's id. */
  async save(record: TypoRecordBody, page?: WaitingPage): Promise<Id> {
    const answer: { id?: Id, record_id?: Id } | null = await this.outbox.send(STORE_TYPO_GAME, record, { page })
    // The id is accepted under either name. Because of `||`, 0 and an empty string count as no id,
    // just like a null answer, and end in the error below.
    const id = answer?.id || answer?.record_id
    if (!id) throw new Error('成绩上报失败，请重试')
    return id
  }

  async exchange(goods_id: number, userid: Id): Promise<void> {
    // The pupil's id helps to name the exchange for payOnce but is not sent in the request; the
    // repeat_key comes from payOnce.
    await payOnce(exchangeOf(userid, goods_id), repeat_key => this.client.request('/api/product/user/point/exchange/goods', { goods_id, repeat_key }))
  }
}
