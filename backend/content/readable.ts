import { remembered } from '../remembered.ts'
import { findText } from './articles.ts'
import { materialRead } from './materials.ts'
import { withoutTone } from './pinyin.ts'
import { type Cell, cells } from './texts.ts'

/** How each character is read there, without its tone. */
function soundsIn(read: Cell[]): Map<string, string[]> {
  const sounds = new Map<string, string[]>()
  for (const { text, py } of read) if (py) sounds.set(text, [...sounds.get(text) ?? [], withoutTone(py)])
  return sounds
}

/** The title of a text that is read aloud, and all that stands there to be read, by the id of its article or chapter. What was read before also has a title. */
export const readable = remembered((id: number, titleThen?: string) => {
  const material = materialRead(id, titleThen)?.article
  if (material) {
    const { title, full_text, text_py } = material
    return { title, words: full_text.join('\n'), sounds: soundsIn([...full_text.join('')].map((text, i) => ({ text, py: text_py[i] ?? '' }))) }
  }
  const text = findText(id)?.text
  return text && { title: text.title[0], words: text.paragraphs.map(([words]) => words).join('\n'), sounds: soundsIn(text.paragraphs.flatMap(cells)) }
}, (...named) => named.join(' '))
