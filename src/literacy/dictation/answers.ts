/** Errors are counted online only; on paper the pupil checks alone. */
interface Checked { error_count: number, value: string }

export interface DictatedCharacter extends Checked { py: string }

export interface DictatedWord extends Checked {
  id: number | string
  /** Syllables online, their text as it came on paper. */
  py: string | string[]
  words: DictatedCharacter[]
}

/** A finished dictation. */
export interface DictationRecord {
  userid: number | string
  /** 0 for words that no single lesson gave. */
  catalog_id: number
  title: string
  /** Seconds. */
  duration: number
  /** 1 was written on the screen, 2 on paper. */
  type: 1 | 2
  error_count: number
  words: DictatedWord[]
  word_group_id?: string
}
