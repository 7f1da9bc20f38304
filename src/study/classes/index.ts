/*
 * Makes one TeachApi over the app's `api` for importers to share.
 */
import { api } from '@/core/services'
import { TeachApi } from './teachApi'

export const teachApi = new TeachApi(api)
