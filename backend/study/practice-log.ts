import { randomInt } from 'node:crypto'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

/** What the learning records show. Games stand in the log, too: homework and plans ask how they went. */
const recorded = ['read', 'recite', 'listen', 'word_read', 'word_write'] as const
type RecordedAction = typeof recorded[number]
export type PracticeAction = RecordedAction | 'game'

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
  /** When its newest part was read: a text can be finished days after it was begun. */
  done_at?: number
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
  has_flower?: 0 | 1
  /** The speech service never heard it, so it doesn't count beside what others did. */
  is_unheard?: boolean
  /** The pupil took the row out of the learning records, or only that of a half-read text, which was finished later. Reports, stars and likes stay. */
  hidden?: boolean | 'half'
}

export const practiceLog = defineCollection<Practice>('practice-log', [
  ['userid', 'at'], ['userid', 'done_at'], ['userid', 'chapter_id'], ['userid', 'has_flower'], ['userid', 'action', 'complete', 'at'], ['userid', 'action', 'done_at'],
], { mayMissRows: true })

interface TextRead { userid: number, articleId: number, title: string }

/** What a pupil has done with a text. Where it is one of the mornings, another one may have had its place before. */
export const practicesOfText = (world: World, { userid, articleId, title }: TextRead) =>
  practiceLog(world).where({ userid, chapter_id: articleId }).filter(row => row.from !== 'material' || row.title === title)

/**
 * Ids run over all kinds of practice, so that a record is found by its id alone.
 * Who knows one may open the report, as shared cards do. So nobody can guess them: fifteen digits, which every number holds exactly.
 */
export function newRecordId(world: World): number {
  const id = randomInt(10 ** 7, 10 ** 8) * 10 ** 7 + randomInt(10 ** 7)
  return practiceLog(world).has(id) ? newRecordId(world) : id
}

/** The score from which a reading earns a red flower. */
const FLOWER_FROM: Partial<Record<PracticeAction, number>> = { read: 90, recite: 80 }
const earnsFlower = ({ action, complete, is_unheard, score = 0 }: Practice) => complete && !is_unheard && score >= (FLOWER_FROM[action] ?? Infinity)

export const flowersOf = (world: World, userid: number) => practiceLog(world).countWhere({ userid, has_flower: 1 })

export type RecordedPractice = Practice & { action: RecordedAction }
export const isRecorded = (practice: Practice): practice is RecordedPractice => practice.action !== 'game'

/** On how many days the pupil has practised. One whose records were deleted since then still counts. */
export function studyDays(world: World, userid: number): number {
  const days = (field: 'at' | 'done_at') => recorded.flatMap(action => practiceLog(world).daysWhere({ userid, action }, field))
  return new Set([...days('at'), ...days('done_at')]).size
}

const LONGEST_TITLE = 200

export const isHidden = ({ hidden, complete }: Practice) => hidden === 'half' ? !complete : !!hidden

/** Writes the row, or brings it up to date when the practice went on. */
export function notePractice(world: World, row: Practice, isFlowerGiven = false): void {
  const former = practiceLog(world).get(row.id)
  const hidden = former?.hidden && row.complete && !former.complete ? 'half' : former?.hidden
  practiceLog(world).put(row.id, { ...row, title: row.title.slice(0, LONGEST_TITLE), has_flower: earnsFlower(row) && !isFlowerGiven ? 1 : 0, hidden })
}
