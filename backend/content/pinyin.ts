import { pinyin } from 'pinyin-pro'

/** The marks over the vowels, from the first tone. */
const MARKS = ['\u0304', '\u0301', '\u030c', '\u0300']

/** hǎo becomes hao3, lǜ becomes lv4, and the neutral tone has the number 5. */
export function toneDigits(syllable: string) {
  const parts = syllable.normalize('NFD')
  const tone = MARKS.findIndex(mark => parts.includes(mark)) + 1
  return parts.replace('u\u0308', 'v').replace(/\p{Mark}/gu, '') + (tone || 5)
}

/** Both lǜ and lv4 become lv. */
export const withoutTone = (syllable: string) => toneDigits(syllable).replace(/\d/g, '')

/** ha with tone 3 becomes hǎ. The mark stands on a, o or e; else on the last vowel. */
export const toneMark = (letters: string, tone: number) =>
  letters.replace(/[aoe]|(?<![aoe].*)[iuü](?!.*[aoeiuü])/, vowel => vowel + MARKS[tone - 1]).normalize('NFC')

/** hǎ becomes ha and 3. */
export function splitTone(syllable: string): [letters: string, tone: number] {
  const digits = toneDigits(syllable)
  return [digits.slice(0, -1).replace('v', 'ü'), Number(digits.at(-1))]
}

/** Every way in which a character is read anywhere. It takes a dictionary: our texts don't know 盛 as chéng. */
export const readingsOf = (character: string) => pinyin(character, { type: 'array', multiple: true })
