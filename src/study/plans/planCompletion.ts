import type { StorageService } from '@/core/storage/service'

type Id = number | string

interface PlanDone { plan_id: Id, record_id?: Id, score?: number }

/** Which plans wait for a record. It travels with the record and is read when that has been stored. */
export interface PlanErrand {
  /** The task that the practice's address named. */
  task?: string
  /** Plan pages may have left tasks of this kind, about this text. */
  left?: [kind: string, articleId: Id]
  /** "stored" when the one counts that the server gave the record. */
  score?: number | 'stored'
  /** The named task asks for so much. */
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
  constructor(private send: (task: PlanDone) => Promise<unknown>, private storage: Pick<StorageService, 'getCache'>) {}

  /** Completes the task that a page's address names. Rejects if the text can't be decoded. */
  async completeLegacy(token = '', recordId?: Id, score?: number): Promise<boolean> {
    const [action, taskId] = decodeURIComponent(token).split(':')
    if (!action || !taskId || !isPassed(action, score)) return false
    return this.complete({ plan_id: wholeNumber(taskId), record_id: recordId, score: score && Math.floor(score) })
  }

  /** Completes the tasks that plan pages left behind, if they are of this kind and about this text. */
  async completeV2(planType: string, recordId: Id, articleId: Id = 0, score: number | string = 0): Promise<boolean> {
    try {
      const about = wholeNumber(articleId)
      const points = wholeNumber(score)
      const tasks = HAND_OVERS.map(key => this.storage.getCache<string>(key)).filter(Boolean).map(token => token!.split(':'))
        .filter(([action, taskId, entity]) => taskId && action === planType && isPassed(planType, points) && [0, about].includes(wholeNumber(entity) || 0))
      await Promise.all(tasks.map(([, taskId = '']) => this.complete({ plan_id: taskId, record_id: recordId, score: points })))
      return tasks.length > 0
    }
    catch {
      return false
    }
  }

  /** A record that plans wait for has been stored. */
  arrived({ task, left, score, mark = 0 }: PlanErrand, stored: StoredRecord | null): void {
    const recordId = stored?.record_id ?? stored?.id
    if (!recordId) return
    const points = score === 'stored' ? Number(stored!.score) || 0 : score
    // A text that can't be decoded names no task.
    if (Number(points ?? mark) >= mark) this.completeLegacy(task, recordId, points).catch(() => {})
    if (left) void this.completeV2(left[0], recordId, left[1], points)
  }

  private async complete(task: PlanDone): Promise<boolean> {
    try {
      await this.send(task)
      return true
    }
    catch {
      return false
    }
  }
}
