import type { Melody } from './melody.ts'
import type { Expected } from './reference.ts'

/** The four tones in running text. */
export const toneMelodies: Record<number, Omit<Melody, 'bend'>> = {
  1: { height: 1.5, slope: 0.2 },
  2: { height: -1, slope: 1.5 },
  3: { height: -3, slope: -0.3 },
  4: { height: 0, slope: -2.3 },
}

/** How much good readers differ within one tone, in semitones. */
const SPREAD = { height: 1.6, slope: 1.3 }

type Norm = [mean: number, spread: number]

/**
 * A word has too few neighbours to tell how high the speaker's voice is; but there the third tone bends. Measured on two speakers of
 * 1,150 syllables each. The second way to say a third tone is that of the model readings: it hardly falls before it rises.
 */
const wordMelodies: Record<number, { slope: Norm, bend: Norm }[]> = {
  1: [{ slope: [-0.2, 0.7], bend: [0.2, 0.8] }],
  2: [{ slope: [1.6, 1.3], bend: [2.9, 1.9] }],
  3: [{ slope: [-1, 3], bend: [3, 5.5] }, { slope: [1, 0.8], bend: [2.4, 1.2] }],
  4: [{ slope: [-4.8, 2], bend: [-4.8, 2.5] }],
}
/** There another tone must fit so many times better than in a text before it is named. */
const WORD_DOUBT = 2

const TONES = [1, 2, 3, 4]

/** How unlikely a value is, as a logarithm. */
const unlikeliness = (value: number, [mean, spread]: Norm) => ((value - mean) / spread) ** 2 / 2 + Math.log(spread)

function distance({ height, slope, bend }: Melody, tone: number) {
  if (Number.isNaN(height)) return Math.min(...wordMelodies[tone].map(way => unlikeliness(slope, way.slope) + unlikeliness(bend, way.bend))) / WORD_DOUBT
  const expected = toneMelodies[tone]
  return unlikeliness(height, [expected.height, SPREAD.height]) + unlikeliness(slope, [expected.slope, SPREAD.slope])
}

/** The tones in which a character may be said there: of two third tones in a row the first one rises, also in 想想, where the second is light; and 一 and 不 change with what follows. */
function allowedTones({ text, tone, others = [] }: Expected, next?: Expected) {
  if (text === '一') return [1, 2, 4]
  if (text === '不') return [2, 4]
  const rises = tone === 3 && (next?.tone === 3 || next?.text === text)
  return [rises ? [2, 3] : tone!, others.map(other => other.tone!)].flat()
}

/** The tone that was heard, and how much better it fits than the one that was to be read. */
export function heardTone(melody: Melody | undefined, expected: Expected, next: Expected | undefined) {
  const allowed = allowedTones(expected, next)
  if (!melody || !expected.tone || allowed.includes(0)) return { tone: expected.tone, off: 0 }
  // Before another character a third tone only stays low, and nobody knows what is low in a word.
  if (expected.tone === 3 && next && Number.isNaN(melody.height)) allowed.push(1)
  const distances = TONES.map(tone => distance(melody, tone))
  const nearest = Math.min(...distances)
  return { tone: distances.indexOf(nearest) + 1, off: Math.min(...allowed.map(tone => distances[tone - 1])) - nearest }
}

/**
 * How closely the voice follows the text's tones: 1 is a good reader, 0 is one tone throughout, below 0 they are the wrong ones.
 * Even where no single character is clearly wrong, the whole text tells.
 */
export function liveliness(read: { tone?: number, melody?: Melody }[]) {
  const pairs = read.flatMap(({ tone, melody }) => tone && melody ? [{ expected: toneMelodies[tone], melody }] : [])
  const average = (value: (pair: typeof pairs[number]) => number) => pairs.reduce((sum, pair) => sum + value(pair), 0) / pairs.length
  let [followed, possible] = [0, 0]
  for (const name of ['height', 'slope'] as const) {
    const [expectedMean, heardMean] = [average(({ expected }) => expected[name]), average(({ melody }) => melody[name])]
    for (const { expected, melody } of pairs) {
      const offset = (expected[name] - expectedMean) / SPREAD[name] ** 2
      followed += offset * (melody[name] - heardMean)
      possible += offset * (expected[name] - expectedMean)
    }
  }
  // A row of syllables in one tone, as pinyin exercises have them, can't be read in a livelier way.
  return possible > pairs.length / 4 ? followed / possible : 1
}
