import { defineSeededCollection } from '../store.ts'
import type { World } from '../world.ts'
import { type Award, earlierAwards } from './earlierInvites.ts'
import { givePoints } from './pointsAccounts.ts'

const awards = defineSeededCollection<Award[]>('invite-awards', [...earlierAwards])

/** The latest first. */
export const awardsOf = (world: World, userid: number): Award[] => (awards(world).get(userid) ?? []).reverse()

/** Points are on the account at once; a right waits until the pupil redeems it. */
export function earn(world: World, userid: number, award: Omit<Award, 'id' | 'at' | 'isPaid'>): Award {
  const earlier = awards(world).get(userid) ?? []
  const earned = { ...award, id: (earlier.at(-1)?.id ?? 0) + 1, at: Date.now(), isPaid: award.points > 0 }
  awards(world).put(userid, [...earlier, earned])
  if (award.points) givePoints(world, userid, award.points, award.title)
  return earned
}

/** Pays what couldn't be paid before, or redeems a right. Asked again, it gives nothing twice. */
export function pay(world: World, userid: number, id: number): Award | undefined {
  const all = awards(world).get(userid) ?? []
  const award = all.find(known => known.id === id)
  if (!award || award.isPaid) return award
  award.isPaid = true
  awards(world).put(userid, all)
  if (award.points) givePoints(world, userid, award.points, award.title)
  return award
}
