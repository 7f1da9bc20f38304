/*
 * Fetches a reading to be beaten or the result of a challenge, and brings the answers into one
 * form: scores become whole numbers and both sides become objects. It also decides whether two
 * records mean the same person, which the pages use to find the viewer's side.
 */
import type { UserRecord } from '@/core/session/user'
import { api } from '@/core/services'
import type { Person, PkResult, PkScores, PkTarget } from './answers'

export const pkStatus = { won: 1, lost: 2, drawn: 3 }

/**
 * 89.7 and "89.7" both give 89; a missing value or plain text gives NaN and so 0.
 */
const whole = (value: unknown): number => Math.floor(Number(value)) || 0

const withWholeScores = <Scores extends PkScores>(record: Scores): Scores => ({
  ...record,
  score: whole(record.score),
  accuracy: whole(record.accuracy),
  fluency: whole(record.fluency),
  completion: whole(record.completion),
})

/**
 * Compared as text, so that 7 and "7" are the same person.
 */
const idOf = ({ user_id, userid }: Person): string => String(user_id ?? userid)

export const isPerson = (person: Person, user: Pick<UserRecord, 'userid'> | null): boolean => !!user && idOf(person) === idOf(user)

/** Null when there is no such reading. */
export async function fetchPkTarget(id: string, mode: string, share_key?: string): Promise<PkTarget | null> {
  const { data } = await api.request('/api/product/yw/record/pk/target', { sharer_record_id: id, record_type: mode, share_key })
  // Spreading a missing sharer gives an empty object, which `isPerson` can take apart.
  return data && withWholeScores({ ...data, sharer: { ...data.sharer } })
}

export async function fetchPkResult(pkId: string, share_key?: string): Promise<PkResult | null> {
  const { data } = await api.request('/api/product/yw/record/pk/result', { pk_id: pkId, share_key })
  if (!data) return data
  const challenger = withWholeScores({ ...data.challenger })
  const sharer = withWholeScores({ ...data.sharer })
  // On the child's own device it was a parent who read against it.
  if (idOf(challenger) === idOf(sharer)) challenger.nickname = '家长'
  // A missing type becomes an empty text, because the result page calls `includes` on it.
  return { ...data, record_type: data.record_type ?? '', status: whole(data.status), challenger, sharer }
}
