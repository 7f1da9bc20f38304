import type { Account } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { type ReadingKind, totals } from '../reading/record.ts'
import { publicCard } from '../reading/report.ts'
import { ownReading } from '../reading/store.ts'
import { defineCollection } from '../store.ts'
import { isWordTask, wordResult, wordsOfResult, wordTasks, type WordTaskKind } from './wordTasks.ts'

export interface Homework {
  id: number
  behavior: ReadingKind | WordTaskKind
  title: string
  /** The article to read. */
  chapter_id: number
  group: string
  /** The pass mark. */
  submit_score: number
  /** The paragraphs that the teacher chose; none means the whole text. Of a word task, the words. */
  sections: number[] | { id: number }[]
  /** Words that the teacher put together instead. */
  group_id?: number
  config: { recite_mode?: number }
  /** The pupils of the class, with their numbers in it. */
  members: Record<number, number>
}

export interface HomeworkSubmission { id: number, homeworkId: number, recordId: number, userid: number, score: number, duration: number, at: number }

const members = { 100001: 7001 }
const CLASS = 6001

export const homeworks: Homework[] = [
  ...wordTasks.map(task => ({ ...task, group: 'textbook', config: {}, members })),
  { id: 8101, behavior: 'read', title: '朗读《静夜思》', chapter_id: 500101, group: 'textbook', submit_score: 80, sections: [], config: {}, members },
  { id: 8102, behavior: 'recite', title: '背诵《月亮跟我走》第2、3段', chapter_id: 500104, group: 'textbook', submit_score: 80, sections: [2, 3], config: { recite_mode: 3 }, members },
]

function homework({ params, user }: Call) {
  const found = homeworks.find(({ id }) => id === Number(params.homework_id))
  if (!found || !found.members[user.userid]) throw new Refusal(404, '没有找到这份作业')
  return found
}

const submissions = defineCollection<HomeworkSubmission>('homework')

function readingResult({ behavior, chapter_id, submit_score }: Homework, call: Call) {
  const record = ownReading(call, call.params.record_id)
  if (!record.complete || record.kind !== behavior || record.articleId !== chapter_id) throw new Refusal(400, '这条记录不能用于这份作业')
  // The record knows its score; what the caller says of it doesn't count.
  const { score, duration } = totals(record)
  if (score < submit_score) throw new Refusal(503, '分数未达标')
  return { recordId: record.id, score, duration }
}

const isDone = ({ id }: Homework, { user, world }: Call) =>
  submissions(world).list().some(({ homeworkId, userid }) => homeworkId === id && userid === user.userid)

function submit(call: Call) {
  const task = homework(call)
  const { recordId, score, duration } = isWordTask(task) ? wordResult(task, call, isDone(task, call)) : readingResult(task, call)
  const key = `${task.id}-${recordId}`
  const { id } = submissions(call.world).get(key)
    ?? submissions(call.world).put(key, { id: submissions(call.world).list().length + 1, homeworkId: task.id, recordId, userid: call.user.userid, score, duration, at: Date.now() })
  return { record_id: id }
}

/** A submission as the score pages take it. Cards and ranks open those of others. */
function submitted({ params, world }: Call) {
  const submission = submissions(world).list().find(({ id }) => id === Number(params.record_id))
  const task = homeworks.find(({ id }) => id === submission?.homeworkId)
  if (!submission || !task) throw new Refusal(404, '作业记录不存在')
  const { behavior, title, chapter_id } = task
  return {
    id: submission.id,
    record_id: submission.recordId,
    product_user_id: submission.userid,
    nickname: publicCard(submission.userid, world).nickname,
    behavior,
    title,
    chapter_id,
    chapter_title: findText(chapter_id)?.text.title[0] ?? '',
    score: submission.score,
    duration: submission.duration,
    sections: isWordTask(task) ? wordsOfResult(task, submission.recordId, world) : task.sections,
  }
}

/** What the home page shows of the pupil's class; nothing for those without one. */
function latest({ user }: Call<Account | null>) {
  const given = homeworks.filter(({ members }) => user && members[user.userid])
  const newest = given.at(-1)
  return newest ? { is_student: true, homework: { class_id: CLASS, notice: '老师布置了新练习', title: newest.title } } : null
}

/** Homework of the class: what is to be read, and handing it in. */
export const family = defineFamily({
  anyone: {
    '/api/teach/latest/homework': latest,
  },
  signedIn: {
    '/api/teach/homework/sections': (call) => {
      const { sections, config, group_id } = homework(call)
      return { sections, config, group_id }
    },
    '/api/teach/homework/submit/yw': submit,
    '/api/teach/homework/record/item': submitted,
  },
})
