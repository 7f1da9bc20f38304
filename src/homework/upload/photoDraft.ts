import { Draft } from '@/study/drafts/draft'

export interface UploadedPhoto {
  /** Where it lies in the storage. Empty until it has arrived there. */
  url: string
  /** Its name there. */
  key: string
  /** The photo on this device, as long as it is needed. */
  tempPath?: string
  /** Seconds of the dictation whose sheet it shows. */
  duration?: number
}

/** The photos that a pupil has taken for a homework and not handed in yet. */
export const photoDraft = (place: string) => new Draft<UploadedPhoto>(`${place}photo/`)
