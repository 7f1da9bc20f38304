/** One character of a word. */
export interface WordPart {
  content: string
  pinyin: string
  strokes?: number
  structure?: string
  radical?: string
}

export interface Paraphrase { meaning: string, example?: string[] }

/** What a word's explanation says, by the id of its tab. Texts may hold bold tags. */
export interface ExplanationTab {
  id: 1 | 2 | 3 | 4 | 5
  name: string
  /** 1: its meanings. */
  paraphrases?: Paraphrase[]
  /** 2: words and idioms that it stands in. */
  expressions?: string[]
  idioms?: string[]
  /** 3 */
  synonyms?: string[]
  antonyms?: string[]
  /** 4 */
  sentences?: string[]
  /** 5: the story behind it. */
  allusion?: string
  source?: string
}

/** Words, and the lesson and textbook that teach them all, if there are any. */
export interface WordSet { title?: string, words?: WordItem[], catalog_id?: number | string, book_id?: number | string }

/** A character or a word, as every call about words answers it. */
export interface WordItem {
  id: number | string
  value: string
  /** Syllables of a word are joined by commas. */
  py: string
  /** How a single character is read elsewhere. */
  other_py?: string[]
  /** A clip that reads it out. */
  audio?: string
  /** The clip for dictations, where it has one of its own. */
  read_audio?: string
  /** The pinyin of a word with this character or word, which that clip names: many sound the same. */
  cue?: string
  radical?: string
  /** How many strokes it has. */
  strokes?: number
  structure?: string
  /** Names of its strokes in the order of writing. */
  stroke_order?: string[]
  tabs?: ExplanationTab[]
  /** Its meanings, as its first tab has them, too. */
  paraphrases?: Paraphrase[]
  /** Its characters. */
  words?: WordPart[]
}

/** The syllables of a word, or of a character, as they are written. */
export const readablePinyin = (pinyin: unknown): string => String(pinyin ?? '').replaceAll(',', ' ').trim()
