import type { FamilyMember } from '../../src/records/answers.ts'
import { BEGINNER, PUPIL } from '../accounts.ts'
import { type Call, Refusal, type Whole } from '../family.ts'
import { isPass, passUntil } from '../secret.ts'
import type { World } from '../world.ts'

const DAY = 24 * 60 * 60
const SHARED_DAYS = 90

/** Who looks after whose studies. */
type Member = Whole<Pick<FamilyMember, 'role_name'>> & { userid: number }

const families: Member[][] = [[{ userid: PUPIL, role_name: '姐姐' }, { userid: BEGINNER, role_name: '弟弟' }]]

export const familyOf = (userid: number): Member[] => families.find(family => family.some(member => member.userid === userid)) ?? [{ userid, role_name: '孩子' }]

const recordsOf = (userid: number) => `records ${userid}`

/** Opens the pupil's records to whoever has it. It is the same all day, so that a card shared twice is the same card. */
export const shareKeyOf = (world: World, userid: number) => passUntil(world, recordsOf(userid), (Math.floor(Date.now() / 1000 / DAY) + SHARED_DAYS) * DAY)

/**
 * The pupil whose records are asked for, the own ones if nobody is named. They are the family's; everybody else brings the `share_key`
 * of a card or link. The answer hands a key to the page, which puts it on its own cards: what was shared can be passed on, but not for longer.
 */
export function sharedRecords({ params, user, world }: Call): { userid: number, share_key: string } {
  const userid = Number(params.userid) || user.userid
  if (familyOf(user.userid).some(member => member.userid === userid)) return { userid, share_key: shareKeyOf(world, userid) }
  if (isPass(world, recordsOf(userid), params.share_key)) return { userid, share_key: params.share_key }
  throw new Refusal(403, '这份学习记录没有分享给你，或者分享已过期，请对方再分享一次吧')
}
