import type { GroupFile } from '../../src/literacy/pinyin/alphabet/answers.ts'
import type { Phoneme, SpellingWordAnswer } from '../../src/literacy/pinyin/phoneme/answers.ts'
import type { Whole } from '../family.ts'
import { readJson } from './json.ts'
import { splitTone, toneMark } from './pinyin.ts'
import { soundOf } from './sounds.ts'

interface Letter {
  symbol: string
  /** How an initial is called; a final and a whole syllable sound as they are written. */
  sound?: string
  /** A character that sounds so. */
  like: string
  intro: string
  tips: string
  rule: string
}
interface Group { name: string, letters?: Letter[], groups?: Group[] }

const { alphabet: tables, spellings } = readJson('phonemes.json') as { alphabet: Group[], spellings: string[] }

const lettersOf = ({ letters = [], groups = [] }: Group): Letter[] => [...letters, ...groups.flatMap(lettersOf)]
const all = tables.flatMap(lettersOf)
const idOf = (letter: Letter) => all.indexOf(letter) + 1

/** The tables of initials, finals and whole syllables as the alphabet page takes them. */
export const alphabet = tables.map(function shown(group): Whole<GroupFile, 'list' | 'vowel'> {
  return {
    name: group.name,
    num: lettersOf(group).length,
    list: group.letters?.map(letter => ({ id: idOf(letter), zm: letter.symbol, label: '', zhi: letter.like })),
    vowel: group.groups?.map(shown),
  }
})

// Alone, a final that begins with a narrow vowel is written with a letter in front.
const alone: Record<string, string> = { i: 'yi', u: 'wu', ü: 'yu', ui: 'wei', iu: 'you', ie: 'ye', üe: 'yue', in: 'yin', un: 'wen', ün: 'yun', ing: 'ying' }
const soundOfFinal = (final: string, tone: number) => soundOf([toneMark(alone[final] ?? final, tone)])

const initials = new Map(lettersOf(tables[0]).map(({ symbol, sound }) => [symbol, soundOf([sound!])]))
const finals = new Set(lettersOf(tables[1]).map(letter => letter.symbol))

function phoneme(letter: Letter): Phoneme & { id: number } {
  const { symbol, like: _, sound, ...texts } = letter
  const id = idOf(letter)
  return {
    id,
    symbol,
    ...texts,
    audio: initials.get(symbol) ?? soundOfFinal(symbol, 1),
    image: `/yw-static/images/pinyin/writing-${id}.png`,
    eg_image: `/yw-static/images/pinyin/example-${id}.png`,
    tones: sound ? [] : [1, 2, 3, 4].map(tone => ({ id: id * 10 + tone, symbol: toneMark(symbol, tone), audio: soundOfFinal(symbol, tone) })),
  }
}

export const phonemes = all.map(phoneme)

/** How a syllable is put together: g, u, ā. After j, q and x the final ü has lost its dots. */
function spell(syllable: string) {
  const [letters, tone] = splitTone(syllable)
  const initial = /^[zcs]h|^./.exec(letters)![0]
  const written = letters.slice(initial.length)
  const rest = 'jqx'.includes(initial) ? written.replace(/^u/, 'ü') : written
  const [medial, final] = finals.has(rest) ? ['', rest] : [rest[0], rest.slice(1)]
  return { initial, medial, final, tone }
}

const spelled = spellings.flatMap(row => row.split(' ')).flatMap((syllable, i, texts) => i % 2 ? [] : [{ syllable, example: texts[i + 1] }]).map(({ syllable, example }, i) => {
  const { initial, medial, final, tone } = spell(syllable)
  const last = { title: toneMark(final, tone), audio: soundOfFinal(final, tone) }
  const [second, third] = medial ? [{ title: medial, audio: soundOfFinal(medial, 1) }, last] : [last]
  const word: Whole<SpellingWordAnswer, 'title3' | 'title3_audio'> = {
    id: i + 1,
    title1: initial,
    title2: second.title,
    title3: third?.title,
    symbol: syllable,
    title1_audio: initials.get(initial)!,
    title2_audio: second.audio,
    title3_audio: third?.audio,
    audio: soundOf([syllable]),
    words: [example],
  }
  return { initial, final, word }
})

/** Syllables that begin or end with a phoneme, spelled step by step. */
export function spellingWords(id: number) {
  const symbol = phonemes.find(phoneme => phoneme.id === id)?.symbol
  return spelled.filter(({ initial, final }) => initial === symbol || final === symbol).map(({ word }) => word)
}
