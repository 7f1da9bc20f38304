/*
 * Turns the id of a homework into the words behind it, in two requests: the first brings the
 * sections, whose ids make up the second. Each step checks what the next one needs, so no words
 * are asked for without ids, and a returned set has at least one word.
 */
import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { decodeResponsePayload } from '@/core/api/payload'
import { fetchHomeworkSections } from '@/study/classes/homeworkSections'
import { parseWordIds } from '@/study/text/queryLists'
import type { WordSet } from '../words/wordItem'

type Id = number | string

const NOTHING = '班级练习暂无字词'

/** A word as the teacher chose it: its id, or a record with it. */
export const wordIdOf = (section: unknown) => typeof section === 'object' ? (section as { id?: unknown } | null)?.id : section

/** Words that a teacher gave the class to practise. */
export class HomeworkWordPractice {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async query(homework_id: Id, memberid: string): Promise<WordSet> {
    if (!homework_id) throw new DeadEnd('班级练习参数缺失，请从作业重新进入')
    const { sections } = await fetchHomeworkSections(this.client, homework_id, memberid)
    const word_ids = parseWordIds(sections.map(wordIdOf))
    if (!word_ids.length) throw new DeadEnd(NOTHING)
    const { data } = await this.client.request('/api/product/yw/words/get/by/id', { word_ids })
    // An answer without data is a plain Error, unlike the DeadEnd for a homework that has no
    // words.
    if (!data) throw new Error('班级练习字词加载失败')
    const list = decodeResponsePayload(data)
    if (!Array.isArray(list.words) || !list.words.length) throw new DeadEnd(NOTHING)
    return list
  }
}
