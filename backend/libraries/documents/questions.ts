import { readJson } from '../../content/json.ts'
import type { Text } from '../../content/texts.ts'
import { examplesOf, taughtBy, type Word } from '../../content/vocabulary.ts'
import { inTurn } from '../../inTurn.ts'

// What a paper asks is chosen together: no character that a pupil has to write is printed anywhere on it, and none
// that is to be read stands there with its pinyin. So a character of the lesson is either written or read.

export const isVerse = ({ kind }: Text) => kind !== 'prose'

/** Begins further on, and ends with what was passed over. */
const from = <T>(list: T[], start: number): T[] => list.length ? [...list.slice(start % list.length), ...list.slice(0, start % list.length)] : []

export interface Gap { asked: string, answers: string[] }

const gap = (words: string) => '_'.repeat(3 * words.length + 2)

type Taught = ReturnType<typeof taughtBy>

function withGap(asked: string, missing: RegExp): Gap {
  return { asked: asked.replace(missing, gap), answers: asked.match(missing) ?? [] }
}

/** Two of four verses are missing: the ways to choose them, the most usual first. */
const WAYS = [[1, 3], [0, 2], [1, 2], [0, 3], [2, 3], [0, 1]]

const VERSE = /[\u4e00-\u9fa5]+/g

/** What beginners can write of a poem: the characters that it has just taught them, unless the paper prints them anyway. */
const charactersToRecall = (text: Text, frame: string) =>
  new RegExp(`[${taughtBy([text]).write.map(({ value }) => value).filter(character => !(frame + text.title[0]).includes(character)).join('')}]+`, 'g')

function versesToRecall({ title, paragraphs }: Text): RegExp {
  const verses = paragraphs.flatMap(([words]) => words.match(VERSE) ?? [])
  // 沙沙沙 is nothing to know by heart, and what stands in the title or comes twice can be copied.
  return new RegExp(verses.filter(verse => new Set(verse).size > 1 && !title[0].includes(verse) && verses.indexOf(verse) === verses.lastIndexOf(verse)).join('|'), 'g')
}

/** A short poem in all ways. In a long one the first four verses and the next four are combined, and so on in turn. */
function versesWithGaps({ paragraphs }: Text, missing: RegExp, ways: number[][]): Gap[] {
  const others = paragraphs.length > 4 ? ways : [[]]
  const all = ways.flatMap(first => others.map((second) => {
    const verses = paragraphs.map(([words], index) =>
      (index % 8 < 4 ? first : second).includes(index % 4) ? withGap(words, missing) : { asked: words, answers: [] })
    return { asked: verses.map(({ asked }) => asked).join(''), answers: verses.flatMap(({ answers }) => answers) }
  }))
  return [...new Map(all.map(gap => [gap.asked, gap])).values()]
}

const SENTENCE = /(?:[^“。！？]|“[^”]*[^。！？”]”)*(?:[。！？]|“[^”]*[。！？]”|：$)/g

const FEWEST_PRINTED = 2
/** A whole speech takes more room than all that is asked of it. */
const MOST_PRINTED = 50

/** “____不____。” could be anything, and where two sentences differ in the missing word alone, both words are right. */
function isClear({ asked }: Gap, story: string): boolean {
  const printed = asked.replace(/[^\u4e00-\u9fa5]/g, '').length
  if (printed < FEWEST_PRINTED || printed > MOST_PRINTED) return false
  const fits = new RegExp(asked.replace(/^“|[。！？”]+$/g, '').replace(/_+/g, '[\u4e00-\u9fa5]{1,4}'), 'g')
  return new Set(story.match(fits)).size === 1
}

/** After “好。”他说，“走吧。” the second half stands alone: 他说：“走吧。” */
const GOES_ON = /^([^“”]+)，“/

/** The sentences in which new words are missing. Neither the title nor a new character beside the gap gives any away. */
function sentencesWithGaps(text: Text): Gap[] {
  const { write, know, phrases } = taughtBy([text])
  const words = phrases.map(({ value }) => value).filter(word => !text.title[0].includes(word))
  const missing = new RegExp(words.join('|'), 'g')
  const paragraphs = text.paragraphs.map(([words]) => words)
  const tellsItself = ({ asked, answers }: Gap) => [...write, ...know].some(({ value }) => asked.includes(value) && answers.join('').includes(value))
  return paragraphs.flatMap(words => words.match(SENTENCE) ?? []).map(sentence => withGap(sentence, missing))
    .filter(gap => gap.answers.length && !tellsItself(gap) && isClear(gap, paragraphs.join('\n')))
    .map(({ asked, answers }) => ({ asked: asked.replace(GOES_ON, '$1：“'), answers }))
}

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

/** All gaps that a text offers, in the same order for all papers. If these ask more than gaps, the best come first. */
function gapsOf(text: Text, { frame, isForBeginners, spelled }: Wanted): Gap[] {
  const versesOf = () => isForBeginners
    ? versesWithGaps(text, charactersToRecall(text, frame), [[0, 1, 2, 3], ...WAYS])
    : versesWithGaps(text, versesToRecall(text), WAYS)
  const gaps = isVerse(text) ? versesOf() : sentencesWithGaps(text)
  if (!spelled) return gaps
  const taught = taughtBy([text])
  return isVerse(text) ? gaps.sort((one, other) => worth(other, taught) - worth(one, taught)) : inOrder(gaps, taught)
}

const MOST_TEXTS = 12

/** A term may have twice as many texts as one can write about in an hour. */
const someOf = (texts: Text[]): Text[] =>
  texts.length > MOST_TEXTS ? Array.from({ length: MOST_TEXTS }, (_, index) => texts[Math.floor(index * texts.length / MOST_TEXTS)]!) : texts

const tellsOf = ({ asked }: Gap, { answers }: Gap) => answers.some(words => asked.includes(words))

/** 山风 sounds like 山峰: with the other character given, both are right. */
const ambiguous = new Set(readJson('ambiguous-words.json') as string[])

/** In the order of their sounds, which tells nobody where they belong. */
const bySound = (one: Word, other: Word) => one.syllables.join(' ').localeCompare(other.syllables.join(' '), 'zh')

export interface Questions {
  gaps: (Gap & { isVerse: boolean })[]
  /** What is missing in stories. Nobody knows these by heart as one knows verses, and other words would suit, too: so the pinyin stands there to choose from. */
  offered: Word[]
  /** Words to write by their pinyin, and which of their characters are written. */
  spelled: Word[]
  isWritten(character: string): boolean
  /** Characters to read, each in a word. */
  read: { character: Word, word: string }[]
}

export interface Wanted {
  /** What the paper says beside its questions. */
  frame: string
  /** In the first grade few characters can be written. */
  isForBeginners?: boolean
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
  const { frame, gaps: mostGaps = 0, spelled: mostSpelled = 0, read: mostRead = 0 } = paper
  const taught = taughtBy(texts)
  const gaps = chooseGaps()

  const printed = new Set([frame, ...gaps.map(({ asked }) => asked)].join(''))
  const wanted = new Set(gaps.flatMap(({ answers }) => answers).join(''))
  const tells = (character: string) => wanted.has(character) && !printed.has(character)
  const offered = taught.phrases.filter(({ value }) => gaps.some(({ answers, isVerse }) => !isVerse && answers.includes(value))).sort(bySound)
  const isMissing = (word: string) => gaps.some(({ answers }) => answers.includes(word))

  const written = new Set<string>()
  const spelled = chooseSpelled()
  const read = chooseRead()
  return { gaps, offered, spelled, isWritten: character => written.has(character), read }

  /** A poem stands there once, and of a story so many sentences with another missing word each. */
  function chooseGaps(): Questions['gaps'] {
    const chosen: Questions['gaps'] = []
    for (const text of mostGaps ? someOf(texts) : []) {
      const told = new Set<string>()
      let room = isVerse(text) ? 1 : mostGaps
      for (const gap of from(gapsOf(text, paper), edition)) {
        if (!room || gap.answers.every(words => told.has(words)) || [gap, ...chosen].some(other => tellsOf(gap, other) || tellsOf(other, gap))) continue
        gap.answers.forEach(words => told.add(words))
        chosen.push({ ...gap, isVerse: isVerse(text) })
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
      const words = wordsWith(character).filter(({ value }) => !ambiguous.has(value) && [...value].every(other => toWrite.has(other) || !tells(other)))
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
    const spelledOut = new Set([...spelled, ...offered].map(({ value }) => value).join(''))
    const chosen = new Map<string, Word>()
    for (const character of mostRead ? [...charactersFor('know', mostRead), ...taught.write] : []) {
      if (chosen.size >= mostRead || spelledOut.has(character.value) || [...chosen.values()].some(({ value }) => value === character.value)) continue
      const word = wordsWith(character).find(({ value }) => ![...chosen.keys()].some(other => value.includes(other) || other.includes(value)) && ![...value].some(tells))
      if (word) chosen.set(word.value, character)
    }
    return [...chosen].map(([word, character]) => ({ word, character }))
  }
}
