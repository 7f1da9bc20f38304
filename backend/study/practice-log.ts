import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

/** Games stand in the log too, though no learning record shows them: homework and plans ask how they went. */
export type PracticeAction = 'read' | 'recite' | 'listen' | 'word_read' | 'word_write' | 'game'

/**
 * What a pupil did, in one row, whatever the kind of practice. The details stand in the kind's own collection under the same id.
 * Learning records, likes and deletions need nothing but this row.
 */
export interface Practice {
  /** The `record_id` of all calls. */
  id: number
  userid: number
  action: PracticeAction
  /** What was practised with: `textbook`, `material`, `roda`; of dictations `online` or `offline`. */
  from: string
  title: string
  at: number
  /** Begun and not brought to its end counts as not done. */
  complete: boolean
  score?: number
  /** Seconds. */
  duration?: number
  /** Characters or words that went wrong. */
  error_count?: number
  chapter_id?: number
  book_id?: number
  /** The kind of text, as `primary-textbook` or `TongueTwister`. */
  group?: string
  level?: number
  read_sections?: number[]
  /** Words of a word practice or a game. */
  total?: number
  /** The pupil took the row out of the learning records. Reports, stars and likes stay. */
  hidden?: boolean
}

export const practiceLog = defineCollection<Practice>('practice-log')

const counters = defineCollection<{ id: number }>('counters')

/** Ids run over all kinds of practice, so that a record is found by its id alone. */
export function newRecordId(world: World): number {
  // Readings once had a counter of their own.
  const { id: last } = counters(world).get('record') ?? counters(world).get('reading') ?? { id: 0 }
  return counters(world).put('record', { id: last + 1 }).id
}

/** Writes the row, or brings it up to date when the practice went on. */
export function notePractice(world: World, row: Practice): void {
  practiceLog(world).put(row.id, { ...row, hidden: practiceLog(world).get(row.id)?.hidden })
}
