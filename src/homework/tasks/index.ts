/*
 * Provides one shared store for handing homework groups between pages.
 */
import { windowStore } from '@/core/services'
import { HomeworkGroupStore } from './groupStore'

export const homeworkGroups = new HomeworkGroupStore(windowStore)
