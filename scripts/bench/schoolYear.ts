/*
 * Compares the times of the server's calls after one day and after a year of use. Each round
 * starts a test server of its own, fills its world with practices, points and homework, signs in,
 * and then makes the same list of calls one after the other. The times are kept by path, so that
 * those of the year can be divided by those of the first day. Both rounds therefore need the same
 * paths.
 */
import { findText } from '../../backend/content/articles.ts'
import { texts } from '../../backend/content/texts.ts'
import { addPupil, pupils } from '../../backend/homework/classes.ts'
import { kindOf } from '../../backend/homework/kinds.ts'
import { keepHandIn } from '../../backend/homework/records.ts'
import { homeworks } from '../../backend/homework/tasks.ts'
import { bests } from '../../backend/reading/bests.ts'
import { claim, complete, emptyAccount } from '../../backend/rewards/ledger.ts'
import { keepAccount } from '../../backend/rewards/pointsAccounts.ts'
import { tasks } from '../../backend/rewards/tasks.ts'
import { notePractice } from '../../backend/study/practice-log.ts'
import { startTestServer } from '../../backend/testing.ts'
import type { World } from '../../backend/world.ts'

// How long the server takes for a call when a school has used it for a year, beside the same call on the school's first day.

const PUPILS = 300
const CLASS = 6001
const CLASS_SIZE = 40
const POINTS_TASKS = 5
const PRACTICES_A_DAY = 550
const YEAR = 365
const DAY = 24 * 60 * 60 * 1000
const WARM_UP = 10
const TURNS = 30
const PUPIL = 100_001
const POEM = 500_101

/**
 * Sorts the array it is given. Of an even number it takes the upper middle: index 15 of 30 turns.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/**
 * Goes round the 300 pupils: places 1 and 301 both give 300001, while 0 and 300 give PUPIL, the
 * one the calls ask about.
 */
const useridOf = (place: number) => place % PUPILS ? 300_000 + place % PUPILS : PUPIL

/** Every pupil earns points each day. */
function fillPoints(world: World, begun: number): void {
  const daily = tasks.filter(({ freq }) => freq === 'daily').slice(0, POINTS_TASKS)
  // One account goes through all the days, and each pupil gets a clone. Without the clone all
  // would share one object.
  const account = emptyAccount()
  for (let at = begun; at < Date.now(); at += DAY) {
    for (const task of daily) claim(account, complete(account, task, at)!.id, at)
  }
  for (let pupil = 0; pupil < PUPILS; pupil++) keepAccount(world, useridOf(pupil), structuredClone(account))
}

/** A whole class hands in every task that it has. */
function fillClass(world: World): void {
  // Begins at 1, because place 0 would be PUPIL. So 39 pupils are added.
  for (let pupil = 1; pupil < CLASS_SIZE; pupil++) addPupil(world, `学生${pupil}`, useridOf(pupil), CLASS)
  // A pupil without an account counts as userid 0 and drops out. Only ids above 300000 stay, as
  // useridOf gives them.
  const children = pupils(world).list().filter(({ accounts: [userid = 0] }) => userid > 300_000)
  for (const homework of homeworks().filter(({ classId }) => classId === CLASS)) {
    for (const [place, { memberId, accounts }] of children.entries()) {
      const result = kindOf(homework).madeUp(homework, 200_001 + place % 5, 1 + place % 5)
      keepHandIn(world, { ...result, homeworkId: homework.id, memberId, userid: accounts[0]!, at: homework.publishAt })
    }
  }
}

/** Every pupil does the same, the one who asks afterwards, too. All begin with the same poem. */
function fill(world: World, days: number): void {
  const begun = Date.now() - days * DAY
  const articles = [findText(POEM)!.text, ...texts.filter(({ id }) => findText(id) && id !== POEM)]
  world.store.together(() => {
    for (let id = 1; id <= PRACTICES_A_DAY * days; id++) {
      const userid = useridOf(id)
      // The article changes every 300 ids and starts over after the last: ids 1 to 299 take the
      // first, 300 to 599 the second.
      const { id: articleId, title: [title] } = articles[Math.floor(id / PUPILS) % articles.length]!
      // Spreads the practices evenly, one about every 157 seconds. Number 550 falls exactly one
      // day after the beginning.
      const at = begun + id * DAY / PRACTICES_A_DAY
      const [score, level] = [60 + id % 40, 1 + id % 3]
      notePractice(world, { id, userid, action: 'read', from: 'textbook', title, at, done_at: at, complete: true, score, duration: 40, error_count: 2, chapter_id: articleId, group: 'primary-textbook', level, read_sections: [] })
      // The key joins article, level and pupil. Practice 1 has level 2 and goes under
      // read-500101-2-300001; a later one with the same three gets the same key.
      bests(world).put(['read', articleId, level, userid].join('-'), { id, kind: 'read', userid, articleId, title, group: 'primary-textbook', level, paragraphs: [], at, score })
    }
    fillPoints(world, begun)
    fillClass(world)
  })
}

async function measureCalls(days: number) {
  const server = await startTestServer({ prepare: world => fill(world, days) })
  const { token } = await server.signIn()
  const sound = await server.control('hear', { userid: PUPIL, score: 90 })
  // The Swedish locale writes year, month and day in this order with hyphens, so slice(0, 8) below
  // keeps all but the day, and '01' makes it the first of the month.
  const [today, yesterday] = [Date.now(), Date.now() - DAY].map(time => new Date(time).toLocaleDateString('sv')) as [string, string]
  const reading = { chapter_id: POEM, chapter_name: '静夜思', sentence_index: 0, isend: 1, level: 1, scoreinfo: { SuggestedScore: 90, tmp_audio_url: sound } }
  // Stores one reading beforehand, because the query of a record below needs the id of one that
  // exists.
  const { data: { record_id } } = await server.call('/api/product/yw/read/record/store', reading, token)
  const calls: [string, object][] = [
    ['/api/product/yw/user/action/record/query', { userid: PUPIL, date: today }],
    ['/api/product/yw/user/learning/date/query', { userid: PUPIL, start_date: today.slice(0, 8) + '01', end_date: today }],
    ['/api/product/yw/study/report/query', { date: yesterday }],
    ['/api/product/yw/read/record/store', reading],
    ['/api/product/yw/read/record/query', { record_id }],
    ['/api/product/yw/read/rank', { article_id: POEM, level: 1 }],
    ['/api/product/user/info/get', {}],
    ['/api/product/user/point/info', {}],
    ['/api/product/user/point/task/list', {}],
    ['/api/teach/homework/for/student/v2', { student_id: 5001, classroom_id: 61001 }],
    ['/api/teach/homework/rank', { homework_id: 8151 }],
    ['/api/teach/homework/analyse', { homework_id: 8151 }],
    ['/api/teach/classroom/weekly/report', { id: CLASS }],
    ['/api/teach/level/rank', { plan_id: 8801 }],
  ]
  const times = new Map<string, number>()
  for (const [path, params] of calls) {
    // These turns aren't timed, so what only the first calls cost stays out of the median.
    for (let turn = 0; turn < WARM_UP; turn++) await server.call(path, params, token)
    const taken: number[] = []
    for (let turn = 0; turn < TURNS; turn++) {
      const start = performance.now()
      await server.call(path, params, token)
      taken.push(performance.now() - start)
    }
    times.set(path, median(taken))
  }
  await server.close()
  return times
}

/** Milliseconds of the call in the middle and of the slowest, and how many times as long as on the first day a call takes at worst. */
export async function measureSchoolYear() {
  // One after the other: the first server is closed before the second starts, so they don't
  // compete for the processor.
  const first = await measureCalls(1)
  const full = await measureCalls(YEAR)
  const slowest = [...full].sort(([, a], [, b]) => b - a)[0]!
  // The largest ratio, not that of the slowest call: 6 ms after 2 ms counts as 3, even if another
  // call takes 20 ms.
  const growth = Math.max(...[...full].map(([path, time]) => time / first.get(path)!))
  return { middle: median([...full.values()]), worst: slowest[1], growth }
}
