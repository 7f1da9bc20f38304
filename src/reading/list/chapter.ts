import type { ChapterItem } from '@/core/learning/chapterItem'

const SENIOR_SCHOOL = 3

export const canOpen = ({ state, catalog = '' }: ChapterItem): boolean => state !== 'disable' || ['unit', 'sync_unit'].includes(catalog)

/** What stands beside the name: the stars of a text, or an invitation in books that have none. */
export function markOf(chapter: ChapterItem, stage: number, nested: boolean): 'stars' | 'study' | '' {
  if (chapter.state === 'disable' && chapter.catalog !== 'unit') return ''
  if (stage < 1 || stage >= SENIOR_SCHOOL) return 'study'
  return !nested || ['speak', 'read'].includes(chapter.has ?? '') ? 'stars' : ''
}

/** The page behind an entry. */
export function routeOf({ id, catalog, has, unit_index }: ChapterItem, bookId: number, studyType: string) {
  if (catalog === 'unit') return { url: '/pkgReading/pages/article/index', params: { id, book_id: bookId } }
  if (catalog === 'sync_unit') return { url: '/pkgSyncRead/pages/index/index', params: { book_id: id, unit_index } }
  if (has === 'read') return { url: '/pkgReading/pages/newDetail/index', params: { id, book_id: bookId, group: 'textbook' } }
  return { url: '/pkgReading/pages/textbook/index', params: { chapter_id: id, study_type: studyType } }
}
