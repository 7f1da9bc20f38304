/*
 * Wraps the mistake book's requests and evens out what they answer: missing lists and page numbers
 * get defaults, so the model can page through without checks of its own.
 */
import type { ApiClient } from '@/core/api/client'
import { storeWordGroup } from '../words/wordsApi'
import type { ErrorType, MistakePage } from './answers'

type Id = number | string

const PER_PAGE = 50

/**
 * A record such as { 2: 'x' } becomes [{ value: '2', name: 'x' }], and undefined becomes an empty
 * list.
 */
const typesOf = (types: ErrorType[] | Record<string, string> = []): ErrorType[] =>
  Array.isArray(types) ? types : Object.entries(types).map(([value, name]) => ({ value, name }))

export class MistakeBookClient {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  /**
   * A missing last_page becomes 0, which stops the model's paging, since more() ends at page >=
   * last.
   */
  async list(page: number): Promise<MistakePage> {
    const { data } = await this.client.request('/api/product/yw/word/mistake/query', { page, per_page: PER_PAGE })
    if (!data) throw new Error('错字本加载失败，请重试')
    return {
      list: (data.list ?? []).map(({ words, ...group }) => ({ ...group, words: words.map(word => ({ ...word, error_types: typesOf(word.error_types) })) })),
      current_page: data.current_page || page,
      last_page: data.last_page || 0,
    }
  }

  async remove(id: Id): Promise<void> {
    await this.client.request('/api/product/yw/word/mistake/delete', { ids: [id] })
  }

  /** Makes a group of the words, for a practice to open. */
  async group(wordIds: Id[]): Promise<Id> {
    const id = await storeWordGroup(wordIds, this.client)
    if (!id) throw new Error('练习创建失败，请重试')
    return id
  }
}
