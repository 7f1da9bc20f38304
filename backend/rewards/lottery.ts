/*
 * Picks a prize for a pupil, by weighted chance or as planned for that pupil beforehand, and
 * announces it in the news. It neither checks that a draw is left nor records the win: the caller
 * does the first before and the second after.
 */
import { defineSeededCollection } from '../store.ts'
import type { World } from '../world.ts'
import { tell } from './news.ts'

interface LotteryPrize {
  /** The app places the prizes by it. */
  code: string
  name: string
  description: string
  /** 0 for memberships and other rights. */
  points: number
  /** So many of a hundred draws win it. */
  chance: number
}

const right = (code: string, name: string, description: string, chance: number): LotteryPrize => ({ code, name, description, points: 0, chance })

/**
 * The chances have to add up to 100.
 */
export const lotteryPrizes: LotteryPrize[] = [
  right('vip-lifetime', '终身会员', 'Voxbell 语文', 1),
  right('english-year', '英语年卡', '纪念奖', 3),
  right('vip-year', '年度会员', 'Voxbell 语文', 4),
  right('writing-year', '练字年卡', '纪念奖', 3),
  { code: 'points-1000', name: '1000 mirel', description: '可兑好礼', points: 1000, chance: 70 },
  right('maths-year', '口算年卡', '纪念奖', 3),
  right('lessons-year', '小课堂年卡', '纪念奖', 3),
  right('reader-voucher', '课本点读券', '任选一册', 13),
]

/** What tests let pupils win. */
const planned = defineSeededCollection<string>('planned-prizes', [])

/**
 * The plan isn't used up by a draw: it holds until another replaces it.
 */
export const planPrize = (world: World, userid: number, code: string) => planned(world).put(userid, code)

export function drawPrize(world: World, userid: number): LotteryPrize {
  const wanted = planned(world).get(userid)
  let ticket = 100 * Math.random()
  // Chances are taken off the ticket until it falls below 0: a ticket of 6 becomes 5, 2 and then
  // -2, which wins the third prize. An unknown planned code falls back to the first prize with
  // points.
  const prize = lotteryPrizes.find(({ code, chance }) => wanted ? code === wanted : (ticket -= chance) < 0) ?? lotteryPrizes.find(({ points }) => points)!
  tell(world, 'prizes', userid, prize.name)
  return prize
}
