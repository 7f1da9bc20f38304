import type { QueryValues } from '@/core/router/url'
import type { LevelTask } from '@/study/classes/teachRecords'

/** The page on which each kind of task is done. */
const taskPages: Readonly<Record<string, string>> = {
  'word-xxl': '/pkgLiteracy/pages/wordXxl/index',
  'wrong-consolidation': '/pkgLiteracy/pages/newWord/index',
  'word-learn': '/pkgLiteracy/pages/newWord/index',
  'game-mole': '/pkgGame/pages/whackMole/index',
  'game-balloon': '/pkgGame/pages/balloonBattle/index',
  'game-ninja': '/pkgGame/pages/wordNinja/index',
  'textbook-recite': '/pkgReading/pages/recite/index',
  'textbook-read': '/pkgReading/pages/newRead/index',
}

/** Whose plan it is; the practice reports back accordingly. */
export type SummerPlanOrigin = 'summer_plan_homework' | 'summer_plan_default'

/** Nothing for tasks that this version doesn't know. */
export function summerTaskRoute({ action, id, book_id, entity_id, sections }: LevelTask, student_id: string, from: SummerPlanOrigin): { url: string, params: QueryValues } | null {
  const url = Object.hasOwn(taskPages, action) ? taskPages[action]! : ''
  if (!url) return null
  const isText = action.startsWith('textbook-')
  return {
    url,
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
