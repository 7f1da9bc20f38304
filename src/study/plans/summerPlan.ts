import type { FollowingCall } from '../outbox/outbox'
import { HAND_IN_LEVEL_TASK, PLAN_DONE } from '../outbox/paths'

type Id = number | string

/** So the address of a practice says (`from`) that a class's summer plan asked for it, or a pupil's own summer camp. */
export const CLASS_SUMMER_PLAN = 'summer_plan_homework'
export const SUMMER_CAMP = 'summer_plan_default'
export type SummerPlanOrigin = typeof CLASS_SUMMER_PLAN | typeof SUMMER_CAMP

export const isSummerPlan = (from: string): boolean => from === CLASS_SUMMER_PLAN || from === SUMMER_CAMP

/** July and August in milliseconds: so long a plan keeps the textbook that was chosen for it. */
export const BOOK_KEPT = 62 * 24 * 60 * 60 * 1000

/** Whoever came from a plan goes back to it. */
export const isFromPlan = (from: string): boolean => isSummerPlan(from) || from === 'vacation' || from === 'vacation_default'

/** Takes a game to the summer plan that asked for it, if one did. */
export function summerPlanCall(from: string, plan: Id, student: Id, error_items: Id[]): FollowingCall | undefined {
  const id = Number(plan)
  const fromRecord = { record_id: 'id' }
  if (id && from === CLASS_SUMMER_PLAN) return { path: HAND_IN_LEVEL_TASK, body: { task_id: id, student_id: Number(student) || 0, error_items }, fromRecord }
  if (id && from === SUMMER_CAMP) return { path: PLAN_DONE, body: { plan_id: id, score: 0 }, fromRecord }
}
