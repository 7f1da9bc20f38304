import { parseListParam } from '@/study/text/queryLists'

/** What a game was opened with, by a task, a plan, the choice of lessons or a shared card. Texts are empty without a value. */
export interface GameLaunchQuery {
  book_id: string
  /** The task of a summer plan, or the plan itself. */
  plan_id: string
  /** "homework", "summer_plan_homework", "summer_plan_default", or the game's key with "_chapterSelect". */
  from: string
  student_id: string
  homework_id: string
  memberid: string
  /** A teacher tries a task. */
  from_teacher: boolean
  /** The lesson whose words are practised. */
  article_id: string
  word_group_id: string
  catalog_id: string
  entity_id: string
  /** Ids of words that a summer plan goes over. */
  summer_plan_sections: (string | number)[]
}

/** Takes a decoded page query. */
export const parseGameQuery = (query: Record<string, string> = {}): GameLaunchQuery => ({
  book_id: query.book_id ?? '',
  plan_id: query.plan_id ?? '',
  from: query.from || query.entrance || '',
  student_id: query.student_id ?? '',
  homework_id: query.homework_id ?? '',
  memberid: query.memberid || query.ty_memberid || '',
  from_teacher: ['1', 'true'].includes(query.from_teacher ?? ''),
  article_id: query.article_id ?? '',
  word_group_id: query.word_group_id ?? '',
  catalog_id: query.catalog_id ?? '',
  entity_id: query.entity_id ?? '',
  summer_plan_sections: parseListParam(query.summer_plan_sections),
})

/** A class waits for the result: the game is played once. */
export const isHomework = ({ from, homework_id, from_teacher }: GameLaunchQuery): boolean =>
  from === 'homework' && !!homework_id && !from_teacher

/** For whom the class gets it. */
export const memberOf = ({ memberid, student_id }: GameLaunchQuery): string => memberid || student_id
