export interface Chapter { title: string, audio: string }

/** An audio book that follows a textbook. */
export interface ReferenceBook {
  book_name: string
  book_cover: string
  book_title: string
  book_desc: string
  /** Stands in front of each chapter's audio. */
  audio_prefix: string
  /** Who reads. */
  author_name: string
  author_cover: string
  /** The textbook that it follows, chapter by chapter. */
  chapters_book_id: number
  list: Chapter[]
}
