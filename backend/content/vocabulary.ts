import { readJson } from './json.ts'
import { soundOf } from './sounds.ts'
import { texts } from './texts.ts'
import { wordId, wordTables } from './words.ts'

/** How a character is built and written. */
interface Shape { radical: string, structure: string, strokes: string }

/** What a character or word means. */
interface Meaning {
  /** Needed only where no lesson teaches the word. */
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

export const shapeOf = (character: string) => {
  const { radical, structure, strokes } = shapes[character] ?? { radical: '', structure: '', strokes: '' }
  const order = strokes.split(' ').filter(Boolean)
  return { radical, structure, strokes: order.length, stroke_order: order }
}

export const strokeNames = [...new Set(Object.values(shapes).flatMap(({ strokes }) => strokes.split(' ')))]

/** The explanation tabs that have something to say. */
function tabsOf({ expressions = [], idioms = [], synonyms = [], antonyms = [], sentences = [], allusion, source = '' }: Meaning, paraphrases: unknown[]) {
  const all = [
    { id: 1, name: '解释', paraphrases, isEmpty: !paraphrases.length },
    { id: 2, name: '组词', expressions, idioms, isEmpty: !expressions.length && !idioms.length },
    { id: 3, name: '近反义词', synonyms, antonyms, isEmpty: !synonyms.length && !antonyms.length },
    { id: 4, name: '造句', sentences, isEmpty: !sentences.length },
    { id: 5, name: '典故', allusion, source, isEmpty: !allusion },
  ]
  return all.filter(tab => !tab.isEmpty).map(({ isEmpty: _, ...tab }) => tab)
}

/** A character or word as all word pages take it. */
export function wordItem({ id, value, syllables }: Word) {
  const meaning = meanings[value] ?? { means: [] }
  const paraphrases = meaning.means.map(([meaning, ...example]) => ({ meaning, example }))
  const audio = soundOf(syllables)
  return {
    id,
    value,
    py: syllables.join(','),
    audio,
    read_audio: audio,
    ...[...value].length === 1 ? shapeOf(value) : {},
    paraphrases,
    tabs: tabsOf(meaning, paraphrases),
    words: [...value].map((content, i) => {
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

const taught = new Map(wordsOf(wordTables(texts)).map(word => [word.id, word]))

/** A word of any lesson, with the reading that its first lesson teaches. */
export const wordWithId = (id: number) => taught.get(id)

/** What a word means, also one that no lesson teaches; nobody has spoken such a word yet. */
export function explanationOf(value: string) {
  const id = wordId(value)
  const known = wordWithId(id)
  if (known?.value === value) return wordItem(known)
  const syllables = meanings[value]?.pinyin?.split(' ')
  return syllables && { ...wordItem({ id, value, syllables }), audio: '', read_audio: '' }
}
