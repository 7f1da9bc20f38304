import { needsPinyin, readsWithPinyin, type Term } from '../../content/books.ts'
import { isPoem } from '../../content/poems.ts'
import { cells, type Line, type Text } from '../../content/texts.ts'
import { examplesOf, taughtBy, type Word } from '../../content/vocabulary.ts'
import { polyphoneLevels } from '../../games/polyphoneLevels.ts'
import { typoLevels } from '../../games/typoLevels.ts'
import { colors, write } from './drawing.ts'
import { writesVerses } from './gaps.ts'
import { chooseQuestions, type Questions, type Wanted } from './questions.ts'
import { type Block, dotted, families, plain, reading, ruled, ruledOnce, section, spelling, ticks, tracing, verses, worksheet } from './worksheet.ts'

/** Both readings of 谁 are right. */
const withPinyin = ({ value, syllables }: Word) => `${value} ${syllables.join(' ')}${value === '谁' ? '/shéi' : ''}`

interface Task { blocks: Block[], answer: string[] }
interface Exercise extends Task { title: string }

const pinyinHint = (book: Term) => readsWithPinyin(book) ? '（难字写拼音）' : ''

/** What children can do with words that they have just learnt: at first they say it, then they write one sentence. */
function composing(book: Term): { task: string, room: Block } {
  if (book.grade_id > 1) return { task: `选两个词，写几句话${pinyinHint(book)}`, room: ruled }
  return book.term > 1 ? { task: `选一个词，写一句话${pinyinHint(book)}`, room: ruledOnce } : { task: '选两个词，说一说', room: [] }
}

const titlesFor = (book: Term, texts: Text[]) => ({
  spell: '看拼音，写一写',
  read: '给加点的字写拼音',
  combine: `从第一题写的字里选几个，各组两个新词${pinyinHint(book)}`,
  recall: `想一想课文，把句子补完整${readsWithPinyin(book) && writesVerses(book) && texts.some(isPoem) ? '（诗里的难字写拼音）' : ''}`,
  compose: `从第一题里${composing(book).task}`,
  composeAlone: `从课文里${composing(book).task}`,
})

type Kind = keyof ReturnType<typeof titlesFor>

const numbered = (items: string[]) => items.map((item, index) => `（${index + 1}）${item}`)

const spell = ({ spelled, isWritten }: Questions): Task =>
  ({ blocks: spelling(spelled, isWritten), answer: [spelled.map(({ value }) => value).join('　')] })

const read = ({ read }: Questions): Task => ({
  blocks: dotted(read.map(({ character, word }) => ({ word, place: word.indexOf(character.value) }))),
  answer: [read.map(({ character }) => withPinyin(character)).join('　')],
})

/** So many stand beside one another. */
const inThrees = (items: string[]) => items.flatMap((_, index) => index % 3 ? [] : [items.slice(index, index + 3).join('　')])

const NEW_WORDS = 2
const FAMILIES = 4

/** Characters like 鸳 stand in one word only. */
const combine = ({ spelled, isWritten }: Questions, { write }: ReturnType<typeof taughtBy>, book: Term): Task => {
  const isAsked = (word: string) => spelled.some(({ value }) => value === word)
  const found = write.filter(({ value }) => isWritten(value))
    .map(character => ({ character, words: examplesOf(character).map(({ value }) => value).filter(word => !isAsked(word)) }))
    .filter(({ words }) => words.length >= NEW_WORDS)
  return {
    // One alone is no choice.
    blocks: found.length > 1 ? [families(Math.min(FAMILIES, found.length), readsWithPinyin(book))] : [],
    answer: ['意思清楚就对，例如：', ...inThrees(found.map(({ character, words }) => `${character.value}：${words.join('、')}`))],
  }
}

const recall = ({ gaps }: Questions): Task => ({
  blocks: numbered(gaps.map(({ asked }) => asked)).map((asked, index) => (gaps[index]!.isVerse ? verses(asked) : plain(asked)).flat()),
  answer: numbered(gaps.map(({ answers }) => answers.join('　'))),
})

const compose = (book: Term): Task => ({ blocks: [composing(book).room], answer: ['说得通顺、用上词语就对。'] })

const PRIMARY_GRADES = 6
const MOST_HUNTS = 3
/** More wouldn't fit on one page, and neither would their explanations. */
const MOST_TYPOS = 15

/** Sentences in which the right one of two characters that look or sound alike is chosen. Each half of the year has its own. */
const choose = (grade: number, term: number): Exercise => {
  const levels = typoLevels.filter(level => level.grade === Math.min(grade, PRIMARY_GRADES))
  const half = Math.ceil(levels.length / 2)
  const ofTerm = levels.filter((level, index) => (level.term ?? (index < half ? 1 : 2)) === Math.min(term, 2))
  const chosen = ofTerm.slice(0, MOST_HUNTS).map(({ article: { detail, typo_chars } }) => {
    const chars = detail.filter(({ type }) => type === 'body').flatMap(({ chars }) => chars)
    return { chars, typos: typo_chars.filter(({ index }) => chars.some(char => char.index === index)) }
  }).filter((_, index, all) => all.slice(0, index + 1).flatMap(({ typos }) => typos).length <= MOST_TYPOS)
  // What stands in the sentences anyway isn't asked.
  const printed = new Set(chosen.flatMap(({ chars, typos }) => chars.filter(({ index }) => !typos.some(typo => typo.index === index)).map(({ text }) => text)))
  const hunts = chosen.map(({ chars, typos }) => ({ chars, typos: typos.filter(({ correct }) => !printed.has(correct)) }))
  const sentences = hunts.map(({ chars, typos }) => chars.map(({ index, text }) => {
    const mistake = typos.find(typo => typo.index === index)
    if (!mistake) return text
    return `（${(index % 2 ? [text, mistake.typo] : [mistake.typo, text]).join('　')}）`
  }).join(''))
  return {
    title: '圈出括号里正确的字',
    blocks: numbered(sentences).flatMap(sentence => plain(sentence)),
    answer: numbered(hunts.map(({ typos }) => typos.map(({ correct }) => correct).join('　')))
      .flatMap((answer, index) => [answer, ...hunts[index]!.typos.map(({ analysis }) => analysis)]),
  }
}

const POLYPHONES = 6

/** Characters with two readings, which get harder from grade to grade. Both terms of a year have their own. */
const distinguish = (grade: number, term: number): Exercise => {
  const ofTerm = polyphoneLevels.filter(({ readings }) => readings.length === 2).filter((_, index) => index % 2 === term - 1)
  const start = Math.round((ofTerm.length - POLYPHONES) * (Math.min(grade, PRIMARY_GRADES) - 1) / (PRIMARY_GRADES - 1))
  const words = ofTerm.slice(start, start + POLYPHONES).flatMap(({ character, readings, words }) =>
    readings.flatMap((reading) => {
      const found = words.find(({ word, pinyin }) => pinyin[word.indexOf(character)] === reading)
      return found ? [{ word: found.word, place: found.word.indexOf(character), reading }] : []
    }))
  return { title: '同一个字，读音不同：给加点的字写拼音', blocks: dotted(words), answer: [words.map(({ word, reading }) => `${word} ${reading}`).join('　')] }
}

/** Grown-ups read the answers. */
const SMALL = 15

/** No page ends with a title. */
const sections = (exercises: Pick<Exercise, 'title' | 'blocks'>[]): Block[] =>
  exercises.flatMap(({ title, blocks: [first = [], ...others] }, index) => [[...section(index + 1, title), ...first], ...others])

const questionPages = (title: string, about: string, exercises: Pick<Exercise, 'title' | 'blocks'>[]) =>
  worksheet({ title, about, fields: ['班级', '姓名', '得分'] }, sections(exercises))

/** The exercises one after the other, and their answers on the last page. */
function practice(title: string, about: string, exercises: Exercise[], answersTitle = title): string[] {
  const asked = exercises.filter(({ blocks }) => blocks.length)
  const answers = asked.map(({ title, answer }) => ({ title, blocks: answer.flatMap(words => plain(words, SMALL)) }))
  return [...questionPages(title, about, asked), ...worksheet({ title: `${answersTitle}\u3000答案`, about }, sections(answers))]
}

interface Paper extends Omit<Wanted, 'frame'> {
  title: string
  about: string
  kinds: Kind[]
  answersTitle?: string
}

/** Exercises on these texts. What the paper says beside its questions isn't asked. */
function ask(texts: Text[], { title, about, book, kinds, answersTitle, ...wanted }: Paper): string[] {
  const titles = titlesFor(book, texts)
  const frame = questionPages(title, about, kinds.map(kind => ({ title: titles[kind], blocks: [] }))).join('').replace(/<[^>]*>/g, '')
  const questions = chooseQuestions(texts, { ...wanted, book, frame })
  const tasks: Record<Kind, () => Task> = {
    spell: () => spell(questions),
    read: () => read(questions),
    combine: () => combine(questions, taughtBy(texts), book),
    recall: () => recall(questions),
    compose: () => compose(book),
    composeAlone: () => compose(book),
  }
  return practice(title, about, kinds.map(kind => ({ title: titles[kind], ...tasks[kind]() })), answersTitle)
}

const OWN_NAMES = ['班级', '姓名', '日期']

export const traceWords = (text: Text, title: string, about: string): string[] => {
  const { write, know } = taughtBy([text])
  return worksheet({ title, about, fields: OWN_NAMES }, [...write, ...know].map(({ value, syllables }) => tracing({ text: value, py: syllables[0]! })))
}

/** The lesson's name may hold what is asked, so only the answers tell it. */
export const spellWords = (text: Text, title: string, about: string, book: Term): string[] =>
  ask([text], { title: title.replace(`《${text.title[0]}》`, ''), about, book, answersTitle: title, kinds: ['spell', 'read', 'combine'], spelled: Infinity, read: Infinity })

export const recallText = (text: Text, title: string, about: string, book: Term): string[] =>
  ask([text], { title, about, book, kinds: ['recall', 'composeAlone'], gaps: Infinity })

export function readText(text: Text, title: string, about: string, book: Term): string[] {
  const isSpelled = needsPinyin(text, book)
  const spelled = (line: Line) => cells(line).map(cell => isSpelled(cell.text) ? cell : { ...cell, py: '' })
  return worksheet({ title, about, fields: OWN_NAMES }, [
    ...reading(spelled(text.title), true),
    ...text.author ? plainAuthor(text) : [],
    ...text.paragraphs.flatMap(line => reading(spelled(line), text.kind !== 'prose')),
    ticks,
  ])
}

const plainAuthor = ({ era, author }: Text): Block[] => [[{ height: 24, gap: 10, draw: write(245, 18, `${era ? `［${era[0]}］` : ''}${author![0]}`, { size: 14, fill: colors.soft, anchor: 'middle' }) }]]

/** All new words of several texts, to look at and to ask about. */
export const wordList = (texts: Text[], title: string, about: string): string[] => worksheet({ title, about }, texts.map((text, index) => {
  const { write, know, phrases } = taughtBy([text])
  return [
    section(index + 1, `《${text.title[0]}》`),
    ...write.length ? plain(`会写：${write.map(withPinyin).join('　')}`) : [],
    ...know.length ? plain(`会认：${know.map(withPinyin).join('　')}`) : [],
    ...phrases.length ? plain(`词语：${phrases.map(({ value }) => value).join('、')}`) : [],
  ].flat()
}))

/** The sentences of more texts fill two pages with the other exercises. */
const MOST_TO_COMBINE = 8

/** A paper on several texts: of a few of them it asks more. Each edition asks something else. */
export const testPaper = (texts: Text[], title: string, about: string, book: Term, editions: number[]): string[] =>
  ask(texts, {
    title, about, book, editions,
    kinds: ['spell', 'read', ...texts.length > MOST_TO_COMBINE ? [] : ['combine' as const], 'recall', 'compose'],
    spelled: 15, read: 9, gaps: texts.length > 4 ? 1 : 3,
  })

/** What pupils of a term often mix up. */
export const trickyPaper = (title: string, about: string, { grade_id, term }: Term): string[] =>
  practice(title, about, [choose(grade_id, term), distinguish(grade_id, term)])
