import type { AssessedWord } from '@/study/speech/result'
import { leftOutColor, ratingColors } from '@/study/text/assessedText'
import type { PinyinCell, PinyinRow } from '@/study/text/cells'

const GOOD = 80
const EXCELLENT = 85

/** The colours of the report. What was read best stays as it is. */
function colorOf({ type, SuggestedScore }: AssessedWord): string | undefined {
  if (type === 'delete') return leftOutColor
  if (type === 'replace' || SuggestedScore < GOOD) return ratingColors.error
  return SuggestedScore > EXCELLENT ? undefined : ratingColors.normal
}

/** Finds each assessed word behind the one before it and gives its characters their colour. Rows without any stay the same, and needn't be drawn again. */
export function colorRows(rows: readonly PinyinRow[], words: readonly AssessedWord[], shownAs: Record<string, string> = {}): PinyinRow[] {
  const cells = rows.flat()
  const colors = new Map<PinyinCell, string>()
  let from = 0
  for (const word of words) {
    const letters = [...shownAs[word.Word] ?? word.Word]
    let start = from
    while (start < cells.length && !letters.every((letter, offset) => cells[start + offset]?.text === letter)) start++
    if (start === cells.length || !letters.length) continue
    from = start + letters.length
    const color = colorOf(word)
    if (color) cells.slice(start, from).forEach(cell => colors.set(cell, color))
  }
  return rows.map(row => row.some(cell => colors.has(cell)) ? row.map(cell => ({ ...cell, color: colors.get(cell) })) : row)
}
