import type { StorageService } from '@/core/storage/service'
import type { Origin } from '../outbox/outbox'

type Id = number | string

interface PlanDone { plan_id: Id, record_id?: Id, score?: number }

/** Which plans wait for a record. It is known when the practice begins, travels with the record and is read when that has been stored. */
export interface PlanErrand {
  /** The task that the practice's address named. */
  task?: string
  /** What plan pages had opened. */
  opened?: string[]
  /** By which versions until December 2026 looked for it when the record had arrived. */
  left?: [kind: string, articleId: Id]
  /** "stored" when the one counts that the server gave the record. */
  score?: number | 'stored'
  /** The tasks ask for so much. */
  mark?: number
}

/** What the server says of a new record. */
export interface StoredRecord { record_id?: Id, id?: Id, score?: unknown }

/** Where plan pages leave the task that they have just opened. */
const HAND_OVERS = ['vacation_plan', 'final_review_vacation_plan']

const PASS_MARK = 80
const SCORED = ['textbook-read', 'word-read']

const isPassed = (action: string, score = 0) => !SCORED.includes(action) || score >= PASS_MARK

const wholeNumber = (value: unknown) => Number.parseInt(String(value), 10)

/** Tells the study plans which of their tasks are done. A task is a text: its kind, its id and what it is about, joined by colons. */
export class PlanCompletion {
  constructor(private send: (task: PlanDone, work?: Origin) => Promise<unknown>, private storage: Pick<StorageService, 'getCache'>) {}

  /** The tasks of this kind that a pupil has just opened, unless they are about another text. */
  opened(kind: string, articleId: Id): string[] {
    return HAND_OVERS.flatMap(key => this.storage.getCache<string>(key) ?? []).filter((task) => {
      const [action, , about] = task.split(':')
      return action === kind && [0, wholeNumber(articleId)].includes(wholeNumber(about) || 0)
    })
  }

  /** False if the task isn't passed, or the server refuses it. Rejects if the text can't be decoded. */
  async complete(task = '', recordId?: Id, score?: number, work?: Origin): Promise<boolean> {
    const [action, taskId] = decodeURIComponent(task).split(':')
    if (!action || !taskId || !isPassed(action, score)) return false
    const done = { plan_id: wholeNumber(taskId), record_id: recordId, score: score && Math.floor(score) }
    return this.send(done, work).then(() => true, () => false)
  }

  /** A record that plans wait for has been stored. */
  arrived({ task = '', left, opened = left ? this.opened(...left) : [], score, mark = 0 }: PlanErrand, stored: StoredRecord | null, work: Origin): void {
    const recordId = stored?.record_id ?? stored?.id
    const points = score === 'stored' ? Number(stored!.score) || 0 : score
    if (!recordId || Number(points ?? mark) < mark) return
    // A text that can't be decoded names no task.
    for (const each of [task, ...opened]) this.complete(each, recordId, points, work).catch(() => {})
  }
}
