import { toneDigits } from '../content/pinyin.ts'
import { cells, firstTexts, isHanzi } from '../content/texts.ts'
import { syllable } from './reference.ts'
import type { Sound } from './sounds.ts'

const SHUFFLED = 24
const PIECES = 36
/** Two texts that share so many syllables in a row are the same text, or hold the same poem. */
const SHARED_RUN = 5

/** What each reading is compared with: the textbooks' first texts, as their syllables. Further ones would tell no more, shift everybody's scores, and let pupils wait longer. */
export const textbookSounds: Sound[][] = firstTexts
  .map(text => text.paragraphs.flatMap(cells).filter(({ text, py }) => isHanzi(text) && py).map(({ text, py }) => syllable(text, toneDigits(py))))
  .filter(sounds => sounds.length)

export const keyOf = ({ initial = '', final = '', tone = 0 }: Sound) => `${initial}-${final}-${tone}`

function runsOf(sounds: Sound[]) {
  const keys = sounds.map(keyOf)
  return keys.slice(SHARED_RUN - 1).map((_, i) => keys.slice(i, i + SHARED_RUN).join(' '))
}

/** The same numbers every time, so that equal readings get equal answers. */
function dice() {
  let state = 1
  return (sides: number) => {
    state = state * 48271 % 2147483647
    return Math.floor(state / 2147483647 * sides)
  }
}

// Worked out once: there are hundreds of texts, and a pupil waits for the score.
const runsOfTexts = textbookSounds.map(runsOf)

export function othersThan(text: Sound[]) {
  const own = new Set(runsOf(text))
  return textbookSounds.filter((_, index) => !runsOfTexts[index].some(run => own.has(run)))
}

/** Texts of the same length that nobody reads: the same syllables in another order, and pieces of other texts. */
export function decoysOf(text: Sound[], others: Sound[][]): Sound[][] {
  const roll = dice()

  const shuffled = Array.from({ length: SHUFFLED }, () => {
    const sounds = [...text]
    for (let last = sounds.length - 1; last > 0; last--) {
      const other = roll(last + 1)
      const moved = sounds[last]
      sounds[last] = sounds[other]
      sounds[other] = moved
    }
    return sounds
  })
  const pieces = Array.from({ length: PIECES }, () => {
    const sounds: Sound[] = []
    while (sounds.length < text.length) {
      const other = others[roll(others.length)]
      sounds.push(...other.slice(roll(Math.max(1, other.length - text.length + 1))))
    }
    return sounds.slice(0, text.length)
  })
  return [...shuffled, ...pieces]
}
