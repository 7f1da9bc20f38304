import type { HomeworkTaskKind } from '../../src/study/classes/homeworkKinds.ts'
import { findText } from '../content/articles.ts'
import { readingsOf } from '../content/readings.ts'
import { textNamed } from '../content/texts.ts'
import { type Word, wordsOf, wordWithId } from '../content/vocabulary.ts'
import { wordId, wordTables } from '../content/words.ts'
import { FIRST_ELIMINATION } from '../games/elimination.ts'
import { GAME_WORDS } from '../games/firstArcadeGames.ts'
import { TEACHERS_GROUP, TEACHERS_WORDS } from '../literacy/wordSets.ts'
import { garden, proverbs, umbrella } from './texts.ts'

/** One task of a class, as its teacher published it. */
export interface Homework {
  id: number
  classId: number
  behavior: HomeworkTaskKind
  /** What the teacher calls the whole practice; its tasks share it. */
  notice: string
  title: string
  desc?: string
  publishAt: number
  endAt: number
  isLateAllowed?: boolean
  /** The pass mark. */
  mark: number
  /** Of a textbook task: the article, the chosen paragraphs (none means all), and how much of a recited text shows. */
  article?: number
  paragraphs?: number[]
  reciteMode?: number
  /** Of a word task. A group is sent by its id in place of the words. */
  words?: Word[]
  wordGroup?: number
  /** Of a text that the teacher wrote. */
  text?: { title: string, lines: string[] }
  /** Of a free task: what may be handed in, and what the teacher added. */
  format?: number
  media?: { type: string, files: { name: string, url: string }[] }[]
  /** Pupils who have handed it in since before the beginning; of a game also its record, in which nothing went wrong. */
  doneBy?: number[]
  doneWith?: number
}

type Draft = Pick<Homework, 'behavior' | 'title'> & Partial<Homework>

/** 小语 has done part of the homework. */
const XIAOYU = 5001

const titleOf = (article: number) => findText(article)!.text.title[0]
const wordsFrom = (...articles: number[]) => wordsOf(wordTables(articles.map(id => findText(id)!.text)))

const read = (article: number, more: Partial<Homework> = {}): Draft => ({ behavior: 'read', title: `朗读《${titleOf(article)}》`, article, ...more })
const recite = (article: number, more: Partial<Homework> = {}): Draft => ({ behavior: 'recite', title: `背诵《${titleOf(article)}》`, article, ...more })
const chosen = (...values: string[]) => values.map(value => wordWithId(wordId(value))!)
const words = (behavior: HomeworkTaskKind, article: number, most: number, more: Partial<Homework> = {}): Draft =>
  ({ behavior, article, title: `《${titleOf(article)}》生字词`, words: wordsFrom(article).slice(0, most), ...more })
const dictate = (article: number, more: Partial<Homework> = {}) => words('yw-word-paper', article, 6, { title: `听写《${titleOf(article)}》的生字`, ...more })
const own = (behavior: HomeworkTaskKind, text: NonNullable<Homework['text']>, more: Partial<Homework> = {}): Draft => ({ behavior, title: text.title, text, ...more })
const free = (title: string, desc: string, format: number, more: Partial<Homework> = {}): Draft => ({ behavior: 'yw-custom', title, desc, format, ...more })

const done = { doneBy: [XIAOYU] }

interface Practice { id: number, classId: number, notice: string, /** Days from today. */ published: number, ends: number, isLateAllowed?: boolean, tasks: Draft[] }

const file = (name: string, path: string) => ({ name, url: `/yw-static/${path}` })

const practices: Practice[] = [
  { id: 810, classId: 6001, notice: '读读背背', published: 0, ends: 3, tasks: [
    read(500101, { title: '朗读《静夜思》' }),
    recite(500104, { title: '背诵《月亮跟我走》第2、3段', paragraphs: [2, 3], reciteMode: 3 }),
  ] },
  { id: 812, classId: 6001, notice: '古诗巩固', published: -1, ends: 2, tasks: [read(500103, done), recite(500103, done), read(500102)] },
  { id: 811, classId: 6001, notice: '生字词大闯关', published: -1, ends: 5, tasks: [
    { behavior: 'new-word-read', title: '跟读《静夜思》的字词', article: 500101, words: chosen('思', '前', '光', '明月', '故乡') },
    { behavior: 'new-word-xxl', title: '《咏鹅》生字消消乐', article: 500103, words: chosen(...'天白水鹅曲项歌毛浮掌波'), mark: 0 },
    { behavior: 'new-word-xxl', title: '认字消消乐', words: chosen(...TEACHERS_WORDS), wordGroup: TEACHERS_GROUP, mark: 0 },
    words('yw-game-balloon', 500101, GAME_WORDS, { mark: 0 }),
    words('yw-game-mole', 500103, GAME_WORDS, { mark: 0 }),
    words('yw-game-ninja', 500104, GAME_WORDS, { mark: 0 }),
    dictate(500101),
    // Its 风 and 封 sound alike.
    words('yw-game-mole', 500111, GAME_WORDS, { mark: 0 }),
  ] },
  { id: 813, classId: 6001, notice: '老师的小故事', published: -2, ends: 4, tasks: [own('custom-read', garden), own('custom-read', umbrella), own('custom-recite', proverbs)] },
  { id: 814, classId: 6001, notice: '生活里的语文', published: -2, ends: 6, tasks: [
    free('我的周末', '用照片、录音、视频或者文件，介绍你周末做的一件事。老师的例子在下面。', 0, { media: [
      { type: 'image', files: [file('封面.png', 'images/book-images/132948.png')] },
      { type: 'audio', files: [{ name: '静夜思范读.mp3', url: readingsOf(textNamed('jing-ye-si'))[0]!.audio }] },
      { type: 'video', files: [file('咏鹅动画.mp4', 'videos/yong-e.mp4')] },
      { type: 'pdf', files: [file('阅读记录卡.pdf', 'documents/reading-card.pdf')] },
      { type: 'doc', files: [file('周末小日记.docx', 'documents/diary.docx')] },
      { type: 'excel', files: [file('一周阅读表.xlsx', 'documents/week.xlsx')] },
    ] }),
    free('读给家人听', '给家人读一首你喜欢的古诗，把声音录下来。', 1),
    free('整理学习资料', '把这个单元的生字表整理成文档，交给老师。', 5),
  ] },
  { id: 815, classId: 6001, notice: '读读背背', published: -3, ends: 1, tasks: [
    read(500107, done),
    own('custom-read', garden, done),
    own('custom-recite', proverbs, done),
    words('new-word-read', 500107, 8, done),
    dictate(500107, done),
    words('new-word-xxl', 500109, 12, { mark: 0, ...done, doneWith: FIRST_ELIMINATION }),
    free('画一画月亮', '读完课文，画一画小河里的月亮，拍照交给老师。', 2, done),
  ] },
  { id: 816, classId: 6001, notice: '补交也可以', published: -8, ends: -2, isLateAllowed: true, tasks: [read(500106), recite(500102, done), dictate(500106)] },
  { id: 817, classId: 6001, notice: '过时不候', published: -9, ends: -3, tasks: [read(500111), read(500110, done), dictate(500110)] },
  { id: 820, classId: 6002, notice: '每周一首诗', published: -1, ends: 6, tasks: [read(500115), recite(500115)] },
  { id: 830, classId: 6003, notice: '开口读一读', published: -2, ends: 5, tasks: [read(500101), own('custom-read', garden)] },
]

const earlierPoems = [
  500504, 500348, 500345, 500134, 500381, 500306, 500421, 500477, 500391, 500539, 500386, 500416, 500380, 500417, 500206, 500485, 500361, 500498,
]
/** Only this one had new words then. */
const WITH_WORDS = 500134

/** What the class did in the weeks before: three tasks a day, so that the list is as long as in real life. */
const earlier = earlierPoems.map((id, day): Practice =>
  ({ id: 700 + day, classId: 6001, notice: '每日古诗', published: -10 - day, ends: -8 - day, tasks: [read(id, done), recite(id, day % 3 ? done : {}), words('new-word-read', id, id === WITH_WORDS ? 4 : 0, done)] }))

const DEFAULT_MARK = 80

/** A time of day, so many days from today. */
export function at(days: number, hour: number): number {
  const day = new Date()
  day.setDate(day.getDate() + days)
  return day.setHours(hour, 0, 0, 0)
}

/** All tasks, the newest practice first. Their times move with today, so the class is never in the past. */
export const homeworks = (): Homework[] => [...practices, ...earlier].flatMap(({ id, classId, notice, published, ends, isLateAllowed, tasks }) =>
  tasks.map((task, i) => ({
    id: id * 10 + i + 1,
    classId,
    notice,
    isLateAllowed,
    publishAt: at(published, published ? 16 : 0),
    endAt: at(ends, 21),
    mark: DEFAULT_MARK,
    ...task,
  })))

export const findHomework = (id: unknown) => homeworks().find(homework => homework.id === Number(id))

export const hasEnded = ({ endAt }: Pick<Homework, 'endAt'>, at = Date.now()) => endAt < at

/** The `time_status_id` by which lists say so: a device's own clock may be wrong, or in another country. */
export const timeStatus = (isOver: boolean) => isOver ? 2 : 1
