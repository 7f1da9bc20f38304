import { api, storage } from '@/core/services'
import { PlanCompletion, PlanDoneApi } from './planCompletion'

export const planCompletion = new PlanCompletion(new PlanDoneApi(api), storage)
