import { hanziOnly } from './hanzi'

/** A poem's short lines leave room for larger characters: the class for lines of up to five or seven, empty for all other texts. */
export function verseClass({ style, full_text = [] }: { style?: string, full_text?: readonly string[] }): string {
  if (style !== 'center' || !full_text.length) return ''
  const longest = Math.max(...full_text.map(line => hanziOnly(line).length))
  return [5, 7].filter(length => longest <= length).map(length => `verse-${length}`)[0] ?? ''
}
