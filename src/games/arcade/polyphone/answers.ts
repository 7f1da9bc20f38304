export interface PolyphoneLevelList { list: PolyphoneLevelGroup[] }

/** The levels of all characters with so many readings. */
export interface PolyphoneLevelGroup { pinyin_count: number, levels: PolyphoneLevelRow[] }

export interface PolyphoneLevelRow {
  id: number
  /** Counted from 1 among the characters with as many readings. */
  level_no: number
  /** 1 when this pupil has passed it. */
  is_done: number
  word: { id: number, word: string }
}

export interface PolyphoneWordRow {
  word: string
  /** One syllable for each character. */
  pinyin: string[]
}

/** A character with its readings, and the words that are to be sorted. */
export interface PolyphoneWordAnswer { id: number, word: string, pinyin_count: number, pinyins: string[], words: PolyphoneWordRow[] }
