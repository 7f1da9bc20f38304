import { parseListParam } from '@/study/text/queryLists'

const numberOf = (text?: string): number => Number(text) || 0

/** What the page was opened with: a lesson or a group of words, perhaps one of them, perhaps for a plan. */
export function parseNewWordQuery(query: Record<string, string>) {
  return {
    catalogId: numberOf(query.catalog_id),
    wordId: query.word_id ?? '',
    value: query.word_value ?? '',
    groupId: numberOf(query.word_group_id),
    level: numberOf(query.level),
    /** The task of a study plan that is fulfilled by opening the page. */
    vacation: query.vacation_plan ?? '',
    from: query.from ?? '',
    planId: numberOf(query.plan_id),
    studentId: numberOf(query.student_id),
    /** Ids of the words that a summer task is about. */
    sections: parseListParam(query.summer_plan_sections),
  }
}

export type NewWordQuery = ReturnType<typeof parseNewWordQuery>
