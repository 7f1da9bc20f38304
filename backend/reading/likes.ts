import { asDateTime } from '../accounts.ts'
import { defineFamily } from '../family.ts'
import type { World } from '../world.ts'
import { allReadings, findReading } from './store.ts'

interface Like { id: string, recordId: number, userid: number, at: number }

const likes = ({ store }: World) => store.collection<Like>('likes')

export function likesOf(world: World, recordId: number, viewer: number) {
  const own = likes(world).list().filter(like => like.recordId === recordId)
  return { like_count: own.length, is_like: own.some(like => like.userid === viewer) }
}

function like(world: World, recordId: number, userid: number) {
  const id = `${recordId}-${userid}`
  if (!likes(world).get(id)) likes(world).put(id, { id, recordId, userid, at: Date.now() })
}

const readingsOf = (world: World, userid: number) => new Map(allReadings(world).filter(record => record.userid === userid).map(record => [record.id, record]))

/** How often others liked the pupil's readings. */
export function likesReceived(world: World, userid: number): number {
  const own = readingsOf(world, userid)
  return likes(world).list().filter(({ recordId }) => own.has(recordId)).length
}

function received(world: World, userid: number) {
  const own = readingsOf(world, userid)
  return likes(world).list().filter(({ recordId }) => own.has(recordId)).sort((a, b) => b.at - a.at).map(({ id, recordId, userid, at }) => {
    const { kind, title } = own.get(recordId)!
    const { nickname = '', avatar = '' } = world.accounts.find(userid) ?? {}
    return { _id: id, record_id: recordId, nickname, avatar, action_cn: kind === 'read' ? '朗读' : '背诵', title, created_at: asDateTime(at) }
  })
}

/** Everybody may like a reading once. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/like/store': ({ params, user, world }) => like(world, findReading(world, params.record_id).id, user.userid),
    '/api/product/yw/like/list': ({ params, user, world }) => {
      const size = Number(params.size) || 10
      const start = (Math.max(1, Number(params.page) || 1) - 1) * size
      return { list: received(world, user.userid).slice(start, start + size) }
    },
  },
})
