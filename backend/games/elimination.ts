import type { EliminationRecordDetail } from '../../src/games/elimination/answers.ts'
import { PUPIL } from '../accounts.ts'
import { findText, wordLesson } from '../content/articles.ts'
import { wordChapters } from '../content/wordChapters.ts'
import { countPractice } from '../core/statistics.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { wordsAsRead, wordSet } from '../literacy/wordSets.ts'
import { amount, ids, listOf } from '../params.ts'
import { publicCard } from '../reading/report.ts'
import { madeAt } from '../workDates.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId } from '../study/practice-log.ts'
import type { World } from '../world.ts'

/** One character of a cleared board. */
interface ClearedWord { id: number, value: string, py: string, /** Seconds on the clock. */ complete_at: number, err_count: number }

interface EliminationRecord {
  id: number
  userid: number
  book_id: number
  catalog_id: number
  catalog_name: string
  duration: number
  stars: number
  word_detail: ClearedWord[]
  word_group_id?: string
  at: number
}

const MOST_WORDS = 1000
/** 班级学生 has cleared 《小老鼠上灯台》. */
export const FIRST_ELIMINATION = 900_000_001

/** A game that was played before anybody came: all characters of a lesson, with errors at the first ones. */
function played(place: number, userid: number, catalogId: number, secondsEach: number, errors: number[]): [number, EliminationRecord] {
  const { title, book_id, tables } = wordLesson(catalogId)!
  const words = [...tables.level_one, ...tables.level_two]
  const id = FIRST_ELIMINATION + place
  return [id, {
    id,
    userid,
    book_id,
    catalog_id: catalogId,
    catalog_name: title,
    duration: words.length * secondsEach,
    stars: secondsEach <= 5 ? 3 : 2,
    word_detail: words.map((word, i) => ({ ...word, complete_at: (i + 1) * secondsEach, err_count: errors[i] ?? 0 })),
    at: 0,
  }]
}

const records = defineSeededCollection<EliminationRecord>('elimination-games', [
  played(0, PUPIL, 600109, 4, []),
  played(1, 200001, 600101, 6, [2, 0, 1]),
], ['userid'])

/** What the app calls a game that isn't about a lesson. */
const NAMES = ['错字练习', '汉字消消乐练习', '消消乐']

/** What the app tells of each character. The characters themselves are ours: others open the report. */
function clearedWords({ word_detail, catalog_id }: Params): ClearedWord[] {
  const told = listOf(word_detail)
  const known = new Map(wordsAsRead(ids(told.map(({ id }) => id)), wordLesson(Number(catalog_id))).map(word => [word.id, word]))
  return told.flatMap(({ id, complete_at, err_count }) => {
    const word = known.get(Number(id))
    return word ? { id: word.id, value: word.value, py: word.syllables.join(','), complete_at: amount(complete_at), err_count: amount(err_count) } : []
  })
}

function store({ params, user, world }: Call) {
  const words = clearedWords(params)
  if (!words.length || words.length > MOST_WORDS) throw new Refusal(400, '游戏记录不完整，请重新提交')
  const [id, duration, at] = [newRecordId(world), amount(params.duration), madeAt(params)]
  countPractice(world, user.userid, duration, at)
  records(world).put(id, {
    id,
    userid: user.userid,
    book_id: amount(params.book_id),
    catalog_id: amount(params.catalog_id),
    catalog_name: NAMES.find(name => name === params.catalog_name) ?? wordSet(words.map(word => word.id), wordLesson(Number(params.catalog_id))).title,
    duration,
    stars: amount(params.stars, 3) || 1,
    word_detail: words,
    ...amount(params.word_group_id) && { word_group_id: String(amount(params.word_group_id)) },
    at,
  })
  return { id }
}

export function eliminationRecord(world: World, id: unknown) {
  const record = records(world).get(String(id))
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  return record
}

/** Ids of the characters that went wrong; none where no elimination game has that id. */
export const missedInElimination = (world: World, id: number): number[] =>
  (records(world).get(id)?.word_detail ?? []).filter(({ err_count }) => err_count).map(word => word.id)

/** Shared cards open records, so others may read them. */
function detail({ params, world }: Call): Whole<EliminationRecordDetail, 'word_group_id'> {
  const { userid, at: _, word_group_id, ...record } = eliminationRecord(world, params.id)
  const { nickname, avatar } = publicCard(userid, world)
  return {
    ...record,
    word_group_id,
    user_id: userid,
    user_name: nickname,
    user_avatar: avatar,
    word_count: record.word_detail.length,
    word_err_count: record.word_detail.filter(word => word.err_count).length,
  }
}

/** The lessons of a book whose characters the pupil has all cleared in one game. What joined a lesson later isn't asked for: most finished it without. */
function finishedLessons({ params, user, world }: Call) {
  const games = records(world).where('userid', user.userid)
    .map(({ word_detail }) => new Set(word_detail.map(({ value }) => value)))
  const lessons = (wordChapters(Number(params.book_id)) ?? []).flatMap(unit => unit.children)
  const isFinished = ({ article_id, words }: typeof lessons[number]) => {
    const { joined = '' } = findText(article_id)!.text.words!
    const asked = words.filter(word => !joined.includes(word))
    return asked.length > 0 && games.some(cleared => asked.every(word => cleared.has(word)))
  }
  return { catalog_id: lessons.filter(isFinished).map(({ id }) => id) }
}

/** The games in which characters are cleared by pairing them with their pinyin. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/game/xxl/create': store,
    '/api/product/yw/game/xxl/detail': detail,
    '/api/product/yw/game/xxl/catalog/get': finishedLessons,
  },
})
