/*
 * Holds the fixed entries for poem collections, poets and study materials, and opens morning
 * reading at the pupil's grade. Grade 4 leads to classIndex 3, a grade that is missing or 0 is
 * taken as 1 and leads to 0, and without a book the index is undefined.
 */
import type { Textbook } from '@/core/books/textbook'
import { openPage } from '../shared/openPage'

/** Collections of poems. Of some the pupil's progress is known; `place` is theirs among the recommended ones. */
export const collections = [
  { title: '小学必背古诗', cover: 'xxbbgs.png', url: '/pkgStudy/pages/poetry/index', place: 0 },
  { title: '古诗三百首', cover: 'gssbs.png', url: '/pkgStudy/pages/poetry/index', place: 1 },
  { title: '国学经典', cover: 'gxjd.png?t=1', url: '/pkgStudy/pages/extra/index' },
]

export const poets = [
  { author_id: 1225, name: '李白' },
  { author_id: 1223, name: '杜甫' },
  { author_id: 1222, name: '王维' },
  { author_id: 961, name: '苏轼' },
  { author_id: 1224, name: '白居易' },
]

/**
 * The chapters page is told a `type`, the document list a `tag_id`; the two numberings are
 * separate.
 */
export const materials = [
  { title: '课文同步', url: '/pkgDoc/pages/chapters/index', params: { type: 1 } },
  { title: '单元检测', url: '/pkgDoc/pages/chapters/index', params: { type: 2 } },
  { title: '期中复习', url: '/pkgDoc/pages/docList/index', params: { tag_id: 8 } },
  { title: '期末复习', url: '/pkgDoc/pages/docList/index', params: { tag_id: 9 } },
]

/** Morning reading counts the grades from 0. */
export const openMorningReading = (book: Textbook | null) =>
  openPage('/pkgLiteracy/pages/mornRead/index', { classIndex: book ? (Number(book.grade_id) || 1) - 1 : undefined })
