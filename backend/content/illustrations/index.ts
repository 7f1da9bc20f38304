import { type Text, textNamed } from '../texts.ts'
import { grades1to3 } from './grades1to3.ts'
import { grades4to6 } from './grades4to6.ts'

/** By the text's name: the parts of its picture, from the sky to what stands in front. */
export type Illustrations = Record<string, string[]>

const illustrations = new Map(Object.entries({ ...grades1to3, ...grades4to6 }).map(([name, parts]) => [textNamed(name), parts.join('')]))

/** What a text tells, drawn for it alone. */
export const illustrationOf = (text: Text): string | undefined => illustrations.get(text)
