import type { Account } from '../accounts.ts'
import { type Call, Refusal } from '../family.ts'
import type { Best } from '../reading/bests.ts'
import type { ReadingRecord } from '../reading/record.ts'
import { findReading } from '../reading/store.ts'
import { isSeal, sealOf } from '../secret.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { isKeptFrom, pupils } from './classes.ts'
import { handInsOf } from './records.ts'

/** Tells which readings somebody else's child handed in as homework and keeps private. */
export function readingsKeptFrom(world: World, user: Pick<Account, 'userid'>) {
  const children = pupils(world).where('isPrivate', true).filter(child => isKeptFrom(user, child))
  return (reading: Pick<Best, 'id' | 'userid' | 'kind' | 'articleId'>) => children.some(({ accounts, memberId }) =>
    accounts.includes(reading.userid) && handInsOf(world, reading).some(record => record.memberId === memberId))
}

/** The reading whose report is asked for. Shared cards open reports, so others may see it, unless the child keeps it private. */
export function openReading({ params, user, world }: Call): ReadingRecord {
  const record = findReading(world, params.record_id)
  if (readingsKeptFrom(world, user)(record)) throw new Refusal(403, '该同学开启了练习隐私，朗读报告仅本人和老师可见哦')
  return record
}

/** Whoever has opened a card that was meant for few, by the id on the card and the account. */
const invited = defineCollection<{ at: number }>('challenge-guests')
const cardText = (id: number) => `challenge ${id}`
const guestKey = ({ user }: Call, id: number) => `${id}-${user.userid}`

/** Lets an account see a reading or a challenge as if it had got the card. */
export function invite(call: Call, id: number): void {
  const key = guestKey(call, id)
  if (!invited(call.world).has(key)) invited(call.world).put(key, { at: Date.now() })
}

/**
 * Who may see a reading, or two side by side: everybody, or if a child keeps its own private, whoever got the card that it sent.
 * `share_key` is the sign of that card. Only those whom it concerns get one to pass on.
 */
export function cardAccess(call: Call, id: number, readings: ReadingRecord[]) {
  const { params, user, world } = call
  if (isSeal(world, cardText(id), params.share_key)) invite(call, id)
  const isMeant = readings.some(({ userid }) => userid === user.userid) || invited(world).has(guestKey(call, id))
  return { isOpen: isMeant || !readings.some(readingsKeptFrom(world, user)), share_key: isMeant ? sealOf(world, cardText(id)) : undefined }
}
