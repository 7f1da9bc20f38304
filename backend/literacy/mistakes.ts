import { dayOf, PUPIL } from '../accounts.ts'
import { wordWithId } from '../content/vocabulary.ts'
import { lessonsWithWords } from '../content/wordChapters.ts'
import { defineFamily, type Params } from '../family.ts'
import { ids } from '../params.ts'
import { madeAt } from '../repeats.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

/** One time that a pupil got a word wrong. */
interface Mistake { wordId: number, kind: number, at: number }

const KINDS = new Map([[1, '跟读'], [2, '听写'], [4, '消消乐']])
const DAY = 24 * 60 * 60 * 1000

/** A word stands in the book once for each day on which it went wrong. */
const entryId = (mistake: Mistake) => `${dayOf(mistake.at)}-${mistake.wordId}`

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

const books = defineCollection<Mistake[]>('mistakes')
const bookOf = (world: World, userid: number) => books(world).get(userid) ?? books(world).put(userid, userid === PUPIL ? seeded(Date.now()) : [])

function note(world: World, userid: number, params: Params) {
  const [kind, at] = [Number(params.error_type), madeAt(params)]
  const added = ids(params.word_ids ?? params.word_id).filter(wordWithId).map(wordId => ({ wordId, kind, at }))
  const repeated = new Set(added.map(entryId))
  const others = bookOf(world, userid).filter(old => old.kind !== kind || !repeated.has(entryId(old)))
  books(world).put(userid, [...others, ...added])
}

function entry(mistakes: Mistake[]) {
  const [{ wordId }] = mistakes
  const kinds = new Set(mistakes.map(({ kind }) => kind))
  return {
    id: entryId(mistakes[0]),
    word_id: wordId,
    word: wordWithId(wordId)!.value,
    error_types: [...KINDS].filter(([value]) => kinds.has(value)).map(([value, name]) => ({ value, name })),
  }
}

/** The items with the same key together, in the order in which the keys first came. */
function grouped<T>(items: T[], keyOf: (item: T) => string): [string, T[]][] {
  const groups = new Map<string, T[]>()
  for (const item of items) groups.set(keyOf(item), [...groups.get(keyOf(item)) ?? [], item])
  return [...groups]
}

/** One page of the book, the latest day first. */
function page(mistakes: Mistake[], { page, per_page }: Params) {
  const known = mistakes.filter(({ wordId, kind }) => wordWithId(wordId) && KINDS.has(kind)).sort((one, other) => other.at - one.at)
  const entries = grouped(known, entryId).map(([, mistakes]) => mistakes)
  const size = Math.min(100, Math.max(1, Math.floor(Number(per_page)) || 50))
  const current = Math.max(1, Math.floor(Number(page)) || 1)
  const shown = entries.slice((current - 1) * size, current * size)
  return {
    current_page: current,
    last_page: Math.max(1, Math.ceil(entries.length / size)),
    total: entries.length,
    list: grouped(shown, ([first]) => dayOf(first!.at)).map(([date, words]) => ({ date, words: words.map(entry) })),
  }
}

/** The book of words that a pupil got wrong. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/mistake/store': ({ params, user, world }) => note(world, user.userid, params),
    '/api/product/yw/word/mistake/query': ({ params, user, world }) => page(bookOf(world, user.userid), params),
    '/api/product/yw/word/mistake/delete': ({ params, user, world }) => {
      const removed = new Set([params.ids ?? []].flat().map(String))
      books(world).put(user.userid, bookOf(world, user.userid).filter(mistake => !removed.has(entryId(mistake))))
    },
  },
})
