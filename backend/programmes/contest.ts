import type { Contestant, DailyRankEntry, DailyRankRow } from '../../src/programmes/contest/answers.ts'
import { dayOf } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { ENOUGH_READ } from '../reading/bests.ts'
import { contestReadings } from '../reading/classmates.ts'
import { pointsOf } from '../reading/rank.ts'
import { canCompete, type ReadingRecord, totals } from '../reading/record.ts'
import { publicCard } from '../reading/report.ts'
import { finishedReading, sealReading } from '../reading/store.ts'
import { remembered } from '../remembered.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

interface Entry {
  day: string
  articleId: number
  userid: number
  recordId: number
  score: number
  seconds: number
  /** When it was read, to the second in which it began. */
  at: number
}

/** One for each pupil, text and day: a text returns within weeks. */
const entries = defineCollection<Entry>('contest-entries', [['day', 'articleId'], 'userid'])

export const entriesOf = (world: World, userid: number) => entries(world).where('userid', userid)

/** How many others take part: in one grade more than the ranking shows, in another nobody. */
const rivals: Record<number, number> = { 2: 62, 6: 0 }
const USUAL_RIVALS = 12

function entryOf(record: ReadingRecord): Omit<Entry, 'day'> {
  const { score, duration } = totals(record)
  const at = record.at - 1000 * (record.sections[0]?.duration ?? 0)
  return { articleId: record.articleId, userid: record.userid, recordId: record.id, score, seconds: duration, at }
}

/** The higher score, then the shorter time, then who was earlier. */
const compare = (one: Omit<Entry, 'day'>, other: Omit<Entry, 'day'>) =>
  other.score - one.score || one.seconds - other.seconds || one.at - other.at

const entriesOfRivals = remembered((articleId: number) => {
  const found = findText(articleId)
  return found && contestReadings(articleId, rivals[found.book.grade_id] ?? USUAL_RIVALS).map(entryOf)
})

/** Everybody who read the text for the contest of that day, the best first. */
export function standingsOf(world: World, articleId: number, day: string) {
  const own = entries(world).where({ day, articleId })
  return [...own, ...entriesOfRivals(articleId) ?? []].sort(compare).map((entry, i) => ({ ...entry, rank: i + 1 }))
}

const DAY = 24 * 60 * 60 * 1000

/** The contest whose text the pupil saw is that of the device's own day, which may be the one before or after ours: abroad, or where the clock is wrong. */
function contestDay(began: number, said: unknown): string {
  const possible = [began, began - DAY, began + DAY].map(dayOf)
  return possible.find(day => day === said) ?? possible[0]!
}

/** The score is what the record says. */
function enter(call: Call): void {
  const { params, user, world } = call
  const record = finishedReading(call, params.record_id)
  if (!canCompete(record) || record.kind !== 'read' || record.articleId !== Number(params.id)) throw new Refusal(400, '这次朗读不能参加挑战，请重新朗读')
  if (totals(record).completion < 100 * ENOUGH_READ) throw new Refusal(400, '这一篇还没有读完整，从头到尾读一遍再来挑战吧')
  sealReading(world, record.id)
  const entry = entryOf(record)
  const day = contestDay(entry.at, params.day)
  const key = `${day}-${entry.articleId}-${user.userid}`
  const best = entries(world).get(key)
  if (!best || compare(entry, best) < 0) entries(world).put(key, { ...entry, day })
}

const card = (world: World, userid: number): Whole<Contestant> => ({ ...publicCard(userid, world), point_num: pointsOf(world, userid) })

function ranking({ params, world }: Call): { list: DailyRankRow[] } {
  const [page, size] = [Math.max(1, Number(params.page) || 1), Math.max(1, Number(params.size) || 50)]
  const shown = standingsOf(world, Number(params.id), String(params.date)).slice((page - 1) * size, page * size)
  return { list: shown.map(({ recordId, userid, rank, score }) => ({ ...card(world, userid), record_id: recordId, rank, score })) }
}

function own({ params, user, world }: Call): Whole<DailyRankEntry> {
  const entry = standingsOf(world, Number(params.id), String(params.date)).find(({ userid }) => userid === user.userid)
  return { ...card(world, user.userid), rank: entry ? { rank: entry.rank, score: entry.score, record_id: entry.recordId } : null }
}

/** The daily reading contest. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/poem/challenge/store': enter,
    '/api/product/yw/poem/challenge/rank': ranking,
    '/api/product/yw/poem/challenge/user': own,
  },
})
