import { readsWithPinyin, type Term } from '../../content/books.ts'
import { readJson } from '../../content/json.ts'
import { isPoem } from '../../content/poems.ts'
import { type Cell, cells, type Line, type Text } from '../../content/texts.ts'
import { taughtBy } from '../../content/vocabulary.ts'

// What is left out of texts, for pupils to write it there. Poems are known by heart. In a story or a rhyme other words would
// make sense, too, so each gap says how its word sounds. First and second graders write single characters, which nothing else
// on the paper prints.

export interface Gap {
  asked: string
  answers: string[]
  /** What may stand nowhere else on the setting. */
  secrets: string[]
  isVerse: boolean
}

/** Begins further on, and ends with what was passed over. */
export const from = <T>(list: T[], start: number): T[] => list.length ? [...list.slice(start % list.length), ...list.slice(0, start % list.length)] : []

/** Where there are no words, an empty pattern would find one everywhere. */
const anyOf = (words: string[]) => new RegExp(words.join('|') || '(?!)', 'g')

function withGap(line: Cell[], missing: RegExp, isVerse: boolean): Gap {
  const words = line.map(({ text }) => text).join('')
  const soundOf = (missing: string, place: number) => `（${line.slice(place, place + missing.length).map(({ py }) => py).join(' ')}）`
  const answers = words.match(missing) ?? []
  return {
    asked: words.replace(missing, (missing, place: number) => '_'.repeat(3 * missing.length + 2) + (isVerse ? '' : soundOf(missing, place))),
    answers,
    secrets: answers,
    isVerse,
  }
}

/** First graders know more verses by heart than they can write. */
export const writesVerses = ({ grade_id }: Term) => grade_id > 1

/** Which verses of four are missing: the ways to choose them, the most usual first. */
const TWO_OF_FOUR = [[1, 3], [0, 2], [1, 2], [0, 3], [2, 3], [0, 1]]
const ONE_OF_FOUR = [[1], [3], [2], [0]]

const VERSE = /[\u4e00-\u9fa5]+/g

function versesToRecall({ title, paragraphs }: Text): RegExp {
  const verses = paragraphs.flatMap(([words]) => words.match(VERSE) ?? [])
  // 沙沙沙 is nothing to know by heart, and what stands in the title or comes twice can be copied.
  return anyOf(verses.filter(verse => new Set(verse).size > 1 && !title[0].includes(verse) && verses.indexOf(verse) === verses.lastIndexOf(verse)))
}

/** A short poem in all ways. In a long one the first four verses and the next four are combined, and so on in turn. */
function versesWithGaps(text: Text, ways: number[][]): Gap[] {
  const missing = versesToRecall(text)
  const others = text.paragraphs.length > 4 ? ways : [[]]
  const all = ways.flatMap(first => others.map((second): Gap => {
    const verses = text.paragraphs.map((line, index) => withGap(cells(line), (index % 8 < 4 ? first : second).includes(index % 4) ? missing : anyOf([]), true))
    const answers = verses.flatMap(({ answers }) => answers)
    return { asked: verses.map(({ asked }) => asked).join(''), answers, secrets: answers, isVerse: true }
  }))
  return [...new Map(all.map(gap => [gap.asked, gap])).values()]
}

const SENTENCE = /(?:[^“。！？]|“[^”]*[^。！？”]”)*(?:[。！？]|“[^”]*[。！？]”|：$)/g

const FEWEST_PRINTED = 2
/** A whole speech takes more room than all that is asked of it. */
const MOST_PRINTED = 50

/** After “好。”他说，“走吧。” the second half stands alone: 他说：“走吧。” */
const GOES_ON = /^([^“”]+)，“/

/** A sentence of a rhyme runs over several of its lines. */
const linesOf = ({ kind, paragraphs }: Text): Line[] =>
  kind === 'rhyme' ? [[paragraphs.map(([words]) => words).join(''), paragraphs.map(([, pinyin]) => pinyin).join(' ')]] : paragraphs

/** The sentences in which something is missing. */
function sentencesWithGaps(text: Text, missing: RegExp): Gap[] {
  const sentences = linesOf(text).flatMap(line => [...line[0].matchAll(SENTENCE)].map(({ 0: words, index }) => cells(line).slice(index, index + words.length)))
  return sentences.map(line => withGap(line, missing, false))
    .filter(({ asked, answers }) => {
      const printed = asked.replace(/[^\u4e00-\u9fa5]/g, '').length
      return answers.length && printed >= FEWEST_PRINTED && printed <= MOST_PRINTED
    })
    .map(gap => ({ ...gap, asked: gap.asked.replace(GOES_ON, '$1：“') }))
}

/** In a sentence the sense tells words that sound alike, but these mean the same in both spellings: 振动, 月蚀, 作客, 脚指, 脚色. */
const SPELLED_TWICE = ['震动', '月食', '做客', '脚趾', '角色']

/** Sentences without new words. Neither the title nor a new character beside the gap gives any away. */
function wordsInSentences(text: Text): Gap[] {
  const { write, know, phrases } = taughtBy([text])
  const words = phrases.map(({ value }) => value).filter(word => !text.title[0].includes(word) && !SPELLED_TWICE.includes(word))
  const tellsItself = ({ asked, answers }: Gap) => [...write, ...know].some(({ value }) => asked.includes(value) && answers.join('').includes(value))
  return sentencesWithGaps(text, anyOf(words)).filter(gap => !tellsItself(gap))
}

/** Whoever only hears them could write something else that makes sense: 山风 for 山峰, or a name in another way. */
export const ambiguous = readJson('ambiguous-words.json') as string[]

/** What beginners can write: the characters that a text has just taught them. */
function charactersToWrite(text: Text, printed: string): string[] {
  const unclear = isPoem(text) ? [] : ambiguous.filter(word => text.paragraphs.some(([words]) => words.includes(word)))
  return taughtBy([text]).write.map(({ value }) => value).filter(character => ![printed, ...unclear].join('').includes(character))
}

const rowOf = (characters: string[]) => `[${characters.join('')}]+`

const charactersInPoem = ({ paragraphs }: Text, characters: string[]): Gap[] =>
  [withGap(paragraphs.flatMap(cells), anyOf([rowOf(characters)]), true)].filter(({ answers }) => answers.length)

/** 手机会叫 has no 机会: only the lesson's words share a gap, and characters like those of 妈妈. */
function charactersInStory(text: Text, characters: string[]): Gap[] {
  const isWritten = new RegExp(`^${rowOf(characters)}$`)
  const words = taughtBy([text]).phrases.map(({ value }) => value).filter(word => isWritten.test(word))
  return sentencesWithGaps(text, anyOf([...words, ...characters.map(character => `${character}+`)]))
}

/** The paper on which the text stands. */
export interface Setting {
  book: Term
  /** What it prints beside this text. */
  printed: string
  /** It is about many texts, and asks little about each. */
  isShort: boolean
}

const FEW_CHARACTERS = 2

function charactersInText(text: Text, { printed, isShort }: Setting): Gap[] {
  const all = charactersToWrite(text, printed)
  const choices = isShort ? all.map((_, start) => from(all, start).slice(0, FEW_CHARACTERS)) : [all]
  return choices.flatMap(characters => isPoem(text) ? charactersInPoem(text, characters) : charactersInStory(text, characters))
    .map(gap => ({ ...gap, secrets: [...gap.answers.join('')] }))
}

/** All gaps that a text offers, in the same order for all papers. */
export function gapsOf(text: Text, setting: Setting): Gap[] {
  const isForBeginners = readsWithPinyin(setting.book)
  if (isPoem(text) && writesVerses(setting.book)) return versesWithGaps(text, isForBeginners && setting.isShort ? ONE_OF_FOUR : TWO_OF_FOUR)
  return isForBeginners ? charactersInText(text, setting) : wordsInSentences(text)
}
