import { INSIDER, PUPIL } from '../accounts.ts'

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
const FIRST_DAY = Math.floor(Date.now() / DAY - 40) * DAY + DAY / 12

/** A friend came each day. */
export const dayOfFriend = (index: number) => FIRST_DAY + index * DAY

type Seed = Omit<Award, 'id' | 'at' | 'isPaid'> & { isPaid?: boolean }
const seeded = (...awards: Seed[]): Award[] => awards.map((award, index) => ({ id: index + 1, at: dayOfFriend(index), isPaid: true, ...award }))
const forFriends = (count: number): Seed[] => Array.from({ length: count }, () => ({ title: '成功邀请好友', points: POINTS_PER_FRIEND }))

/** So many classmates of other classes came before the first start of the server. */
export const earlierFriends = new Map([[PUPIL, 4], [INSIDER, 21]])

/** What they brought. 内部用户 has something of every kind, and of each some that still has to be claimed. */
export const earlierAwards = new Map([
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
