/*
 * Answers the calls of the invite activity: what a pupil has reached, the claiming of milestones,
 * the lottery, and the lists of prizes, rewards and friends. Nothing is stored here. Friends come
 * from invitations.ts and awards from inviteAwards.ts, and each answer is worked out from them
 * anew, so a new award shows in the next call. Rewards for friends, milestones and lottery prizes
 * share one list of awards and are told apart by `threshold` and `prize`. New awards go through
 * earn and waiting ones through pay, which also credit the points.
 */
import { fileURLToPath } from 'node:url'
import type { InviteHome, InvitePage, InvitePrizeRow, InviteRow, InviteStage, OfferedPrize } from '../../src/rewards/invite/answers.ts'
import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { onePage } from '../params.ts'
import { publicCard } from '../reading/report.ts'
import type { World } from '../world.ts'
import type { Award } from './earlierInvites.ts'
import { activityFriends } from './invitations.ts'
import { awardsOf, earn, pay } from './inviteAwards.ts'
import { drawPrize, lotteryPrizes, planPrize } from './lottery.ts'
import { latestNews } from './news.ts'

const PICTURES = '/assets/orvl/images/invite/'
const PAGE = 20
/**
 * This and RIGHT are the values of `prize_type`, in the rows as well as in the filter of the prize
 * list.
 */
const POINTS = 1
const RIGHT = 2

/** What brings something on top, by the number of friends. */
const milestones = [
  { threshold: 3, points: 1000, description: '可兑书签' },
  { threshold: 5, points: 3000, description: '可兑铅笔' },
  { threshold: 10, points: 8000, description: '可兑故事书' },
  { threshold: 20, points: 20_000, description: '可兑小铃铛' },
]

/**
 * The folder is served by the family below. A new milestone or lottery prize needs a file named
 * after it, such as stage-3.png or points-1000.png.
 */
const picture = (name: string, { origin }: World) => `${origin}${PICTURES}${name}.png`

/** Each friend brings one. The account of a friend may be deleted since, and the first friends came before there were rewards for them. */
function drawsLeft(friends: unknown[], awards: Award[]): number {
  // An award with neither a prize nor a threshold was given for a friend.
  const rewards = awards.filter(({ prize, threshold }) => !prize && !threshold)
  // The larger count wins, so neither deleted accounts nor missing rewards cost a draw: with 2
  // friends left, 3 rewards and 1 prize drawn, 3 - 1 = 2 draws remain.
  return Math.max(friends.length, rewards.length) - awards.filter(({ prize }) => prize).length
}

function home({ user, world }: Call): Whole<InviteHome> {
  const friends = activityFriends(world, user.userid)
  const awards = awardsOf(world, user.userid)
  // Unpaid awards are left out of the total, though they already count as claimed in the stages.
  return {
    valid_invite_count: friends.length,
    point_reward_total: awards.reduce((total, { points, isPaid }) => total + (isPaid ? points : 0), 0),
    draw_available: drawsLeft(friends, awards),
    stages: milestones.map(({ threshold, points, description }): Whole<InviteStage> => {
      const award = awards.find(known => known.threshold === threshold)
      // `status` has three values: null before the claim, 0 while the award is unpaid, 1 once it
      // is paid. With 4 friends and nothing claimed, milestone 3 gives claimed 0, can_claim 1 and
      // null.
      return {
        threshold,
        prize: { name: `${points} mirel`, description, image_url: picture(`stage-${threshold}`, world) },
        claimed: Number(!!award),
        can_claim: Number(!award && friends.length >= threshold),
        status: award ? Number(award.isPaid) : null,
      }
    }),
    lottery_prizes: lotteryPrizes.map(({ code, name, description }): Whole<OfferedPrize> => ({ code, name, description, image_url: picture(code, world) })),
    recent_winners: latestNews(world, 'prizes').map(({ nickname, thing }) => ({ nickname, prize_name: thing })),
  }
}

function claimStage({ params, user, world }: Call) {
  const milestone = milestones.find(({ threshold }) => threshold === Number(params.threshold))
  if (!milestone) throw new Refusal(404, '没有这份奖励')
  const { threshold, points } = milestone
  // Looked up before friends are counted, so whoever has claimed already gets the same answer
  // again, even if fewer friends are left by now.
  const earlier = awardsOf(world, user.userid).find(award => award.threshold === threshold)
  const missing = threshold - activityFriends(world, user.userid).length
  if (!earlier && missing > 0) throw new Refusal(400, `还差 ${missing} 人才能领取`)
  // earn doesn't look for an earlier award and would credit the points a second time, so it may
  // run only when there is none.
  const award = earlier ?? earn(world, user.userid, { title: `邀请满 ${threshold} 人`, points, threshold })
  return { status: Number(award.isPaid) }
}

/**
 * The type follows from the points: 1000 points make a prize of type 1, none make a right of type
 * 2.
 */
const prizeRow = ({ id, title, prize = '', points, isPaid, at }: Award, world: World): Whole<InvitePrizeRow> => ({
  id,
  prize_code: prize,
  prize_name: title,
  image_url: picture(prize, world),
  prize_type: points ? POINTS : RIGHT,
  status: Number(isPaid),
  created_at: asDateTime(at),
})

const rewardRow = ({ id, title, points, isPaid, at }: Award): InviteRow =>
  ({ id, reward_title: title, point_amount: points, status: Number(isPaid), created_at: asDateTime(at) })

function draw({ user, world }: Call) {
  // From this check to earn nothing is awaited, so two calls in the same process can't both use
  // the last draw. It has to come before drawPrize, which announces the win at once.
  if (drawsLeft(activityFriends(world, user.userid), awardsOf(world, user.userid)) <= 0) throw new Refusal(400, '暂无抽奖机会，快去邀请好友吧~')
  const { code, name, points } = drawPrize(world, user.userid)
  // `prize` is what uses up the draw. Without it the award would count as a reward for a friend
  // and could add a draw instead.
  return prizeRow(earn(world, user.userid, { title: name, points, prize: code }), world)
}

function claimPrize({ params, user, world }: Call) {
  // An award that is paid already comes back unchanged with status 1, so asking again does no
  // harm. Only an unknown id ends in the 404.
  const award = pay(world, user.userid, Number(params.prize_id))
  if (!award) throw new Refusal(404, '没有这份奖品')
  return { status: Number(award.isPaid) }
}

/** All rows for a call that names no page. */
const listed = <Row>(rows: Row[], { page }: Call['params']): Whole<InvitePage<Row>> => ({ list: page ? onePage(rows, page, PAGE) : rows, total: rows.length })

function prizes({ params, user, world }: Call) {
  const rows = awardsOf(world, user.userid).filter(({ prize }) => prize).map(award => prizeRow(award, world))
  // Filtered before the page is cut, so `total` counts the rows of the wanted type.
  return listed(params.prize_type ? rows.filter(({ prize_type }) => prize_type === Number(params.prize_type)) : rows, params)
}

/** Who brings friends gets points and draws of the lottery, and more at each milestone. */
export const family = defineFamily({
  signedIn: {
    '/api/product/invite/activity/home': home,
    '/api/product/invite/activity/stage/claim': claimStage,
    '/api/product/invite/activity/draw': draw,
    '/api/product/invite/activity/prize/list': prizes,
    '/api/product/invite/activity/prize/claim': claimPrize,
    '/api/product/invite/activity/point/reward/list': ({ params, user, world }) =>
      listed(awardsOf(world, user.userid).filter(({ points }) => points).map(rewardRow), params),
    '/api/product/user/invitations/list': ({ params, user, world }) =>
      listed(activityFriends(world, user.userid).map(({ userid, at }): Whole<Pick<InviteRow, 'created_at'>> => ({ ...publicCard(userid, world), created_at: asDateTime(at) })), params),
  },
  folders: { [PICTURES]: fileURLToPath(new URL('../assets/invite', import.meta.url)) },
  controls: {
    'lottery-prize': ({ userid, code }, world) => planPrize(world, userid, code),
  },
})
