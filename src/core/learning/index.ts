/*
 * Creates the one learning service from the app-wide API client and storage.
 */
import { api, storage } from '../services'
import { LearningService } from './service'

export const learningService = new LearningService(api, storage)
