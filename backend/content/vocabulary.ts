import type { ExplanationTab, Paraphrase, WordItem, WordPart } from '../../src/literacy/words/wordItem.ts'
import type { Whole } from '../family.ts'
import { readJson } from './json.ts'
import { readingsOf } from './pinyin.ts'
import { cueOf, soundOf } from './sounds.ts'
import { type Text, texts } from './texts.ts'
import { wordId, wordTables } from './words.ts'

/** How a character is built and written. */
interface Shape { radical: string, structure: string, strokes: string }

/** What a character or word means. */
interface Meaning {
  /** Needed where no lesson teaches the word, or where lessons could read it in several ways: then this is how it is read elsewhere. */
  pinyin?: string
  means: [meaning: string, ...examples: string[]][]
  expressions?: string[]
  idioms?: string[]
  synonyms?: string[]
  antonyms?: string[]
  sentences?: string[]
  allusion?: string
  source?: string
}

/** A character or word with one syllable for each character. */
export interface Word { id: number, value: string, syllables: string[] }

const shapes = readJson('characters.json') as Record<string, Shape>
const meanings = readJson('dictionary.json') as Record<string, Meaning>

type Shown = Whole<Pick<WordItem, 'radical' | 'structure' | 'strokes' | 'stroke_order'>>

export const shapeOf = (character: string): Shown => {
  const { radical, structure, strokes } = shapes[character] ?? { radical: '', structure: '', strokes: '' }
  const order = strokes.split(' ').filter(Boolean)
  return { radical, structure, strokes: order.length, stroke_order: order }
}

export const strokeNames = [...new Set(Object.values(shapes).flatMap(({ strokes }) => strokes.split(' ')))]

/** The explanation tabs that have something to say. */
function tabsOf({ expressions = [], idioms = [], synonyms = [], antonyms = [], sentences = [], allusion, source = '' }: Meaning, paraphrases: Paraphrase[]): ExplanationTab[] {
  const all: (ExplanationTab & { isEmpty: boolean })[] = [
    { id: 1, name: '解释', paraphrases, isEmpty: !paraphrases.length },
    { id: 2, name: '组词', expressions, idioms, isEmpty: !expressions.length && !idioms.length },
    { id: 3, name: '近反义词', synonyms, antonyms, isEmpty: !synonyms.length && !antonyms.length },
    { id: 4, name: '造句', sentences, isEmpty: !sentences.length },
    { id: 5, name: '典故', allusion, source, isEmpty: !allusion },
  ]
  return all.filter(tab => !tab.isEmpty).map(({ isEmpty: _, ...tab }) => tab)
}

/** A character or word without its explanations, as games take it. */
export const wordCard = ({ id, value, syllables }: Word): Whole<Pick<WordItem, 'value' | 'py' | 'audio'>> & Pick<WordItem, 'other_py'> & { id: number } => ({
  id,
  value,
  py: syllables.join(','),
  ...syllables.length === 1 && { other_py: readingsOf(value).filter(reading => reading !== syllables[0]) },
  audio: soundOf(syllables),
})

/** Familiar words in which a character has this reading. */
export const examplesOf = ({ value, syllables: [reading] }: Pick<Word, 'value' | 'syllables'>): Word[] =>
  (meanings[value]?.expressions ?? []).flatMap(word => knownWord(wordId(word)) ?? [])
    .filter(word => word.syllables[word.value.indexOf(value)] === reading)

/** A word that tells a character from all others that sound the same; also a few words, such as 丹心 from 担心. */
export const exampleOf = (word: Word): Word | undefined => examplesOf(word)[0]

/** What is said and shown of a character or word in a dictation. */
function dictated(word: Word): Pick<WordItem, 'cue'> & { read_audio: string } {
  const example = exampleOf(word)
  return example
    ? { read_audio: cueOf(example.syllables, example.value.indexOf(word.value)), cue: example.syllables.join(' ') }
    : { read_audio: soundOf(word.syllables) }
}

/** How it is drawn is told of a single character. */
type TaughtWord = Whole<Omit<WordItem, keyof Shown | 'cue' | 'other_py'>> & Partial<Shown> & Pick<WordItem, 'cue' | 'other_py'> & { id: number }

/** A character or word as all word pages take it. */
export function wordItem(word: Word): TaughtWord {
  const { value, syllables } = word
  const meaning = meanings[value] ?? { means: [] }
  const paraphrases = meaning.means.map(([meaning, ...example]): Whole<Paraphrase> => ({ meaning, example }))
  return {
    ...wordCard(word),
    ...dictated(word),
    ...[...value].length === 1 ? shapeOf(value) : {},
    paraphrases,
    tabs: tabsOf(meaning, paraphrases),
    words: [...value].map((content, i): Whole<WordPart> => {
      const { stroke_order: _, ...shape } = shapeOf(content)
      return { content, pinyin: syllables[i], ...shape }
    }),
  }
}

export type WordTables = ReturnType<typeof wordTables>

/** The words of a lesson's three tables, in the order in which the pages show them. */
export const wordsOf = ({ level_one, level_two, level_three }: WordTables): Word[] => [
  ...[...level_one, ...level_two].map(({ id, value, py }) => ({ id, value, syllables: [py] })),
  ...level_three.map(({ id, value, words }) => ({ id, value, syllables: words.map(({ pinyin }) => pinyin) })),
]

/** What lessons teach to write, to recognise, and as words of several characters. */
export function taughtBy(texts: Text[]) {
  const tables = wordTables(texts)
  const only = (table: keyof WordTables) => wordsOf({ level_one: [], level_two: [], level_three: [], [table]: tables[table] })
  return { write: only('level_one'), know: only('level_two'), phrases: only('level_three') }
}

/** Words whose reading the dictionary tells. */
const explained = new Map(Object.entries(meanings).flatMap(([value, { pinyin }]): [number, Word][] =>
  pinyin ? [[wordId(value), { id: wordId(value), value, syllables: pinyin.split(' ') }]] : []))

// Turned round, so that the first lesson has the last word.
const taught = new Map(wordsOf(wordTables(texts)).reverse().map(word => [word.id, explained.get(word.id) ?? word]))

/** A word of any lesson. Where they read it in several ways, this is the usual one. */
export const wordWithId = (id: number) => taught.get(id)

/** A word of any lesson, or one that explanations offer. */
export const knownWord = (id: number) => taught.get(id) ?? explained.get(id)

export const knownWords = [...new Map([...explained, ...taught]).values()]

/** What a word means, also one that no lesson teaches. */
export function explanationOf(value: string) {
  const word = knownWord(wordId(value))
  return word?.value === value ? wordItem(word) : undefined
}

const MOST_PHRASES = 12
const LONGEST_PHRASE = 3

/** The words of several characters that go with a lesson: its own ones, then some that are made with its new characters. */
export function phrasesFor({ level_one, level_two, level_three }: WordTables): Word[] {
  const families = [...level_one, ...level_two].map(({ value }) => meanings[value]?.expressions ?? [])
  // One word of each character before a second one.
  const related = [0, 1, 2].flatMap(round => families.flatMap(words => words[round] ?? [])).filter(word => [...word].length <= LONGEST_PHRASE)
  const own = wordsOf({ level_one: [], level_two: [], level_three })
  const all = new Map([...own, ...related.flatMap(value => knownWord(wordId(value)) ?? [])].map(word => [word.id, word]))
  return [...all.values()].slice(0, MOST_PHRASES)
}
