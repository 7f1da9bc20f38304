import { api, storage } from '@/core/services'
import { outbox } from '../outbox'
import { isRefusal } from '../outbox/outbox'
import { PlanCompletion, type PlanDone, PLAN_DONE, PlanDoneApi } from './planCompletion'

const plans = new PlanDoneApi(api)

/** No page waits for long until a task counts as done, but it does so in the end. */
async function complete(task: PlanDone) {
  try {
    return await plans.complete(task)
  }
  catch (error) {
    if (!isRefusal(error)) outbox.send(PLAN_DONE, task).catch(() => {})
    throw error
  }
}

export const planCompletion = new PlanCompletion({ complete }, storage)
