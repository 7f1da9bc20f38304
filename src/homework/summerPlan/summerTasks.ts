/*
 * Turns a level task into what the page needs: an icon, a route and whether there is any work in
 * it. Actions are translated into homework kinds through levelTasks, and taskKinds supplies their
 * pages and pictures.
 */
import type { QueryValues } from '@/core/router/url'
import { isLevelTaskAction, isWithCards, levelTasks } from '@/study/classes/homeworkKinds'
import type { LevelTask } from '@/study/classes/teachRecords'
import type { SummerPlanOrigin } from '@/study/plans/summerPlan'
import { homeworkTaskIcon, homeworkTaskPage } from '../tasks/taskKinds'

const WORD_CARDS = '/pkgLiteracy/pages/newWord/index'

/**
 * An unknown action gets the picture of a custom task, so it can still be listed although it has
 * no route.
 */
export const summerTaskIcon = (action: string): string => homeworkTaskIcon(isLevelTaskAction(action) ? levelTasks[action] : 'yw-custom')

/** Nothing for tasks that this version doesn't know. */
export function summerTaskRoute({ action, id, book_id, entity_id, sections }: LevelTask, student_id: string, from: SummerPlanOrigin): { url: string, params: QueryValues } | null {
  if (!isLevelTaskAction(action)) return null
  // Tasks on a text also receive entity_id as id. Without an entity_id neither is sent, and
  // missing sections travel as "[]".
  const isText = action.startsWith('textbook-')
  return {
    url: isWithCards(action) ? WORD_CARDS : homeworkTaskPage(levelTasks[action]),
    params: {
      plan_id: id ?? '',
      book_id: book_id ?? '',
      student_id,
      from,
      ...entity_id && { entity_id, ...isText && { id: entity_id } },
      summer_plan_sections: JSON.stringify(sections ?? []),
    },
  }
}

/** Everything was right, so there is nothing to go over. */
export const hasNothingToReview = ({ action, sections }: LevelTask): boolean => action === 'wrong-consolidation' && !sections?.length
