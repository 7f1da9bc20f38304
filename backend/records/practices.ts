import { dayOf } from '../accounts.ts'
import { firstTexts } from '../content/texts.ts'
import { Refusal } from '../family.ts'
import { statisticsOf } from '../core/statistics.ts'
import { classmatesReadings, findClassmate } from '../reading/classmates.ts'
import { isHidden, isRecorded, type Practice, type PracticeAction, practiceLog } from '../study/practice-log.ts'
import { between } from '../store.ts'
import type { World } from '../world.ts'

const LEVEL = 1
const poems = firstTexts.filter(({ kind }) => kind === 'poem')

export const today = (): string => dayOf(Date.now())

/** "2025-3-6" means the same day as "2025-03-06". */
export function normalDay(date: unknown): string {
  const [, year, month = '', day = ''] = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(String(date)) ?? []
  const normal = `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`
  if (Number.isNaN(Date.parse(normal))) throw new Refusal(400, '日期无效')
  return normal
}

const DAY = 24 * 60 * 60 * 1000
const dayNumber = (day: string) => Math.floor(Date.parse(day) / DAY)
const startOf = (day: string) => Date.parse(`${day}T00:00:00`)

/** The app's calendars go back to here. */
const FIRST_DAY = '2025-01-01'

/** Except on Sundays. */
const doClassmatesPractise = (day: string) => day >= FIRST_DAY && day <= today() && new Date(Date.parse(day)).getUTCDay() > 0

/** Classmates read two poems aloud each day and listen to one, like their readings made up when somebody asks. */
function classmatesDay(userid: number, day: string): Practice[] {
  if (!doClassmatesPractise(day)) return []
  const number = dayNumber(day)
  const at = (time: string) => Date.parse(`${day}T${time}`)
  const chosen = (offset: number) => poems[(2 * number + offset) % poems.length]!
  const read = (offset: number, time: string): Practice[] => {
    const reading = classmatesReadings(chosen(offset).id, LEVEL).find(reading => reading.userid === userid)!
    const [{ score = 0, duration = 0 } = {}] = reading.sections
    return [{
      id: reading.id, userid, action: 'read', from: 'textbook', title: reading.title, at: at(time), complete: true, error_count: 0,
      score, duration, chapter_id: reading.articleId, group: reading.group, level: reading.level, read_sections: [],
    }]
  }
  const heard = chosen(2)
  return [
    ...read(0, '18:05:00'),
    ...read(1, '18:20:00'),
    { id: -number, userid, action: 'listen', from: 'textbook', title: heard.title[0], at: at('18:40:00'), complete: true, chapter_id: heard.id, group: 'primary-textbook' },
  ]
}

/** How often and how long a pupil studied on a day. */
export function countersOn(world: World, userid: number, day: string): Record<string, number> {
  if (!findClassmate(userid)) return statisticsOf(world, userid)[day] ?? {}
  const done = practicesOn(world, userid, day)
  const count = (wanted: PracticeAction) => done.filter(({ action }) => action === wanted).length
  return { online_duration: done.length * 8 * 60_000, read_count: count('read'), listen_count: count('listen') }
}

const wentOn = ({ at, done_at = at }: Practice) => dayOf(done_at) !== dayOf(at)

/** The pupil's rows between two days, both included. What was finished on another day than it was begun stands on both, and only on the later one with its score. */
function rowsBetween(world: World, userid: number, first: string, last: string): Practice[] {
  const days = between(startOf(first), startOf(last) + DAY - 1)
  const begun = practiceLog(world).where({ userid, at: days }).map(row => wentOn(row) ? { ...row, complete: false } : row)
  const finished = practiceLog(world).where({ userid, done_at: days }).filter(wentOn).map(row => ({ ...row, at: row.done_at! }))
  return [...begun, ...finished].filter(row => !isHidden(row))
}

/** What a pupil did on a day, written like "2026-03-05", as far as the pupil left it in the records; the latest first. */
export function practicesOn(world: World, userid: number, day: string): Practice[] {
  if (findClassmate(userid)) return classmatesDay(userid, day).reverse()
  return rowsBetween(world, userid, day, day).sort((a, b) => b.at - a.at)
}

/** The rows that the learning records show of a day. */
export const recordsOn = (world: World, userid: number, day: string) => practicesOn(world, userid, day).filter(isRecorded)

/** The days between the two, both included, of which there are records. */
export function practiceDays(world: World, userid: number, from: string, to: string): string[] {
  if (!findClassmate(userid)) {
    return [...new Set(rowsBetween(world, userid, from, to).filter(isRecorded).map(({ at }) => dayOf(at)))].sort()
  }
  const [first, last] = [Math.max(dayNumber(from), dayNumber(FIRST_DAY)), Math.min(dayNumber(to), dayNumber(today()))]
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => new Date(DAY * (first + index)).toISOString().slice(0, 10)).filter(doClassmatesPractise)
}
