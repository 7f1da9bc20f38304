import type { LevelTaskAction } from '../../src/study/classes/homeworkKinds.ts'
import type { LevelBook, LevelTask as ShownLevelTask } from '../../src/study/classes/teachRecords.ts'
import { wordLesson } from '../content/articles.ts'
import { books } from '../content/books.ts'
import { learnedEarlier } from '../content/earlierBooks.ts'
import { wordChapters } from '../content/wordChapters.ts'

/** One practice of a level. Whether it is done, each pupil's way tells. */
export interface LevelTask extends Omit<ShownLevelTask, 'is_done'> { action: LevelTaskAction }

export interface Level { no: number, tasks: LevelTask[] }

/** What was learnt last term, and what comes in the next. */
interface Course { review: number, preview?: number }

type Action = [action: LevelTaskAction, action_cn: string]

const CONSOLIDATE: Action = ['wrong-consolidation', '错字巩固']
const READ: Action = ['textbook-read', '课文朗读']
const RECITE: Action = ['textbook-recite', '课文背诵']
const LEARN: Action = ['word-learn', '生字学习']
const ELIMINATION: Action = ['word-xxl', '汉字消消乐']
const MOLE: Action = ['game-mole', '打地鼠']
const BALLOON: Action = ['game-balloon', '气球大战']
const NINJA: Action = ['game-ninja', '生字忍者']

/** Each lesson fills three levels: first play, then mend what went wrong, then read. */
const REVIEW: Action[][] = [[ELIMINATION, CONSOLIDATE, READ], [MOLE, CONSOLIDATE, RECITE], [BALLOON, CONSOLIDATE, READ]]
const PREVIEW: Action[][] = [[LEARN, READ], [NINJA, READ], [LEARN, ELIMINATION, READ]]

const MOST_WORDS = 8
const TASKS_OF_A_LEVEL = 10

export const isGame = ({ action }: LevelTask) => action.startsWith('game-') || action === ELIMINATION[0]
export const isConsolidation = ({ action }: LevelTask) => action === CONSOLIDATE[0]

/** The texts of a book that levels are about. What a pupil has done is known by its level, so they stay the ones that the book began with. */
function articlesFor(bookId: number): number[] {
  const first = learnedEarlier(bookId).map(({ id }) => id)
  return first.length ? first : (wordChapters(bookId) ?? []).flatMap(unit => unit.children).map(({ article_id }) => article_id)
}

/** The same with the characters that they teach. */
const lessonsOf = (bookId: number) => articlesFor(bookId).map((article) => {
  const { title, tables: { level_one, level_two } } = wordLesson(article)!
  return { article, name: title, words: [...level_one, ...level_two].slice(0, MOST_WORDS).map(word => word.id) }
})
type Lesson = ReturnType<typeof lessonsOf>[number]

function levelTask([action, action_cn]: Action, { article, name, words }: Lesson, type: 1 | 2, id: number, book_id: number): LevelTask {
  const isText = action === READ[0] || action === RECITE[0]
  return {
    id,
    type,
    action,
    action_cn,
    title: `${action_cn}《${name}》`,
    desc: `${words.length}个生字`,
    sections: isText || action === CONSOLIDATE[0] ? [] : words,
    entity_id: isText ? article : undefined,
    book_id,
  }
}

function zone(bookId: number, count: number, type: 1 | 2, firstNo: number, firstId: number): Level[] {
  const lessons = lessonsOf(bookId)
  const patterns = type === 1 ? REVIEW : PREVIEW
  return Array.from({ length: count }, (_, i) => {
    const [no, lesson] = [firstNo + i, lessons[Math.floor(i / patterns.length) % lessons.length]!]
    return { no, tasks: patterns[i % patterns.length]!.map((action, place) => levelTask(action, lesson, type, firstId + no * TASKS_OF_A_LEVEL + place, bookId)) }
  })
}

/** The way through a summer: levels of the last book, then levels of the next one. */
export const levelsOf = ({ review, preview }: Course, [reviewed, previewed]: [number, number], firstId: number): Level[] =>
  [...zone(review, reviewed, 1, 1, firstId), ...preview ? zone(preview, previewed, 2, reviewed + 1, firstId) : []]

export function bookCard(id: number | undefined, origin: string): LevelBook | undefined {
  const book = books.find(({ book_id }) => book_id === id)
  return book && { book_id: book.book_id, book_name: book.book_name, version_name: '通用版', book_image: `${origin}/cos/yw-static/images/book-images/${book.book_id}.png` }
}
