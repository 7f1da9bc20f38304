import type { UserRecord } from '../../core/session/user'
import type { TextbookArticle } from '../../study/lessons/article'
import type { AssessedWord } from '../../study/speech/result'

export type ReportKind = 'read' | 'recite'

/** What a report says should be practised now. */
export interface NextStep {
  name: string
  /** Absent until it is known which one it is. */
  take?(): void
}

/** A character as a record keeps it. */
export type ScoredWord = Pick<AssessedWord, 'Word' | 'SuggestedScore'> & Partial<AssessedWord> & {
  /** The recording ended before: no mistake. */
  isUnreached?: true
}

/** How a reading compares with the reader's last one of the same text. */
export interface ReadingProgress {
  previous_score?: number
  previous_low_score_count?: number
  current_low_score_count?: number
}

/** What everybody may see of whoever read. */
export interface ReportOwnerCard {
  userid?: UserRecord['userid']
  nickname?: string
  avatar?: string
  avatar_frame_img?: string
  honor_title_img?: string
  /** Red flowers. */
  user_flower?: number
  summary?: { study_days?: number, read_count?: number, recite_count?: number }
}

export interface Likes { like_count?: number, is_like?: boolean | number }

/** A stored reading. Scores run from 0 to 100. */
export interface ReadReport extends Likes {
  _id: number | string
  SuggestedScore: number
  PronAccuracy?: number
  PronFluency?: number
  PronCompletion?: number
  /** Absent when it is the first reading of the text. */
  progress?: ReadingProgress | null
  /** Despite its name the article's id. */
  chapter_id: number
  chapter_name: string
  group: string
  audio_url?: string
  /** Orders of the paragraphs that were read; none for the whole text. */
  read_sections?: number[]
  /** False when the reader stopped before the end. */
  is_complete?: boolean
  level_info?: { level?: number, title?: string, desc?: string }
  /** The score that earns a red flower. */
  flower_score_limit?: number
  chapter?: TextbookArticle
  wordscore?: ScoredWord[]
  /** Tone and rhythm of a poem. */
  rhythm?: PoemRhythm
  user?: ReportOwnerCard
}

export interface PoemRhythm { tone?: number, sense?: number }

/** One assessed part of a text. */
export interface ReportedSection { wordscore?: ScoredWord[], audio_url?: string }

export interface Recitation extends Likes {
  /** May carry a fraction. */
  score: number
  accuracy?: number
  fluency?: number
  completion?: number
  art_id: number
  title: string
  group: string
  audio_url?: string
  read_sections?: number[]
  is_complete?: boolean
  sections?: ReportedSection[]
}

/** A stored recitation. */
export interface ReciteReport {
  _id: number | string
  recite_record?: Recitation
  recite_user?: ReportOwnerCard
  /** Goes along on the card of a challenge, and opens it though the child keeps its readings private. */
  share_key?: string
  article?: TextbookArticle
}

/** Somebody liked a reading of the pupil. */
export interface LikeRecord {
  _id?: string
  record_id: number | string
  avatar?: string
  nickname?: string
  /** What was liked. */
  action_cn?: string
  title?: string
  created_at?: string
}
