import { examplesOf, taughtBy, type Word } from '../../content/vocabulary.ts'
import { cells, type Text } from '../../content/texts.ts'
import { polyphoneLevels } from '../../games/polyphoneLevels.ts'
import { typoLevels } from '../../games/typoLevels.ts'
import { colors, write } from './drawing.ts'
import { type Block, dotted, families, plain, reading, ruled, section, spelling, ticks, together, tracing, worksheet } from './worksheet.ts'

const isVerse = ({ kind }: Text) => kind !== 'prose'

const charactersOf = (words: Word[]) => new Set(words.map(({ value }) => value))
/** Both readings of 谁 are right. */
const withPinyin = ({ value, syllables }: Word) => `${value} ${syllables.join(' ')}${value === '谁' ? '/shéi' : ''}`

/** One of each text before a second one. */
function inTurn<T>(lists: T[][]): T[] {
  const rounds = Math.max(0, ...lists.map(list => list.length))
  return Array.from({ length: rounds }, (_, round) => lists.flatMap(list => list.slice(round, round + 1))).flat()
}

/** A word with this character, as the lesson has it or from everyday life. If possible it tells nothing that is asked elsewhere. */
function wordWith(character: Word, phrases: Word[], asked: Set<string>): Word {
  const reads = ({ value, syllables }: Word) => syllables[value.indexOf(character.value)] === character.syllables[0]
  const words = [...phrases.filter(reads), ...examplesOf(character)]
  return words.find(({ value }) => [...value].every(other => other === character.value || !asked.has(other))) ?? words[0] ?? character
}

interface Exercise { title: string, blocks: Block[], answer: string[] }

const numbered = (items: string[]) => items.map((item, index) => `（${index + 1}）${item}`)

const spell = (texts: Text[], most = Infinity): Exercise => {
  const { write, know, phrases } = taughtBy(texts)
  const toWrite = charactersOf(write)
  const words: Word[] = []
  for (const character of inTurn(texts.map(text => taughtBy([text]).write))) {
    if (words.length < most && !words.some(({ value }) => value.includes(character.value))) words.push(wordWith(character, phrases, charactersOf(know)))
  }
  return { title: '看拼音，写一写', blocks: spelling(words, character => toWrite.has(character)), answer: [words.map(({ value }) => value).join('　')] }
}

const spellDotted = (characters: Word[], phrases: Word[], asked: Set<string>): Exercise => ({
  title: '给加点的字写上拼音',
  blocks: dotted(characters.map((character) => {
    const word = wordWith(character, phrases, asked).value
    return { word, place: word.indexOf(character.value) }
  })),
  answer: [characters.map(withPinyin).join('　')],
})

const name = (texts: Text[], most = Infinity): Exercise => {
  const { write, phrases } = taughtBy(texts)
  return spellDotted(inTurn(texts.map(text => taughtBy([text]).know)).slice(0, most), phrases, charactersOf(write))
}

const MANY_WORDS = 3
const FAMILIES = 4

/** Characters like 鸳 stand in one word only. */
const familiesOf = (characters: Word[]) => characters.map(character => ({ character, words: examplesOf(character) })).filter(({ words }) => words.length >= MANY_WORDS)

const combine = (texts: Text[]): Exercise => {
  const found = familiesOf(taughtBy(texts).write)
  return {
    title: '从第一题写的字里选几个，各组两个词',
    blocks: families(Math.min(FAMILIES, found.length)),
    answer: ['意思清楚就对，例如：', ...found.map(({ character, words }) => `${character.value}：${words.map(({ value }) => value).join('、')}`)],
  }
}

const SENTENCE = /(?:[^“。！？]|“[^”]*[^。！？”]”)*(?:[。！？]|“[^”]*[。！？]”)/g

interface Gap { asked: string, answers: string[] }

const gap = (words: string) => '_'.repeat(2 * words.length + 2)

function withGap(asked: string, missing: RegExp): Gap {
  return { asked: asked.replace(missing, gap), answers: asked.match(missing) ?? [] }
}

/** Every second verse is missing, and in prose the new words. The title gives no word away. */
function withGaps(text: Text): Gap[] {
  const lines = text.paragraphs.map(([words]) => words)
  if (isVerse(text)) {
    const verses = lines.map((words, index) => index % 2 ? withGap(words, /[\u4e00-\u9fa5]+/g) : { asked: words, answers: [] })
    return [{ asked: verses.map(({ asked }) => asked).join(''), answers: verses.flatMap(({ answers }) => answers) }]
  }
  const words = taughtBy([text]).phrases.map(({ value }) => value).filter(word => !text.title[0].includes(word))
  const missing = new RegExp(words.join('|'), 'g')
  const told = new Set<string>()
  return lines.flatMap(words => words.match(SENTENCE) ?? []).map(sentence => withGap(sentence, missing)).filter(({ answers }) => {
    const isNew = answers.some(word => !told.has(word))
    answers.forEach(word => told.add(word))
    return isNew
  })
}

const recall = (texts: Text[], mostEach = Infinity): Exercise => {
  const gaps = texts.flatMap(text => withGaps(text).slice(0, mostEach).map(({ asked, answers }) =>
    ({ answer: answers.join('　'), asked: texts.length > 1 ? `${asked}（《${text.title[0]}》）` : asked })))
  return {
    title: '想一想课文，把句子补完整',
    blocks: numbered(gaps.map(({ asked }) => asked)).map(asked => together(plain(asked))),
    answer: numbered(gaps.map(({ answer }) => answer)),
  }
}

/** Familiar words to write with, none of which is missing in a sentence above. */
function everydayWords(text: Text): string[] {
  const { write, know, phrases } = taughtBy([text])
  const missing = charactersOf(phrases)
  return familiesOf([...write, ...know]).flatMap(({ words }) => words.map(({ value }) => value).find(word => !missing.has(word)) ?? [])
}

const compose = (texts: Text[]): Exercise => {
  const [one, two] = inTurn(texts.map(everydayWords))
  return { title: `写几句话，用上“${one}”${two ? `和“${two}”` : ''}`, blocks: one ? [ruled(4)] : [], answer: ['说得通顺、用上词语就对。'] }
}

const PRIMARY_GRADES = 6
const MOST_HUNTS = 3

/** Sentences in which the right one of two characters that look or sound alike is chosen. */
const choose = (grade: number, term: number): Exercise => {
  const levels = typoLevels.filter(level => level.grade === Math.min(grade, PRIMARY_GRADES))
  const chosen = term === 1 ? levels.slice(0, MOST_HUNTS) : levels.slice(-MOST_HUNTS)
  const sentences = chosen.map(({ article: { detail, typo_chars } }) => detail.filter(({ type }) => type === 'body').flatMap(({ chars }) => chars).map(({ index, text }) => {
    const mistake = typo_chars.find(typo => typo.index === index)
    if (!mistake) return text
    return `（${(index % 2 ? [text, mistake.typo] : [mistake.typo, text]).join('　')}）`
  }).join(''))
  return {
    title: '圈出括号里正确的字',
    blocks: numbered(sentences).flatMap(plain),
    answer: numbered(chosen.map(({ article }) => article.typo_chars.map(({ correct }) => correct).join('　')))
      .flatMap((answer, index) => [answer, ...chosen[index]!.article.typo_chars.map(({ analysis }) => analysis)]),
  }
}

const MOST_POLYPHONES = 8

/** The characters with two readings that these texts have. */
const distinguish = (texts: Text[]): Exercise => {
  const written = texts.flatMap(({ paragraphs }) => paragraphs).map(([words]) => words).join('')
  const words = polyphoneLevels.filter(({ character, readings }) => readings.length === 2 && written.includes(character)).slice(0, MOST_POLYPHONES).flatMap(({ character, readings, words }) =>
    readings.flatMap((reading) => {
      const found = words.find(({ word, pinyin }) => pinyin[word.indexOf(character)] === reading)
      return found ? [{ word: found.word, place: found.word.indexOf(character), reading }] : []
    }))
  return { title: '同一个字，读音不同：给加点的字写上拼音', blocks: dotted(words), answer: [words.map(({ word, reading }) => `${word} ${reading}`).join('　')] }
}

/** The exercises one after the other, and their answers on the last page. */
function practice(title: string, about: string, exercises: Exercise[]): string[] {
  const asked = exercises.filter(({ blocks }) => blocks.length)
  // No page ends with a title.
  const exercise = (index: number, title: string, [first, ...others]: Block[]) => [together([section(index + 1, title), first!]), ...others]
  return [
    ...worksheet({ title, about }, asked.flatMap(({ title, blocks }, index) => exercise(index, title, blocks))),
    ...worksheet({ title: `${title}\u3000答案`, about }, asked.flatMap(({ title, answer }, index) => exercise(index, title, answer.flatMap(plain)))),
  ]
}

export const traceWords = (text: Text, title: string, about: string): string[] => {
  const { write, know } = taughtBy([text])
  return worksheet({ title, about }, [...write, ...know].map(({ value, syllables }) => tracing({ text: value, py: syllables[0]! })))
}

export const spellWords = (text: Text, title: string, about: string): string[] => practice(title, about, [spell([text]), name([text]), combine([text])])

export const recallText = (text: Text, title: string, about: string): string[] => practice(title, about, [recall([text]), compose([text])])

export const readText = (text: Text, title: string, about: string): string[] => worksheet({ title, about }, [
  ...reading(cells(text.title), true),
  ...text.author ? plainAuthor(text) : [],
  ...text.paragraphs.flatMap(line => reading(cells(line), isVerse(text))),
  ticks,
])

const plainAuthor = ({ era, author }: Text): Block[] => [{ height: 34, draw: write(245, 18, `${era ? `［${era[0]}］` : ''}${author![0]}`, { size: 14, fill: colors.soft, anchor: 'middle' }) }]

/** All new words of several texts, to look at and to ask about. */
export const wordList = (texts: Text[], title: string, about: string): string[] => worksheet({ title, about }, texts.flatMap((text, index) => {
  const { write, know, phrases } = taughtBy([text])
  return [
    section(index + 1, `《${text.title[0]}》`),
    ...write.length ? plain(`会写：${write.map(withPinyin).join('　')}`) : [],
    ...plain(`会认：${know.map(withPinyin).join('　')}`),
    ...plain(`词语：${phrases.map(({ value }) => value).join('、')}`),
  ]
}))

/** A paper on several texts: of a few of them it asks more. */
export const testPaper = (texts: Text[], title: string, about: string): string[] =>
  practice(title, about, [spell(texts, 18), name(texts, 12), recall(texts, texts.length > 4 ? 1 : 3), compose(texts)])

/** What pupils of a term often mix up. */
export const trickyPaper = (texts: Text[], title: string, about: string, { grade_id, term }: { grade_id: number, term: number }): string[] =>
  practice(title, about, [choose(grade_id, term), distinguish(texts)])
