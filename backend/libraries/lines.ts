const CLOSING = /^[，。！？；：、”’》）…—]/
const OPENING = /[“‘《（〔]$/

/** Behind these words one may turn over. */
export const endsSentence = (words: string) => /[。！？…—]”?$/.test(words)

const isWide = (char: string) => char >= '\u2000'

/** In characters that stand in places of their own; Latin letters are half as wide. */
const placesOf = (text: string) => [...text].reduce((sum, char) => sum + (isWide(char) ? 1 : 0.5), 0)

/**
 * Breaks what gets wider than so many characters. No line begins with a mark that closes, or ends with one that opens;
 * one mark may stand beyond the end.
 */
export function breakLines<T>(parts: T[], widest: number, textOf: (part: T) => string, widthOf = placesOf): T[][] {
  const lines: T[][] = [[]]
  for (const part of parts) {
    const line = lines.at(-1)!
    const isAt = (place: number, marks: RegExp) => place > 0 && marks.test(textOf(line[place - 1]!))
    const closes = CLOSING.test(textOf(part))
    const width = [...line, part].reduce((sum, part) => sum + widthOf(textOf(part)), 0)
    if (width > widest + Number(closes)) {
      let end = line.length
      if (closes) {
        // Marks take the character before them along.
        while (isAt(end, CLOSING)) end--
        end--
      }
      while (isAt(end, OPENING)) end--
      if (end > 0) lines.push(line.splice(end))
    }
    lines.at(-1)!.push(part)
  }
  return lines
}
