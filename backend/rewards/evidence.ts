import type { HomeworkTaskKind } from '../../src/study/classes/homeworkKinds.ts'
import { homeworkDone } from '../homework/records.ts'
import { soundsOf } from '../reading/record.ts'
import { lookUpReading } from '../reading/store.ts'
import { between } from '../store.ts'
import { type Practice, practiceLog } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import type { Work } from './ledger.ts'

/** A report may be opened some time after the reading, and the day may have changed meanwhile. */
const RECENT = 24 * 60 * 60 * 1000

/** What the pupil did of a kind up to now, and not long before `at`; the newest last. */
type Evidence = (world: World, userid: number, at: number) => Work[]

const practised = (fits: (row: Practice) => boolean): Evidence => (world, userid, at) =>
  practiceLog(world).where({ userid, done_at: between(at - RECENT, Date.now()) })
    .filter(row => row.complete && !row.is_unheard && fits(row))
    .map(({ id, done_at }) => ({ id, at: done_at!, sounds: () => soundsOf(lookUpReading(world, id) ?? { sections: [] }) }))
    .sort((a, b) => a.at - b.at)

const handedIn = (kind: HomeworkTaskKind): Evidence => (world, userid, at) => homeworkDone(world, userid, kind, at - RECENT)

const readings = practised(({ action }) => action === 'read')
const recitations = practised(({ action }) => action === 'recite')

/** What must have been done before a task earns points, where there is a record of it. */
export const evidence: Partial<Record<string, Evidence>> = {
  yw_ai_reading_test: readings,
  yw_poetry_reading: readings,
  yw_sync_read: readings,
  teach_yw_read: readings,
  yw_ai_recitation_test: recitations,
  yw_poetry_recitation: recitations,
  teach_yw_recite: recitations,
  yw_morning_reading: practised(({ action, from }) => action === 'read' && from === 'material'),
  teach_yw_custom_read: handedIn('custom-read'),
  teach_yw_custom_recite: handedIn('custom-recite'),
}
