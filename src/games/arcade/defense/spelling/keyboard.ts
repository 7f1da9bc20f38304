import { shuffleList } from '../../../shared/shuffleList'

export interface LetterKey {
  id: number
  letter: string
  /** It has found its place in the answer. */
  used: boolean
  /** It was wrong at this place. */
  wrong: boolean
}

const LEAST_FALSE = 3
const ALPHABET = Array.from('abcdefghijklmnopqrstuvwxyz')
/** What children take one for another, by its sound or its shape. */
const MIXED_UP: Record<string, string> = {
  a: 'eo', b: 'dp', c: 'sz', d: 'bt', e: 'ai', f: 'ht', g: 'kn', h: 'fn', i: 'ey', j: 'qx', k: 'gh', l: 'nr', m: 'nw',
  n: 'lm', o: 'ua', p: 'bq', q: 'jp', r: 'ln', s: 'cz', t: 'df', u: 'vo', v: 'uy', w: 'mu', x: 'jq', y: 'iv', z: 'cs',
}

/** Children are told to type ü as v, and the u of ju is one. */
const WRITTEN_U = /[jqxy]u/

/**
 * A key for every letter of the answer, also for one that comes twice, among others that are easily mixed up. Whoever thinks of 子弹
 * where 弹 is asked for as tan finds no d.
 */
export function createKeyboard(answer: string, otherReadings: readonly string[], size: number, random: () => number): LetterKey[] {
  const letters = Array.from(answer)
  const isFalse = (letter: string) => ![answer, ...otherReadings].some(reading => reading.includes(letter) || (letter === 'v' && WRITTEN_U.test(reading)))
  const tempting = shuffleList(letters.flatMap(letter => Array.from(MIXED_UP[letter] ?? '')), random)
  const others = [...new Set([...tempting, ...shuffleList(ALPHABET, random)])].filter(isFalse)
  const count = Math.max(LEAST_FALSE, size - letters.length)
  return shuffleList([...letters, ...others.slice(0, count)], random).map((letter, id) => ({ id, letter, used: false, wrong: false }))
}
