/*
 * Answers what one pupil did on one day: the day's counters, and the finished practices sorted
 * into lists by action. sharedRecords decides whose day it is, practicesOn gives the rows, and a
 * small mapper for each kind of list picks the fields that go out. Rows that weren't finished
 * appear in no list.
 */
import type { DailyStatistic, Dictation, HeardText, ScoredRecord } from '../../src/records/studyReport/answers.ts'
import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import type { Practice, PracticeAction } from '../study/practice-log.ts'
import { countersOn, normalDay, practicesOn } from './practices.ts'
import { sharedRecords } from './readers.ts'

/**
 * Serves readings and recitations alike; the practice's id goes out a second time as record_id.
 */
const reading = ({ id, action, from, group, chapter_id, level, title, read_sections, at, score, error_count, duration }: Practice & { action: 'read' | 'recite' }): ScoredRecord =>
  ({ id, record_id: id, action, from, group, chapter_id, level, title, read_sections, created_at: asDateTime(at), score, error_count, duration })

const listening = ({ id, title, at, chapter_id, group, book_id }: Practice): HeardText => ({ id, title, created_at: asDateTime(at), chapter_id, group, book_id })

const dictation = ({ id, from, title, at, total, error_count, duration }: Practice): Dictation =>
  ({ id, record_id: id, from, title, created_at: asDateTime(at), total, error_count, duration })

/** In a loop a text is heard a hundred times an hour. The latest comes first. */
const eachOnce = (heard: Practice[]) => heard.filter(({ chapter_id }, index) => heard.findIndex(other => other.chapter_id === chapter_id) === index)

/**
 * Counters and lists have separate sources and needn't agree: a text heard three times is one row
 * in listen_records, whatever listen_count says. eachOnce keeps the first row of a text, so it
 * relies on practicesOn giving the latest first. Counters that are missing go out as 0.
 */
function dayReport(call: Call): Whole<DailyStatistic> {
  const { world } = call
  const { userid, share_key } = sharedRecords(call)
  const day = normalDay(call.params.date)
  const done = practicesOn(world, userid, day).filter(({ complete }) => complete)
  const rows = <Wanted extends PracticeAction>(wanted: Wanted) => done.filter((practice): practice is Practice & { action: Wanted } => practice.action === wanted)
  const { online_duration = 0, read_count = 0, recite_count = 0, listen_count = 0, write_count = 0 } = countersOn(world, userid, day)
  return {
    share_key,
    online_duration, read_count, recite_count, listen_count, write_count,
    read_records: rows('read').map(reading),
    recite_records: rows('recite').map(reading),
    listen_records: eachOnce(rows('listen')).map(listening),
    write_records: rows('word_write').map(dictation),
  }
}

/** What a pupil did on one day. */
export const family = defineFamily({
  signedIn: { '/api/product/user/statistic/date': dayReport },
})
