/*
 * Turns a stored game, whose fields may be missing or be numbers written as text, into a card with
 * a definite value for each field. Rows are filtered and converted first, because the error count
 * may be taken from them. The viewer only fills in a missing name or picture.
 */
import type { UserRecord } from '@/core/session/user'
import { readablePinyin } from '@/literacy/words/wordItem'
import { clockText } from '../../shared/clockText'
import type { GameReportDetail, GameReportDetailEntry } from './gameReport'

interface ReportRow {
  id: number | string
  word: string
  pinyin: string
  errors: number
  /** Per cent; null where the game doesn't count its questions. */
  accuracy: number | null
}

/** A stored game as its card shows it. */
export interface ReportCard {
  rows: ReportRow[]
  duration: number
  displayDuration: string
  stars: number
  userId: string
  avatar: string
  nickname: string
  bookId: string
  bookName: string
  errorCount: number
}

function accuracyOf({ total_count, error_count }: GameReportDetailEntry): number | null {
  const [total, errors] = [Number(total_count), Number(error_count || 0)]
  // A missing total becomes NaN and fails the integer test, and 5 errors in 4 questions fail the
  // last one. Both give null instead of a misleading percentage.
  const isPossible = Number.isInteger(total) && Number.isInteger(errors) && total > 0 && errors >= 0 && errors <= total
  return isPossible ? Math.round((total - errors) / total * 100) : null
}

export function buildReportCard(detail: GameReportDetail, countsQuestions: boolean, viewer: Partial<UserRecord> | null): ReportCard {
  const { list = [] } = detail.result_detail ?? {}
  const rows = list
    .filter(({ total_count }) => !countsQuestions || Number(total_count) > 0)
    .map(entry => ({
      id: entry.id,
      word: entry.word || entry.english || entry.value || '',
      pinyin: readablePinyin(entry.chinese || entry.py),
      errors: Number(entry.error_count) || 0,
      accuracy: countsQuestions ? accuracyOf(entry) : null,
    }))
  // '125' becomes 125 and 12.9 becomes 12; text that is no number, or a negative value, becomes 0.
  const duration = Math.max(0, Math.floor(Number(detail.duration) || 0))
  // With counted questions errorCount is the number of words with a mistake, not the sum of
  // mistakes: rows with 1 and 5 errors give 2.
  return {
    rows,
    duration,
    displayDuration: clockText(duration),
    stars: Number(detail.stars) || 0,
    userId: String(detail.product_user_id ?? ''),
    avatar: detail.user_avatar || viewer?.avatar || '',
    nickname: detail.user_name || viewer?.nickname || '',
    bookId: String(detail.book?.book_id ?? detail.book_id ?? ''),
    bookName: detail.book?.version_name || detail.book?.name || '',
    errorCount: countsQuestions ? rows.filter(({ errors }) => errors).length : detail.error_item_count ?? 0,
  }
}
