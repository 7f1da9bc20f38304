/*
 * Finds the page where a pupil does a study task, from the task's slug and the textbook last used.
 * Each entry builds a path and its parameters from the textbook's ids. Without a textbook, or for
 * a slug that has no entry, the answer is undefined, and the task center opens the home page
 * instead.
 */
import type { BookHistoryRecord } from '@/core/books/history'
import type { QueryValues } from '@/core/router/url'

interface StudyPage { url: string, params: QueryValues }

const lessons = (textbook_study_type: string) => ({ book_id, term, grade_id }: BookHistoryRecord): StudyPage =>
  ({ url: '/pkgReading/pages/list/index', params: { book_id, term, grade_id, column_id: '', textbook_study_type } })
const poems = ({ book_id }: BookHistoryRecord): StudyPage => ({ url: '/pkgStudy/pages/poetry/index', params: { book_id } })

const pages: Record<string, (book: BookHistoryRecord) => StudyPage> = {
  yw_listen_book: lessons('listen'),
  yw_ai_reading_test: lessons('read'),
  yw_ai_recitation_test: lessons('recite'),
  yw_poetry_reading: poems,
  yw_poetry_recitation: poems,
  // One less than the grade: a `grade_id` of 2, or of '2', gives 1.
  yw_morning_reading: ({ grade_id }) => ({ url: '/pkgLiteracy/pages/mornRead/index', params: { classIndex: Number(grade_id) - 1 } }),
  yw_sync_read: ({ grade_id }) => ({ url: '/pkgSyncRead/pages/index/index', params: { grade_id } }),
}

/** Where a pupil with this textbook does the task; nothing for those that begin on the home page. */
export const studyPageOf = (slug: string, book: BookHistoryRecord | null): StudyPage | undefined => book ? pages[slug]?.(book) : undefined
