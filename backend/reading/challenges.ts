import { type Call, defineFamily, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { findReading, ownReading } from './store.ts'

export interface Challenge { id: number, type: string, challengerRecordId: number, sharerRecordId: number, at: number }

const challenges = defineCollection<Challenge>('challenges')

/** The newest challenge that the record's reader took up with it. */
export const challengeOf = (world: World, recordId: number) => challenges(world).list().reverse().find(({ challengerRecordId }) => challengerRecordId === recordId)

/** Sets the pupil's own record against the one that was shared; handing in the same pair again gives the same challenge. */
function challenge(call: Call) {
  const { params, world } = call
  const own = ownReading(call, params.challenger_record_id)
  const shared = findReading(world, params.sharer_record_id)
  if (own.kind !== shared.kind || own.articleId !== shared.articleId) throw new Refusal(400, '两次朗读的不是同一篇课文')

  const key = `${own.id}-${shared.id}`
  const { id } = challenges(world).get(key)
    ?? challenges(world).put(key, { id: challenges(world).list().length + 1, type: String(params.record_type ?? ''), challengerRecordId: own.id, sharerRecordId: shared.id, at: Date.now() })
  return { pk_id: id }
}

export const family = defineFamily({
  signedIn: {
    '/api/product/yw/record/pk/submit': challenge,
  },
})
