import { api } from '@/core/services'
import { outbox } from '@/study/outbox'
import { HomeworkWordPractice } from './homeworkWordPractice'

export const homeworkWordPractice = new HomeworkWordPractice(api, outbox)
