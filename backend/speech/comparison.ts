import { align } from './alignment.ts'
import { decoysOf, keyOf, othersThan, textbookSounds } from './decoys.ts'
import { likeness, normalise, normOf, normsOf } from './likeness.ts'
import { CLEARLY_ANOTHER, DIFFERENT_VOWELS, ENOUGH_TO_KNOW_A_VOICE, ENOUGH_VARIETY, SECOND_CHANCE } from './limits.ts'
import { type Sound, soundOf } from './sounds.ts'
import type { Syllable } from './syllables.ts'

/** As it is spoken: of two third tones in a row the first one rises. */
const spoken = (sounds: Sound[]): Sound[] =>
  sounds.map((sound, i) => sound.tone === 3 && sounds[i + 1]?.tone === 3 ? { ...sound, tone: 2 } : sound)

const norms = normsOf(textbookSounds.flatMap(spoken).map(soundOf))
export const normalSound = (sound: Sound) => normalise(soundOf(sound), norms)

/** How much its syllables differ, against the textbooks: a tongue twister sounds much the same in any order. */
const varietyOf = (text: Sound[]) =>
  normsOf(text.map(normalSound)).reduce((sum, [, spread]) => sum + spread ** 2, 0) / norms.length

/** The reading as a grown-up's and as a child's. */
function hearings(syllables: Syllable[], withTones: boolean) {
  const unknown = { height: NaN, slope: NaN }
  return syllables[0].articulation.map((_, mouth) => syllables.map(({ melody, articulation }) => {
    const { height, slope } = withTones && melody || unknown
    return [height, slope, ...articulation[mouth]]
  }))
}

/** How much the vowels differ from one another, in decibels. */
function vowelSpread(syllables: Syllable[]) {
  const [, , ...vowels] = syllables[0].articulation[0].map((_, quality) => normOf(syllables.map(({ articulation }) => articulation[0][quality])))
  return vowels.reduce((sum, [, spread]) => sum + spread, 0) / vowels.length
}

interface Comparison {
  /** For each expected item the syllable in which it was heard, if it was. */
  found: (Syllable | undefined)[]
  /** How far the reading stands out there from how it fits other texts, where that can be told. */
  certainty?: number
}

/** Nothing but order and loudness: for single words, and where one syllable sounds like the next. */
function compareInOrder(text: Sound[], syllables: Syllable[]): Comparison {
  const alignment = align(syllables.map(({ level }) => ({ level, kinds: [2 + level / 20] })), text.map(() => 0))
  return { found: pick(syllables, alignment.trace()) }
}

const pick = (syllables: Syllable[], places: (number | undefined)[]) => places.map(at => at === undefined ? undefined : syllables[at])

/** Lays a reading over its text and over others. */
export function compare(text: Sound[], syllables: Syllable[]): Comparison {
  if (syllables.length < ENOUGH_TO_KNOW_A_VOICE || varietyOf(text) < ENOUGH_VARIETY) return compareInOrder(text, syllables)

  const others = othersThan(text)
  const decoys = decoysOf(text, others)
  const rivals = others.map(other => other.slice(0, text.length))
  const texts = [text, ...decoys, ...rivals].map(spoken)
  const kinds = new Map(texts.flat().map(sound => [keyOf(sound), sound]))
  const places = new Map([...kinds.keys()].map((key, place) => [key, place]))
  const coded = texts.map(sounds => sounds.map(sound => places.get(keyOf(sound))!))
  const expected = [...kinds.values()].map(normalSound)

  function listen(withTones: boolean) {
    const heard = hearings(syllables, withTones).map((rows) => {
      const norms = normsOf(rows)
      const fits = rows.map((row, i) => {
        const heard = normalise(row, norms)
        return { level: syllables[i].level, kinds: expected.map(sound => likeness(heard, sound)) }
      })
      return { alignment: align(fits, coded[0]), totals: coded.map(text => align(fits, text).total) }
    })
    const { alignment } = heard.reduce((best, next) => next.alignment.total > best.alignment.total ? next : best)
    const totals = coded.map((_, i) => Math.max(...heard.map(({ totals }) => totals[i])))
    const [mean, spread] = normOf(totals.slice(1, 1 + decoys.length))
    const [own, rival] = [totals[0], Math.max(...totals.slice(1 + decoys.length))].map(total => (total - mean) / spread)
    return { alignment, certainty: rival - own > CLEARLY_ANOTHER ? 0 : own }
  }

  const toned = listen(true)
  const toneless = listen(false)
  const isToneless = toneless.certainty - SECOND_CHANCE > toned.certainty
  const certainty = isToneless ? toneless.certainty - SECOND_CHANCE : toned.certainty
  return {
    found: pick(syllables, (isToneless ? toneless : toned).alignment.trace()),
    certainty: vowelSpread(syllables) < DIFFERENT_VOWELS ? 0 : certainty,
  }
}
