/*
 * Lets an account that already looks after a child see and answer another account's request to do
 * so, too. Both handlers go through the same lookup, which joins the stored request with its child
 * and yields nothing for outsiders. Reading then gives an empty object, while answering is
 * refused. An approval changes two collections: the request's status and the child's list of
 * accounts.
 */
import type { StudentShareInfo } from '../../src/study/classes/teachRecords.ts'
import { BEGINNER, FIVE_DAYS_OLD, TWO_DAYS_OLD } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { publicCard } from '../reading/report.ts'
import { defineSeededCollection } from '../store.ts'
import { classWith, pupils } from './classes.ts'

/** Another member of the family asks to look after a child, too. */
interface ShareRequest { id: number, userid: number, pupilId: number, status: 'pending' | 'approved' | 'rejected' }

const XIAOYU = 5001

const shareRequests = defineSeededCollection<ShareRequest>('child-shares', [
  [9601, { id: 9601, userid: BEGINNER, pupilId: XIAOYU, status: 'pending' }],
  [9602, { id: 9602, userid: FIVE_DAYS_OLD, pupilId: XIAOYU, status: 'approved' }],
  [9603, { id: 9603, userid: TWO_DAYS_OLD, pupilId: XIAOYU, status: 'rejected' }],
])

/** Only who looks after the child hears of the request. */
function requestFor({ params, user, world }: Call) {
  const request = shareRequests(world).get(String(params.apply_id))
  const child = request && pupils(world).get(request.pupilId)
  // A missing request leaves child undefined, too, so the assertion on request holds whenever a
  // child was found.
  return child?.accounts.includes(user.userid) ? { request: request!, child } : undefined
}

function info(call: Call): Whole<StudentShareInfo> | { status?: undefined } {
  const found = requestFor(call)
  if (!found) return {}
  const { request, child } = found
  const { avatar, nickname } = publicCard(request.userid, call.world)
  return { status: request.status, user: { avatar, nickname }, student: { name: child.name }, classroom: { class_name: classWith({ id: child.classes[0] })?.name ?? '' } }
}

function answer(call: Call): void {
  const found = requestFor(call)
  const status = call.params.status
  if (!found) throw new Refusal(404, '共享申请不存在')
  if (status !== 'approved' && status !== 'rejected') throw new Refusal(400, '请选择允许或禁止')
  const { request, child } = found
  // Repeating the same answer does nothing. This has to precede the next check, or a second
  // approval would get a 409 like a change from approved to rejected.
  if (request.status === status) return
  if (request.status !== 'pending') throw new Refusal(409, '这份申请已经处理过了')
  shareRequests(call.world).put(request.id, { ...request, status })
  // The Set keeps an account that is already listed from being added twice.
  if (status === 'approved') pupils(call.world).put(child.id, { ...child, accounts: [...new Set([...child.accounts, request.userid])] })
}

/** Families share the care for a child. */
export const family = defineFamily({
  signedIn: {
    '/api/teach/student/share/info': info,
    '/api/teach/student/share/handle': answer,
  },
})
