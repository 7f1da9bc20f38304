import type { UserRecord } from '@/core/session/user'
import { api } from '@/core/services'

interface Person {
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

export const pkStatus = { won: 1, lost: 2, drawn: 3 }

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

const whole = (value: unknown): number => Math.floor(Number(value)) || 0

const withWholeScores = <Scores extends PkScores>(record: Scores): Scores => ({
  ...record,
  score: whole(record.score),
  accuracy: whole(record.accuracy),
  fluency: whole(record.fluency),
  completion: whole(record.completion),
})

export const isPerson = (person: Person, user: Pick<UserRecord, 'userid'> | null): boolean =>
  !!user && String(person.user_id ?? person.userid) === String(user.userid)

/** Null when there is no such reading. */
export async function fetchPkTarget(id: string, mode: string, share_key?: string): Promise<PkTarget | null> {
  const { data } = await api.request('/api/product/yw/record/pk/target', { sharer_record_id: id, record_type: mode, share_key })
  return data && withWholeScores({ ...data, sharer: { ...data.sharer } })
}

export async function fetchPkResult(pkId: string, share_key?: string): Promise<PkResult | null> {
  const { data } = await api.request('/api/product/yw/record/pk/result', { pk_id: pkId, share_key })
  return data && {
    ...data,
    record_type: data.record_type ?? '',
    status: whole(data.status),
    challenger: withWholeScores({ ...data.challenger }),
    sharer: withWholeScores({ ...data.sharer }),
  }
}
