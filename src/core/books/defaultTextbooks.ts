import type { Textbook } from './textbook'

type Row = [book_id: number, book_name: string, stage_id: number, term: number, grade_id: number, pvw_grade_id: number]

// The older edition of a book stands before the newer one, so that it is found first.
const rows: Row[] = [
  [119480, '一年级上册', 1, 1, 1, 41],
  [3002380, '一年级下册', 1, 2, 1, 41],
  [132948, '二年级上册', 1, 1, 2, 44],
  [139442, '二年级下册', 1, 2, 2, 44],
  [145366, '三年级上册', 1, 1, 3, 47],
  [155809, '三年级下册', 1, 2, 3, 47],
  [160080, '四年级上册', 1, 1, 4, 50],
  [160568, '四年级下册', 1, 2, 4, 50],
  [160570, '五年级上册', 1, 1, 5, 53],
  [160572, '五年级下册', 1, 2, 5, 53],
  [160574, '六年级上册', 1, 1, 6, 56],
  [160576, '六年级下册', 1, 2, 6, 56],
  [534, '七年级上册', 2, 1, 7, 59],
  [127893, '七年级下册', 2, 2, 7, 59],
  [133168, '八年级上册', 2, 1, 8, 62],
  [139276, '八年级下册', 2, 2, 8, 62],
  [146576, '九年级上册', 2, 1, 9, 65],
  [154302, '九年级下册', 2, 2, 9, 65],
  [3000389, '必修 上册', 3, 1, 10, 86],
  [3000390, '必修 下册', 3, 2, 10, 86],
  [3000391, '选择性必修 上册', 3, 1, 11, 86],
  [3000392, '选择性必修 中册', 3, 2, 11, 86],
  [3000393, '选择性必修 下册', 3, 3, 11, 86],
  [3002381, '二年级上册【新】', 1, 1, 2, 44],
  [3002628, '八年级上册', 2, 1, 8, 62],
  [3002626, '七年级上册', 2, 1, 7, 59],
  [3002383, '三年级上册', 1, 1, 3, 47],
  [3002382, '二年级下册【新】', 1, 2, 2, 44],
  [3002384, '三年级下册【新】', 1, 2, 3, 47],
  [3002629, '八年级下册【新】', 2, 2, 8, 62],
  [3002630, '四年级上册【新】', 1, 1, 4, 50],
  [3002387, '五年级上册【新】', 1, 1, 5, 53],
  [3002389, '六年级上册【新】', 1, 1, 6, 56],
  [3002631, '九年级上册【新】', 2, 1, 9, 65],
]

export type DefaultTextbook = Required<Omit<Textbook, 'stage' | 'cover' | 'book_img'>> & { book_id: number }

/** The textbooks that the app knows without asking anybody. The first one is for pupils of whom nothing is known. */
export const DefaultTextbooks: readonly Readonly<DefaultTextbook>[] = Object.freeze(rows.map(
  ([book_id, book_name, stage_id, term, grade_id, pvw_grade_id]) => Object.freeze({ book_id, book_name, stage_id, term, grade_id, pvw_grade_id })))
