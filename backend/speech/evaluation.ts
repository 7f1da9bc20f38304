import type { SpeechOrder } from './order.ts'
import type { Expected } from './reference.ts'
import type { ItemScore, ReadingScore } from './scores.ts'

const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** The measured scores with those that a test asked for in their place. */
export function withOrder(measured: ReadingScore, order: SpeechOrder): ReadingScore {
  const all = order.overall ?? (order.items && Math.round(average(order.items)))
  const part = (name: 'accuracy' | 'fluency' | 'integrity') => order[name] ?? all ?? measured[name]
  const exactly = (score: number): ItemScore => ({ phn: score, tone: score, overall: score, missing: score === 0 })
  return {
    overall: all ?? measured.overall,
    accuracy: part('accuracy'),
    fluency: part('fluency'),
    integrity: part('integrity'),
    items: all === undefined ? measured.items : measured.items.map((_, i) => exactly(order.items?.[i] ?? all)),
  }
}

/** Below this nobody would have understood the character. */
const UNRECOGNISED = 50

function item({ text, marked, digits, tone }: Expected, score: ItemScore) {
  const recognised = !score.missing && score.overall >= UNRECOGNISED
  return {
    refText: text,
    hypothesis: recognised ? text : '*',
    phn: score.phn,
    overall: score.overall,
    ...!recognised && { type: score.missing ? 'delete' : 'replace' },
    ...digits && { pinyin: digits.slice(0, -1), rawPinyin: marked, tonePinyin: digits, toneRef: tone, toneScore: score.tone, toneSoundLike: score.soundsLike },
  }
}

type Item = ReturnType<typeof item>
interface Items { sentenceInfo?: { refText: string, characters: Item[] }[], characters?: Item[], syllables?: Item[] }

function itemsFor(mode: string, sentences: Item[][]): Items {
  if (mode === 'phoneme') return { syllables: sentences.flat() }
  if (mode === 'word') return { characters: sentences.flat() }
  return { sentenceInfo: sentences.map(characters => ({ refText: characters.map(({ refText }) => refText).join(''), characters })) }
}

/** The scores as the service tells them. */
export function evaluation(mode: string, sentences: Expected[][], { items, ...scores }: ReadingScore) {
  let at = 0
  const told = sentences.map(sentence => sentence.map(expected => item(expected, items[at++])))
  const recognised = told.flat().map(({ hypothesis }) => hypothesis).filter(heard => heard !== '*')
  return { ...scores, hypothesis: recognised.join(mode === 'phoneme' ? ' ' : ''), ...itemsFor(mode, told) }
}
