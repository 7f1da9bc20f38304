/*
 * Sends finished plan tasks through the outbox and finds opened ones in the storage.
 */
import { storage } from '@/core/services'
import { outbox } from '../outbox'
import { PLAN_DONE } from '../outbox/paths'
import { PlanCompletion } from './planCompletion'

export const planCompletion = new PlanCompletion((task, work) => outbox.leave(PLAN_DONE, task, work), storage)
