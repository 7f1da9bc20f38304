import { hanziOnly, isHanzi } from '../../src/study/text/hanzi.ts'

/** How a character is to be read, as in 好(hao3). */
const READINGS = /\([a-zü]+[1-5]\)/g

/** Marks are read by nobody. */
const lettersOnly = (text: string) => text.replace(READINGS, '').replace(/[^\p{Letter}\p{Number}]/gu, '')

/** Word by word, so that syllables written as one word are another text than the exercise. */
const wordsOnly = (text: string) => text.replace(/[^\p{Letter}\p{Number}]+/gu, ' ').trim()

/** The app has long texts read in pieces of some hundred characters. Of a few syllables nobody can tell whose they are, so they prove nothing of a longer text, unless they are what was left of it behind the other pieces. */
const SHORTEST_PIECE = 50

/** What else stood in the text of a recording may have been read in place of these lines. Some words may also be others since then. */
const OWN_SHARE = 0.75

const lengthOf = (texts: string[]) => texts.join('').length

/** How much of a line stands in a text, from 0 to 1. Of a line that has changed since it was read, pairs of characters are left; a few of them stand in any text. */
function partIn(text: string, line: string, mayHaveChanged: boolean): number {
  if (text.includes(line)) return 1
  if (!mayHaveChanged) return 0
  const isPairIn = (place: number) => place >= 0 && place < line.length - 1 && text.includes(line.slice(place, place + 2))
  const found = Array.from({ length: line.length }, (_, place) => isPairIn(place - 1) || isPairIn(place)).filter(Boolean).length
  return found > line.length / 2 ? found / line.length : 0
}

/** How much of these lines was read, from 0 to 1, by the texts of the recordings. */
export function shareOfLines(texts: string[], lines: string[]): number {
  const isChinese = lines.some(isHanzi)
  const [spoken, judged] = isChinese ? [lettersOnly, hanziOnly] : [wordsOnly, wordsOnly]
  const length = lengthOf(lines.map(judged))
  if (!length) return 1

  const shortest = isChinese ? Math.min(SHORTEST_PIECE, OWN_SHARE * length) : 0
  const pieces = texts.map(spoken)
  const isRest = pieces.length > 1 && pieces.filter(piece => piece.length < shortest).length === 1
  /** Of each line, how much stands in the text of this recording. */
  const partsIn = (text: string): number[] => {
    // The app has a teacher's text assessed with all that stands in it, any other by its Chinese characters alone.
    const found = lines.map(line => [spoken(line), judged(line)].map(form => ({ part: partIn(text, form, isChinese), length: form.length }))
      .reduce((one, other) => other.part > one.part ? other : one))
    const isOwn = (isRest || text.length >= shortest) && found.reduce((sum, { part, length }) => sum + part * length, 0) >= OWN_SHARE * text.length
    return found.map(({ part }) => isOwn ? part : 0)
  }
  const parts = pieces.map(partsIn)
  return lines.reduce((sum, line, i) => sum + Math.max(0, ...parts.map(found => found[i]!)) * judged(line).length, 0) / length
}
