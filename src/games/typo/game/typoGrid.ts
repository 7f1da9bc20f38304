import { DeadEnd } from '@/core/api/errors'
import type { TypoArticle } from '../answers'
import { type TypoItem, toTypoItem } from '../typoItem'

/** One square of the grid. An empty one has no place in the article. */
export interface TypoCell {
  char: string
  /** Place in the article; -1 for an empty square. */
  globalIndex: number
  /** The typo that stands here, and its place in the article's list of typos. */
  typo?: TypoItem
  arrayIndex: number
  isPunctuation: boolean
  isFound: boolean
  isHinted: boolean
  isShaking: boolean
}

export const COLUMNS = 10
const PARAGRAPH_INDENT = 2
const typoPunctuation: ReadonlySet<string> = new Set('，。！？、：；“”‘’《》（）—')

const plainCell = { char: ' ', globalIndex: -1, arrayIndex: -1, isPunctuation: false, isFound: false, isHinted: false, isShaking: false }
const blanks = (count: number): TypoCell[] => Array.from({ length: count }, () => ({ ...plainCell }))

/** A title stands in the middle of its rows, as far as whole squares allow. */
function centred(cells: TypoCell[]): TypoCell[] {
  const rows: TypoCell[] = []
  for (let start = 0; start < cells.length; start += COLUMNS) {
    const row = cells.slice(start, start + COLUMNS)
    const before = Math.floor((COLUMNS - row.length) / 2)
    rows.push(...blanks(before), ...row, ...blanks(COLUMNS - before - row.length))
  }
  return rows
}

/** Lays an article out in ten columns, one section right after the other. */
export function buildTypoGrid(article: TypoArticle | null): TypoCell[] {
  const { id, detail = [], typo_chars: typos = [] } = article ?? {}
  const cells = detail.flatMap(({ type, chars = [] }) => {
    const written = chars.map(({ index, text = '' }): TypoCell => {
      const arrayIndex = typos.findIndex(typo => typo.index === index)
      const typo = typos[arrayIndex] && toTypoItem(typos[arrayIndex])
      return { ...plainCell, char: typo?.wrong ?? text, globalIndex: index, arrayIndex, typo, isPunctuation: typoPunctuation.has(text) }
    })
    if (type === 'title') return centred(written)
    return type === 'body' ? [...blanks(PARAGRAPH_INDENT), ...written] : []
  })
  if (!id || !cells.some(({ typo }) => typo)) throw new DeadEnd('关卡数据异常')
  return [...cells, ...blanks((COLUMNS - cells.length % COLUMNS) % COLUMNS)]
}
