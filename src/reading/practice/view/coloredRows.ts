import type { AssessedWord } from '@/study/speech/result'
import { ratingColors } from '@/study/text/assessedText'
import type { PinyinRow } from '@/study/text/cells'

const GOOD = 80
const EXCELLENT = 85
const LEFT_OUT = '#7B8794'

/** The colours of the report. What was read best stays as it is. */
function colorOf({ type, SuggestedScore }: AssessedWord): string | undefined {
  if (type === 'delete') return LEFT_OUT
  if (type === 'replace' || SuggestedScore < GOOD) return ratingColors.error
  return SuggestedScore > EXCELLENT ? undefined : ratingColors.normal
}

/** Finds each assessed word behind the one before it and gives its characters their colour. */
export function colorRows(rows: readonly PinyinRow[], words: readonly AssessedWord[], shownAs: Record<string, string> = {}): PinyinRow[] {
  const colored: PinyinRow[] = rows.map(row => row.map(cell => ({ ...cell })))
  const cells = colored.flat()
  let from = 0
  for (const word of words) {
    const letters = [...shownAs[word.Word] ?? word.Word]
    const start = cells.findIndex((_, at) => at >= from && letters.every((letter, offset) => cells[at + offset]?.text === letter))
    if (start < 0 || !letters.length) continue
    from = start + letters.length
    for (const cell of cells.slice(start, from)) cell.color = colorOf(word)
  }
  return colored
}
