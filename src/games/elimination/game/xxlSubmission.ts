import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { HandIn } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK, HAND_IN_LEVEL_TASK, PLAN_DONE } from '@/study/outbox/paths'
import type { Held, Submit } from '../../shared/delivery/reportDelivery'
import type { Id, XxlApi, XxlHomeworkSubmission, XxlRecord } from '../xxlApi'
import type { XxlCard } from './rounds'
import type { XxlQuery, XxlWordSet } from './xxlWords'

export interface FinishedGame {
  query: XxlQuery
  set: XxlWordSet
  groupId: string
  /** On the clock. */
  seconds: number
  /** The characters in the order of the boards. */
  characters: XxlCard[]
}

export interface SubmissionParts {
  api: Pick<XxlApi, 'store' | 'homework'>
  user?: () => Pick<UserRecord, 'userid'> | null
  /** Takes the record to a plan, however long that takes. */
  tellPlan(path: string, body: object): Promise<unknown>
}

const HOMEWORK_REPORT = '/pkgHomework/pages/wordXxlHomeworkScore/index'
const REPORT = '/pkgLiteracy/pages/wordXxlScore/index'

function catalogName({ query, set, groupId }: FinishedGame): string {
  if (groupId) return '错字练习'
  if (query.homeworkId || query.from === 'xxl_challenge') return '汉字消消乐练习'
  return set.title || '消消乐'
}

function starsFor(secondsEach: number): number {
  if (secondsEach <= 5) return 3
  return secondsEach <= 8 ? 2 : 1
}

function buildXxlRecord(game: FinishedGame): XxlRecord {
  const { query, set, groupId, seconds, characters } = game
  return {
    book_id: set.book_id,
    catalog_id: set.catalog_id || (query.catalogId === '0' ? 0 : query.catalogId),
    catalog_name: catalogName(game),
    duration: seconds,
    stars: starsFor(seconds / characters.length),
    word_detail: characters.map(({ id, text = '', sub, complete_at, err_count }) => ({ id, value: text, py: sub, complete_at, err_count })),
    ...groupId && { word_group_id: groupId },
  }
}

const buildHomework = ({ query, seconds, characters }: FinishedGame): Omit<XxlHomeworkSubmission, 'record_id'> => ({
  homework_id: query.homeworkId,
  memberid: query.teachMemberId || query.memberId || undefined,
  sections: characters.map(({ id, text = '', sub, err_count, audio }) => ({ id, value: text, py: sub, error_count: err_count, audio })),
  duration: seconds,
})

/** The class or plan that sent the pupil here and waits for the record. */
function addressee(game: FinishedGame): Omit<HandIn, 'fromRecord'> | undefined {
  const { query: { homeworkId, from, planId, studentId }, characters } = game
  if (homeworkId) return { path: HAND_IN_HOMEWORK, body: buildHomework(game) }
  if (!planId) return
  const error_items = characters.filter(card => card.err_count).map(card => card.id)
  if (from === 'summer_plan_homework') return { path: HAND_IN_LEVEL_TASK, body: { task_id: planId, student_id: studentId, error_items } }
  if (from === 'summer_plan_default') return { path: PLAN_DONE, body: { plan_id: planId, score: 0 } }
}

/**
 * Takes a finished game to the server, and to the homework or plan that sent the pupil here, whether or not the page is still
 * shown. What has arrived isn't sent again when a later step is repeated. Resolves with the report to open.
 */
export function createXxlSubmission(parts: SubmissionParts, game: FinishedGame): Submit {
  const { query } = game
  const { user = currentUser } = parts
  const owner = user()?.userid
  let recordId: Id | undefined
  let homeworkRecordId: Id | undefined

  async function storeRecord(held: Held): Promise<Id> {
    const waiting = addressee(game)
    const errand = query.vacation && !query.homeworkId ? { task: query.vacation } : undefined
    // Everything below happens whether or not the page is left. Only the end of the app or of the session stops it.
    const relay = waiting && { handIns: [{ ...waiting, fromRecord: { record_id: 'id' } }], isPageGone: () => user()?.userid !== owner }
    const id = (await parts.api.store(buildXxlRecord(game), held, errand, relay))?.id
    if (!id) throw new Error('提交失败')
    // The rest belongs to the session of the pupil who played.
    if (user()?.userid !== owner) throw new Error('提交失败')
    if (waiting && !query.homeworkId) parts.tellPlan(waiting.path, { ...waiting.body, record_id: id }).catch(() => {})
    return id
  }

  async function handIn(record_id: Id, held: Held): Promise<Id> {
    const id = (await parts.api.homework({ ...buildHomework(game), record_id }, held))?.record_id
    if (!id) throw new Error('提交失败')
    return id
  }

  return async (held) => {
    recordId ??= await storeRecord(held)
    if (query.homeworkId) {
      homeworkRecordId ??= await handIn(recordId, held)
      return { url: HOMEWORK_REPORT, params: { record_id: recordId, hw_record_id: homeworkRecordId } }
    }
    const url = query.from === 'xxl_challenge' ? HOMEWORK_REPORT : REPORT
    return { url, params: { from: query.from || 'wordXxl', record_id: recordId } }
  }
}
