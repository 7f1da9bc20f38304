import type { TypoChar } from './typoItem'

export interface TypoRecord {
  stars?: number
  /** 1 when the level is passed. */
  result?: number
  /** Seconds. */
  duration?: number
  /** How many players were beaten, in per cent. */
  exceed?: number
  /** Places of the found typos in the article's list. */
  found_indexes?: number[]
  level_id?: number
  next_level?: { id?: number } | null
  article?: { typo_chars?: TypoChar[] }
}

/** A character and its place in the article. */
export interface PlacedCharacter { index: number, text?: string }

export interface TypoArticle {
  id: number
  detail: { type: string, chars?: PlacedCharacter[] }[]
  typo_chars: TypoChar[]
  /** A hint and its price in mirel. */
  mirel_goods?: { id?: number, user_point_num?: number | string }
  /** Seconds. */
  limit_duration?: number | string
}

export type Id = number | string

export interface TypoLevel { id: Id, level_no?: number }

/** A pupil's best result on one level. */
export interface TypoLevelStatus { level_id?: Id, id?: Id, stars?: number | string, status?: number | string, is_passed?: unknown, is_done?: unknown }

/** The service answers with rows, with a record that holds them, or with rows by their level. */
export type TypoStatusAnswer = TypoLevelStatus[] | { statuses: TypoLevelStatus[] } | { list: TypoLevelStatus[] } | Record<string, TypoLevelStatus>
