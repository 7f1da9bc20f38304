import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { dayOfFriend, earlierFriends, POINTS_PER_FRIEND } from './earlierInvites.ts'
import { earn } from './inviteAwards.ts'

interface Invitation { inviter: number, userid: number, activity: string, content_uid: string, at: number }

/** Cards of the invite activity name it by this number. */
const INVITE_ACTIVITY = '6'

const invitations = defineCollection<Invitation>('invitations', ['inviter'])

const FIRST_FRIEND = 200_006

/** Whoever comes by a card signs in first, and the app tells of the card right afterwards. */
const NEWCOMER = 10 * 60 * 1000

const earlierOf = (inviter: number): Invitation[] => Array.from({ length: earlierFriends.get(inviter) ?? 0 }, (_, index) =>
  ({ inviter, userid: FIRST_FRIEND + index, activity: INVITE_ACTIVITY, content_uid: '', at: dayOfFriend(index) }))

/** For each activity a pupil can be invited once, and only who had never used the app before. On a bad line we hear of it days later. */
export function addInvitation(world: World, invitation: Invitation): void {
  const { activity, inviter, userid, at } = invitation
  const key = `${activity}:${userid}`
  const isNewcomer = at - world.accounts.firstSignIn(userid) < NEWCOMER
  if (!isNewcomer || invitations(world).has(key)) return
  invitations(world).put(key, invitation)
  if (activity === INVITE_ACTIVITY) earn(world, inviter, { title: '成功邀请好友', points: POINTS_PER_FRIEND })
}

/** Whom a pupil has brought, the latest first. */
const invitationsOf = (world: World, inviter: number): Invitation[] =>
  [...earlierOf(inviter), ...invitations(world).where('inviter', inviter)].sort((a, b) => b.at - a.at)

/** Whom the invite activity rewards. */
export const activityFriends = (world: World, inviter: number): Invitation[] =>
  invitationsOf(world, inviter).filter(({ activity }) => activity === INVITE_ACTIVITY)

/** Invited to several activities, a friend is still one friend. */
export const countFriends = (world: World, inviter: number): number => new Set(invitationsOf(world, inviter).map(({ userid }) => userid)).size

export const reportedInvitations = (world: World): Invitation[] => invitations(world).list()
