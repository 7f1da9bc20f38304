import { Draft } from '@/study/drafts/draft'
import type { HomeworkFile } from '@/study/outbox/homeworkFiles'

export interface UploadedPhoto extends HomeworkFile {
  /** Seconds of the dictation whose sheet it shows. */
  duration?: number
}

/** In the draft of the whole homework. */
export const PHOTOS = 'photo/'

/** The photos that a pupil has taken for a homework and not handed in yet. */
export const photoDraft = (place: string) => new Draft<UploadedPhoto>(place + PHOTOS)
