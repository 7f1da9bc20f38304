import { cells, isHanzi, texts } from '../content/texts.ts'
import { twisters } from '../content/twisters.ts'

/** With fewer characters in a row two texts may agree by chance. */
const ENOUGH = 4

// All that pupils read aloud from the textbooks, one text behind the other. What was read before a text was mended may be heard only now.
const lessons = [...texts.map(({ paragraphs }) => paragraphs), ...twisters.map(({ lines }) => lines), ...[...texts, ...twisters].flatMap(({ earlier }) => earlier)]
  .flatMap(lines => [...lines.flatMap(cells).filter(({ text }) => isHanzi(text)), { text: '\n', py: '' }])
const characters = lessons.map(({ text }) => text).join('')

/** Where the longest piece stands that begins like this. */
function longestPiece(text: string) {
  let [at, length] = [0, 0]
  while (length < text.length) {
    const next = characters.indexOf(text.slice(0, length + 1), at)
    if (next < 0) break
    at = next
    length++
  }
  return lessons.slice(at, at + length)
}

/** The syllable that the lessons give to each character, wherever this text or a part of it is one. */
export function syllablesOfLessons(text: string) {
  const known: (string | undefined)[] = []
  const enough = Math.max(2, Math.min(ENOUGH, text.length))
  while (known.length < text.length) {
    const piece = longestPiece(text.slice(known.length))
    known.push(...piece.length < enough ? [undefined] : piece.map(({ py }) => py))
  }
  return known
}
