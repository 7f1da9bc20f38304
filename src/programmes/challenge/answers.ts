import type { UserRecord } from '../../core/session/user'

export interface Person {
  /** Older records say `user_id`. */
  user_id?: UserRecord['userid']
  userid?: UserRecord['userid']
  avatar?: string
  nickname?: string
}

export interface PkScores { score: number, accuracy: number, fluency: number, completion: number }

export interface PkArticle {
  title?: string
  author?: string
  author_age?: string
  full_text?: string | string[]
  content?: string | string[]
  /** Syllables of the whole article, separated by blanks or commas. */
  text_py?: unknown
  /** Orders of the paragraphs that were read; none for the whole text. */
  read_sections?: number[] | string
}

/** Opens what a child keeps private to whoever gets its card. */
interface Shared { share_key?: string }

/** A reading that calls others to do better. */
export interface PkTarget extends PkScores, Shared {
  audio_url?: string
  /** Opens the practice. */
  chapter_id: number | string
  sharer: Person
  article_info?: PkArticle
}

export interface PkSide extends Person, PkScores { record_id?: number | string }

export interface PkResult extends Shared {
  /** "read", "recite" or "material". */
  record_type: string
  /** How it ended for the challenger, one of `pkStatus`; anything else is unknown. */
  status: number
  chapter_name?: string
  article_name?: string
  challenger: PkSide
  sharer: PkSide
}
