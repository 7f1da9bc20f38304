import type { MorningStatistic } from '../../src/home/shared/types.ts'
import type { MaterialReportData, MorningText, ReportedMorning } from '../../src/programmes/materialScore/answers.ts'
import type { MorningArticle, MorningDayPlan, MorningWeek } from '../../src/programmes/morning/answers.ts'
import type { TongueTwisterItem } from '../../src/programmes/twisters/answers.ts'
import type { ReportedSection } from '../../src/reading/report/records.ts'
import { type AssessmentSection, sectionsOfWhole } from '../../src/study/lessons/sections.ts'
import type { StoredReading } from '../../src/study/readings/answers.ts'
import { hanziOnly } from '../../src/study/text/hanzi.ts'
import { dayOf, PUPIL } from '../accounts.ts'
import { withAddresses } from '../content/addresses.ts'
import { findMaterial, type Material, materialRead, morningWeeks } from '../content/materials.ts'
import { asRead } from '../content/readable.ts'
import { twisters } from '../content/twisters.ts'
import { count } from '../core/statistics.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { listOf } from '../params.ts'
import { bestFrom, bests, compareBests } from '../reading/bests.ts'
import { classmatesReadings, findClassmate } from '../reading/classmates.ts'
import { type ReadingRecord, totals, wordsOf } from '../reading/record.ts'
import { readReport } from '../reading/report.ts'
import { keepReading, lookUpReading, lostReading, newestReading, withPart } from '../reading/store.ts'
import { madeAt } from '../workDates.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId } from '../study/practice-log.ts'
import type { World } from '../world.ts'

/** One reading that counted. A week's days come back to its texts, so the day says which turn it was. */
interface Turn {
  week: number
  day: number
  id: number
  date: string
  /** Its record; none for a text that was ticked off by hand. */
  record?: number
}

const DAYS = [1, 2, 3, 4, 5, 6, 7]
const GRADES = [1, 2, 3, 4, 5, 6]

const today = () => dayOf(Date.now())
const keyOf = (userid: number, grade: number) => `${userid}-${grade}`

const weeksOf = (grade: number) => morningWeeks(grade).map((_, i) => i + 1)

/** A day has one text of each kind; within a week every text comes more than once. */
const textsOfDay = (grade: number, week: number, day: number) => morningWeeks(grade)[week - 1]!.map(line => line[(week + day) % line.length]!)

/** A short poem is read twice. */
const timesOf = (id: number) => findMaterial(id)!.article.full_text.join('').length < 60 ? 2 : 1

const allOf = (grade: number, week: number, day: number, date: string): Turn[] =>
  textsOfDay(grade, week, day).flatMap(id => Array.from({ length: timesOf(id) }, () => ({ week, day, id, date })))

/** All that a grade's plan asks for. */
const wantedBy = (grade: number) => weeksOf(grade).flatMap(week => DAYS.flatMap(day => textsOfDay(grade, week, day).map(id => ({ week, day, id }))))

/** One pupil in the middle of a second day, and before the last text of a week. */
function seeds(): [string, Turn[]][] {
  const weekAgo = dayOf(Date.now() - 7 * 24 * 60 * 60 * 1000)
  const firstWeek = DAYS.flatMap(day => allOf(3, 1, day, weekAgo))
  return [
    [keyOf(PUPIL, 2), [...allOf(2, 1, 1, weekAgo), ...allOf(2, 1, 2, weekAgo).slice(0, 1)]],
    [keyOf(PUPIL, 3), firstWeek.slice(0, -1)],
  ]
}

const turns = defineSeededCollection<Turn[]>('morning-reading', seeds())

function gradeFrom({ grade_id }: Params): number {
  const grade = Number(grade_id)
  if (!GRADES.includes(grade)) throw new Refusal(400, '年级信息已失效，请返回重试')
  return grade
}

const turnsOf = (world: World, userid: number, grade: number) => turns(world).get(keyOf(userid, grade)) ?? []

function isOfFormerText(world: World, { id, record }: Turn): boolean {
  const reading = record && lookUpReading(world, record)
  return !!reading && reading.title !== findMaterial(id)!.article.title
}

/** How often a text was read, as far as its day asks for it. A morning that was done stays so when another text takes the place, even one that is to be read more often. */
function timesRead(world: World, done: Turn[], { week, day, id }: Pick<Turn, 'week' | 'day' | 'id'>): number {
  // Nobody comes to a later day before.
  if (done.some(turn => turn.week > week || turn.week === week && turn.day > day)) return timesOf(id)
  const read = done.filter(turn => turn.week === week && turn.day === day && turn.id === id)
  return read.some(turn => isOfFormerText(world, turn)) ? timesOf(id) : Math.min(timesOf(id), read.length)
}

/** The first week that isn't finished, or the last one. */
function currentWeek(world: World, done: Turn[], grade: number): number {
  const isDone = (week: number) => DAYS.every(day => textsOfDay(grade, week, day).every(id => timesRead(world, done, { week, day, id }) === timesOf(id)))
  return weeksOf(grade).find(week => !isDone(week)) ?? weeksOf(grade).at(-1)!
}

function weekOf(world: World, done: Turn[], grade: number, week: number): MorningWeek {
  let isOpen = week <= currentWeek(world, done, grade)
  const day_plans = DAYS.map((day): MorningDayPlan => {
    const articles = textsOfDay(grade, week, day).map((id): Whole<MorningArticle, 'category'> => {
      const { title, category, full_text } = findMaterial(id)!.article
      const [total_times, done_times] = [timesOf(id), timesRead(world, done, { week, day, id })]
      return { id, title, category, full_text, total_times, done_times, is_done: done_times === total_times, disabled: !isOpen }
    })
    const done_count = articles.filter(({ is_done }) => is_done).length
    isOpen &&= done_count === articles.length
    return { day, done_count, total_count: articles.length, articles }
  })
  return { week, day_plans }
}

/** Only the week that the pupil is in comes with its days; the others are asked for one by one. */
function plan({ params, user, world }: Call): MorningWeek[] {
  const grade = gradeFrom(params)
  const done = turnsOf(world, user.userid, grade)
  const current = currentWeek(world, done, grade)
  return weeksOf(grade).map(week => week === current ? weekOf(world, done, grade, week) : { week, day_plans: [] })
}

function statistic(world: World, userid: number, grade?: number): Whole<MorningStatistic> {
  const known = findClassmate(userid)?.summary
  if (known) return { read_count: known.read_count, done_day: known.study_days, today_read_count: 0 }
  const done = (grade ? [grade] : GRADES).flatMap(each => turnsOf(world, userid, each))
  return { read_count: done.length, done_day: new Set(done.map(({ date }) => date)).size, today_read_count: done.filter(({ date }) => date === today()).length }
}

/** Counts one reading, as long as the day still asks for it. A record counts once, however often its parts are read again. */
function markDone(world: World, userid: number, params: Params, record?: number): void {
  const [week, day, id] = [params.week, params.day, params.id].map(Number) as [number, number, number]
  const grade = findMaterial(id)?.grade
  if (!grade || !weeksOf(grade).includes(week) || !DAYS.includes(day) || !textsOfDay(grade, week, day).includes(id)) return
  const done = turnsOf(world, userid, grade)
  const target = weekOf(world, done, grade, week).day_plans[day - 1]!.articles.find(article => article.id === id)!
  if (target.disabled || target.is_done || (record && done.some(turn => turn.record === record))) return
  const at = madeAt(params)
  turns(world).put(keyOf(userid, grade), [...done, { week, day, id, date: dayOf(at), record }])
  count(world, userid, { morning_read_count: 1 }, at)
}

function mark({ params, user, world }: Call): void {
  const grade = findMaterial(Number(params.id))?.grade
  if (!grade) throw new Refusal(404, '没有找到这篇文章')
  // By hand a text is done at once, however often it was to be read.
  for (let turn = 0; turn < timesOf(Number(params.id)); turn++) markDone(world, user.userid, params)
}

/** Whoever stores a reading names its text, too: the page may have stood open since another one had the place. */
function materialFrom({ id, title }: Params): Material {
  const material = materialRead(Number(id), title)
  if (!material) throw new Refusal(404, '没有找到这篇文章')
  return material
}

/** Which part was read, by its words: the calls don't say. */
function partRead(parts: readonly AssessmentSection[], words: Params[]): number {
  const read = hanziOnly(words.map(({ Word }) => Word).join(''))
  const found = parts.findIndex(({ refText }) => read.slice(0, 8) && refText.startsWith(read.slice(0, 8)))
  return Math.max(0, found)
}

/** The first part begins a record, or takes the place of one that came no further. Any other joins the part before it: the text may be read on two devices. */
function recordFor({ params, user, world }: Call, { kind, article }: Material, part: number): ReadingRecord {
  const read = { userid: user.userid, articleId: article.id, title: article.title }
  const newest = newestReading(world, read, Math.max(0, part - 1))
  if (part > 0) {
    if (!newest) throw lostReading()
    return newest
  }
  const isReplaced = newest && !newest.complete && newest.sections.every(({ index }) => index === 0)
  return {
    id: isReplaced ? newest.id : newRecordId(world), kind: 'read', ...read, group: 'material', source: kind,
    level: Math.min(3, Math.max(1, Number(params.level) || 1)), paragraphs: [], sections: [], complete: false, at: madeAt(params),
  }
}

function store(call: Call): Whole<StoredReading> {
  const { params, user, world } = call
  const material = materialFrom(params)
  const words = listOf(params.wordscore)
  const parts = sectionsOfWhole(asRead(material.article.id, material.article.title, words)!)
  const part = partRead(parts, words)
  const record = recordFor(call, material, part)
  const joined = withPart(call, record, part)
  const added = { ...joined, complete: joined.sections.length >= parts.length }
  keepReading(world, added)
  const { score, duration } = totals(added)
  if (added.complete && score >= (Number(params.clock_in_score) || 80)) markDone(world, user.userid, params, added.id)
  return { record_id: added.id, score, duration }
}

/** Per cent. */
function progressOf(world: World, done: Turn[], grade: number): number {
  const wanted = wantedBy(grade)
  const sum = (times: number[]) => times.reduce((total, count) => total + count, 0)
  return Math.round(1000 * sum(wanted.map(turn => timesRead(world, done, turn))) / sum(wanted.map(({ id }) => timesOf(id)))) / 10
}

/** What the reader read on the morning of the record, and how far the plan has come. */
function morningOf(world: World, reading: ReadingRecord): Whole<ReportedMorning> {
  const { userid, articleId, title, at } = reading
  const grade = findMaterial(articleId)?.grade
  const done = grade ? turnsOf(world, userid, grade) : []
  const date = dayOf(at)
  const texts = [...done.filter(turn => turn.date === date).map(({ id, record }) => materialRead(id, record && lookUpReading(world, record)?.title)), materialRead(articleId, title)]
  const articles = new Map(texts.map(text => text!.article).map(({ category, title }) => [title, { category, title } satisfies MorningText]))
  return { ...statistic(world, userid, grade || undefined), progress: grade ? progressOf(world, done, grade) : 0, articles: [...articles.values()] }
}

type MaterialReport = Whole<Omit<MaterialReportData, 'errCode' | 'flower_score_limit'>, 'progress' | 'rhythm' | 'from'> & { errCode?: undefined }

function report({ params, user, world }: Call): MaterialReport | { errCode: -1 } {
  const record = lookUpReading(world, Number(params.record_id))
  if (record?.group !== 'material') return { errCode: -1 }
  const whole = readReport(record, user.userid, world)
  return {
    ...whole,
    from: record.source,
    level: record.level,
    date: dayOf(record.at),
    sections: record.sections.map(({ words }): ReportedSection => ({ wordscore: words })),
    wordscore: wordsOf(record),
    morning_reading_statistic: morningOf(world, record),
  }
}

const item = ({ params, world }: Call<unknown>) => withAddresses(materialFrom(params).article, world.origin)

const LEVELS = [1, 2, 3]

/** Whoever stands on one of the boards of a text has taken up the challenge. */
function list({ params, user, world }: Call): Whole<TongueTwisterItem>[] {
  return twisters.filter(({ level }) => level === Number(params.level)).map(({ id, title }) => {
    const readings = [...bests(world).where({ articleId: id, kind: 'read' }), ...LEVELS.flatMap(level => classmatesReadings(id, level)).map(bestFrom)]
    const [own] = readings.filter(({ userid }) => userid === user.userid).sort(compareBests)
    return { id, title, learn_count: new Set(readings.map(({ userid }) => userid)).size, highest_score: own?.score ?? 0, user_record_id: own?.id ?? 0 }
  })
}

/** The morning plan of each grade, tongue twisters, and what was read of them. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/morn/read/plan/query': plan,
    '/api/product/yw/morn/read/week/plan': ({ params, user, world }) => {
      const grade = gradeFrom(params)
      const week = Number(params.week)
      if (!weeksOf(grade).includes(week)) throw new Refusal(404, '没有找到这一周的计划')
      return weekOf(world, turnsOf(world, user.userid, grade), grade, week)
    },
    '/api/product/yw/morn/read/mark/done': mark,
    '/api/product/yw/morn/read/plan/reset': ({ params, user, world }) => void turns(world).put(keyOf(user.userid, gradeFrom(params)), []),
    '/api/product/yw/material/item': item,
    '/api/product/yw/material/list': list,
    '/api/product/yw/material/record/store': store,
    '/api/product/yw/material/record/query': report,
  },
  http(app) {
    // The posters of the mornings are painted on the same pictures as those of all learning.
    app.get('/cos/yw-static/images/posts/Group-337-bg-:index.png', (request, reply) =>
      reply.redirect(`/cos/yy-static/images/word_recite_bg_${Number((request.params as { index: string }).index) || 0}.png`))
  },
  anyone: {
    '/api/product/yw/morn/read/statistic': ({ params, user, world }): Whole<MorningStatistic> =>
      user ? statistic(world, user.userid, Number(params.grade_id) || undefined) : { read_count: 0, done_day: 0, today_read_count: 0 },
  },
})
