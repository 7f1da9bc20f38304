import type { QueryValues } from '@/core/router/url'
import type { HomeworkTaskKind } from '@/study/classes/homeworkKinds'
import type { LevelTask } from '@/study/classes/teachRecords'
import { homeworkTaskIcon, homeworkTaskPage } from '../tasks/taskKinds'

const WORD_CARDS = '/pkgLiteracy/pages/newWord/index'

/** The homework that each kind of task is like. Most of them are done on the same page, too. */
const tasks: Readonly<Record<string, { like: HomeworkTaskKind, page?: string }>> = {
  'word-xxl': { like: 'new-word-xxl' },
  'wrong-consolidation': { like: 'yw-word-paper', page: WORD_CARDS },
  'word-learn': { like: 'new-word-read', page: WORD_CARDS },
  'game-mole': { like: 'yw-game-mole' },
  'game-balloon': { like: 'yw-game-balloon' },
  'game-ninja': { like: 'yw-game-ninja' },
  'textbook-recite': { like: 'recite' },
  'textbook-read': { like: 'read' },
}

export const summerTaskIcon = (action: string): string => homeworkTaskIcon(tasks[action]?.like ?? 'yw-custom')

/** Whose plan it is; the practice reports back accordingly. */
export type SummerPlanOrigin = 'summer_plan_homework' | 'summer_plan_default'

/** Nothing for tasks that this version doesn't know. */
export function summerTaskRoute({ action, id, book_id, entity_id, sections }: LevelTask, student_id: string, from: SummerPlanOrigin): { url: string, params: QueryValues } | null {
  if (!Object.hasOwn(tasks, action)) return null
  const { like, page } = tasks[action]!
  const isText = action.startsWith('textbook-')
  return {
    url: page ?? homeworkTaskPage(like),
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
