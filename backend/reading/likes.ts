import { asDateTime } from '../accounts.ts'
import { defineFamily, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'
import { type PracticeAction, practiceLog } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { classmatesReading } from './classmates.ts'

interface Like { id: string, recordId: number, userid: number, at: number }

const likes = defineCollection<Like>('likes')

export function likesOf(world: World, recordId: number, viewer: number) {
  const own = likes(world).list().filter(like => like.recordId === recordId)
  return { like_count: own.length, is_like: own.some(like => like.userid === viewer) }
}

function like(world: World, recordId: number, userid: number) {
  const id = `${recordId}-${userid}`
  if (!likes(world).get(id)) likes(world).put(id, { id, recordId, userid, at: Date.now() })
}

const ownRows = (world: World, userid: number) => new Map(practiceLog(world).list().filter(row => row.userid === userid).map(row => [row.id, row]))

/** How often others liked what the pupil did. */
export function likesReceived(world: World, userid: number): number {
  const own = ownRows(world, userid)
  return likes(world).list().filter(({ recordId }) => own.has(recordId)).length
}

const ACTIONS: Record<PracticeAction, string> = { read: '朗读', recite: '背诵', listen: '听', word_read: '跟读', word_write: '听写', game: '游戏' }

function received(world: World, userid: number) {
  const own = ownRows(world, userid)
  return likes(world).list().filter(({ recordId }) => own.has(recordId)).sort((a, b) => b.at - a.at).map(({ id, recordId, userid, at }) => {
    const { action, title } = own.get(recordId)!
    const { nickname = '', avatar = '' } = world.accounts.find(userid) ?? {}
    return { _id: id, record_id: recordId, nickname, avatar, action_cn: ACTIONS[action], title, created_at: asDateTime(at) }
  })
}

/** Classmates' readings are made up when somebody asks, so no row tells of them. */
function likeable(world: World, id: number): number {
  if (!practiceLog(world).get(id) && !classmatesReading(id)) throw new Refusal(404, '记录不存在或已失效')
  return id
}

/** Everybody may like a record once. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/like/store': ({ params, user, world }) => like(world, likeable(world, Number(params.record_id)), user.userid),
    '/api/product/yw/like/list': ({ params, user, world }) => {
      const size = Number(params.size) || 10
      const start = (Math.max(1, Number(params.page) || 1) - 1) * size
      return { list: received(world, user.userid).slice(start, start + size) }
    },
  },
})
