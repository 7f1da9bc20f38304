import { convert, pinyin } from 'pinyin-pro'
import { readingsOf, toneDigits, withoutTone } from '../content/pinyin.ts'
import { syllablesOfLessons } from './lessons.ts'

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
  /** Further readings that are as good, where nobody says which one is meant. */
  others?: Expected[]
}

const SENTENCE_END = /(?<=[。！？；!?;\n])/
// A character may carry its reading, as in 好(hao3), and pinyin exercises are written in syllables like hao3. Marks are read by nobody.
const READABLE = /(\p{Script=Han})(?:\(([a-zü]+[1-5])\))?|(?:(?!\p{Script=Han})[\p{Letter}\p{Number}])+/gu

export function syllable(text: string, digits: string, marked = convert(digits.replace('v', 'ü').replace('5', '0'))): Expected {
  const [, initial, final, tone] = /^([zcs]h|[^aeiouv](?=.*[aeiouv]))?(.*)(\d)$/.exec(digits)!
  return { text, digits, marked, initial, final: final!.replace('v', 'ü'), tone: Number(tone) % 5 }
}

const SYLLABLE = /^[a-zü]+[1-5]$/

const isCharacter = (text: string) => /\p{Script=Han}/u.test(text)

/** What a dictionary knows of a character whose text has no pinyin. Its neighbours tell which reading is likely, and every other one is right, too. */
function guess(text: string, marked: string): Expected {
  const others = readingsOf(text).filter(reading => reading !== marked)
  return { ...syllable(text, toneDigits(marked), marked), others: others.map(reading => syllable(text, toneDigits(reading))) }
}

/** Whoever asks may say which reading of a character is meant, but not that a poem sounds like another one. */
const canSound = (character: string, digits: string) =>
  readingsOf(character).some(reading => withoutTone(reading) === withoutTone(digits))

/** The sentences of a text, each with what is to be heard in order. What the pupils have before them decides how a character sounds. */
export function readReference(text: string): Expected[][] {
  const sentences = text.split(SENTENCE_END)
  const characters = [...text.matchAll(READABLE)].flatMap(([, character]) => character ?? [])
  const syllables = syllablesOfLessons(characters.map(character => character.length === 1 ? character : '?').join(''))
  const read = sentences.map((sentence) => {
    // The dictionary looks the sentence up as a whole.
    const guesses = pinyin(sentence, { type: 'all' }).filter(({ origin }) => isCharacter(origin))
    return [...sentence.matchAll(READABLE)].map(([all, character, given]) => {
      if (!character) return SYLLABLE.test(all) ? syllable(all, all) : { text: all }
      const [known, likely] = [syllables.shift(), guesses.shift()]
      if (given && canSound(character, given)) return syllable(character, given)
      if (known) return syllable(character, toneDigits(known), known)
      return likely?.isZh ? guess(character, likely.pinyin) : { text: character }
    })
  })
  return read.filter(items => items.length)
}
