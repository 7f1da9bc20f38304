import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { type ReadingKind, type ReadingRecord, totals, wordsOf } from '../reading/record.ts'
import { allReadings } from '../reading/store.ts'
import { type Listening, listenings } from '../study/textbook-stars.ts'
import { statisticsOf } from '../core/statistics.ts'

/** Up to this score a character counts as read wrongly or left out. */
const WRONG = 60

/** "2025-3-6" means the same day as "2025-03-06". */
function dayOf(date: unknown): string {
  const [, year, month = '', day = ''] = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(String(date)) ?? []
  if (!year) throw new Refusal(400, '日期无效')
  return `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`
}

function reading(record: ReadingRecord) {
  const { score, duration } = totals(record)
  return {
    id: record.id,
    record_id: record.id,
    action: record.kind,
    from: 'textbook',
    title: record.title,
    read_sections: record.paragraphs,
    created_at: asDateTime(record.at),
    score,
    error_count: wordsOf(record).filter(({ SuggestedScore }) => Number(SuggestedScore) <= WRONG).length,
    duration,
  }
}

const listening = ({ id, articleId, title, at }: Listening) =>
  ({ id, title, created_at: asDateTime(at), chapter_id: articleId, group: 'primary-textbook' })

function dayReport({ params, user, world }: Call) {
  const userid = Number(params.userid) || user.userid
  const day = dayOf(params.date)
  const isOfDay = (record: { userid: number, at: number }) => record.userid === userid && asDateTime(record.at).startsWith(day)
  const readings = (kind: ReadingKind) => allReadings(world).filter(record => record.kind === kind && record.complete && isOfDay(record)).map(reading)
  const { online_duration = 0, read_count = 0, recite_count = 0, listen_count = 0, write_count = 0 } = statisticsOf(world, userid)[day] ?? {}
  return {
    online_duration, read_count, recite_count, listen_count, write_count,
    read_records: readings('read'),
    recite_records: readings('recite'),
    listen_records: listenings(world).list().filter(isOfDay).map(listening),
    // Dictations aren't kept yet.
    write_records: [],
  }
}

/** What a pupil did on one day. Whoever got the report shared may see it. */
export const family = defineFamily({
  signedIn: { '/api/product/user/statistic/date': dayReport },
})
