import { type Call, defineFamily } from '../family.ts'
import { poemOf } from '../programmes/poem-challenge.ts'
import { classmatesReadings } from '../reading/classmates.ts'
import { totals } from '../reading/record.ts'
import { allReadings } from '../reading/store.ts'
import type { World } from '../world.ts'
import { dayOf } from './practices.ts'

interface Result { date_at: string, score: number, rank: number }

const CLASSMATE = 200_001
const DAY = 24 * 60 * 60 * 1000

/** The newest first: days ago, score and rank. */
const classmatesResults: [daysAgo: number, score: number, rank: number][] = [
  [1, 93.6, 9], [2, 92, 10], [4, 84, 50], [5, 83, 51], [7, 71, 0], [8, 99, 1],
  [11, 97, 3], [12, 98, 2], [15, 100, 1], [18, 90, 24], [33, 88, 37], [40, 99, 1],
]

/** Whoever read the day's poem aloud took part in its contest; the best reading counts. */
function ownResults(world: World, userid: number, grade: number): Result[] {
  const best = new Map<string, { score: number, poem: number }>()
  for (const record of allReadings(world)) {
    const [day, { score }] = [dayOf(record.at), totals(record)]
    const isEntry = record.userid === userid && record.kind === 'read' && record.complete && poemOf(grade, day)?.id === record.articleId
    if (isEntry && score > (best.get(day)?.score ?? -1)) best.set(day, { score, poem: record.articleId })
  }
  return [...best].sort().reverse().map(([date_at, { score, poem }]) =>
    ({ date_at, score, rank: 1 + classmatesReadings(poem, 1).filter(rival => totals(rival).score > score).length }))
}

function resultsOf({ params, user, world }: Call): Result[] {
  const userid = Number(params.userid) || user.userid
  if (userid !== CLASSMATE) return ownResults(world, userid, Number(params.grade_id))
  return classmatesResults.map(([daysAgo, score, rank]) => ({ date_at: dayOf(Date.now() - daysAgo * DAY), score, rank }))
}

function history(call: Call) {
  const [page, size] = [Math.max(1, Number(call.params.page) || 1), Number(call.params.size) || 5]
  const all = resultsOf(call)
  const times = (place: number) => all.filter(({ rank }) => rank === place).length
  return {
    list: all.slice((page - 1) * size, page * size),
    summary: { rank_one: times(1), rank_two: times(2), rank_three: times(3), total: all.length },
  }
}

const days = (call: Call) => ({
  list: resultsOf(call).map(({ date_at }) => date_at).filter(day => day >= String(call.params.start_date) && day <= String(call.params.end_date)),
})

/** How a pupil did in the daily reading contests. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/poem/challenge/records': history,
    '/api/product/yw/poem/challenge/record/dates': days,
  },
})
