import type { ReviewArticle, ReviewDay, ReviewPlanReply } from '../../src/programmes/review/answers.ts'
import { dayOf, PUPIL } from '../accounts.ts'
import { article, findText } from '../content/articles.ts'
import { allRows, books, textsOf } from '../content/books.ts'
import { recitedEarlier } from '../content/earlierBooks.ts'
import { isPoem } from '../content/poems.ts'
import type { Text } from '../content/texts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { homeworkReading } from '../reading/classmates.ts'
import { defineSeededCollection } from '../store.ts'

interface Recitation { recordId: number, score: number }

/** How far a pupil has come with the texts of one book. */
interface ReviewPlan {
  /** The first of its days; empty until the pupil begins. */
  start: string
  /** The articles with which it began: their days follow from how many there are, and the book may get more. Former versions didn't name them. */
  texts?: number[]
  /** The best recitation for each day and article. */
  done: Record<string, Recitation>
}

const PASSED = 80
const LAST_FIRST_DAY = 16
/** A text is recited, and then gone over on these days after. */
const REVIEWS = [0, 1, 3, 6, 14]
const DAY = 24 * 60 * 60 * 1000

const plusDays = (date: string, days: number) => new Date(Date.parse(date) + days * DAY).toISOString().slice(0, 10)
const keyOf = (day: number, articleId: number) => `${day}-${articleId}`

interface Due { day: number, text: Text, isReview: boolean }

function recitedIn(bookId: number): Text[] {
  const book = books.find(({ book_id }) => book_id === bookId)
  return book ? [...new Set(allRows(book.chapters).flatMap(textsOf))].filter(text => text.recite === true || isPoem(text)) : []
}

/** What is due on which day; the texts begin one after the other. */
function scheduleOf(texts: Text[]): Due[] {
  return texts.flatMap((text, i) => {
    const first = 1 + Math.floor(i * LAST_FIRST_DAY / texts.length)
    return REVIEWS.map(later => ({ day: first + later, text, isReview: later > 0 }))
  }).sort((a, b) => a.day - b.day)
}

/** A plan that was begun some days ago and followed, but for the day `gap`. */
function followed(bookId: number, daysAgo: number, gap?: number): [string, ReviewPlan] {
  const past = scheduleOf(recitedEarlier(bookId)).filter(({ day }) => day <= daysAgo && day !== gap)
  const done = past.map(({ day, text }) => [keyOf(day, text.id), { recordId: homeworkReading('recite', text.id, PUPIL)!.id, score: 92 }])
  return [`${PUPIL}-${bookId}`, { start: dayOf(Date.now() - daysAgo * DAY), done: Object.fromEntries(done) }]
}

const plans = defineSeededCollection<ReviewPlan>('review-plans', [followed(132_948, 4, 4), followed(3_002_380, 30)])
const nothingDone: ReviewPlan = { start: '', done: {} }

function planOf({ params, user, world }: Call) {
  const bookId = Number(params.book_id)
  if (!books.some(({ book_id }) => book_id === bookId)) throw new Refusal(404, '没有找到这本教材')
  const key = `${user.userid}-${bookId}`
  return { bookId, plan: plans(world).get(key) ?? nothingDone, keep: (plan: ReviewPlan) => void plans(world).put(key, plan) }
}

function summary(text: Text): Whole<Omit<ReviewArticle, 'action_cn' | 'is_done' | 'record_id'>, 'category'> {
  const { id, title, author, author_age, category, full_text } = article(text)
  return { id, title, author, author_age, category, abstract: full_text[0] }
}

/** A plan that hasn't begun only tells which texts it is about. */
function overview(call: Call): Whole<ReviewPlanReply> {
  const { bookId, plan: { start, texts, done } } = planOf(call)
  const today = dayOf(Date.now())
  const week = (date: string) => new Date(date).getUTCDay()
  if (!start) {
    const articles = recitedIn(bookId).map(summary)
    return { status: 'not-start', today, done_days: 0, done_percent: 0, plans: articles.length ? [{ date: today, day: 1, week: week(today), articles }] : [] }
  }

  const schedule = scheduleOf(texts ? texts.map(id => findText(id)!.text) : recitedEarlier(bookId))
  const isDone = ({ day, text }: Due) => (done[keyOf(day, text.id)]?.score ?? 0) >= PASSED
  const dateOf = (day: number) => plusDays(start, day - 1)

  const days = Array.from({ length: 30 }, (_, i) => i + 1).map(day => ({ day, date: dateOf(day), due: schedule.filter(due => due.day === day) }))
  const count = schedule.filter(isDone).length
  return {
    status: count < schedule.length ? 'started' : 'finished',
    today,
    done_days: days.filter(({ due }) => due.length && due.every(isDone)).length,
    done_percent: schedule.length && Math.round(100 * count / schedule.length),
    // Today stands there also when nothing is due.
    plans: days.filter(({ due, date }) => due.length || date === today).map(({ day, date, due }): Whole<ReviewDay> => ({
      date,
      day,
      week: week(date),
      articles: due.map((entry): Whole<ReviewArticle, 'category'> => ({
        ...summary(entry.text),
        action_cn: entry.isReview ? '复习' : '背诵',
        is_done: isDone(entry),
        record_id: isDone(entry) ? done[keyOf(day, entry.text.id)]!.recordId : 0,
      })),
    })),
  }
}

/** A plan that is under way stays as it is: another device may not know of it yet. */
function start(call: Call): void {
  const { bookId, plan, keep } = planOf(call)
  if (!plan.start) keep({ start: dayOf(Date.now()), texts: recitedIn(bookId).map(({ id }) => id), done: {} })
}

/** A weaker repetition doesn't undo a day. One that arrives late may come from an earlier plan, which was further on: it can't tick a day that is still to come. */
function recite(call: Call): void {
  const { plan, keep } = planOf(call)
  const { day, article_id, record_id, score } = call.params
  const today = 1 + (Date.parse(dayOf(Date.now())) - Date.parse(plan.start)) / DAY
  // The server's clock may have been put back to before the plan: then the page offers every day.
  const hasCome = Number(day) <= today || today < 1
  if (!hasCome) return
  const key = keyOf(Number(day), Number(article_id))
  if ((plan.done[key]?.score ?? -1) >= Number(score)) return
  keep({ ...plan, done: { ...plan.done, [key]: { recordId: Number(record_id) || 0, score: Number(score) || 0 } } })
}

/** Thirty days in which a textbook's texts are learnt by heart and gone over. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/roda/plans': overview,
    '/api/product/yw/roda/plan/start': start,
    '/api/product/yw/roda/plan/reset': call => planOf(call).keep(nothingDone),
    '/api/product/yw/roda/plan/done': recite,
  },
})
