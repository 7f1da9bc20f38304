import { INSIDER, PUPIL } from '../accounts.ts'
import { defineSeededCollection } from '../store.ts'
import { givePoints } from './pointsAccounts.ts'
import type { World } from '../world.ts'

/** Something earned in the invite activity: points, or a right such as a membership. */
export interface Award {
  /** Rewards and lottery prizes are claimed by it alike. */
  id: number
  title: string
  at: number
  /** 0 for rights. */
  points: number
  /** Code of the lottery prize. */
  prize?: string
  /** The milestone that it was earned with. */
  threshold?: number
  /** The points are on the account, or the right was redeemed. */
  isPaid: boolean
}

export const POINTS_PER_FRIEND = 500

const DAY = 24 * 60 * 60 * 1000
const TERM = Date.UTC(2026, 8, 1, 10)

type Seed = Omit<Award, 'id' | 'at' | 'isPaid'> & { isPaid?: boolean }
const seeded = (...awards: Seed[]): Award[] => awards.map((award, index) => ({ id: index + 1, at: TERM + index * DAY, isPaid: true, ...award }))
const forFriends = (count: number): Seed[] => Array.from({ length: count }, () => ({ title: '成功邀请好友', points: POINTS_PER_FRIEND }))

/** 内部用户 has something of every kind, and of each some that still has to be claimed. */
const awards = defineSeededCollection<Award[]>('invite-awards', [
  [PUPIL, seeded(...forFriends(4))],
  [INSIDER, seeded(
    ...forFriends(20),
    { title: '成功邀请好友', points: POINTS_PER_FRIEND, isPaid: false },
    { title: '邀请满 3 人', points: 1000, threshold: 3 },
    { title: '邀请满 5 人', points: 3000, threshold: 5, isPaid: false },
    { title: '邀请满 10 人', points: 8000, threshold: 10 },
    { title: '1000 mirel', points: 1000, prize: 'points-1000' },
    { title: '课本点读券', points: 0, prize: 'reader-voucher' },
    { title: '年度会员', points: 0, prize: 'vip-year', isPaid: false },
  )],
])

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
