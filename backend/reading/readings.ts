import { type Call, defineFamily, Refusal } from '../family.ts'
import { readingsKeptFrom } from '../homework/privacy.ts'
import { takeOverLikes } from './likes.ts'
import type { ReadingKind } from './record.ts'
import { readReport, reciteReport } from './report.ts'
import { findReading, storeSection, takeOverReadings } from './store.ts'

/** Shared cards open reports, so others may read them. */
function recordOf(kind: ReadingKind, { params, user, world }: Call) {
  const record = findReading(world, params.record_id)
  if (record.kind !== kind) throw new Refusal(404, '记录不存在或已失效')
  if (readingsKeptFrom(world, user)(record)) throw new Refusal(403, '该同学开启了练习隐私，朗读报告仅本人和老师可见哦')
  return record
}

/** Readings and recitations: stored section by section, reported as a whole. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/read/record/store': call => storeSection('read', call),
    '/api/product/yw/recite/record/store': call => storeSection('recite', call),
    '/api/product/yw/read/record/query': call => readReport(recordOf('read', call), call.user.userid, call.world),
    '/api/product/yw/recite/record/query': call => reciteReport(recordOf('recite', call), call.user.userid, call.world),
  },
  takeOver(world) {
    takeOverReadings(world)
    takeOverLikes(world)
  },
})
