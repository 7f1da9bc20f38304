import type { LikeRecord, Likes } from '../../src/reading/report/records.ts'
import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { amount, onePage } from '../params.ts'
import { defineCollection } from '../store.ts'
import { type Practice, type PracticeAction, practiceLog } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { classmatesReading } from './classmates.ts'

interface Like { id: string, recordId: number, /** Whose record it is. */ owner: number, userid: number, at: number }

const likes = defineCollection<Like>('likes', ['recordId', 'owner'])
const keyOf = (recordId: number, userid: number) => `${recordId}-${userid}`

export const likesOf = (world: World, recordId: number, viewer: number): Whole<Likes> & { is_like: boolean } =>
  ({ like_count: likes(world).countWhere({ recordId }), is_like: likes(world).has(keyOf(recordId, viewer)) })

function like(world: World, recordId: number, userid: number) {
  const id = keyOf(recordId, userid)
  const record = likedRecord(world, recordId)
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  if (!likes(world).has(id)) likes(world).put(id, { id, recordId, owner: record.userid, userid, at: Date.now() })
}

/** Former versions didn't note whose record was liked. */
export function takeOverLikes(world: World): void {
  for (const like of likes(world).each()) likes(world).put(like.id, { ...like, owner: practiceLog(world).get(like.recordId)?.userid ?? 0 })
}

/** How often others liked what the pupil did. */
export const likesReceived = (world: World, userid: number) => likes(world).countWhere({ owner: userid })

const ACTIONS: Record<PracticeAction, string> = { read: '朗读', recite: '背诵', listen: '听', word_read: '跟读', word_write: '听写', game: '游戏' }

function received({ params, user, world }: Call): { list: Whole<LikeRecord>[] } {
  const all = likes(world).where('owner', user.userid).reverse()
  const list = onePage(all, params.page, amount(params.size, 100) || 10).flatMap(({ id, recordId, userid, at }) => {
    const { nickname = '', avatar = '' } = world.accounts.find(userid) ?? {}
    const record = likedRecord(world, recordId)
    return record ? { _id: id, record_id: recordId, nickname, avatar, action_cn: ACTIONS[record.action], title: record.title, created_at: asDateTime(at) } : []
  })
  return { list }
}

/** What pupils read before anybody came is made up when somebody asks, so no row tells of it. */
function likedRecord(world: World, recordId: number): Pick<Practice, 'userid' | 'action' | 'title'> | undefined {
  const reading = classmatesReading(recordId)
  return practiceLog(world).get(recordId) ?? (reading && { ...reading, action: reading.kind })
}

/** Everybody may like a record once. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/like/store': ({ params, user, world }) => like(world, Number(params.record_id), user.userid),
    '/api/product/yw/like/list': received,
  },
})
