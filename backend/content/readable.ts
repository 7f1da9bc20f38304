import { remembered } from '../remembered.ts'
import { findText } from './articles.ts'
import { findMaterial } from './materials.ts'

/** The title of a text that is read aloud, and all that stands there to be read, by the id of its article or chapter. */
export const readable = remembered((id: number) => {
  const material = findMaterial(id)?.article
  if (material) return { title: material.title, words: material.full_text.join('\n') }
  const text = findText(id)?.text
  return text && { title: text.title[0], words: text.paragraphs.map(([words]) => words).join('\n') }
})
