/*
 * Works out how one pupil did in past contests, for a paged history and for a list of dates. Both
 * answers come from resultsOf, which walks the days of contestDays from the newest back and looks
 * the pupil up in the standings of each day's poem. Nothing is stored here, so each call computes
 * the results anew.
 */
import type { ContestResult, ContestSummary } from '../../src/records/historyRank/answers.ts'
import { dayOf } from '../accounts.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import { entriesOf, standingsOf } from '../programmes/contest.ts'
import { poemOf } from '../programmes/poem-challenge.ts'
import { findClassmate } from '../reading/classmates.ts'
import type { World } from '../world.ts'

const DAY = 24 * 60 * 60 * 1000
const REMEMBERED = 20

/** The days on which somebody may have taken part. The classmates do so every day. */
function contestDays(world: World, userid: number): string[] {
  // Counts back from today, so the list holds today and the 19 days before it.
  if (findClassmate(userid)) return Array.from({ length: REMEMBERED }, (_, ago) => dayOf(Date.now() - ago * DAY))
  return [...new Set(entriesOf(world, userid).map(({ day }) => day))].sort().reverse()
}

/**
 * A day without a poem for the grade, or without the pupil in its standings, is left out. Without
 * a usable userid the signed-in pupil is meant.
 */
function resultsOf({ params, user, world }: Call): ContestResult[] {
  const userid = Number(params.userid) || user.userid
  return contestDays(world, userid).flatMap((day) => {
    const text = poemOf(world, Number(params.grade_id), day)
    const entry = text && standingsOf(world, text.id, day).find(entry => entry.userid === userid)
    return entry ? [{ date_at: day, score: entry.score, rank: entry.rank }] : []
  })
}

/**
 * Places are counted over all results, not just the page: page 2 of size 5 lists results 6 to 10.
 */
function history(call: Call): { list: ContestResult[], summary: Whole<ContestSummary> } {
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
