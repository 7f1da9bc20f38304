import { doneHomework } from '../homework/records.ts'
import type { TaskKind } from '../homework/kinds.ts'
import { between } from '../store.ts'
import { type Practice, practiceLog } from '../study/practice-log.ts'
import type { World } from '../world.ts'

// A report may be opened some time after the reading, and the day may have changed meanwhile.
const RECENT = 24 * 60 * 60 * 1000

const practised = (fits: (row: Practice) => boolean) => (world: World, userid: number, at: number) =>
  practiceLog(world).where({ userid, at: between(at - RECENT, Date.now()) }).some(row => row.complete && !row.is_unheard && fits(row))

const handedIn = (kind: TaskKind) => (world: World, userid: number, at: number) => doneHomework(world, userid, kind, at - RECENT)

const hasRead = practised(({ action }) => action === 'read')
const hasRecited = practised(({ action }) => action === 'recite')

/** What must have been done before a task, finished `at` that time, earns points; where there is a record of it. */
export const evidence: Record<string, (world: World, userid: number, at: number) => boolean> = {
  yw_ai_reading_test: hasRead,
  yw_poetry_reading: hasRead,
  yw_sync_read: hasRead,
  teach_yw_read: hasRead,
  yw_ai_recitation_test: hasRecited,
  yw_poetry_recitation: hasRecited,
  teach_yw_recite: hasRecited,
  yw_morning_reading: practised(({ action, from }) => action === 'read' && from === 'material'),
  teach_yw_custom_read: handedIn('custom-read'),
  teach_yw_custom_recite: handedIn('custom-recite'),
}
