import type { SpeechOrder } from './order.ts'
import type { Expected } from './reference.ts'
import type { ItemScore, ReadingScore } from './scores.ts'

const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** The measured scores with those that a test asked for in their place. */
export function withOrder(measured: ReadingScore, order: SpeechOrder): ReadingScore {
  const all = order.overall ?? (order.items && Math.round(average(order.items)))
  const part = (name: 'accuracy' | 'fluency' | 'integrity') => order[name] ?? all ?? measured[name]
  const exactly = (score: number): ItemScore => ({ phn: score, initial: score, final: score, tone: score, overall: score, missing: score === 0 })
  return {
    overall: all ?? measured.overall,
    accuracy: part('accuracy'),
    fluency: part('fluency'),
    integrity: part('integrity'),
    items: measured.items.map((item, i) => ({
      ...all === undefined ? item : exactly(order.items?.[i] ?? all),
      ...order.phonemes,
      ...order.heardTone !== undefined && { soundsLike: order.heardTone },
    })),
    tip: order.tip ?? measured.tip,
  }
}

/** Below this nobody would have understood the character. */
const UNRECOGNISED = 50
const [INITIAL, FINAL] = [0, 1]

/** As it is taught: ü loses its dots after j, q, x and y, but not its name, and ye is read ie. */
function nameOfFinal(initial = '', final: string) {
  if (initial === 'y' && final === 'e') return 'ie'
  return /^[jqxy]$/.test(initial) ? final.replace(/^u/, 'ü') : final
}

function phonemes({ initial, final }: Expected, score: ItemScore) {
  return [
    ...initial ? [{ phoneme: initial, irphone: INITIAL, score: score.initial }] : [],
    ...final ? [{ phoneme: nameOfFinal(initial, final), irphone: FINAL, score: score.final }] : [],
  ]
}

function item(expected: Expected, score: ItemScore, tip?: number) {
  const { text, marked, digits, tone } = expected
  const recognised = !score.missing && !score.isAnother && score.overall >= UNRECOGNISED
  return {
    refText: text,
    hypothesis: recognised ? text : '*',
    phn: score.phn,
    overall: score.overall,
    ...!recognised && { type: score.missing ? 'delete' : 'replace' },
    ...digits && {
      pinyin: digits.slice(0, -1),
      rawPinyin: marked,
      tonePinyin: digits,
      toneRef: tone,
      toneScore: score.tone,
      toneSoundLike: score.soundsLike,
      phonemes: phonemes(expected, score),
    },
    ...tip && { audioInfo: { tipId: tip } },
  }
}

type Item = ReturnType<typeof item>
interface Items { sentenceInfo?: { refText: string, characters: Item[] }[], characters?: Item[], syllables?: Item[] }

const textOf = (items: Item[]) => items.map(({ refText }) => refText).join('')

const hasRightTone = ({ toneRef, toneSoundLike }: Item) => toneRef === toneSoundLike

/** A word's own scores. What it says about initial, final and tone is that of the character that needs it most: a wrong tone beside a soft character, which has fewer points. */
function wholeWord(characters: Item[]) {
  const toned = characters.filter(({ toneScore }) => toneScore !== undefined)
  const spelled = characters.filter(({ phonemes }) => phonemes?.length === 2)
  const [weakest] = spelled.sort((one, other) => Number(hasRightTone(one)) - Number(hasRightTone(other)) || one.overall - other.overall)
  return {
    refText: textOf(characters),
    phn: Math.round(average(characters.map(({ phn }) => phn))),
    ...toned.length && { toneScore: Math.round(average(toned.map(({ toneScore }) => toneScore!))) },
    ...weakest && { phonemes: weakest.phonemes, toneRef: weakest.toneRef, toneSoundLike: weakest.toneSoundLike },
  }
}

function itemsFor(mode: string, sentences: Item[][]): Items {
  if (mode === 'phoneme') return { syllables: sentences.flat() }
  if (mode === 'word') return { ...wholeWord(sentences.flat()), characters: sentences.flat() }
  return { sentenceInfo: sentences.map(characters => ({ refText: textOf(characters), characters })) }
}

/** The scores as the service tells them. */
export function evaluation(mode: string, sentences: Expected[][], { items, tip, ...scores }: ReadingScore) {
  let at = 0
  const told = sentences.map(sentence => sentence.map(expected => item(expected, items[at++], tip)))
  const recognised = told.flat().map(({ hypothesis }) => hypothesis).filter(heard => heard !== '*')
  return { ...scores, hypothesis: recognised.join(mode === 'phoneme' ? ' ' : ''), ...itemsFor(mode, told) }
}
