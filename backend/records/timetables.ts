import type { PlanTask } from '../../src/records/plans/answers.ts'
import { allRows, type Book, books, textsOf } from '../content/books.ts'
import { learnedEarlier } from '../content/earlierBooks.ts'
import { reviewDocument, type ReviewKind } from '../content/reviewDocuments.ts'
import type { Text } from '../content/texts.ts'
import type { Whole } from '../family.ts'
import { inTurn } from '../inTurn.ts'

export type Level = 1 | 2
export type Plan = 'final' | 'summer' | 'winter'

export type Task = PlanTask & Whole<Pick<PlanTask, 'action_cn' | 'title' | 'week' | 'day' | 'day_desc'>, 'day_desc'>

type NewTask = Omit<Task, 'id' | 'week' | 'day' | 'day_desc'>
interface Day { title: string, tasks: NewTask[] }
/** Most weeks are about one text. */
interface Week { text?: Text, days: Day[] }

/** The groups of a holiday plan's day. */
export const MUST = '核心必学'
export const MORE = '拓展内容'

const MOST_WEEKS = 5
// As many as the row of a task shows, and one more than that.
const FULL_ROW = 5
const WORDS_AFTER_ARTICLE = 100_000

/** The first lesson of each unit before the second ones, so that a plan is about the whole term. */
const learnedIn = ({ chapters }: Book) => inTurn(chapters.map(unit => allRows([unit]).flatMap(textsOf).filter(text => text.words)))

/** Both editions of a textbook together have enough texts for several weeks. */
function textsFor({ grade_id, term, book_id }: Book, textsIn: (book: Book) => Text[]): Text[] {
  const own = (book: Book) => book.book_id === book_id ? 0 : 1
  const editions = books.filter(book => book.grade_id === grade_id && book.term === term).sort((one, other) => own(one) - own(other))
  return [...new Set(editions.flatMap(textsIn))].slice(0, MOST_WEEKS)
}

const wordsOf = ({ words }: Text, count: number) => [...words!.write, ...words!.know, ...words!.phrases].slice(0, count)

const task = (action: string, action_cn: string, title: string, more: Partial<NewTask> = {}): NewTask => ({ action, action_cn, title, ...more })

const about = (action: string, action_cn: string, text: Text, more?: Partial<NewTask>) => task(action, action_cn, `《${text.title[0]}》`, { entity_id: text.id, ...more })
const words = (action: string, action_cn: string, text: Text, count = 0) =>
  task(action, action_cn, `《${text.title[0]}》生字词`, { entity_id: text.id + WORDS_AFTER_ARTICLE, sections: count ? wordsOf(text, count) : undefined })

const listen = (text: Text) => about('textbook-listen', '听课文', text, { desc: '跟着朗读，看清每个字' })
const read = (text: Text) => about('textbook-read', '课文跟读', text, { desc: '读到80分就完成' })
const learnWords = (text: Text) => words('word-learn', '生字学习', text, FULL_ROW + 1)
const writeWords = (text: Text) => words('word-write', '生字听写', text, FULL_ROW)
const readWords = (text: Text) => words('word-read', '生字跟读', text, FULL_ROW)
const clearWords = (text: Text) => words('word-xxl', '消消乐', text)

const morning = task('morn-read', '每日晨读', '今天的晨读', { desc: '早上读一读，一天有精神' })
const extra = task('extra-read', '课外朗读', '课外读一篇', { desc: '挑一篇喜欢的读给家人听' })
const twister = task('tongue_twister-read', '绕口令', '绕口令', { desc: '由慢到快，越读越顺' })
const idioms = task('idiom-pk', '成语PK', '成语对战', { desc: '看谁认识的成语多' })
const challenge = task('daily-challenge', '挑战赛', '每日朗读挑战赛', { desc: '和同年级的同学比一比', tag: '今日' })

const paper = (kind: ReviewKind, action_cn: string, book: Book) => {
  const { id, title } = reviewDocument(kind, book)
  return task(`review-${kind}`, action_cn, title, { entity_id: id, desc: '下载打印，做完对一对答案' })
}

function recite(text: Text) {
  return text.recite
    ? about('must-recite', '必背', text, { tag: '必考', desc: '背到80分就完成' })
    : about('textbook-recite', '课文背诵', text, { desc: '背到80分就完成' })
}

/** Of stories only short ones: nobody knows a page by heart after two days. */
const MOST_BY_HEART = 130
const isByHeart = ({ kind, recite, paragraphs }: Text) => kind !== 'prose' || !!recite || paragraphs.map(([words]) => words).join('').length <= MOST_BY_HEART
const perform = (text: Text) => about('textbook-read', '课文跟读', text, { desc: '读出每个人说话的样子' })

const finalWeeks = (texts: Text[], book: Book): Week[] => [
  ...texts.map((text): Week => ({ text, days: [
    { title: '听一听，读一读', tasks: [listen(text), read(text), learnWords(text)] },
    isByHeart(text)
      ? { title: '把课文背下来', tasks: [recite(text), readWords(text), extra] }
      : { title: '读给家人听', tasks: [perform(text), readWords(text), extra] },
    { title: '会写才算会', tasks: [writeWords(text), clearWords(text), idioms] },
    { title: '查一查漏在哪儿', tasks: [paper('basic', '基础复习', book), morning, twister] },
    { title: '练一练易错题', tasks: [paper('strengthen', '强化复习', book), challenge] },
  ] })),
  { days: [
    { title: '第一次模拟', tasks: [paper('mock-exam', '模拟考', book), morning] },
    { title: '必背再过一遍', tasks: texts.filter(isByHeart).map(recite) },
  ] },
]

const must = (...tasks: NewTask[]) => tasks.map(task => ({ ...task, type_cn: MUST }))
const more = (...tasks: NewTask[]) => tasks.map(task => ({ ...task, type_cn: MORE }))
const holidayDay = (tasks: NewTask[]): Day => ({ title: '', tasks })

const summerWeeks = (texts: Text[]): Week[] => texts.map(text => ({ text, days: [
  must(listen(text), learnWords(text)).concat(more(morning, idioms)),
  must(read(text), writeWords(text)).concat(more(extra)),
  must(isByHeart(text) ? about('textbook-recite', '课文背诵', text) : perform(text)).concat(more(clearWords(text), challenge)),
].map(holidayDay) }))

const sync = task('sync-read', '同步阅读', '单元同步阅读', { desc: '读一篇和课文相似的文章' })
const poem = task('poem-read', '古诗词', '古诗词跟读', { desc: '挑一首喜欢的古诗读一读' })

const winterWeeks = (texts: Text[], _: Book, level: Level): Week[] => texts.map(text => ({ text, days: [
  must(listen(text), read(text)).concat(more(morning)),
  must(readWords(text)).concat(more(poem, clearWords(text))),
  ...level === 1 ? [] : [must(learnWords(text), writeWords(text)).concat(more(sync, twister, challenge))],
].map(holidayDay) }))

const plans: Plan[] = ['final', 'summer', 'winter']

function written(plan: Plan, book: Book, level: Level, texts: Text[], idFor: (about: number) => number): Task[][][] {
  const weeks = { final: finalWeeks, summer: summerWeeks, winter: winterWeeks }[plan](texts, book, level)
  return weeks.map(({ text, days }, week) => days.map(({ title, tasks }, day) =>
    tasks.map(task => ({ ...task, day_desc: title || undefined, id: idFor(text?.id ?? task.entity_id ?? 0), week: week + 1, day: day + 1 }))))
}

/** Tells how often it has been given the same. */
function counter<Item>(): (item: Item) => number {
  const counts = new Map<Item, number>()
  return (item) => {
    const count = (counts.get(item) ?? 0) + 1
    counts.set(item, count)
    return count
  }
}

const bookWith = (id: number) => books.find(({ book_id }) => book_id === id)

/**
 * The weeks of a plan. All tasks of all plans and books are completed by one call, so every task has an id of its own:
 * the book's, a digit for the plan and its level, six for what the task is about, and two that count what is about the same. It stays when the book gets more texts.
 */
export function timetable(plan: Plan, bookId: number, level: Level = 1): Task[][][] | undefined {
  const book = bookWith(bookId)
  if (!book) return
  const first = (bookId * 10 + plans.indexOf(plan) * 2 + level) * 1_000_000
  const countOf = counter<number>()
  return written(plan, book, level, textsFor(book, learnedIn), about => (first + about) * 100 + countOf(about))
}

/** The same as it was before the books had more than a few lessons, with the ids of that time: they only counted, so whoever began then goes on with this one. */
export function earlierTimetable(plan: Plan, bookId: number, level: Level = 1): Task[][][] {
  const book = bookWith(bookId)
  let id = ((bookId * 10 + plans.indexOf(plan)) * 10 + level) * 1000
  return book ? written(plan, book, level, textsFor(book, ({ book_id }) => learnedEarlier(book_id)), () => ++id) : []
}

/** The ids of a timetable by what their tasks are about. The third morning reading, for example, is the same task in every timetable. */
export function byMatter(weeks: Task[][][]): Map<string, number> {
  const countOf = counter<string>()
  return new Map(weeks.flat(2).map(({ id, action, entity_id }) => {
    const matter = `${action} ${entity_id}`
    return [`${matter} ${countOf(matter)}`, id]
  }))
}
