import type { Spectrum } from './spectrum.ts'
import type { Vowel } from './syllables.ts'

/** A child's mouth is shorter, so its vowels sound higher. Nobody says who reads, so both are tried. */
const MOUTHS = [1, 1.32]
const LONGEST_ONSET = 22
const NO_HISS = -40
const THIRDS = [[0, 0.3], [0.3, 0.65], [0.65, 1]]

/** The strongest hiss before the vowel against its voice, in decibels, and for how many hundredths of a second it is there. */
function onset(spectrum: Spectrum, { from }: Vowel, level: number, before?: Vowel) {
  let [hiss, breath] = [NO_HISS, 0]
  const begin = Math.max(0, from - LONGEST_ONSET, Math.min(from - 3, (before?.to ?? -Infinity) - 2))
  for (let moment = begin; moment < Math.min(spectrum.moments, from + 3); moment++) {
    const high = spectrum.band(moment, 2800, 7600)
    if (high <= level - 45) continue
    const tilt = high - spectrum.band(moment, 100, 1000)
    hiss = Math.max(hiss, tilt)
    if (tilt > -3) breath++
  }
  return [hiss, breath]
}

/** How open the mouth is and how far in front the tongue, in each third of the vowel. */
function vowel(spectrum: Spectrum, { from, to }: Vowel, mouth: number) {
  const tilt = (low: [number, number], high: [number, number]) => THIRDS.map(([begin, end]) => {
    const first = from + Math.floor(begin * (to - from + 1))
    const last = Math.max(first + 1, from + Math.floor(end * (to - from + 1)))
    let total = 0
    for (let moment = first; moment < last; moment++) total += spectrum.band(moment, high[0] * mouth, high[1] * mouth) - spectrum.band(moment, low[0] * mouth, low[1] * mouth)
    return total / (last - first)
  })
  return [...tilt([180, 480], [600, 1150]), ...tilt([650, 1350], [1700, 3300])]
}

/** Hiss, breath, openness and frontness of a syllable, once for each kind of mouth. */
export function articulationOf(spectrum: Spectrum, syllable: Vowel, level: number, before?: Vowel) {
  const begin = onset(spectrum, syllable, level, before)
  return MOUTHS.map(mouth => [...begin, ...vowel(spectrum, syllable, mouth)])
}
