import { wordTables } from '../../content/words.ts'
import { type Cell, cells, isHanzi, type Text } from '../../content/texts.ts'
import { colors, mascot, page, square, write } from './drawing.ts'
import { type Block, brackets, plain, reading, ruled, section, spelling, ticks, tracing, worksheet } from './worksheet.ts'

const isVerse = ({ kind }: Text) => kind !== 'prose'

const charactersOf = (texts: Text[], table: 'level_one' | 'level_two'): Cell[] => wordTables(texts)[table].map(({ value, py }) => ({ text: value, py }))
const phrasesOf = (texts: Text[]): Cell[][] => wordTables(texts).level_three.map(({ words }) => words.map(({ content, pinyin }) => ({ text: content, py: pinyin })))
const wordsOf = (cells: Cell[]) => cells.map(({ text }) => text).join('')

interface Exercise { title: string, blocks: Block[], answer: string }

/** Every second verse is missing, and in prose the new words. */
function withGaps(text: Text): { asked: string, answer: string }[] {
  const lines = text.paragraphs.map(([words]) => words)
  const gap = (words: string) => '_'.repeat(2 * words.length + 2)
  if (isVerse(text)) {
    return [{
      asked: lines.map((words, index) => index % 2 ? words.replace(/[\u4e00-\u9fa5]+/g, gap) : words).join(''),
      answer: lines.filter((_, index) => index % 2).join(''),
    }]
  }
  const phrases = text.words?.phrases ?? []
  const sentences = lines.flatMap(words => words.match(/[^。！？]+[。！？]”?/g) ?? [])
  return phrases.flatMap((phrase) => {
    const sentence = sentences.find(words => words.includes(phrase))
    return sentence ? [{ asked: sentence.replace(phrase, gap), answer: phrase }] : []
  })
}

const spell = (texts: Text[], most = Infinity): Exercise => {
  const words = [...phrasesOf(texts), ...charactersOf(texts, 'level_one').map(cell => [cell])].slice(0, most)
  return { title: '看拼音，写一写', blocks: spelling(words), answer: words.map(wordsOf).join('　') }
}

const name = (texts: Text[], most = Infinity): Exercise => {
  const characters = charactersOf(texts, 'level_two').slice(0, most)
  return { title: '给下面的字写上拼音', blocks: brackets(characters, 1), answer: characters.map(({ text, py }) => `${text} ${py}`).join('　') }
}

const combine = (texts: Text[]): Exercise => {
  const characters = charactersOf(texts, 'level_one').slice(0, 8)
  return { title: '用下面的字组词', blocks: brackets(characters, 2), answer: '每个字组两个词，意思清楚就对。' }
}

const recall = (texts: Text[]): Exercise => {
  const gaps = texts.flatMap(text => withGaps(text).map(gap => ({ ...gap, asked: texts.length > 1 ? `${gap.asked}（《${text.title[0]}》）` : gap.asked })))
  return { title: '想一想课文，把句子补完整', blocks: gaps.flatMap(({ asked }) => plain(asked)), answer: gaps.map(({ answer }) => answer).join('　') }
}

const compose = (texts: Text[]): Exercise => {
  const [one, two] = phrasesOf(texts).map(wordsOf)
  return { title: `写几句话，用上“${one}”${two ? `和“${two}”` : ''}`, blocks: ruled(4), answer: '说得通顺、用上词语就对。' }
}

/** The exercises one after the other, and their answers on the last page. */
function practice(title: string, about: string, exercises: Exercise[]): string[] {
  const asked = exercises.filter(({ blocks }) => blocks.length)
  return [
    ...worksheet({ title, about }, asked.flatMap(({ title, blocks }, index) => [section(index + 1, title), ...blocks])),
    ...worksheet({ title: `${title}\u3000答案`, about }, asked.flatMap(({ title, answer }, index) => [section(index + 1, title), ...plain(answer)])),
  ]
}

export const traceWords = (text: Text, title: string, about: string): string[] =>
  worksheet({ title, about }, [...charactersOf([text], 'level_one'), ...charactersOf([text], 'level_two')].map(tracing))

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
export const wordList = (texts: Text[], title: string, about: string): string[] => worksheet({ title, about }, texts.flatMap((text, index) => [
  section(index + 1, `《${text.title[0]}》`),
  ...plain(`会写：${charactersOf([text], 'level_one').map(({ text, py }) => `${text} ${py}`).join('　')}`),
  ...plain(`会认：${charactersOf([text], 'level_two').map(({ text, py }) => `${text} ${py}`).join('　')}`),
  ...plain(`词语：${phrasesOf([text]).map(wordsOf).join('、')}`),
]))

/** A paper on several texts. */
export const testPaper = (texts: Text[], title: string, about: string): string[] =>
  practice(title, about, [spell(texts, 18), name(texts, 12), recall(texts), compose(texts)])

const [WIDE, HIGH] = [960, 540]
const CELL = 62

const slide = (content: string) => page(WIDE, HIGH, `<rect x="24" y="24" width="${WIDE - 48}" height="${HIGH - 48}" rx="28" fill="#ffffff"/>${content}`, colors.pale)

function verses(lines: Cell[][]): string {
  const top = (HIGH - lines.length * 104) / 2
  return lines.map((cells, row) => {
    const left = (WIDE - cells.length * CELL) / 2
    return cells.map(({ text, py }, index) => write(left + (index + 0.5) * CELL, top + row * 104 + 30, py, { size: 21, fill: colors.green, anchor: 'middle' })
      + write(left + (index + 0.5) * CELL, top + row * 104 + 82, text, { size: 46, anchor: 'middle' })).join('')
  }).join('')
}

/** Not more than fits on a slide; marks stay with the words before them. */
function slideLines(text: Text): Cell[][] {
  const parts = text.paragraphs.flatMap(([words, pinyin]) => {
    const syllables = pinyin.split(' ')
    return (words.match(/[^，。！？；：]+[，。！？；：”]*/g) ?? []).map((part) => {
      const count = [...part].filter(isHanzi).length
      return cells([part, syllables.splice(0, count).join(' ')])
    })
  })
  return parts.flatMap(part => part.length > 13 ? [part.slice(0, 12), part.slice(12)] : [part])
}

const inGroups = <T>(items: T[], size: number) => Array.from({ length: Math.ceil(items.length / size) }, (_, index) => items.slice(index * size, (index + 1) * size))

function characterCards(characters: Cell[]): string {
  const left = (WIDE - characters.length * 196 + 36) / 2
  return write(WIDE / 2, 110, '我会写', { size: 34, fill: colors.green, anchor: 'middle' }) + characters.map(({ text, py }, index) => {
    const x = left + index * 196
    return write(x + 80, 204, py, { size: 32, anchor: 'middle' }) + square(x, 226, 160) + write(x + 80, 226 + 132, text, { size: 134, anchor: 'middle' })
  }).join('')
}

export const lessonSlides = (text: Text, about: string): string[] => [
  slide(write(96, 236, text.title[0], { size: Math.min(84, 560 / text.title[0].length) })
    + write(98, 300, text.author ? `${text.era?.[0] ?? ''}\u3000${text.author[0]}`.trim() : '课文', { size: 30, fill: colors.soft })
    + write(98, 440, about, { size: 22, fill: colors.soft }) + mascot('reading', 620, 130, 280)),
  ...inGroups(slideLines(text), 4).slice(0, 8).map(lines => slide(verses(lines))),
  ...inGroups(charactersOf([text], 'level_one'), 4).map(characters => slide(characterCards(characters))),
  slide(write(96, 240, '读一读，写一写', { size: 60 }) + write(98, 300, '把课文读给家人听。', { size: 30, fill: colors.soft }) + mascot('cheering', 620, 130, 280)),
]

/** What the messaging app shows of a shared page. */
export const shareCard = page(500, 400, `${write(40, 110, '精品学习资料', { size: 46 })}${write(42, 158, '练习、课件、音频，免费下载', { size: 24, fill: colors.soft })}
  <g transform="rotate(-5 120 290)"><rect x="50" y="205" width="170" height="230" rx="10" fill="#ffffff"/>${[0, 1, 2].map(row => square(66, 224 + row * 50, 40) + square(110, 224 + row * 50, 40) + square(154, 224 + row * 50, 40)).join('')}</g>${
  mascot('reading', 260, 175, 215)}`, colors.pale)
