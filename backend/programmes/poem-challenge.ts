import { fileURLToPath } from 'node:url'
import type { PoemChallenge } from '../../src/home/shared/types.ts'
import { dayOf } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { allRows, type Book, books, textsOf } from '../content/books.ts'
import { recitedEarlier } from '../content/earlierBooks.ts'
import { isPoem } from '../content/poems.ts'
import type { Text } from '../content/texts.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import { publicCard } from '../reading/report.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { standingsOf } from './contest.ts'

const PICTURES = '/assets/vxbl/images/'
const PORTRAITS = '/assets/vxbl/article/author/'
const DAY = 24 * 60 * 60 * 1000
const SENIOR = 3
const PRIMARY = [1, 2, 3, 4, 5, 6]
const SHOWN = 3

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const isDate = (text: unknown): text is string => /^\d{4}-\d\d-\d\d$/.test(String(text)) && !Number.isNaN(Date.parse(String(text)))

/** A story for pupils who have grown out of short poems. */
export const LONG_TEXT = { grade: 5, id: 500_112 }

/** The article that a grade read on a day. With each poem that a book gets another one would be its turn. */
const chosen = defineCollection<number>('contest-texts')

/** The poems of a grade take turns, one for each day. */
function turn(poemsIn: (book: Book) => Text[], grade: number, date: string): Text | undefined {
  // The collections of poems belong to no term.
  const wanted = books.filter(({ grade_id, stage_id, term }) => grade_id === grade && term > 0 && stage_id !== SENIOR)
  const poems = [...new Set(wanted.flatMap(poemsIn).filter(isPoem))]
  if (grade === LONG_TEXT.grade) poems.push(findText(LONG_TEXT.id)!.text)
  return poems[Math.floor(Date.parse(date) / DAY) % poems.length]
}

const keyOf = (grade: number, date: string) => `${grade}-${date}`

/** Former versions wrote none down, and chose from the poems that the books had then. */
const earlierTurn = (grade: number, date: string) => turn(({ book_id }) => recitedEarlier(book_id), grade, date)

/** Whoever saw the text of a former version this morning is still reading it, and some clocks are ahead. */
export function keepRunningContests(world: World): void {
  for (const date of [Date.now(), Date.now() + DAY].map(dayOf)) {
    for (const grade of PRIMARY) {
      const text = earlierTurn(grade, date)
      if (text && !chosen(world).get(keyOf(grade, date))) chosen(world).put(keyOf(grade, date), text.id)
    }
  }
}

export function poemOf(world: World, grade: number, date: string): Text | undefined {
  const known = chosen(world).get(keyOf(grade, date))
  if (known) return findText(known)?.text
  const today = dayOf(Date.now())
  const earlier = date < today && earlierTurn(grade, date)
  if (earlier) return earlier
  const poem = turn(({ chapters }) => allRows(chapters).flatMap(textsOf), grade, date)
  if (poem && date === today) chosen(world).put(keyOf(grade, date), poem.id)
  return poem
}

/** The poem that all pupils of a grade read on the same day. */
function challenge({ params, world }: Pick<Call, 'params' | 'world'>): Whole<PoemChallenge> & { id: number } | null {
  const date = isDate(params.date) ? params.date : dayOf(Date.now())
  const poem = poemOf(world, Number(params.grade_id), date)
  if (!poem) return null
  const entries = standingsOf(world, poem.id, date)
  const faces = new Set<string>()
  for (const { userid } of entries) {
    // Each card has the pupil's flowers counted.
    if (faces.size === SHOWN) break
    faces.add(publicCard(userid, world).avatar)
  }
  return {
    id: poem.id,
    title: poem.title[0],
    /** Its first sentence. */
    content: /^[^。！？]*[。！？]?/.exec(poem.paragraphs.map(([words]) => words).join(''))![0],
    total: entries.length,
    users: [...faces].map(avatar => ({ avatar })),
  }
}

/** The text of the daily reading contest, as the home page announces it. */
export const family = defineFamily({
  anyone: { '/api/product/yw/poem/challenge': challenge },
  folders: { [PICTURES]: here('../assets/images'), [PORTRAITS]: here('../assets/poets') },
})
