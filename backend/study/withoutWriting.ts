import { withoutTone } from '../content/pinyin.ts'
import type { Params } from '../family.ts'
import { listOf } from '../params.ts'

/** A syllable in pinyin with its tone as a digit, or its initial or final. */
const SOUND = /^(?:[zcs]h|[b-df-hj-np-tw-z])?[aeiouv]{0,4}(?:ng?|r)?[0-5]?$/

/** What the speech service says of a character, in words or numbers of its own. */
const VERDICT = /^(?:\*|delete|replace|insert|\d{1,5})$/

const isSound = (text: string) => SOUND.test(text.normalize('NFD').replace(/\p{Mark}/gu, ''))

/**
 * What the app tells of a practice, without anything that a pupil could have written: other families open the reports.
 * Numbers stay, pinyin, and what stands in the text that was practised.
 */
export function withoutWriting<Told>(told: Told, text: string): Told {
  if (typeof told === 'string') return (text.includes(told) || VERDICT.test(told) || isSound(told) ? told : undefined) as Told
  if (Array.isArray(told)) return told.map(each => withoutWriting(each, text)) as Told
  if (typeof told !== 'object' || told === null) return told
  return Object.fromEntries(Object.entries(told).map(([name, value]) => [name, withoutWriting(value, text)])) as Told
}

/** The service hears single characters, syllables and foreign words. */
const ASSESSED = /^(?:\p{Script=Han}|[^\s\p{Script=Han}]{1,30})$/u

/** What is told of one character or word. Reports write the pinyin over it, where it could tell something else, so only its own `sounds` stay. */
export function toldOf(word: Params, text: string, sounds?: string[]): Params {
  const isOwn = ([name, value]: [string, unknown]) => !sounds || !/pinyin$/i.test(name) || sounds.includes(withoutTone(String(value)))
  return withoutWriting(Object.fromEntries(Object.entries(word).filter(isOwn)), text)
}

export const isAssessed = (word: unknown, text: string): word is string => typeof word === 'string' && ASSESSED.test(word) && text.includes(word)

/** The assessed characters, as far as they stand in the text, with the pinyin that they have there. */
export function assessedWords(told: unknown, text: string, sounds = new Map<string, string[]>()): Params[] {
  return listOf(told).filter(({ Word }) => isAssessed(Word, text)).map(word => toldOf(word, text, sounds.get(word.Word)))
}
