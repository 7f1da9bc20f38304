import { wordLesson } from '../content/articles.ts'
import { books } from '../content/books.ts'
import { type Call, defineFamily, type Params, Refusal } from '../family.ts'
import { wordsAsRead } from '../literacy/wordSets.ts'
import { publicCard } from '../reading/report.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId, notePractice } from '../study/practice-log.ts'
import type { World } from '../world.ts'

/** What happened to one word. */
interface PlayedWord {
  id: number
  error_count: number
  /** How often it was asked, so far as the game tells. */
  total_count?: number
  /** Seconds. */
  duration?: number
}

export interface ArcadeReport {
  id: number
  userid: number
  game_type: GameType
  book_id: number
  article_id: number
  /** The level of a game that has levels of its own. */
  entity_id: number
  /** Seconds. */
  duration: number
  stars: number
  list: PlayedWord[]
  at: number
}

const titles = {
  whack_a_mole: '打地鼠',
  ninja: '斩词忍者',
  balloon: '气球大作战',
  defense: '生字防守战',
  chaizi: '拆字挑战',
  polyphonic_match: '多音字分拣',
}
export type GameType = keyof typeof titles

const MOST_WORDS = 1000

const reports = defineSeededCollection<ArcadeReport>('arcade-games', [])

const amount = (value: unknown, most = Number.MAX_SAFE_INTEGER) => Math.min(most, Math.max(0, Math.round(Number(value)) || 0))

const playedWord = ({ id, error_count, total_count, duration }: Params): PlayedWord => ({
  id: amount(id),
  error_count: amount(error_count),
  ...total_count !== undefined && { total_count: amount(total_count) },
  ...duration !== undefined && { duration: amount(duration) },
})

const missedWords = ({ list }: ArcadeReport) => list.filter(({ error_count }) => error_count)

function create({ params, user, world }: Call) {
  const { game_type, list } = params
  if (!Object.hasOwn(titles, game_type) || !Array.isArray(list) || list.length > MOST_WORDS) throw new Refusal(400, '游戏记录不完整，请重新提交')
  const report: ArcadeReport = {
    id: newRecordId(world),
    userid: user.userid,
    game_type,
    book_id: amount(params.book_id),
    article_id: amount(params.article_id),
    entity_id: amount(params.entity_id),
    duration: amount(params.duration),
    stars: amount(params.stars, 3),
    list: list.map(playedWord),
    at: Date.now(),
  }
  const { id, userid, book_id, article_id, duration, stars, at } = report
  reports(world).put(id, report)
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
  return { id, duration, stars }
}

export function arcadeReport(world: World, id: unknown) {
  const report = reports(world).get(String(id))
  if (!report) throw new Refusal(404, '记录不存在或已失效')
  return report
}

/** The words of a game, each with how it went. */
function playedWords({ list, article_id }: ArcadeReport) {
  const words = new Map(wordsAsRead(list.map(({ id }) => id), wordLesson(article_id)).map(word => [word.id, word]))
  return list.flatMap((played) => {
    const word = words.get(played.id)
    return word ? [{ ...played, word: word.value, chinese: word.syllables.join(' ') }] : []
  })
}

/** The words that went wrong. */
export const missedIn = (world: World, id: number) =>
  playedWords(arcadeReport(world, id)).filter(({ error_count }) => error_count).map(({ word }) => word)

/** Shared cards open reports, so others may read them. */
function detail({ params, world }: Call) {
  const report = arcadeReport(world, params.id)
  const { id, userid, game_type, book_id, duration, stars } = report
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
  const own = reports(world).list().filter(({ userid, game_type, book_id, article_id, stars }) =>
    userid === user.userid && game_type === params.game_type && book_id === Number(params.book_id) && article_id && stars)
  return { list: [...new Set(own.map(({ article_id }) => article_id))] }
}

/** How the arcade games went. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/game/report/create': create,
    '/api/product/yw/game/report/query': detail,
    '/api/product/yw/game/checked/article/list': finishedTexts,
  },
})
