/*
 * Serves the levels of the typo hunt, takes in finished hunts and reports on them. A hunt is
 * checked against the level's own list of typos, given its stars and put into one collection, from
 * which both the status of a grade's levels and the reports are read. That collection starts with
 * seeded hunts, so a pupil's first result already has others to be compared with. The report needs
 * the id that storing returned, and works out the comparison anew at each call.
 */
import type { TypoArticle, TypoLevel as ShownLevel, TypoLevelStatus, TypoRecord } from '../../src/games/typo/answers.ts'
import { PENALTY } from '../../src/games/typo/rules.ts'
import { PUPIL } from '../accounts.ts'
import { countPractice } from '../core/statistics.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { madeAt } from '../workDates.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { type TypoLevel, typoLevels } from './typoLevels.ts'

/** A hunt that was played. */
interface Hunt {
  id: number
  userid: number
  level_id: number
  /** Seconds, penalties included. */
  duration: number
  /** Places in the level's list of typos. */
  found_indexes: number[]
  error_count: number
  /**
   * 0 to 3, settled when the hunt is stored; 0 means not passed.
   */
  stars: number
}

const CLASSMATES = [200001, 200002, 200003]
const FIRST_SEED = 910_000_001
/**
 * A day in seconds, the most that a single hunt can last.
 */
const LONGEST = 24 * 60 * 60

/**
 * Ids may come as text, "301" as well as 301; an unknown one ends the call with a 404.
 */
const levelOf = (id: unknown): TypoLevel => {
  const level = typoLevels.find(known => known.id === Number(id))
  if (!level) throw new Refusal(404, '没有这一关')
  return level
}

/**
 * A level with four typos gives [0, 1, 2, 3].
 */
const everyTypo = ({ article }: TypoLevel) => article.typo_chars.map((_, place) => place)

/** Only a level whose typos were all found is passed; wrong taps cost stars. */
function starsFor(level: TypoLevel, found: number[], errors: number): number {
  // Only the length is compared, so callers must pass places that are valid and distinct.
  if (found.length < level.article.typo_chars.length) return 0
  if (errors === 0) return 3
  return errors <= 2 ? 2 : 1
}

function played(level: TypoLevel, userid: number, error_count: number, seconds: number): Hunt {
  const found_indexes = everyTypo(level)
  // Each level has ten ids to itself. Whoever isn't a classmate has index -1 and gets the first:
  // at level 301 that is 910003011, and 200002 gets 910003013. More than nine classmates would run
  // into the next level's ids.
  const id = FIRST_SEED + level.id * 10 + CLASSMATES.indexOf(userid) + 1
  return { id, userid, level_id: level.id, duration: seconds + PENALTY * error_count, found_indexes, error_count, stars: starsFor(level, found_indexes, error_count) }
}

/**
 * In every level the classmates make 0, 2 and 4 errors, which gives 3, 2 and 1 stars, at 4, 6 and
 * 8 seconds for each typo plus penalties. The pupil has passed the first nine levels of grade 3
 * with the remainder of the number by 4 as errors: level 3 has one star, level 4 three.
 */
const records = defineSeededCollection<Hunt>('typo-hunts', [
  ...typoLevels.flatMap(level => CLASSMATES.map((userid, place) => played(level, userid, place * 2, (4 + 2 * place) * level.article.typo_chars.length))),
  ...typoLevels.filter(({ grade, number }) => grade === 3 && number <= 9).map(level => played(level, PUPIL, level.number % 4, 20 + level.number)),
].map(record => [record.id, record]), ['level_id', 'userid'])

const resultsOf = (world: World, levelId: number) => records(world).where('level_id', levelId)

/**
 * Stars decide, then the shorter time. With both equal neither is better.
 */
const isBetter = (one: Hunt, other: Hunt) => one.stars > other.stars || (one.stars === other.stars && one.duration < other.duration)

/** How many of the other players this result beats, in per cent: those who never did as well. */
function exceed(world: World, record: Hunt): number {
  const others = resultsOf(world, record.level_id).filter(({ userid }) => userid !== record.userid)
  const players = new Set(others.map(({ userid }) => userid))
  // One hunt that isn't beaten, a tie included, keeps its player here, however poor that player's
  // other hunts are. With one such player among four, the result is 75.
  const unbeaten = new Set(others.filter(other => !isBetter(record, other)).map(({ userid }) => userid))
  return players.size ? 100 * (players.size - unbeaten.size) / players.size : 0
}

/**
 * Levels never tried are left out; status 0 stands for tried but not passed, 1 for passed.
 */
function bestStars({ params, user, world }: Call): { list: TypoLevelStatus[] } {
  const own = records(world).where('userid', user.userid)
  const levels = typoLevels.filter(({ grade }) => grade === Number(params.grade_id))
  return {
    list: levels.flatMap(({ id }): TypoLevelStatus[] => {
      const results = own.filter(record => record.level_id === id)
      const stars = Math.max(0, ...results.map(record => record.stars))
      return results.length ? [{ level_id: id, stars, status: Number(stars > 0) }] : []
    }),
  }
}

function store({ params, user, world }: Call) {
  const level = levelOf(params.level_id)
  const reported: unknown[] = Array.isArray(params.found_indexes) ? params.found_indexes : []
  // Filtering the level's own places, not the reported ones, drops duplicates and strangers and
  // keeps the order. The comparison is strict, so the text "0" finds nothing.
  const found_indexes = everyTypo(level).filter(place => reported.includes(place))
  const error_count = Math.max(0, Math.trunc(Number(params.error_count)) || 0)
  // Missing, unreadable or negative times become 1.
  const duration = Math.min(LONGEST, Math.max(1, Math.trunc(Number(params.duration)) || 1))
  const id = newRecordId(world)
  // Penalties aren't time spent, so they are taken off again; the floor of 0 covers a reported
  // time shorter than its penalties.
  countPractice(world, user.userid, Math.max(0, duration - PENALTY * error_count), madeAt(params))
  records(world).put(id, { id, userid: user.userid, level_id: level.id, duration, found_indexes, error_count, stars: starsFor(level, found_indexes, error_count) })
  return { id }
}

function report({ params, user, world }: Call): Whole<TypoRecord, 'next_level'> {
  const record = records(world).get(String(params.record_id))
  // A missing record and another pupil's get the same answer.
  if (record?.userid !== user.userid) throw new Refusal(404, '记录不存在或已失效')
  const level = levelOf(record.level_id)
  // Stays within the grade: after its last level there is no next one.
  const next = typoLevels.find(({ grade, number }) => grade === level.grade && number === level.number + 1)
  return {
    ...record,
    result: Number(record.stars > 0),
    exceed: exceed(world, record),
    next_level: next && { id: next.id },
    article: { typo_chars: level.article.typo_chars },
  }
}

/** The hunt for wrong characters in short texts. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/typo/level/list': ({ params }) =>
      ({ list: typoLevels.filter(({ grade }) => grade === Number(params.grade_id)).map(({ id, number }): Whole<ShownLevel> => ({ id, level_no: number })) }),
    '/api/product/yw/typo/level/status': bestStars,
    '/api/product/yw/typo/article/get': ({ params }): Whole<TypoArticle, 'mirel_goods'> => levelOf(params.level_id).article,
    '/api/product/yw/typo/record/store': store,
    '/api/product/yw/typo/record/query': report,
  },
})
