import type { Expected } from './reference.ts'
import { toneMelodies } from './tones.ts'

// What a pinyin syllable sounds like, on the scales of `articulation.ts` and `melody.ts`.
// Only the order of the values counts: both sides are compared after each was measured against its own average.

const NO_HISS = -12
const hiss: Record<string, number> = { s: 9, c: 9, z: 8, x: 9, q: 9, j: 7, sh: 8, ch: 8, zh: 6, t: 3, k: 1, p: 1, f: 2, h: 0, d: -1, g: -3, b: -5 }
const breath: Record<string, number> = { s: 10, c: 9, z: 5, x: 10, q: 9, j: 4, sh: 10, ch: 9, zh: 4, t: 5, k: 4, p: 3, f: 6, h: 3, d: 1, g: 1 }

// The three thirds of a final, by the letters below: I is the vowel of si and shi, E that of ye, N the end of -ng.
const open: Record<string, number> = { i: 0, u: 0, v: 0, e: 1.6, E: 1.6, o: 1.4, a: 3, I: 0, n: 0.8, N: 1.2, r: 1 }
const front: Record<string, number> = { i: 3, u: 0, v: 2.6, e: 1.2, E: 2.4, o: 0.3, a: 1.2, I: 1.8, n: 1.8, N: 0.8, r: 1.2 }
const finals: Record<string, string> = {
  a: 'aaa', o: 'uoo', e: 'eee', ai: 'aEi', ei: 'Eii', ao: 'aao', ou: 'oou', an: 'aan', en: 'een', ang: 'aaN', eng: 'eeN', ong: 'uuN', er: 'eer', ng: 'eNN',
  i: 'iii', ia: 'iaa', ie: 'iEE', iao: 'iao', iu: 'iou', ian: 'iEn', in: 'iin', iang: 'iaN', ing: 'iiN', iong: 'iuN',
  u: 'uuu', ua: 'uaa', uo: 'uoo', uai: 'uai', ui: 'uEi', uan: 'uan', un: 'uen', uang: 'uaN', ueng: 'ueN',
  v: 'vvv', ve: 'vEE', van: 'vEn', vn: 'vin', I: 'III',
}

// y and w only stand for the vowel that follows.
const afterY: Record<string, string> = { a: 'ia', e: 'ie', ao: 'iao', ou: 'iu', an: 'ian', ang: 'iang', ong: 'iong', u: 'v', ue: 've', uan: 'van', un: 'vn' }
const afterW: Record<string, string> = { a: 'ua', o: 'uo', ai: 'uai', ei: 'ui', an: 'uan', en: 'un', ang: 'uang', eng: 'ueng' }

/** The vowels of a final, which pinyin writes in several ways. */
export function spoken(initial: string, final: string) {
  if (initial === 'y') return afterY[final] ?? final
  if (initial === 'w') return afterW[final] ?? final
  if (/^[jqx]$/.test(initial)) return final.replace(/^u/, 'v')
  return final === 'i' && /^([zcs]h?|r)$/.test(initial) ? 'I' : final
}

export type Sound = Pick<Expected, 'initial' | 'final' | 'tone'>

const UNKNOWN = Array.from({ length: 10 }, () => NaN)

/** Height, slope, hiss, breath, and how open and how far in front each third of the vowel is. Nothing is known of foreign words and of the neutral tone's melody. */
export function soundOf({ initial = '', final, tone = 0 }: Sound) {
  if (!final) return UNKNOWN
  const thirds = [...finals[spoken(initial, final.replace('ü', 'v'))] ?? 'eee']
  const { height, slope } = toneMelodies[tone] ?? { height: NaN, slope: NaN }
  return [height, slope, hiss[initial] ?? NO_HISS, breath[initial] ?? 0, ...thirds.map(letter => open[letter]), ...thirds.map(letter => front[letter])]
}
