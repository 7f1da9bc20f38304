import type { UserRecord } from '@/core/session/user'
import { api } from '@/core/services'
import type { Person, PkResult, PkScores, PkTarget } from './answers'

export const pkStatus = { won: 1, lost: 2, drawn: 3 }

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
