/*
 * Fetches levels and words and stores reports, and turns each raw answer into typed data or
 * throws. The methods of `PolyphoneApi` hand what they receive to a reader, which takes it apart
 * with the small `require` helpers. These start from `unknown`, so a value gets its type only
 * after a check. The readers also test what fields mean together, such as ids that must not repeat
 * or syllables that must fit a word.
 */
import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'
import type { Delivery } from '@/study/outbox/outbox'
import type { GameReport, StoredGameReport } from '../../reports/gameReport'
import { gameWordService, type GameWordService } from '../../words/gameWordService'
import type { PolyphoneLevelGroup, PolyphoneLevelList, PolyphoneLevelRow, PolyphoneWordAnswer, PolyphoneWordRow } from '../answers'
import { type PolyphoneChapter, type PolyphoneLevel, type PolyphoneWordItem, readingChapterIds, readingChapterNames, type ReadingCount } from './polyphoneLevels'

export const levelDataError = '关卡数据异常，请重新加载'
const reportDataError = '报告数据异常，请重试保存'
const MOST_STARS = 3

/** An answer whose fields may hold anything. */
type Fields<Answer> = { [Field in keyof Answer]?: unknown }

// A game on half-sound data would call right answers wrong: one bad field refuses the whole answer.
function check(isSound: boolean): asserts isSound {
  if (!isSound) throw new Error(levelDataError)
}

/**
 * Proves only that the value is an object; its fields stay `unknown`, so each must still go
 * through a check of its own.
 */
function requireRecord<Answer>(value: unknown): Fields<Answer> {
  check(typeof value === 'object' && value !== null && !Array.isArray(value))
  return value
}

function requireList(value: unknown): unknown[] {
  check(Array.isArray(value))
  return value
}

/**
 * Nothing is converted: the text "1" fails, and so do 0 and 1.5. It serves for counts, durations
 * and stars as well as ids.
 */
function requireId(value: unknown): number {
  check(Number.isSafeInteger(value) && Number(value) > 0)
  return value as number
}

function requireText(value: unknown): string {
  check(typeof value === 'string' && !!value.trim())
  return value.trim()
}

/**
 * The caller owns the set, and its lifetime decides how far a value must be unique.
 */
function takeUnused<Value>(used: Set<Value>, value: Value): Value {
  check(!used.has(value))
  used.add(value)
  return value
}

/**
 * `index` stays 0 until `readChapters` has sorted all chapters and can number the levels
 * throughout.
 */
function readLevel(row: Fields<PolyphoneLevelRow>, readingCount: ReadingCount): PolyphoneLevel {
  const word = requireRecord<PolyphoneLevelRow['word']>(row.word)
  const char = requireText(word.word)
  check([...char].length === 1 && (row.is_done === 0 || row.is_done === 1))
  return {
    id: requireId(row.id),
    wordId: requireId(word.id),
    levelNo: requireId(row.level_no),
    done: row.is_done === 1,
    index: 0,
    char,
    chapterId: readingChapterIds[readingCount],
    readingCount,
  }
}

function readChapter(row: Fields<PolyphoneLevelGroup>, counts: Set<number>, ids: Set<number>): PolyphoneChapter {
  const count = takeUnused(counts, requireId(row.pinyin_count)) as ReadingCount
  // The cast above proves nothing; this lookup does, and it must come before `count` picks an id
  // and a name.
  check(count in readingChapterIds)
  const levels = requireList(row.levels).map(level => readLevel(requireRecord(level), count))
  // Level numbers must differ only within a chapter, so this set is new for each one, whereas
  // `ids` is shared by all chapters.
  const numbers = new Set<number>()
  levels.forEach(({ id, levelNo }) => {
    takeUnused(ids, id)
    takeUnused(numbers, levelNo)
  })
  return {
    id: readingChapterIds[count],
    name: readingChapterNames[count],
    note: `每个字有 ${count} 种读法，看词语再拖进读音柜。`,
    levels: levels.sort((one, other) => one.levelNo - other.levelNo),
  }
}

function readChapters(data: unknown): PolyphoneChapter[] {
  const [counts, ids] = [new Set<number>(), new Set<number>()]
  // Integer keys are listed in ascending order, which puts the chapters from two readings to five.
  const order = Object.values(readingChapterIds)
  const chapters = requireList(requireRecord<PolyphoneLevelList>(data).list)
    .map(row => readChapter(requireRecord(row), counts, ids))
    .filter(({ levels }) => levels.length)
    .sort((one, other) => order.indexOf(one.id) - order.indexOf(other.id))
  // Numbering has to follow filtering and sorting, because `isLevelUnlocked` looks for the
  // neighbour at `index - 1`. Chapters with two levels and one level give 1, 2 and 3.
  chapters.flatMap(({ levels }) => levels).forEach((level, place) => { level.index = place + 1 })
  return chapters
}

/** One syllable for each character; only what isn't Chinese, such as a comma, may have none. */
function readSyllables(value: unknown, word: string): string[] {
  // Split by code points, so that a character outside the basic plane still counts as one and the
  // places match the syllables.
  const characters = [...word]
  const syllables = requireList(value).map((syllable) => {
    check(typeof syllable === 'string')
    return syllable.trim()
  })
  check(syllables.length === characters.length && characters.every((character, place) => syllables[place] || !/\p{Script=Han}/u.test(character)))
  return syllables
}

function readWordItem(data: unknown, level: PolyphoneLevel): PolyphoneWordItem {
  const item = requireRecord<PolyphoneWordAnswer>(data)
  const names = requireList(item.pinyins).map(requireText)
  const rows = requireList(item.words).map(requireRecord<PolyphoneWordRow>)
  // The answer must belong to the level that was asked for: same word id, same character, same
  // number of readings.
  check(requireId(item.id) === level.wordId && requireText(item.word) === level.char && item.pinyin_count === level.readingCount)
  check(names.length === level.readingCount && new Set(names).size === names.length && rows.length > 0)

  // Kept in the order of `names`, so a `readingIndex` fits both lists. A reading that no word uses
  // keeps an empty list.
  const readings = names.map(pinyin => ({ pinyin, words: [] as string[] }))
  const pinyin = new Map<string, string[]>()
  const words = rows.map((row) => {
    const word = requireText(row.word)
    const syllables = readSyllables(row.pinyin, word)
    const known = pinyin.get(word)
    // Collects the syllables at every place of the character. For 你好，好人 these are places 1 and 3,
    // both hǎo, so the set holds one entry and the index is 0. Two different readings in one word
    // would leave no single right bin.
    const heard = new Set(syllables.filter((_, place) => [...word][place] === level.char))
    const readingIndex = names.findIndex(name => heard.has(name))
    // A word may be listed twice if its syllables agree; `pinyin` has one entry per word and could
    // not hold both versions.
    check(heard.size === 1 && readingIndex >= 0 && (!known || known.join() === syllables.join()))
    pinyin.set(word, syllables)
    readings[readingIndex]!.words.push(word)
    return { word, readingIndex }
  })
  return { entry: { id: level.wordId, char: level.char, readings }, pinyin, words }
}

/**
 * Duration and stars must be at least 1, as `requireId` refuses zero; only too many stars give the
 * message about the report.
 */
function readStored(data: unknown): Required<StoredGameReport> & { duration: number } {
  const { id, duration, stars } = requireRecord<StoredGameReport>(data)
  const stored = { id: requireId(id), duration: requireId(duration), stars: requireId(stars) }
  if (stored.stars > MOST_STARS) throw new Error(reportDataError)
  return stored
}

/** The levels in which words are sorted by how one of their characters is read. */
export class PolyphoneApi {
  /**
   * Each dependency is narrowed to the one method used here, so a stub needs no more than that.
   */
  constructor(private client: Pick<ApiClient, 'request'> = api, private games: Pick<GameWordService, 'create'> = gameWordService) {}

  async list(): Promise<PolyphoneChapter[]> {
    return readChapters((await this.client.request('/api/product/yw/game/polyphonic/level/list', {})).data)
  }

  async word(level: PolyphoneLevel): Promise<PolyphoneWordItem> {
    // Asks by the id of the word, not of the level, and passes the level on to compare the answer
    // with it.
    return readWordItem((await this.client.request('/api/product/yw/polyphonic/word/item', { word_id: level.wordId })).data, level)
  }

  /** Resolves when the level has arrived, however long that takes. */
  async create(report: GameReport, delivery?: Delivery) {
    // The service gets a shallow copy of the report. Its answer is read only after it resolves, so
    // an error from `readStored` does not mean that nothing was sent.
    return readStored(await this.games.create({ ...report }, delivery))
  }
}

export const polyphoneApi = new PolyphoneApi()
