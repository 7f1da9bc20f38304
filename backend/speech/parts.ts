import { normalSound } from './comparison.ts'
import { likeness, normalise } from './likeness.ts'
import type { Expected } from './reference.ts'
import type { Syllable } from './syllables.ts'

// A single word has no other syllables to be measured against, so an average voice has to do. Only gross things show: a hiss that
// is missing, or an i where there should be an a.
const averageVoice: [mean: number, spread: number][] = [[0, 1], [0, 1], [9, 20], [7, 6], [-12, 17], [-8, 17], [-8, 16], [0, 19], [-3, 18], [-4, 18]]
const [HISS, VOWEL, END] = [2, 4, 10]

/** Right syllables lie above the first value but for 1 in 100; half of the clearly wrong ones lie below the second. */
const [RIGHT, WRONG] = [-0.8, -2]

/** From 0, not at all, to 1, certainly. */
export interface Missed { initial: number, final: number }
export const NOTHING_MISSED: Missed = { initial: 0, final: 0 }

/** An average voice is never quite like the reader's. */
const CERTAINTY = 0.75

/** How far initial and final were missed in a word of a few characters. */
export function missedParts({ articulation }: Syllable, expected: Expected): Missed {
  const heard = articulation.map(values => normalise([NaN, NaN, ...values], averageVoice))
  const missed = (sound: number[], from: number, to: number) => {
    const fit = Math.max(...heard.map(values => likeness(values, sound, from, to)))
    return CERTAINTY * Math.min(1, Math.max(0, (RIGHT - fit) / (RIGHT - WRONG)))
  }
  return [expected, ...expected.others ?? []]
    .map(normalSound)
    .map(sound => ({ initial: missed(sound, HISS, VOWEL), final: missed(sound, VOWEL, END) }))
    .reduce((best, next) => next.initial + next.final < best.initial + best.final ? next : best)
}
