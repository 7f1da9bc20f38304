import type { Term } from '../../content/books.ts'
import { isPoem } from '../../content/poems.ts'
import type { Text } from '../../content/texts.ts'
import { examplesOf, taughtBy, type Word } from '../../content/vocabulary.ts'
import { inTurn } from '../../inTurn.ts'
import { ambiguous, from, type Gap, gapsOf } from './gaps.ts'

// What a paper asks is chosen together: no character that a pupil has to write is printed anywhere on it, and none
// that is to be read stands there with its pinyin. So a character of the lesson is either written or read.

type Taught = ReturnType<typeof taughtBy>

/** How much there is to ask if this much is printed: most of all characters to write. */
function worth({ asked, answers }: Gap, { write, know }: Taught): number {
  const printed = (list: Word[]) => list.filter(({ value }) => asked.includes(value)).length
  return 3 * answers.length + 2 * printed(know) - 3 * printed(write)
}

/** The best first, then always the one that prints the fewest further characters that are to be written. */
function inOrder(sentences: Gap[], { write }: Taught): Gap[] {
  const rest = [...sentences]
  const ordered: Gap[] = []
  while (rest.length) {
    const toWrite = write.filter(({ value }) => !ordered.some(({ asked }) => asked.includes(value)))
    const costs = rest.map(({ asked }) => toWrite.filter(({ value }) => asked.includes(value)).length)
    ordered.push(...rest.splice(costs.indexOf(Math.min(...costs)), 1))
  }
  return ordered
}

/** If a paper asks more than gaps, the best come first. */
function bestFirst(gaps: Gap[], text: Text): Gap[] {
  const taught = taughtBy([text])
  return isPoem(text) ? gaps.sort((one, other) => worth(other, taught) - worth(one, taught)) : inOrder(gaps, taught)
}

const MOST_TEXTS = 12

/** A term may have twice as many texts as one can write about in an hour. */
const someOf = (texts: Text[]): Text[] =>
  texts.length > MOST_TEXTS ? Array.from({ length: MOST_TEXTS }, (_, index) => texts[Math.floor(index * texts.length / MOST_TEXTS)]!) : texts

const tellsOf = ({ asked }: Gap, { secrets }: Gap) => secrets.some(words => asked.includes(words))

export interface Questions {
  gaps: Gap[]
  /** Words to write by their pinyin, and which of their characters are written. */
  spelled: Word[]
  isWritten(character: string): boolean
  /** Characters to read, each in a word. */
  read: { character: Word, word: string }[]
}

export interface Wanted {
  book: Term
  /** What the paper says beside its questions. */
  frame: string
  /** Each edition asks something else. A later one is taken only if it has more to write than those before it. */
  editions?: number[]
  /** The most of each kind; without a number there is none. */
  gaps?: number
  spelled?: number
  read?: number
}

const FEWEST_SPELLED = 4

/** Sentences give away characters that could be written. A paper with hardly a word to write prints fewer of them, and then others. */
export function chooseQuestions(texts: Text[], wanted: Wanted): Questions {
  const { editions: [edition = 0, ...others] = [], gaps = 0, spelled = 0 } = wanted
  const questions = choose(texts, edition, wanted)
  if (gaps <= 1 && !others.length || questions.spelled.length >= Math.min(FEWEST_SPELLED, spelled)) return questions
  const next = chooseQuestions(texts, { ...wanted, ...gaps > 1 ? { gaps: gaps - 1 } : { editions: others } })
  return next.spelled.length > questions.spelled.length ? next : questions
}

function choose(texts: Text[], edition: number, paper: Wanted): Questions {
  const { book, frame, gaps: mostGaps = 0, spelled: mostSpelled = 0, read: mostRead = 0 } = paper
  const taught = taughtBy(texts)
  const gaps = chooseGaps()

  const printed = new Set([frame, ...gaps.map(({ asked }) => asked)].join(''))
  const wanted = new Set(gaps.flatMap(({ answers }) => answers).join(''))
  const tells = (character: string) => wanted.has(character) && !printed.has(character)
  const isMissing = (word: string) => gaps.some(({ answers }) => answers.includes(word))

  const written = new Set<string>()
  const spelled = chooseSpelled()
  const read = chooseRead()
  return { gaps, spelled, isWritten: character => written.has(character), read }

  /** A poem stands there once, and of a story so many sentences with another missing word each. */
  function chooseGaps(): Gap[] {
    const chosen: Gap[] = []
    const asked = mostGaps ? someOf(texts) : []
    for (const text of asked) {
      const poems = asked.filter(other => other !== text && isPoem(other)).flatMap(({ paragraphs }) => paragraphs.map(([words]) => words))
      const gaps = gapsOf(text, { book, printed: [frame, ...poems].join(''), isShort: mostGaps === 1 })
      const told = new Set<string>()
      let room = isPoem(text) ? 1 : mostGaps
      for (const gap of from(mostSpelled ? bestFirst(gaps, text) : gaps, edition)) {
        if (!room || gap.answers.every(words => told.has(words)) || [gap, ...chosen].some(other => tellsOf(gap, other) || tellsOf(other, gap))) continue
        gap.answers.forEach(words => told.add(words))
        chosen.push(gap)
        room--
      }
    }
    return chosen
  }

  /** Words with this character, as the lesson has them or from everyday life. Each edition begins with another one. */
  function wordsWith({ value, syllables: [reading] }: Word): Word[] {
    const phrases = taught.phrases.filter(phrase => phrase.syllables[phrase.value.indexOf(value)] === reading)
    const words = new Map([...phrases, ...examplesOf({ value, syllables: [reading!] })].map(word => [word.value, word]))
    return from([...words.values()], edition).filter(({ value }) => !isMissing(value))
  }

  /** The characters of all texts in turn. Where there are too many, each edition takes others. */
  function charactersFor(table: 'write' | 'know', most: number): Word[] {
    const all = inTurn(texts.map(text => taughtBy([text])[table]))
    return most < all.length ? from(all, edition * most) : all
  }

  function chooseSpelled(): Word[] {
    const toWrite = new Set(taught.write.map(({ value }) => value).filter(character => !printed.has(character)))
    const toRead = new Set(taught.know.map(({ value }) => value))
    const chosen: Word[] = []
    for (const character of mostSpelled ? charactersFor('write', mostSpelled) : []) {
      if (chosen.length >= mostSpelled || written.has(character.value) || !toWrite.has(character.value)) continue
      const words = wordsWith(character).filter(({ value }) => !ambiguous.includes(value) && [...value].every(other => toWrite.has(other) || !tells(other)))
      const easy = words.filter(({ value }) => ![...value].some(other => toRead.has(other)))
      // A word of its own for each character, where there is one.
      const word = easy.find(({ value }) => ![...value].some(other => other !== character.value && toWrite.has(other))) ?? easy[0] ?? words[0]
      if (!word) continue
      chosen.push(word)
      for (const character of word.value) if (toWrite.has(character)) written.add(character)
    }
    written.forEach(character => wanted.add(character))
    return chosen
  }

  function chooseRead(): Questions['read'] {
    // These stand there with their pinyin.
    const spelledOut = new Set([...spelled.map(({ value }) => value), ...gaps.flatMap(({ answers, isVerse }) => isVerse ? [] : answers)].join(''))
    const chosen = new Map<string, Word>()
    for (const character of mostRead ? [...charactersFor('know', mostRead), ...taught.write] : []) {
      if (chosen.size >= mostRead || spelledOut.has(character.value) || [...chosen.values()].some(({ value }) => value === character.value)) continue
      const word = wordsWith(character).find(({ value }) => ![...chosen.keys()].some(other => value.includes(other) || other.includes(value)) && ![...value].some(tells))
      if (word) chosen.set(word.value, character)
    }
    return [...chosen].map(([word, character]) => ({ word, character }))
  }
}
