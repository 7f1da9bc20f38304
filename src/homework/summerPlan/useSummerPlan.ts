/*
 * Builds the model for its page and connects it to sharing, late hand-ins and the loading display.
 */
import { usePage } from '@/core/page/usePage'
import { choices } from '@/core/session/pupilStore'
import { usePageShare } from '@/core/share/usePageShare'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { teachApi } from '@/study/classes'
import { HAND_IN_LEVEL_TASK, PLAN_DONE } from '@/study/outbox/paths'
import { useArrivals } from '@/study/outbox/useArrivals'
import type { SummerCampAdapter } from './camp'
import { createSummerPlanModel } from './summerPlan'

/** Ties a summer plan to its page; with a camp it is the pupil's own. */
export function useSummerPlan(camp?: SummerCampAdapter) {
  const model = usePage(() => createSummerPlanModel({ api: teachApi, storage: choices, camp }))
  const { state } = model
  usePageShare(model.share)
  // Waits for the kind of hand-in that fits the plan, then refreshes without covering the map.
  useArrivals(model, [camp ? PLAN_DONE : HAND_IN_LEVEL_TASK], model.refresh)
  // The first load isn't announced here, as there is no plan yet; later loads and hand-ins are.
  useLoadingWatch(() => ({ active: model.visible, busy: state.saving || (!!state.plan && state.loading), title: state.saving ? '提交中...' : '加载中...' }))
  return model
}
