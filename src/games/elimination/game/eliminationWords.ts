import { wordIdOf } from '@/literacy/wordHomework/homeworkWordPractice'
import type { WordSet } from '@/literacy/words/wordItem'
import { isSummerPlan } from '@/study/plans/summerPlan'
import { parseListParam } from '@/study/text/queryLists'
import type { EliminationApi } from '../eliminationApi'
import type { Id } from '../answers'

/** What the game was opened with. */
export interface EliminationQuery {
  /** The lesson; "0" without one. */
  catalogId: string
  /** A group of words that was put together for this practice. */
  groupId: string
  homeworkId: string
  /** For whom it is handed in: a child, or a teacher who tries it. */
  memberId: string
  /** "summer_plan_homework", "summer_plan_default" and "xxl_challenge" mean something to the game; the report gets every value. */
  from: string
  planId: number
  studentId: number
  /** The plan's task: its kind, its id and what it is about. */
  vacation: string
  /** Words that a summer plan goes over again. */
  sections: Id[]
}

export const parseEliminationQuery = (query: Record<string, string>): EliminationQuery => ({
  catalogId: query.catalog_id || '0',
  groupId: query.word_group_id ?? '',
  homeworkId: query.homework_id ?? '',
  memberId: query.ty_memberid || query.memberid || '',
  from: query.from ?? '',
  planId: Number(query.plan_id) || 0,
  studentId: Number(query.student_id) || 0,
  vacation: query.vacation_plan ?? '',
  sections: parseListParam(query.summer_plan_sections),
})

/** Fetches the words of a game, and the group that its record belongs to. */
export async function loadEliminationWords(api: Pick<EliminationApi, 'query' | 'group' | 'byIds' | 'sections'>, query: EliminationQuery): Promise<{ set: WordSet, groupId: string }> {
  if (isSummerPlan(query.from) && query.sections.length) {
    const [found, group] = await Promise.all([api.byIds(query.sections), api.group(query.sections).catch(() => undefined)])
    const set = Array.isArray(found) ? { title: '错字回顾', words: found } : found ?? {}
    return { set, groupId: String(group ?? query.groupId) }
  }

  let { groupId } = query
  let sectionIds: unknown[] = []
  if (query.homeworkId && !groupId) {
    const { sections, group_id = '' } = await api.sections(query.homeworkId, query.memberId)
    sectionIds = sections.map(wordIdOf).filter(Boolean)
    if (!sectionIds.length) groupId = String(group_id)
  }
  const set = await api.query({
    ...query.catalogId !== '0' && { catalog_id: query.catalogId },
    word_group_id: groupId,
    word_ids: sectionIds,
  })
  return { set, groupId }
}
