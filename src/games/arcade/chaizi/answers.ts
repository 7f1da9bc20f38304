/** The characters that can be taken apart, a level each. */
export interface ChaiziLevelList {
  list?: ChaiziLevelGroup[]
  /** The character with which the game is explained. */
  tutorial?: { id: number } | null
}

export interface ChaiziLevelGroup {
  id?: number
  chapter_id?: number
  grade_id?: number
  term_id?: number
  chapter_name?: string
  levels?: ChaiziLevelRow[]
}

export interface ChaiziLevelRow {
  id?: number
  /** This pupil has passed it. */
  is_done?: boolean | number
  word?: { id?: number, word?: string }
}

export interface Stroke { code?: number, name?: string }

/** A character that hides in another one. */
export interface HiddenCharacter {
  char?: string
  pinyin?: string
  /** Each group of codes is one way to build the character. */
  code_groups?: unknown[]
}

export interface ChaiziWordItem {
  id?: number
  word?: string
  /** In the order of writing. */
  strokes?: Stroke[]
  answers?: HiddenCharacter[]
  /** Before a syllable and ".mp3" this is the address of its sound. */
  pinyin_spell_audio_prefix?: string
}
