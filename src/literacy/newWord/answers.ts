import type { WordItem } from '../words/wordItem'

interface Answer { title?: string, book_id?: number }

/** What a lesson teaches: characters to write, characters to recognise, and words. */
export interface NewWordLessonAnswer extends Answer {
  new_words?: { level_one?: WordItem[], level_two?: WordItem[], level_three?: WordItem[] }
}

export interface NewWordGroupAnswer extends Answer { list: WordItem[] }
