import { type Text, textNamed } from '../texts.ts'
import { grades1to3 } from './grades1to3.ts'
import { grades4to6 } from './grades4to6.ts'
import { lessons1to3 } from './lessons1to3.ts'
import { lessons4to6 } from './lessons4to6.ts'
import { stories1to3 } from './stories1to3.ts'
import { stories4to6 } from './stories4to6.ts'

/**
 * By the text's name: the parts of its picture, from the sky to what stands in front.
 * A long story has several: `NAME/3` stands below its third paragraph, if that ends a page.
 */
export type Illustrations = Record<string, string[]>

/** Of each text that has some, by the paragraph that they stand below. */
export const illustrations = new Map<Text, Map<number, string>>()
for (const [key, parts] of Object.entries({ ...grades1to3, ...grades4to6, ...lessons1to3, ...lessons4to6, ...stories1to3, ...stories4to6 })) {
  const [name, paragraph] = key.split('/')
  const text = textNamed(name!)
  const own = illustrations.get(text) ?? new Map<number, string>()
  illustrations.set(text, own.set(Number(paragraph ?? text.paragraphs.length), parts.join('')))
}

/** What a text tells, drawn for it alone: below a paragraph, counted from 1, or at its end. */
export const illustrationOf = (text: Text, paragraph = text.paragraphs.length): string | undefined => illustrations.get(text)?.get(paragraph)
