import type { Mistake as ShownMistake, MistakeGroup, MistakePage } from '../../src/literacy/mistakes/answers.ts'
import { dayOf, PUPIL } from '../accounts.ts'
import { wordLesson } from '../content/articles.ts'
import { wordWithId } from '../content/vocabulary.ts'
import { lessonsWithWords } from '../content/wordChapters.ts'
import { wordId } from '../content/words.ts'
import { type Call, defineFamily, type Params } from '../family.ts'
import { ids } from '../params.ts'
import { isWeak, reachedWords } from '../reading/record.ts'
import { ownReading } from '../reading/store.ts'
import { madeAt } from '../workDates.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

/** One time that a pupil got a word wrong. */
interface Mistake { wordId: number, kind: number, at: number }

/** What went wrong on one day, the latest first; each word once, with all kinds of practice in which it did. */
interface Day { userid: number, date: string, words: { id: number, kinds: number[] }[] }

const KINDS = new Map([[1, '跟读'], [2, '听写'], [4, '消消乐']])
const DAY = 24 * 60 * 60 * 1000
const MOST_OF_A_TEXT = 5

/** A well-filled book: 20 characters on each of the last six days. */
function seeded(now: number): Mistake[] {
  const characters = [...new Set(lessonsWithWords.flatMap(({ tables }) => [...tables.level_one, ...tables.level_two]).map(({ id }) => id))].slice(0, 120)
  const kinds = [...KINDS.keys()]
  return characters.flatMap((wordId, i) => {
    const at = now - Math.floor(i / 20) * DAY
    const first = { wordId, kind: kinds[i % 3], at }
    return i % 5 ? [first] : [first, { ...first, kind: kinds[(i + 1) % 3] }]
  })
}

const days = defineCollection<Day>('mistakes-by-day', ['userid'])
const keyOf = (userid: number, date: string) => `${userid}-${date}`

/** Empty since its days were taken out; former versions kept the whole book of a pupil together. */
const books = defineCollection<Mistake[]>('mistakes')

function takeOut(world: World, userid: number, book: Mistake[]): void {
  books(world).put(userid, [])
  // Of words that were noted together the first one is to stand first again.
  for (const { wordId, kind, at } of book.reverse().sort((one, other) => one.at - other.at)) add(world, userid, [wordId], kind, at)
}

export function takeOverMistakeBooks(world: World): void {
  for (const [userid, book] of books(world).entries()) takeOut(world, Number(userid), book)
}

function bookOf(world: World, userid: number): Day[] {
  if (userid === PUPIL && !books(world).has(userid)) takeOut(world, userid, seeded(Date.now()))
  return days(world).where('userid', userid).sort((one, other) => one.date < other.date ? 1 : -1)
}

function add(world: World, userid: number, wordIds: number[], kind: number, at: number): void {
  if (!KINDS.has(kind) || !wordIds.length) return
  const date = dayOf(at)
  const { words } = days(world).get(keyOf(userid, date)) ?? { words: [] }
  const kindsOf = (id: number) => words.find(word => word.id === id)?.kinds ?? []
  const added = wordIds.map(id => ({ id, kinds: [...new Set([...kindsOf(id), kind])] }))
  days(world).put(keyOf(userid, date), { userid, date, words: [...added, ...words.filter(({ id }) => !wordIds.includes(id))] })
}

/** Of the characters that a text's lesson teaches, those that were read worst. */
function misread(call: Call, recordId: unknown): number[] {
  const record = ownReading(call, recordId)
  const { level_one = [], level_two = [] } = wordLesson(record.articleId)?.tables ?? {}
  const taught = new Set([...level_one, ...level_two].map(({ id }) => id))
  const worst = reachedWords(record).filter(word => isWeak(word) && word.SuggestedScore >= 0).sort((one, other) => one.SuggestedScore - other.SuggestedScore)
  return [...new Set(worst.map(({ Word }) => wordId(Word)))].filter(id => taught.has(id)).slice(0, MOST_OF_A_TEXT)
}

/** Earlier apps name the words that were misread in a text. */
function note(call: Call): void {
  const { params, user, world } = call
  const words = params.record_id ? misread(call, params.record_id) : ids(params.word_ids ?? params.word_id).filter(wordWithId)
  add(world, user.userid, words, Number(params.error_type), madeAt(params))
}

function remove(world: World, userid: number, entries: string[]): void {
  for (const { date, words } of bookOf(world, userid)) {
    const left = words.filter(({ id }) => !entries.includes(entryId(date, id)))
    if (left.length < words.length) days(world).put(keyOf(userid, date), { userid, date, words: left })
  }
}

const entryId = (date: string, wordId: number) => `${date}-${wordId}`

/** One page of the book, the latest day first. */
function page(book: Day[], { page, per_page }: Params): MistakePage & { total: number } {
  const entries = book.flatMap(({ date, words }) => words.map(word => ({ date, ...word }))).filter(({ id }) => wordWithId(id))
  const size = Math.min(100, Math.max(1, Math.floor(Number(per_page)) || 50))
  const current = Math.max(1, Math.floor(Number(page)) || 1)
  const shown = entries.slice((current - 1) * size, current * size)
  return {
    current_page: current,
    last_page: Math.max(1, Math.ceil(entries.length / size)),
    total: entries.length,
    list: [...new Set(shown.map(({ date }) => date))].map((date): MistakeGroup => ({
      date,
      words: shown.filter(entry => entry.date === date).map(({ id, kinds }): ShownMistake => ({
        id: entryId(date, id),
        word_id: id,
        word: wordWithId(id)!.value,
        error_types: [...KINDS].filter(([value]) => kinds.includes(value)).map(([value, name]) => ({ value, name })),
      })),
    })),
  }
}

/** The book of words that a pupil got wrong. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/mistake/store': note,
    '/api/product/yw/word/mistake/query': ({ params, user, world }) => page(bookOf(world, user.userid), params),
    '/api/product/yw/word/mistake/delete': ({ params, user, world }) => remove(world, user.userid, [params.ids ?? []].flat().map(String)),
  },
})
