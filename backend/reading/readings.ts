import type { ReciteReport } from '../../src/reading/report/records.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { cardAccess, openReading } from '../homework/privacy.ts'
import type { ReadingKind } from './record.ts'
import { readReport, reciteReport } from './report.ts'
import { storeSection } from './store.ts'

function recordOf(kind: ReadingKind, call: Call) {
  const record = openReading(call)
  if (record.kind !== kind) throw new Refusal(404, '记录不存在或已失效')
  return record
}

/** Readings and recitations: stored section by section, reported as a whole. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/read/record/store': call => storeSection('read', call),
    '/api/product/yw/recite/record/store': call => storeSection('recite', call),
    '/api/product/yw/read/record/query': call => readReport(recordOf('read', call), call.user.userid, call.world),
    '/api/product/yw/recite/record/query': (call): Whole<ReciteReport, 'share_key'> => {
      const record = recordOf('recite', call)
      return { ...reciteReport(record, call.user.userid, call.world), share_key: cardAccess(call, record.id, [record]).share_key }
    },
  },
})
