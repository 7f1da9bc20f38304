import type { UserRecord } from '@/core/session/user'
import type { TeachApi } from '@/study/classes/teachApi'
import type { PlanDoneApi } from '@/study/plans/planCompletion'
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
  user(): Pick<UserRecord, 'userid'> | null
  summerHomework: TeachApi['submitLevelTask']
  summerDefault: PlanDoneApi['complete']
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

const buildHomework = ({ query, seconds, characters }: FinishedGame, record_id: Id): XxlHomeworkSubmission => ({
  homework_id: query.homeworkId,
  memberid: query.teachMemberId || query.memberId || undefined,
  record_id,
  sections: characters.map(({ id, text = '', sub, err_count, audio }) => ({ id, value: text, py: sub, error_count: err_count, audio })),
  duration: seconds,
})

/**
 * Takes a finished game to the server, and to the homework or plan that sent the pupil here, whether or not the page is still
 * shown. What has arrived isn't sent again when a later step is repeated. Resolves with the report to open.
 */
export function createXxlSubmission(parts: SubmissionParts, game: FinishedGame): Submit {
  const { query, characters } = game
  const owner = parts.user()?.userid
  let recordId: Id | undefined
  let homeworkRecordId: Id | undefined

  /** Nobody waits for the summer plans, and what fails there isn't repeated. */
  function tellSummerPlans(record_id: Id): void {
    const tellings = [
      query.from === 'summer_plan_homework' && query.planId && parts.summerHomework({
        task_id: query.planId,
        student_id: query.studentId,
        record_id,
        error_items: characters.filter(card => card.err_count).map(card => card.id),
      }),
      query.from === 'summer_plan_default' && query.planId && parts.summerDefault({ plan_id: query.planId, record_id, score: 0 }),
    ]
    void Promise.allSettled(tellings)
  }

  async function storeRecord(held: Held): Promise<Id> {
    const id = (await parts.api.store(buildXxlRecord(game), held, query.vacation && !query.homeworkId ? { task: query.vacation } : undefined))?.id
    if (!id) throw new Error('提交失败')
    // The rest belongs to the session of the pupil who played.
    if (parts.user()?.userid !== owner) throw new Error('提交失败')
    if (!query.homeworkId) tellSummerPlans(id)
    return id
  }

  async function handIn(record_id: Id, held: Held): Promise<Id> {
    const id = (await parts.api.homework(buildHomework(game, record_id), held))?.record_id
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
