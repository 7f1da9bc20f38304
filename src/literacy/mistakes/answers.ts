type Id = number | string

/** A practice in which the word went wrong. */
export interface ErrorType { value: Id, name: string }

export interface Mistake { id: Id, word_id: Id, word: string, error_types: ErrorType[] }

/** What was noted on one day. */
export interface MistakeGroup { date: string, words: Mistake[] }

export interface MistakePage { list: MistakeGroup[], current_page: number, last_page: number }
