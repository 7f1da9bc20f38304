/*
 * Builds the one practice that importers share, on the app's api.
 */
import { api } from '@/core/services'
import { HomeworkWordPractice } from './homeworkWordPractice'

export const homeworkWordPractice = new HomeworkWordPractice(api)
