type Id = number | string

/** A lesson with its new words. */
export interface WordCatalog {
  /** Names the lesson to every practice of words. */
  id: Id
  name: string
  words?: string[]
  /** Longer words. */
  phrases?: unknown[]
  article_id?: Id
}

export interface WordUnit { id: Id, name: string, children?: WordCatalog[] }

/** The lessons of a textbook that teach new words, unit by unit. */
export interface WordChapter { word_chapter?: WordUnit[] }

/** What a pupil has done with the words of each lesson: the names of the lit stars. */
export type WordStars = Record<string, string | readonly string[]>
