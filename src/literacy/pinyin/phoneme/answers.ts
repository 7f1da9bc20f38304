type Id = number | string

/** A syllable and how it is put together, step by step. */
export interface SpellingWordAnswer {
  id: Id
  title1?: string
  title2?: string
  title3?: string
  /** The finished syllable. */
  symbol: string
  title1_audio?: string
  title2_audio?: string
  title3_audio?: string
  audio?: string
  /** Characters that sound so. */
  words?: string[]
}

export interface SpellingWord extends SpellingWordAnswer {
  titles: string[]
  audio_srcs: string[]
}

export interface Phoneme {
  id: Id
  symbol: string
  label?: string
  audio: string
  eg_image: string
  image: string
  intro: string
  tips: string
  rule: string
  tones: { id: Id, symbol: string, audio: string }[]
  /** Missing until they are loaded. */
  words?: SpellingWord[]
  wordGroups?: SpellingWord[][]
}

export interface PhonemeList { name: string, phonemes: Phoneme[], symbol: string[] }
