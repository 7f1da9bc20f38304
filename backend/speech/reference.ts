import { convert, pinyin } from 'pinyin-pro'
import { toneDigits } from '../content/pinyin.ts'

/** One thing to be read: a character, a foreign word, or in pinyin exercises a syllable. */
export interface Expected {
  text: string
  /** With its tone as a mark (hǎo) and as a digit (hao3); missing where nothing is known of the sound. */
  marked?: string
  digits?: string
  /** As schools divide a syllable: y and w are initials, too. */
  initial?: string
  final?: string
  /** 1 to 4, and 0 for the neutral tone. */
  tone?: number
}

const SENTENCE_END = /(?<=[。！？；!?;\n])/
// A character may carry its reading, as in 好(hao3). Marks are read by nobody.
const READABLE = /(\p{Script=Han})(?:\(([a-zü]+[1-5])\))?|(?:(?!\p{Script=Han})[\p{Letter}\p{Number}])+/gu

export function syllable(text: string, digits: string, marked = convert(digits.replace('v', 'ü').replace('5', '0'))): Expected {
  const [, initial, final, tone] = /^([zcs]h|[^aeiouv](?=.*[aeiouv]))?(.*)(\d)$/.exec(digits)!
  return { text, digits, marked, initial, final: final!.replace('v', 'ü'), tone: Number(tone) % 5 }
}

function sentence(text: string): Expected[] {
  const found = [...text.matchAll(READABLE)]
  // The neighbours decide how a character with several readings sounds, so the sentence is looked up as a whole.
  const readings = pinyin(text, { type: 'all' }).filter(({ origin }) => /\p{Script=Han}/u.test(origin))
  return found.map(([all, character, given]) => {
    if (!character) return { text: all }
    const known = readings.shift()
    if (given) return syllable(character, given)
    return known?.isZh ? syllable(character, toneDigits(known.pinyin), known.pinyin) : { text: character }
  })
}

/** The sentences of a reference text, each with what is to be heard in order. */
export function readReference(text: string, mode: string): Expected[][] {
  if (mode !== 'phoneme') return text.split(SENTENCE_END).map(sentence).filter(items => items.length)
  const syllables = text.trim().split(/\s+/).filter(Boolean)
  return syllables.length ? [syllables.map(word => /^[a-zü]+[1-5]$/.test(word) ? syllable(word, word) : { text: word })] : []
}
