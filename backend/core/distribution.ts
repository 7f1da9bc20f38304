/*
 * Finds the distributor that a pupil belongs to and notes who invited whom. The distributors are a
 * fixed list in the code, and the store keeps only the id of the one to which a pupil is bound. A
 * link's code or its sender can create that binding, while the channel group of an account leads
 * to a distributor without one. Invitations don't touch the bindings: two routes look up the
 * inviter in different ways, and both end in the same check before the invitation is passed on to
 * the rewards.
 */
import type { ChannelConfig, DistributorAssociation } from '../../src/core/entry/answers.ts'
import { type Account, INSIDER } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { addInvitation, reportedInvitations } from '../rewards/invitations.ts'
import { LONGEST_WAIT, madeAt } from '../workDates.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

/**
 * `is_show_id` stays outside Whole and keeps the form of the app's type, since not every
 * distributor below has it.
 */
interface Distributor extends Whole<Omit<DistributorAssociation, 'is_show_id'>>, Pick<DistributorAssociation, 'is_show_id'> {
  id: number
  channel_config: Whole<ChannelConfig>
  /** The account behind the distributor's links. */
  owner: number
}

const distributors: Distributor[] = [
  {
    id: 1,
    fid: 'chenguang',
    channel: '晨光书店',
    channel_group: 'bookshop',
    is_show_id: 1,
    owner: INSIDER,
    channel_config: { product_title: '晨光语文', need_homework_entry: 1, need_qrcode_customer: 0, need_about_entry: 1, need_cooperation_entry: 1, need_mirel_discount_entry: 1 },
  },
  {
    id: 2,
    fid: 'partner',
    channel: '合作伙伴',
    channel_group: 'pmwq',
    owner: INSIDER,
    channel_config: { product_title: 'Voxbell', need_homework_entry: 0, need_qrcode_customer: 1, need_about_entry: 0, need_cooperation_entry: 0, need_mirel_discount_entry: 0 },
  },
]

/**
 * Distributor ids by userid. A bound pupil follows later changes to the list above, so an id must
 * keep its meaning: without its entry, the pupil counts as unbound.
 */
const bindings = defineCollection<number>('distributor-bindings')

const boundTo = (userid: number, world: World) => distributors.find(({ id }) => id === bindings(world).get(userid))

function invite({ params, user, world }: Call, inviter?: Account | null): void {
  // An inviter who wasn't found is refused in the same way as a pupil who names himself.
  if (!inviter || inviter.userid === user.userid) throw new Refusal(400, '邀请无效')
  addInvitation(world, { inviter: inviter.userid, userid: user.userid, activity: String(params.invite_activity ?? ''), content_uid: String(params.pv_uid ?? ''), at: madeAt(params, LONGEST_WAIT) })
}

/** A distributor's link brings a pupil to the distributor, and so does the link of somebody who belongs to one. The first one stays. */
function associate({ params, user, world }: Call) {
  // The binding goes before the channel group: an account of the group "pmwq" that is bound to
  // distributor 1 gets "chenguang". A match by group is answered without being stored.
  const own = boundTo(user.userid, world) ?? distributors.find(({ channel_group }) => channel_group === user.channel_group)
  if (own) return publicPart(own)
  const inviter = world.accounts.findByUnionid(params.puid)
  // The code in the link goes before the person who sent it. An unknown code isn't an error, the
  // inviter is tried next.
  const found = distributors.find(({ fid }) => fid === params.fid) ?? (inviter && boundTo(inviter.userid, world))
  if (!found) return null
  bindings(world).put(user.userid, found.id)
  return publicPart(found)
}

/**
 * Leaves out the userid of the account behind the links, which the app has no need to learn.
 */
const publicPart = ({ owner: _, ...distributor }: Distributor): Omit<Distributor, 'owner'> => distributor

/**
 * Unlike associate, this doesn't look for an earlier binding. A missing id becomes NaN, which
 * equals no distributor's id, and so ends in the 404.
 */
function bind({ params, user, world }: Call): void {
  const distributor = distributors.find(({ id }) => id === Number(params.distributor_id))
  if (!distributor) throw new Refusal(404, '没有找到这个分销商')
  bindings(world).put(user.userid, distributor.id)
}

/** Who brought whom: invitations among pupils, and the distributors whose channels set what the app shows. */
export const family = defineFamily({
  signedIn: {
    '/api/product/distributor/unionid/get': ({ params, world }) => {
      // An unknown code is answered with an empty unionid, not with an error.
      const distributor = distributors.find(({ fid }) => fid === params.fid)
      return { unionid: distributor ? world.accounts.find(distributor.owner)?.unionid : '' }
    },
    '/api/product/invite/report': call => invite(call, call.world.accounts.findByUnionid(call.params.inviter_unionid)),
    // Links to the tabs name the account itself.
    '/api/product/user/invitations/store': call => invite(call, call.world.accounts.find(call.params.invite_user_id)),
    '/api/product/user/assoc/distributor': associate,
    '/api/product/distributor/bind': bind,
    '/api/product/distributor/channel/setting': ({ params }) => distributors.find(({ channel }) => channel === params.channel)?.channel_config,
  },
  controls: {
    invitations: (_, world) => reportedInvitations(world),
  },
})
