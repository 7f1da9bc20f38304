/*
 * Keeps the arcade games that pupils have played and answers how they went. A new game is checked
 * and rounded, stored, and then passed on to the statistics and the practice log. Lookups for a
 * report try the stored games first and then the classmates' games, which are computed from their
 * id. Games hold only word ids and counts; the words themselves are added when a report is read.
 * Finished texts and levels aren't stored separately but derived from the stored games.
 */
import { wordLesson } from '../content/articles.ts'
import type { GameReport, GameReportDetail, GameReportDetailEntry, GameReportEntry, GameType, StoredGameReport } from '../../src/games/arcade/reports/gameReport.ts'
import { books } from '../content/books.ts'
import { countPractice } from '../core/statistics.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { bookOfWords, wordsAsRead } from '../literacy/wordSets.ts'
import { amount, listOf } from '../params.ts'
import { publicCard } from '../reading/report.ts'
import { madeAt } from '../workDates.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId, notePractice } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { chaiziLevels } from './chaiziLevels.ts'
import { classmatesGame, firstGames } from './firstArcadeGames.ts'
import { polyphoneLevels, polyphoneStars } from './polyphoneLevels.ts'

/** A game as it was played. */
export interface ArcadeReport extends GameReport {
  id: number
  userid: number
  /**
   * 0 where the game names no book, as in homework; `detail` then looks for one through the words.
   */
  book_id: number
  article_id: number
  /**
   * The level that was played, in games that have levels.
   */
  entity_id: number
  /**
   * 0 means played but not finished, so the text stays out of `finishedTexts`.
   */
  stars: number
  at: number
}

/**
 * Its keys are also the list of game types that `create` accepts, so a new type needs a title
 * here.
 */
const titles: Record<GameType, string> = {
  whack_a_mole: '打地鼠',
  ninja: '斩词忍者',
  balloon: '气球大作战',
  defense: '生字防守战',
  chaizi: '拆字挑战',
  polyphonic_match: '多音字分拣',
}

/**
 * A list of exactly 1000 words is still accepted.
 */
const MOST_WORDS = 1000

/**
 * The last argument names the three fields by which `finishedTexts` searches; `finishedLevels`
 * searches by the first two.
 */
const reports = defineSeededCollection<ArcadeReport>('arcade-games', firstGames.map(game => [game.id, game]), [['userid', 'game_type', 'book_id']])

const whole = (value: unknown, most = Number.MAX_SAFE_INTEGER) => Math.round(amount(value, most))

/**
 * Copies known fields only. Optional counts stay absent when they weren't sent, because a
 * total_count of 0 has a meaning of its own: the word was never asked.
 */
const playedWord = ({ id, error_count, total_count, duration }: Params): GameReportEntry => ({
  id: whole(id),
  error_count: whole(error_count),
  ...total_count !== undefined && { total_count: whole(total_count) },
  ...duration !== undefined && { duration: whole(duration) },
})

/**
 * Keeps one entry for each missed word, so three errors in the same word count once.
 */
const missedWords = ({ list }: ArcadeReport) => list.filter(({ error_count }) => error_count)

/** Ids of the words that went wrong; none where no arcade game has that id. */
export function missedInArcade(world: World, id: number): number[] {
  // Looks at stored games only; the id of a classmate's computed game gives an empty list.
  const report = reports(world).get(id)
  return report ? missedWords(report).map(word => word.id) : []
}

/** Games with levels of their own. A report finishes one of them. */
const levelsOf: Partial<Record<GameType, { id: number }[]>> = { chaizi: chaiziLevels, polyphonic_match: polyphoneLevels }

/**
 * Takes the stars from the app, except in the polyphone game, where they follow from the level,
 * the duration and the sum of all errors.
 */
function starsFor(game_type: GameType, { entity_id, stars }: Params, duration: number, played: GameReportEntry[]): number {
  const isPlayed = ({ id }: { id: number }) => id === Number(entity_id)
  // For a game without levels the chain gives undefined, not false, so it passes. Only a game with
  // levels can be refused here.
  if (levelsOf[game_type]?.some(isPlayed) === false) throw new Refusal(404, '没有这一关')
  if (game_type !== 'polyphonic_match') return whole(stars, 3)
  // The level surely exists, since an unknown one was refused above.
  return polyphoneStars(polyphoneLevels.find(isPlayed)!, duration, played.reduce((errors, { error_count }) => errors + error_count, 0))
}

function create({ params, user, world }: Call): Whole<StoredGameReport> {
  const { game_type, list } = params
  // `Object.hasOwn` keeps inherited names such as "toString" from passing as game types. The
  // length is checked before any word is converted.
  if (!Object.hasOwn(titles, game_type) || !Array.isArray(list) || list.length > MOST_WORDS) throw new Refusal(400, '游戏记录不完整，请重新提交')
  const duration = whole(params.duration)
  const played = listOf(list).map(playedWord)
  // `starsFor` may still throw while this object is built, which is why storing and counting come
  // after it.
  const report: ArcadeReport = {
    id: newRecordId(world),
    userid: user.userid,
    game_type,
    book_id: whole(params.book_id),
    article_id: whole(params.article_id),
    entity_id: whole(params.entity_id),
    duration,
    stars: starsFor(game_type, params, duration, played),
    list: played,
    at: madeAt(params),
  }
  const { id, userid, book_id, article_id, stars, at } = report
  reports(world).put(id, report)
  countPractice(world, userid, duration, at)
  // The total leaves out words with a total_count of 0 but includes those without one: counts of
  // 4, 0 and none give 2.
  notePractice(world, {
    id,
    userid,
    action: 'game',
    from: game_type,
    title: titles[report.game_type],
    at,
    complete: true,
    duration,
    total: report.list.filter(({ total_count }) => total_count !== 0).length,
    error_count: missedWords(report).length,
    book_id,
    chapter_id: article_id,
  })
  // The stars go back because they may differ from those that were sent.
  return { id, duration, stars }
}

/**
 * An id that is neither stored nor that of a classmate's game ends in a 404 for every caller.
 */
function arcadeReport(world: World, id: unknown) {
  const report = reports(world).get(String(id)) ?? classmatesGame(Number(id))
  if (!report) throw new Refusal(404, '记录不存在或已失效')
  return report
}

export type PlayedWord = GameReportEntry & Whole<Pick<GameReportDetailEntry, 'word' | 'chinese'>>

/** The words of a game, each with how it went. */
export function playedWords({ list, article_id }: Pick<ArcadeReport, 'list' | 'article_id'>): PlayedWord[] {
  // The map finds words by id, while the result follows the order of the game's list. Words that
  // can't be found are dropped, so the result may be shorter than the list.
  const words = new Map(wordsAsRead(list.map(({ id }) => id), wordLesson(article_id)).map(word => [word.id, word]))
  return list.flatMap((played) => {
    const word = words.get(played.id)
    return word ? [{ ...played, word: word.value, chinese: word.syllables.join(' ') }] : []
  })
}

export const wordsPlayedIn = (world: World, id: number) => playedWords(arcadeReport(world, id))

/** Shared cards open reports, so others may read them. */
function detail({ params, world }: Call): Whole<GameReportDetail, 'book'> & { id: number } {
  const report = arcadeReport(world, params.id)
  const { id, userid, game_type, duration, stars, list } = report
  // Homework names words, but no book.
  const book_id = report.book_id || bookOfWords(list.map(word => word.id)) || 0
  // Name and picture belong to the player, not to the pupil who asks.
  const { nickname, avatar } = publicCard(userid, world)
  const book = books.find(book => book.book_id === book_id)
  return {
    id,
    game_type,
    duration,
    stars,
    product_user_id: userid,
    user_name: nickname,
    user_avatar: avatar,
    book_id,
    book: book && { book_id, name: book.book_name, version_name: '通用版' },
    error_item_count: missedWords(report).length,
    result_detail: { list: playedWords(report) },
  }
}

/** The texts of a book that the pupil has finished in one game. Without a star it was played, but not finished. */
function finishedTexts({ params, user, world }: Call) {
  // An unknown game type isn't refused; it matches no game and gives an empty list.
  const own = reports(world).where({ userid: user.userid, game_type: String(params.game_type) as GameType, book_id: Number(params.book_id) })
    .filter(({ article_id, stars }) => article_id && stars)
  // A text finished in several games is listed once.
  return { list: [...new Set(own.map(({ article_id }) => article_id))] }
}

/** The levels of a game that the pupil has finished, once and for all. */
export const finishedLevels = (world: World, userid: number, game: GameType) =>
  new Set(reports(world).where({ userid, game_type: game }).map(({ entity_id }) => entity_id))

/** How the arcade games went. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/game/report/create': create,
    '/api/product/yw/game/report/query': detail,
    '/api/product/yw/game/checked/article/list': finishedTexts,
  },
})
