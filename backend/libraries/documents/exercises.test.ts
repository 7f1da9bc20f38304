// @vitest-environment node
import { readFileSync } from 'node:fs'
import { inflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { textbooks } from '../../content/books.ts'
import { poemsIn } from '../../content/poems.ts'
import { type Text, textNamed, texts } from '../../content/texts.ts'
import { breakLines } from '../lines.ts'
import { page } from './drawing.ts'
import { readText, recallText, spellWords, testPaper, trickyPaper } from './exercises.ts'
import { pdf } from './pdf.ts'
import { chapter, chaptersOf, zone } from './shelf.ts'

/**
 * Takes the content of each SVG text element in drawing order. Empty ones stay in the list as '',
 * and escaped marks stay escaped.
 */
const wordsOn = (pages: string[]) => pages.flatMap(page => [...page.matchAll(/<text[^>]*>([^<]*)</g)].map(([, words]) => words!))

const second = { grade_id: 2, term: 1 }

/** What is asked, and what the answers say. */
function sheetOf(draw: typeof recallText, text: Text, book = second) {
  const pages = draw(text, `《${text.title[0]}》`, '', book)
  // Only the title of the answer pages has this wide space before 答案. The sheet must have such a
  // page: with -1 both slices would cut before the last page instead.
  const answers = pages.findIndex(page => page.includes('\u3000答案'))
  return { asked: wordsOn(pages.slice(0, answers)), answers: wordsOn(pages.slice(answers)) }
}

const lessons = texts.filter(({ words }) => words)

test.each(lessons.filter(({ kind }) => kind === 'prose'))('nothing on the sheet of $name tells the missing words', (text) => {
  const { asked, answers } = sheetOf(recallText, text)
  const missing = answers.flatMap(line => /^（\d+）(.+)/.exec(line)?.[1]!.split('\u3000') ?? [])
  // An empty list would pass the next check without testing anything.
  expect(missing.length).toBeGreaterThan(0)
  // The lines are joined without a space, so a word that is broken over two lines is found as
  // well.
  expect(missing.filter(word => asked.join('').includes(word) || text.title[0].includes(word))).toEqual([])
})

test.each([
  ['jiao-xing-qing-wa', '冬', 'the name 冬冬 could as well be 东东'],
  ['ni-de-ya-ne', '他', '她 sounds the same'],
  ['xiang-you-zhuan', '再', '再见 is all that is said'],
])('%s: %s isn\'t asked, as %s', (name, word) => {
  const missing = sheetOf(recallText, textNamed(name)).answers.filter(line => /^（\d+）/.test(line))
  expect(missing).not.toHaveLength(0)
  expect(missing.join('')).not.toContain(word)
})

/** The lines below the title of an exercise, on all its pages. */
function linesOf(pages: string[], title: string): string[] {
  // Empty texts and the lines with the name or the page number would otherwise get between the
  // lines of an exercise that runs over two pages.
  const lines = wordsOn(pages).filter(line => line && !/^Voxbell|第 \d+ 页/.test(line))
  const start = lines.findIndex(line => line.startsWith(title))
  const rest = lines.slice(start + 1)
  // A single digit on its own is the number of the next exercise, so the lines end there. The last
  // exercise has none after it and runs to the end.
  const end = rest.findIndex(line => /^\d$/.test(line))
  return start < 0 ? [] : rest.slice(0, end < 0 ? undefined : end)
}

/** Every sheet with exercises, and its answers. */
const papers = textbooks.flatMap(book => [...chaptersOf(book).flatMap(({ children }) => children.flatMap(({ id }) => chapter(id)!.documents)), ...[8, 9].flatMap(id => zone(id, book.grade_id, book.term))]
  .filter(({ file_type }) => file_type === 'pdf').flatMap((document) => {
    const { pages } = document.previews()[0]!
    const first = pages.findIndex(page => page.includes('\u3000答案'))
    // Documents without answer pages have nothing to compare and are left out.
    return first < 0 ? [] : [{ name: `${book.book_name} ${document.title}`, book, id: document.id, asked: pages.slice(0, first), answers: pages.slice(first) }]
  }))

/**
 * linesOf looks for a title that starts with these words, so RECALL also finds the longer title
 * that adds （诗里的难字写拼音）.
 */
const RECALL = '想一想课文，把句子补完整'
const SPELL = '看拼音，写一写'
const POLYPHONES = '同一个字，读音不同：给加点的字写拼音'

/**
 * Joining with the wide space keeps the last word of one line apart from the first of the next. No
 * lines at all give one empty string, not an empty list.
 */
const wordsIn = (lines: string[]) => lines.join('\u3000').split('\u3000')

/**
 * （1）甲。（2）乙。 becomes 甲。 and 乙。 The piece before the first number is dropped.
 */
const questionsIn = (lines: string[]) => lines.join('').split(/（\d+）/).slice(1)

test('a list of words leaves out what a lesson has none of', () => {
  const lists = textbooks.flatMap(book => zone(9, book.grade_id, book.term)).filter(({ title }) => title.includes('知识清单'))
  expect(lists.length).toBeGreaterThan(10)
  // A line that ends with the colon would be a label such as 会认： with no words after it.
  for (const list of lists) expect(wordsOn(list.previews()[0]!.pages).filter(line => /：$/.test(line))).toEqual([])
})

// withGap draws three strokes for each missing character and two more: eight for shū bāo, five for
// zhǐ.
test.each([
  [2, 'feng-zheng-de-wei-ba', '小海翻了翻________（shū bāo），翻出一张听写_____（zhǐ）。'],
  [3, 'feng-zheng-de-wei-ba', '________（gē ge）用竹条和白纸做了一只风筝。'],
  // Nobody was told to learn the rhyme by heart.
  [2, 'ye-wan-de-sheng-yin', '_____（tài）阳_____（xià）_____（shān）了，虫子唱歌了，唧唧唧，唧唧唧。'],
])('in grade %i a gap in %s says how its word sounds', (grade_id, name, sentence) => {
  expect(linesOf(recallText(textNamed(name), '', '', { grade_id, term: 1 }), RECALL).join('')).toContain(sentence)
})

test('a gap and its sound stay on one line', () => {
  // A line that opens with a bracket and a Latin letter is a sound torn from its gap. Numbers such
  // as （1） don't match, as digits aren't Latin letters.
  for (const { name, asked } of papers) expect(wordsOn(asked).filter(line => /^（\p{Script=Latin}/u.test(line)), name).toEqual([])
})

test('what somebody goes on to say is printed as a sentence of its own', () => {
  // A sentence that starts with 他说，“ gets a colon in place of its comma, by GOES_ON in gaps.ts.
  expect(sheetOf(recallText, textNamed('liang-ge-jie')).asked.join('')).toContain('他说：“我挺好的。')
})

test('what a pupil has to write stands nowhere on the sheet', () => {
  expect(papers.length).toBeGreaterThan(200)
  for (const { name, asked, answers } of papers) {
    const printed = wordsOn(asked).join(' ')
    // This font size marks what stands in the writing squares: '' where the pupil writes, a
    // character where it is given.
    const squares = asked.flatMap(page => [...page.matchAll(/font-size="33.6"[^>]*>([^<]*)</g)].map(([, given]) => given!))
    const spelled = wordsIn(linesOf(answers, SPELL)).join('')
    // With one square for each character of the answers, the same index means the same place in
    // both. The next check relies on that.
    expect(spelled, name).toHaveLength(squares.length)
    // Reports a character whose square is filled with another one, or whose square is empty while
    // the character is printed somewhere among the questions.
    expect([...spelled].filter((character, place) => squares[place] !== character && (squares[place] || printed.includes(character))), name).toEqual([])
    const missing = wordsIn(linesOf(answers, RECALL)).map(words => words.replace(/^（\d+）/, ''))
    // Single characters are passed over here. The next test looks at them for the first two
    // grades.
    expect(missing.filter(words => words.length > 1 && printed.includes(words)), name).toEqual([])
    // Each answer is a character followed by its reading, so the first letter is the character
    // that was asked.
    const read = wordsIn(linesOf(answers, '给加点的字写拼音')).map(line => line[0]!)
    // Characters given in the squares belong to words whose pinyin is printed, which would tell
    // their reading.
    expect(read.filter(character => squares.includes(character)), name).toEqual([])
  }
})

test('what first and second graders write into a story, or first graders into a poem, can be copied from nowhere', () => {
  const theirs = papers.filter(({ book }) => book.grade_id < 3)
  const asked = theirs.flatMap(({ name, book, asked, answers }) => {
    const printed = wordsOn(asked).join('')
    // Questions and answers carry the same numbers, so equal indexes belong together.
    const missing = questionsIn(linesOf(answers, RECALL))
    // In grade 2 only gaps followed by a sound count, which are those in stories and rhymes. Whole
    // verses of poems have no sound beside them and are left out.
    return questionsIn(linesOf(asked, RECALL)).flatMap((question, index) =>
      book.grade_id === 1 || question.includes('_（') ? [...missing[index]!.replaceAll('\u3000', '')].map(character => ({ name, character, isPrinted: printed.includes(character) })) : [])
  })
  expect(asked.length).toBeGreaterThan(300)
  expect(asked.filter(({ isPrinted }) => isPrinted)).toEqual([])
})

/**
 * Splits the sentence at its gaps, sounds included, and finds the first lesson with a paragraph
 * that holds all the pieces. Without one the result is undefined.
 */
const storyWith = (sentence: string) =>
  lessons.find(({ paragraphs }) => paragraphs.some(([words]) => sentence.split(/_+(?:（[^）]+）)?/).every(part => words.includes(part))))

test('papers of a term ask different things, and so do the two terms of a year', () => {
  type Paper = typeof papers[number]
  const sentencesOf = ({ asked }: Paper) => questionsIn(linesOf(asked, RECALL))
  const spelledOn = ({ answers }: Paper) => wordsIn(linesOf(answers, SPELL)).join()
  const tests = papers.filter(({ name }) => /[测拟]卷$/.test(name))
  for (const [index, paper] of tests.entries()) {
    // Starting after the paper itself compares each pair once. The id keeps a document that is
    // listed twice from being compared with itself.
    for (const other of tests.slice(index + 1).filter(({ book, id }) => book === paper.book && id !== paper.id)) {
      const names = `${paper.name}, ${other.name}`
      // A story with few sentences can lend the same one to both.
      const stories = sentencesOf(paper).filter(sentence => sentencesOf(other).includes(sentence)).map(storyWith)
      // Sentences shared by two papers must come from different stories. Two shared ones from the
      // same story make the set smaller than the list, and the test fails.
      expect(new Set(stories).size, names).toBe(stories.length)
      if (paper.book.stage_id === 1) expect(spelledOn(paper), names).not.toBe(spelledOn(other))
    }
  }
  const years = [1, 2, 3, 4, 5, 6].map(grade_id => [1, 2].map(term => trickyPaper('', '', { grade_id, term })))
  expect(new Set(years.flat().map(paper => linesOf(paper, '圈出括号里正确的字')[0])).size).toBe(12)
  // distinguish deals out its levels by turns, places 0, 2, 4 to the first term and 1, 3, 5 to the
  // second, so the two never share one.
  for (const [first, second] of years) expect(linesOf(first!, POLYPHONES)[0]).not.toBe(linesOf(second!, POLYPHONES)[0])
})

test('a test fits on one sheet, printed on both sides, and its answers on one page', () => {
  const tests = papers.filter(({ name, book }) => /[测拟]卷$/.test(name) && book.stage_id === 1)
  // Two pages of questions are the two sides of one sheet. Comparing names makes a failure list
  // the papers that are too long.
  expect(tests.filter(({ asked, answers }) => asked.length > 2 || answers.length > 1).map(({ name }) => name)).toEqual([])
})

test('each poem of the textbooks fits on one sheet, to be put on a wall', () => {
  const sheets = textbooks.filter(({ stage_id }) => stage_id === 1).flatMap(book => poemsIn(other => other === book).map(poem => [poem.name, readText(poem, '', '', book).length]))
  expect(sheets.length).toBeGreaterThan(90)
  expect(sheets.filter(([, pages]) => pages !== 1)).toEqual([])
})

test('where a unit test would have hardly a word to write, another edition has more', () => {
  const answers = testPaper(['shi-er', 'feng-qiao-ye-bo'].map(textNamed), 'paper', '', { grade_id: 5, term: 1 }, [0, 3, 4, 5]).filter(page => page.includes('\u3000答案'))
  expect(wordsIn(linesOf(answers, SPELL))).toHaveLength(4)
})

test('words are spelled with characters that the lesson teaches to write, the others stand there', () => {
  const { asked, answers } = sheetOf(spellWords, textNamed('deng-guan-que-lou'))
  // Dropping the empty squares leaves only the given characters: 目 has to be written, so just 光
  // follows mù guāng.
  expect(asked.filter(Boolean).join(' ')).toContain('mù guāng 光 gèng jiā 加')
  expect(answers).toContain('目光\u3000更加\u3000尽力\u3000高层')
  // 鸳 and 鸯 stand in one word only.
  expect(sheetOf(spellWords, textNamed('jue-ju')).answers.join()).not.toMatch(/[鸳鸯]：/)
})

test.each([
  [{ grade_id: 1, term: 1 }, '从课文里选两个词，说一说', 0],
  [{ grade_id: 1, term: 2 }, '从课文里选一个词，写一句话（难字写拼音）', 2],
  [{ grade_id: 2, term: 1 }, '从课文里选两个词，写几句话（难字写拼音）', 6],
  [{ grade_id: 3, term: 1 }, '从课文里选两个词，写几句话', 6],
])('in %o a pupil finds: %s', (book, task, lines) => {
  const [sheet] = recallText(textNamed('min-nong'), 'sheet', '', book)
  expect(wordsOn([sheet!])).toContain(task)
  // Each ruled line starts its path with M0 34L, and splitting gives one piece more than there are
  // lines. A task that is only spoken has none.
  expect(sheet!.split('M0 34L').length - 1).toBe(lines)
})

test('beginners write into a poem what it has taught them, and nothing that the sheet prints', () => {
  const missing = (name: string) => linesOf(recallText(textNamed(name), 'sheet', '', { grade_id: 1, term: 1 }).slice(1), RECALL)[0]
  // Neighbouring characters share one gap, so 锄禾日当午 asks 禾日 together, while 禾 and 土 in 汗滴禾下土 are
  // apart.
  expect(missing('min-nong')).toBe('（1）禾日\u3000禾\u3000土\u3000中')
  // 把句子补完整 has 子.
  expect(missing('xun-yin-zhe')).not.toContain('子')
})

test('a lesson\'s name, in which characters are asked, stands beside the answers only', () => {
  const pages = spellWords(textNamed('yue-liang-gen-wo-zou'), '《月亮跟我走》看拼音写词语', '', second)
  // The first text of a page is its title. spellWords cuts 《月亮跟我走》 from that of the questions and
  // keeps it for the answers.
  expect([pages[0], pages.at(-1)].map(page => wordsOn([page!])[0])).toEqual(['看拼音写词语', '《月亮跟我走》看拼音写词语\u3000答案'])
})

test('sentences from the typo hunt are printed with a font that has all their characters', () => {
  const font = readFileSync(new URL('../../assets/fonts/characters.txt', import.meta.url), 'utf8')
  // The answer pages are included, so the explanations of the typos are checked along with the
  // sentences.
  const printed = [1, 2, 3, 4, 5, 6].flatMap(grade_id => [1, 2].flatMap(term => wordsOn(trickyPaper('', '', { grade_id, term })))).join('')
  expect([...new Set(printed.replace(/\s/g, ''))].filter(character => !font.includes(character))).toEqual([])
})

test('a printed page leaves no shift of its parts behind', async () => {
  // The first group holds an empty text and the second a path, so a shift with nothing to draw is
  // tried beside an ordinary one.
  const bytes = await pdf([page(595, 842, '<g transform="translate(9 9)"><text></text></g><g transform="translate(5 5)"><path d="M0 0h9v9Z"/></g>')])
  // The drawing steps lie compressed between these two words. The 7 skips stream and its line
  // break.
  const [start, end] = [bytes.indexOf('stream\n') + 7, bytes.indexOf('\nendstream')]
  const steps = inflateSync(bytes.subarray(start, end)).toString().split('\n')
  // In a PDF q saves the state and Q restores it. Unequal numbers would let a shift move whatever
  // is drawn afterwards.
  expect(steps.filter(step => step.startsWith('q'))).toHaveLength(steps.filter(step => step === 'Q').length)
})

test('marks stay where they belong when a line is broken', () => {
  const broken = (words: string, places: number) => breakLines([...words], places, part => part).map(line => line.join(''))
  // “好吧 would fill the three places, but 。 may not begin a line, so 吧 moves down with it. The
  // opening “ likewise goes with 好.
  expect(broken('他说：“好吧。”', 3)).toEqual(['他说：', '“好', '吧。”'])
  // Six characters on five places: the closing mark may stand beyond the edge, so no second line
  // is begun.
  expect(broken('星星，睡吧。', 5)).toEqual(['星星，睡吧。'])
})
