import { FIVE_DAYS_OLD, INSIDER, PUPIL } from '../accounts.ts'
import { defineCollection, defineSeededCollection } from '../store.ts'
import type { World } from '../world.ts'
import { earlierAwards } from './earlierInvites.ts'
import { book, emptyAccount, forgetOldCompletions, give, type Movement, nextExpiry, type PointsAccount, usable } from './ledger.ts'

const HOUR = 60 * 60 * 1000
const DAY = 24 * HOUR
const now = Date.now()

/** What was claimed today counts against today's limit, so these times must not lie in the night before. */
const earlierToday = Math.max(now - HOUR, new Date(now).setHours(0, 0, 0, 0))

type Entry = [kind: Movement['kind'], title: string, points: number, held?: number]

/** What friends have brought, and these entries: one a day up to yesterday. */
function history(userid: number, entries: Entry[]): Movement[] {
  const invited = earlierAwards.get(userid)!.filter(({ isPaid, points }) => isPaid && points)
    .map(({ title, at, points }) => ({ kind: 'gift' as const, title, at, points, held: 0 }))
  const others = entries.map(([kind, title, points, held = 0], index) => ({ kind, title, at: now - (entries.length - index) * DAY, points, held }))
  return [...invited, ...others].sort((a, b) => a.at - b.at)
}

const studies: Entry[] = [
  ['claim', '听完一篇课文', 50], ['claim', '朗读一篇课文', 100], ['claim', '朗读一首古诗', 100], ['claim', '完成一次晨读', 100],
]

const accounts = defineSeededCollection<Partial<PointsAccount>>('points', [
  // 班级学生 can afford some hints from the start.
  [PUPIL, { completions: [], movements: history(PUPIL, [['exchange', '姓名贴纸', -1200], ['exchange', '水果香橡皮', -800], ['gift', '学习礼物', 60]]) }],
  // 五天新生 may claim 20 more today.
  [FIVE_DAYS_OLD, { completions: [], movements: [{ kind: 'claim', title: '朗读一篇课文', at: earlierToday, points: 980, held: 0 }] }],
  // 内部用户 has done everything that can be done with points.
  [INSIDER, {
    completions: [{ id: 1, slug: 'yw_ai_recitation_test', at: now - DAY, reward: 150, claimed: 30, held: true }, { id: 2, slug: 'yw_poetry_recitation', at: now - DAY, reward: 150, claimed: 0, held: true }],
    movements: history(INSIDER, [
      ['gift', '学习礼物', 40_000], ...studies, ...studies, ['exchange', '头像框：花环', -1500], ['use', '错别字提示', -10], ...studies,
      ['exchange', '生字描红卡', 0], ...studies, ['exchange', '三色铅笔套装', -3000], ...studies, ['claim', '背诵一篇课文', 30, 120],
    ]),
    owned: [401],
    received: [5],
  }],
])

/** What came in and what was spent: the pupil's records. */
const booked = defineCollection<Movement & { id: number, userid: number }>('points-movements', ['userid'])

/** Ranks ask for the points of a whole class. The sum holds until some of them expire. */
const sums = defineCollection<{ points: number, until?: number }>('points-usable')

const MANY = 100

/** Seeds and the accounts of former versions hold all their movements themselves. Short ones may stay so until something changes. */
export function accountOf(world: World, userid: number): PointsAccount {
  const { movements = [], ...kept } = accounts(world).get(userid) ?? {}
  const account = { ...emptyAccount(), ...kept }
  for (const movement of movements) book(account, movement)
  if (movements.length > MANY) keepAccount(world, userid, account)
  return account
}

export function keepAccount(world: World, userid: number, account: PointsAccount): void {
  world.store.together(() => {
    let id = booked(world).newest({ userid }, 1)[0]?.id ?? 0
    for (const movement of account.movements.splice(0)) booked(world).put(`${userid}-${++id}`, { ...movement, id, userid })
    const now = Date.now()
    forgetOldCompletions(account, now)
    accounts(world).put(userid, account)
    sums(world).put(userid, { points: usable(account, now), until: nextExpiry(account, now) })
  })
}

/** The latest first. */
export function movementsOf(world: World, userid: number, most: number) {
  const held = accountOf(world, userid).movements.map((movement, place) => ({ ...movement, id: place + 1 })).reverse()
  return held.length ? held : booked(world).newest({ userid }, most)
}

export function usablePoints(world: World, userid: number): number {
  const known = sums(world).get(userid)
  if (known && Date.now() < (known.until ?? Infinity)) return known.points
  const account = accountOf(world, userid)
  if (known) keepAccount(world, userid, account)
  return usable(account, Date.now())
}

/** For what is earned without a task. The title stands in the pupil's records. */
export function givePoints(world: World, userid: number, points: number, title?: string): void {
  const account = accountOf(world, userid)
  give(account, points, Date.now(), title)
  keepAccount(world, userid, account)
}
