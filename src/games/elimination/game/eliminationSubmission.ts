import type { WordSet } from '@/literacy/words/wordItem'
import type { FollowingCall } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import type { Submit } from '@/study/outbox/reportDelivery'
import { summerPlanCall } from '@/study/plans/summerPlan'
import { knownStars } from '../../shared/knownStars'
import type { EliminationApi } from '../eliminationApi'
import type { EliminationRecord } from '../answers'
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

export type SubmissionApi = Pick<EliminationApi, 'store' | 'handedIn'>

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

/** Takes the record to the class or plan that sent the pupil here. */
function addressee({ query, seconds, characters }: FinishedGame): FollowingCall | undefined {
  const { homeworkId, memberId, from, planId, studentId } = query
  if (!homeworkId) return summerPlanCall(from, planId, studentId, characters.filter(card => card.err_count).map(card => card.id))
  const sections = characters.map(({ id, text = '', sub, err_count, audio }) => ({ id, value: text, py: sub, error_count: err_count, audio }))
  return {
    path: HAND_IN_HOMEWORK,
    body: { homework_id: homeworkId, memberid: memberId || undefined, sections, duration: seconds },
    fromRecord: { record_id: 'id' },
  }
}

/** Takes a finished game to the server, whose outbox hands it in, and tells which report to open. */
export function createEliminationSubmission(api: SubmissionApi, game: FinishedGame): Submit {
  const { query: { homeworkId, vacation, from } } = game
  /** After a refusal the page may stay open for days until the pupil tries again. */
  const at = Date.now()
  const record = buildEliminationRecord(game)
  const errand = vacation && !homeworkId ? { task: vacation } : undefined
  const waiting = addressee(game)

  return async (page) => {
    const record_id = (await api.store(record, { page, at, errand, handIns: waiting && [waiting] }))?.id
    if (!record_id) throw new Error('提交失败')
    if (!homeworkId) return { url: from === 'xxl_challenge' ? HOMEWORK_REPORT : REPORT, params: { from: from || 'wordXxl', record_id } }

    // If the class doesn't take the game, perhaps because its deadline has passed, a dialog says so, and the report opens without what the class would know.
    const answer = await api.handedIn(record_id, { ...page, isPageGone: () => true })?.catch(() => null)
    return { url: HOMEWORK_REPORT, params: { record_id, ...answer?.record_id && { hw_record_id: answer.record_id } } }
  }
}
