import type { CallPath } from '@/core/api/client'
import type { WordSet } from '@/literacy/words/wordItem'
import { type FollowingCall, goingOn, type WaitingPage } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import type { Submit } from '@/study/outbox/reportDelivery'
import { summerPlanCall } from '@/study/plans/summerPlan'
import { knownStars } from '../../shared/knownStars'
import type { EliminationApi, EliminationHomeworkSubmission } from '../eliminationApi'
import type { EliminationRecord, Id } from '../answers'
import type { EliminationQuery } from './eliminationWords'
import type { EliminationCard } from './rounds'

export interface FinishedGame {
  query: EliminationQuery
  set: WordSet
  groupId: string
  /** On the clock. */
  seconds: number
  /** The characters in the order of the boards. */
  characters: EliminationCard[]
}

export interface SubmissionParts {
  api: Pick<EliminationApi, 'store' | 'homework'>
  /** Takes the record of a game that was over at that time to a plan, however long that takes. */
  tellPlan(path: CallPath, body: object, at: number): Promise<unknown>
}

const HOMEWORK_REPORT = '/pkgHomework/pages/wordXxlHomeworkScore/index'
const REPORT = '/pkgLiteracy/pages/wordXxlScore/index'

function catalogName({ query, set, groupId }: FinishedGame): string {
  if (groupId) return '错字练习'
  if (query.homeworkId || query.from === 'xxl_challenge') return '汉字消消乐练习'
  return set.title || '消消乐'
}

/** For the pace, but never more than the known characters are worth. */
function starsFor({ seconds, characters }: FinishedGame): number {
  const pace = seconds / characters.length
  const known = characters.filter(card => !card.err_count).length
  return Math.min(pace <= 5 ? 3 : pace <= 8 ? 2 : 1, knownStars(known, characters.length))
}

function buildEliminationRecord(game: FinishedGame): EliminationRecord {
  const { query, set, groupId, seconds, characters } = game
  return {
    book_id: set.book_id,
    catalog_id: set.catalog_id || (query.catalogId === '0' ? 0 : query.catalogId),
    catalog_name: catalogName(game),
    duration: seconds,
    stars: starsFor(game),
    word_detail: characters.map(({ id, text = '', sub, complete_at, err_count }) => ({ id, value: text, py: sub, complete_at, err_count })),
    ...groupId && { word_group_id: groupId },
  }
}

const buildHomework = ({ query, seconds, characters }: FinishedGame): Omit<EliminationHomeworkSubmission, 'record_id'> => ({
  homework_id: query.homeworkId,
  memberid: query.teachMemberId || query.memberId || undefined,
  sections: characters.map(({ id, text = '', sub, err_count, audio }) => ({ id, value: text, py: sub, error_count: err_count, audio })),
  duration: seconds,
})

/** The class or plan that sent the pupil here and waits for the record. */
function addressee(game: FinishedGame): Omit<FollowingCall, 'fromRecord'> | undefined {
  const { query: { homeworkId, from, planId, studentId }, characters } = game
  if (homeworkId) return { path: HAND_IN_HOMEWORK, body: buildHomework(game) }
  return summerPlanCall(from, planId, studentId, characters.filter(card => card.err_count).map(card => card.id))
}

/**
 * Takes a finished game to the server, and to the homework or plan that sent the pupil here.
 * What has arrived isn't sent again when a later step is repeated. Resolves with the report to open.
 */
export function createEliminationSubmission(parts: SubmissionParts, game: FinishedGame): Submit {
  const { query } = game
  /** The page may stay open for days until there is a network. */
  const at = Date.now()
  let recordId: Id | undefined

  async function storeRecord(page: WaitingPage): Promise<Id> {
    const waiting = addressee(game)
    const errand = query.vacation && !query.homeworkId ? { task: query.vacation } : undefined
    const handIns = waiting && [{ ...waiting, fromRecord: { record_id: 'id' } }]
    const id = (await parts.api.store(buildEliminationRecord(game), { page, errand, handIns }))?.id
    // Nobody waits for the report any more, and the outbox has the rest in hand.
    if (page.isPageGone()) return new Promise(() => {})
    if (!id) throw new Error('提交失败')
    if (waiting && !query.homeworkId) parts.tellPlan(waiting.path, { ...waiting.body, record_id: id }, at).catch(() => {})
    return id
  }

  /** If the class doesn't take the game, perhaps because its deadline has passed, the report opens without what the class would know. */
  async function handIn(record_id: Id, page: WaitingPage): Promise<{ hw_record_id?: Id }> {
    const answer = await parts.api.homework({ ...buildHomework(game), record_id }, { page: goingOn(page), at }).catch(() => null)
    return answer?.record_id ? { hw_record_id: answer.record_id } : {}
  }

  return async (page) => {
    recordId ??= await storeRecord(page)
    if (query.homeworkId) {
      return { url: HOMEWORK_REPORT, params: { record_id: recordId, ...await handIn(recordId, page) } }
    }
    const url = query.from === 'xxl_challenge' ? HOMEWORK_REPORT : REPORT
    return { url, params: { from: query.from || 'wordXxl', record_id: recordId } }
  }
}
