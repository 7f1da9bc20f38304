import { shallowRef } from 'vue'
import { api, storage } from '@/core/services'
import { outbox } from '../outbox'
import { isRefusal } from '@/core/api/errors'
import { PLAN_DONE } from '../outbox/paths'
import { PlanCompletion, type PlanDone, PlanDoneApi } from './planCompletion'

const plans = new PlanDoneApi(api)

/** Grows with every task that the server has taken as done: a plan in view may have been fetched a moment before. */
export const completedTasks = shallowRef(0)

/** No page waits for long until a task counts as done, but it does so in the end. */
async function complete(task: PlanDone) {
  try {
    const answer = await plans.complete(task)
    completedTasks.value++
    return answer
  }
  catch (error) {
    if (!isRefusal(error)) outbox.send(PLAN_DONE, task).then(() => completedTasks.value++, () => {})
    throw error
  }
}

export const planCompletion = new PlanCompletion({ complete }, storage)
