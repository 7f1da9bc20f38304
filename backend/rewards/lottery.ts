import { defineSeededCollection } from '../store.ts'
import type { World } from '../world.ts'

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

export const lotteryPrizes: LotteryPrize[] = [
  right('vip-lifetime', '终身会员', 'Voxbell 语文', 1),
  right('english-year', '英语年卡', 'Voxbell 英语', 3),
  right('vip-year', '年度会员', 'Voxbell 语文', 4),
  right('writing-year', '练字年卡', 'Voxbell 练字', 3),
  { code: 'points-1000', name: '1000 mirel', description: '可兑好礼', points: 1000, chance: 70 },
  right('maths-year', '口算年卡', 'Voxbell 口算', 3),
  right('lessons-year', '小课堂年卡', '名师讲课文', 3),
  right('reader-voucher', '课本点读券', '任选一册', 13),
]

interface Winner { userid: number, prize: string }
const MOST_WINNERS = 10

const winners = defineSeededCollection<Winner[]>('lottery-winners', [['latest', [
  { userid: 200_001, prize: '年度会员' },
  { userid: 200_030, prize: '1000 mirel' },
  { userid: 200_004, prize: '课本点读券' },
  { userid: 200_017, prize: '英语年卡' },
  { userid: 200_002, prize: '1000 mirel' },
]]])
/** What tests let pupils win. */
const planned = defineSeededCollection<string>('planned-prizes', [])

export const recentWinners = (world: World): Winner[] => winners(world).get('latest') ?? []

export const planPrize = (world: World, userid: number, code: string) => planned(world).put(userid, code)

export function drawPrize(world: World, userid: number): LotteryPrize {
  const wanted = planned(world).get(userid)
  let ticket = 100 * Math.random()
  const prize = lotteryPrizes.find(({ code, chance }) => wanted ? code === wanted : (ticket -= chance) < 0) ?? lotteryPrizes.find(({ points }) => points)!
  winners(world).put('latest', [{ userid, prize: prize.name }, ...recentWinners(world)].slice(0, MOST_WINNERS))
  return prize
}
