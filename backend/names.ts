import { Refusal } from './family.ts'

/** What can't be seen in a name, or hardly. Fonts have nothing to draw for the last two. */
const UNSEEN = /[\s\p{M}\p{Co}\u2800\u{1d159}]/gu

/** Names that look the same are the same, such as one with the radical ⼩ in place of 小. Phones write the first letter large. */
export const looksOf = (name: string): string => name.normalize('NFKC').replace(UNSEEN, '').toLowerCase()

/** Signs that nobody sees would make two names of one. */
const INVISIBLE = /[\p{Cc}\p{Cf}\p{Default_Ignorable_Code_Point}]/gu

/** A name as somebody has written it, for others to read. */
export function nameFrom(text: unknown, longest: number): string {
  const name = String(text ?? '').replace(INVISIBLE, '').trim()
  if (!looksOf(name)) throw new Refusal(400, '请写下名字')
  if (name.length > longest) throw new Refusal(400, `名字不能超过${longest}个字符`)
  return name
}
