/*
 * Finds the words of a homework in two steps: its sections yield word ids, and these are looked up
 * in one request. A homework without usable words ends in a `DeadEnd`, so callers never get an
 * empty list.
 */
import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { decodeResponsePayload } from '@/core/api/payload'
import { wordIdOf } from '@/literacy/wordHomework/homeworkWordPractice'
import { fetchHomeworkSections } from '@/study/classes/homeworkSections'
import { parseWordIds } from '@/study/text/queryLists'

/** A word that is read aloud and never shown. */
export interface DictatedWord { text: string, audio: string }

const NOTHING = '暂无数据'

export class DictationWordsClient {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async words(homework_id: string, memberid: string): Promise<DictatedWord[]> {
    const { sections } = await fetchHomeworkSections(this.client, homework_id, memberid)
    const word_ids = parseWordIds(sections.map(wordIdOf).filter(Boolean), '字词参数无效，请重新进入')
    if (!word_ids.length) throw new DeadEnd(NOTHING)

    const { data } = await this.client.request('/api/product/yw/words/get/by/id', { word_ids })
    const { words = [] } = decodeResponsePayload(data) ?? {}
    if (!words.some(({ value }) => value)) throw new DeadEnd(NOTHING)
    // Keeps the order of the answer. An empty `read_audio` falls back to `audio`, and without both
    // the word stays, with '' as its sound.
    return words.filter(({ value }) => value).map(({ value: text, audio = '', read_audio }) => ({ text, audio: read_audio || audio }))
  }
}
