import { align, type Fit, fitOf } from './alignment.ts'
import { decoysOf, keyOf, othersThan, textbookSounds } from './decoys.ts'
import type { Moment } from './ear.ts'
import { likeness, normalise, normOf, normsOf } from './likeness.ts'
import { BY_EAR, CLEARLY_ANOTHER, DIFFERENT_VOWELS, ENOUGH_TO_HALVE, ENOUGH_TO_KNOW_A_VOICE, ENOUGH_VARIETY, LONGEST_WORD, ownText, SECOND_CHANCE, SEVERAL_FINALS, SLIDING, WRONG_HALF } from './limits.ts'
import { median } from './melody.ts'
import { likenessByEar } from './recognition.ts'
import { type Sound, soundOf } from './sounds.ts'
import type { Syllable } from './syllables.ts'

/** As it is spoken: of two third tones in a row the first one rises. */
const spoken = (sounds: Sound[]): Sound[] =>
  sounds.map((sound, i) => sound.tone === 3 && sounds[i + 1]?.tone === 3 ? { ...sound, tone: 2 } : sound)

const textbookNorms = normsOf(textbookSounds.flatMap(spoken).map(soundOf))
const normalSound = (sound: Sound) => normalise(soundOf(sound), textbookNorms)

/** How much its syllables differ, against the textbooks: a tongue twister sounds much the same in any order. */
const varietyOf = (text: Sound[]) =>
  normsOf(text.map(normalSound)).reduce((sum, [, spread]) => sum + spread ** 2, 0) / textbookNorms.length

/** How well each sound fits each syllable by pitch and vowels, once as a grown-up's and once as a child's. */
function likenessByVoice(syllables: Syllable[], sounds: Sound[], withTones: boolean) {
  const unknown = { height: NaN, slope: NaN }
  const expected = sounds.map(normalSound)
  return syllables[0].articulation.map((_, mouth) => {
    const rows = syllables.map(({ melody, articulation }) => {
      const { height, slope } = withTones && melody || unknown
      return [height, slope, ...articulation[mouth]]
    })
    const norms = normsOf(rows)
    return rows.map(row => normalise(row, norms)).map(heard => expected.map(sound => likeness(heard, sound)))
  })
}

/** How much the vowels differ from one another, in decibels. */
function vowelSpread(syllables: Syllable[]) {
  const [, , ...vowels] = syllables[0].articulation[0].map((_, quality) => normOf(syllables.map(({ articulation }) => articulation[0][quality])))
  return vowels.reduce((sum, [, spread]) => sum + spread, 0) / vowels.length
}

export interface Comparison {
  /** For each expected item the syllable in which it was heard, if it was. */
  found: (Syllable | undefined)[]
  /** How far the reading stands out there from how it fits other texts, where that can be told. */
  certainty?: number
}

/** Nothing but order and loudness: for single words, and where one syllable sounds like the next. */
function compareInOrder(text: Sound[], syllables: Syllable[]): Comparison {
  return { found: pick(syllables, align(syllables.map(({ level }) => ({ level, kinds: [2 + level / 20] })), text.map(() => 0))) }
}

const pick = (syllables: Syllable[], places: (number | undefined)[]) => places.map(at => at === undefined ? undefined : syllables[at])

/** A voice always slides a little, and its vowels change with the text's. A beep does neither, and who says "la la la" has one vowel. */
function isTalk(text: Sound[], syllables: Syllable[]) {
  const slides = syllables.flatMap(({ melody }) => melody ? Math.abs(melody.slope) : [])
  if (slides.length && median(slides) < SLIDING) return false
  return new Set(text.map(({ final }) => final)).size < SEVERAL_FINALS || vowelSpread(syllables) >= DIFFERENT_VOWELS
}

/** What was heard, once for each kind of mouth, and texts as the numbers of their sounds: the own one, decoys, and others that somebody may have read. */
interface Trial { heard: Fit[][], own: number[], decoys: number[][], rivals: number[][] }

/** How far the own text stands out from the others, and whether one of them was read. */
function weigh({ heard, own, decoys, rivals }: Trial) {
  const best = (text: number[]) => Math.max(...heard.map(fits => fitOf(fits, text)))
  const [mean, spread] = normOf(decoys.map(best))
  const isAnother = (Math.max(...rivals.map(best)) - best(own)) / spread > CLEARLY_ANOTHER
  return { isAnother, certainty: isAnother ? 0 : (best(own) - mean) / spread }
}

/** Where the own text was heard, by the mouth that fits it better. */
function placesIn({ heard, own }: Trial) {
  const [first, second = first] = heard
  return align(fitOf(second, own) > fitOf(first, own) ? second : first, own)
}

/** The places without those of a half that was replaced by something else. How well the other half fits tells how clearly this voice can be understood; the ear knows each half as it knows a text of that length. */
function withoutWrongHalf({ heard, own, decoys, rivals }: Trial, found: (number | undefined)[], isByEar: boolean) {
  if (own.length < ENOUGH_TO_HALVE) return found
  const middle = own.length >> 1
  const halves = [0, middle].map((begin) => {
    const half = <T>(all: T[]) => all.slice(begin, begin ? undefined : middle)
    const places = half(found)
    const known = places.filter(place => place !== undefined)
    const piece = heard.map(fits => fits.slice(known[0], known.at(-1)! + 1))
    const otherHalf = begin ? own.slice(0, middle) : own.slice(middle)
    const { certainty, isAnother } = weigh({ heard: piece, own: half(own), decoys: decoys.map(half), rivals: [...rivals.map(half), otherHalf] })
    return { places, certainty, isAnother }
  })
  return halves.flatMap(({ places, certainty, isAnother }, i) => {
    const isUnlike = isByEar ? certainty < BY_EAR + ownText(places.length) : places.includes(undefined) && certainty < WRONG_HALF * halves[1 - i]!.certainty
    return isAnother || isUnlike ? places.map(() => undefined) : places
  })
}

function compareWithOthers(text: Sound[], syllables: Syllable[], moments?: Moment[]): Comparison {
  const others = othersThan(text)
  // Hundreds of texts share some hundred sounds, so each sound is compared once and has a number in all of them.
  const sounds: Sound[] = []
  const numbers = new Map<string, number>()
  const numbered = (text: Sound[]) => spoken(text).map((sound) => {
    const key = keyOf(sound)
    if (!numbers.has(key)) numbers.set(key, sounds.push(sound) - 1)
    return numbers.get(key)!
  })
  const texts = { own: numbered(text), decoys: decoysOf(text, others).map(numbered), rivals: others.map(other => numbered(other.slice(0, text.length))) }

  /** `handicap`: by how much more the text has to stand out if it's heard in that way. */
  function lay(handicap: number, fits: number[][][]) {
    const heard = fits.map(rows => rows.map((kinds, i) => ({ level: syllables[i].level, kinds })))
    const trial = { heard, ...texts }
    return { trial, certainty: weigh(trial).certainty - handicap }
  }

  const ways = moments
    ? [lay(BY_EAR, [likenessByEar(moments, syllables, sounds)])]
    : [lay(0, likenessByVoice(syllables, sounds, true)), lay(SECOND_CHANCE, likenessByVoice(syllables, sounds, false))]
  const { trial, certainty } = ways.reduce((best, next) => next.certainty > best.certainty ? next : best)
  return { found: pick(syllables, withoutWrongHalf(trial, placesIn(trial), !!moments)), certainty }
}

/** Lays a reading over its text and over others: by pitch and vowels or, where its moments are given, by what the ear heard in them. */
export function compare(text: Sound[], syllables: Syllable[], moments?: Moment[]): Comparison {
  if (text.length <= LONGEST_WORD || syllables.length < ENOUGH_TO_KNOW_A_VOICE) return compareInOrder(text, syllables)
  const comparison = varietyOf(text) < ENOUGH_VARIETY ? compareInOrder(text, syllables) : compareWithOthers(text, syllables, moments)
  return isTalk(text, syllables) ? comparison : { ...comparison, certainty: 0 }
}
