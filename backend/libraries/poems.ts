/*
 * Answers the calls of the poem library, for guests as well as pupils, and serves the drawn
 * covers. Progress starts from a map of best scores by poem, which is then counted against the
 * poems of a book or collection. The lists share one description of a poem, whose cover address
 * leads to the picture route at the end. Poets' cards and the set of library poems are worked out
 * once on loading; only the origin is added for each request.
 */
import { existsSync } from 'node:fs'
import type { PoemBook, PoemItem, PoemList, PoemProgress, PoemShelves, PoemSummary, PoemTheme, PoetItem, PoetList, PoetsPoems } from '../../src/libraries/poetry/answers.ts'
import type { Account } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { allRows, books, textsOf } from '../content/books.ts'
import { allPoems, isPoem, poemCollections, poemLibrary, poemsOfBook, poemThemes, type Poet, poets } from '../content/poems.ts'
import type { Text } from '../content/texts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { amount, onePage } from '../params.ts'
import { bests } from '../reading/bests.ts'
import { sendObject } from '../storage/objects.ts'
import type { World } from '../world.ts'
import { keptDrawing } from './documents/prepared.ts'
import { coverOf } from './poemCovers.ts'

/** From this score on a recitation counts as a good one. */
const GOOD = 90
const PICTURES = '/assets/vxbl/images/poetry/'
const COVERS = '/cos/yw-static/images/poems/'
const PORTRAITS = '/assets/vxbl/article/author/'
/**
 * Twice the 104 units in which a cover is drawn.
 */
const COVER_WIDTH = 208
/** The poets whose faces everybody knows stand first. */
const RECOMMENDED = 12

/**
 * The user may be null here. Such a caller gets an empty map of scores, so the counts become 0
 * without a case of their own.
 */
type Guest = Pick<Call<Account | null>, 'params' | 'user' | 'world'>

/** The pupil's best score for each recited poem. */
function recitedPoems({ user, world }: Guest) {
  const scores = new Map<number, number>()
  for (const { articleId, score } of user ? bests(world).where({ userid: user.userid, kind: 'recite' }) : []) {
    const text = findText(articleId)?.text
    // Kept by the poem's id, not the article's, because several articles may lead to one text.
    // Scores of 95 and 60 leave 95, in whichever order they come.
    if (text && isPoem(text)) scores.set(text.id, Math.max(scores.get(text.id) ?? 0, score))
  }
  return scores
}

/**
 * Collections are searched first, so their name wins where a book has the same id. An unknown id
 * gives an empty name.
 */
const nameOf = (id: number) => [...poemCollections, ...books].find(book => book.book_id === id)?.book_name ?? ''

/**
 * Any score counts as recited, even a low one; the limit of 90 matters only for over_count in the
 * summary.
 */
const progress = (book_id: number, scores: Map<number, number>): Whole<PoemProgress> => {
  const poems = poemsOfBook(book_id)
  return { book_id, book_name: nameOf(book_id), recite_count: poems.filter(({ id }) => scores.has(id)).length, total_count: poems.length }
}

function summary(call: Guest): Whole<PoemSummary> {
  const scores = recitedPoems(call)
  return {
    book: progress(Number(call.params.book_id), scores),
    recommend: poemCollections.map(({ book_id }) => progress(book_id, scores)),
    summary: { total_count: scores.size, over_count: [...scores.values()].filter(score => score >= GOOD).length, limit_score: GOOD },
  }
}

const pictureAt = ({ origin }: World, picture: string) => `${origin}${PICTURES}theme-${picture}.png`

const about = (poem: Text, world: World): Whole<Omit<PoemItem, 'id' | 'pv_chapter_id'>> => ({
  title: poem.title[0],
  author: poem.author?.[0] ?? '',
  author_age: poem.era?.[0] ?? '',
  abstract: poem.paragraphs[0][0].replace(/[，。！？]$/, ''),
  cover: `${world.origin}${COVERS}${poem.id}.png`,
})
const card = (poem: Text, world: World): Whole<Omit<PoemItem, 'pv_chapter_id'>> => ({ id: poem.id, ...about(poem, world) })

/**
 * Compares the text objects themselves, so a copy of a poem with the same id wouldn't count as
 * part of the library.
 */
const library = new Set(poemLibrary)

function listOfBook(call: Guest): Whole<PoemBook> {
  const id = Number(call.params.book_id)
  // An id that belongs to no book, as a collection's may, leaves no rows, and then no lesson is
  // found for a poem.
  const rows = allRows(books.find(({ book_id }) => book_id === id)?.chapters ?? [])
  // Outside the library a poem is found by its lesson only.
  const lessonOf = (poem: Text) => rows.find(row => textsOf(row).includes(poem))?.id
  return {
    ...progress(id, recitedPoems(call)),
    desc: poemCollections.find(({ book_id }) => book_id === id)?.desc ?? '',
    list: poemsOfBook(id).map((poem): PoemItem => library.has(poem) ? card(poem, call.world) : { pv_chapter_id: lessonOf(poem), ...about(poem, call.world) }),
  }
}

/**
 * Joined by the first author's name rather than an id, so both sources must spell it alike.
 */
const poemsOf = ({ name }: Pick<Poet, 'name'>) => allPoems.filter(({ author }) => author?.[0] === name)
const isDrawn = ({ id }: Poet) => existsSync(new URL(`../assets/poets/${id}.jpg`, import.meta.url))

/**
 * Runs once on loading, as it looks for a file and goes through all poems for each poet. A
 * portrait added later shows after a restart.
 */
const poetCards = poets.map(poet => ({
  id: poet.id,
  name: poet.name,
  first_letter: poet.first_letter,
  age: poet.age,
  portrait: isDrawn(poet) ? `${PORTRAITS}${poet.id}.jpg` : '',
  poem_total: poemsOf(poet).length,
}))
/**
 * Without a portrait the address stays empty; adding the origin regardless would give an address
 * that leads to no picture.
 */
const poetsFor = ({ origin }: World) => poetCards.map(({ portrait, ...poet }): Whole<Omit<PoetItem, 'author_age'>> => ({ ...poet, image_url: portrait && origin + portrait }))

function listOfPoet({ params, world }: Guest): Whole<PoetsPoems> {
  const poet = poets.find(({ id }) => id === Number(params.author_id))
  if (!poet) throw new Refusal(404, '没有找到这位诗人')
  return { list: poemsOf(poet).map(poem => card(poem, world)), author: { name: poet.name, intro: poet.intro } }
}

/** Without a theme all poems are listed. */
function listOfTheme({ params, world }: Guest): Whole<PoemList> {
  // An unknown theme also falls back to the whole library, whereas an unknown poet is refused.
  const poems = poemThemes.find(({ id }) => id === Number(params.theme_id))?.poems ?? poemLibrary
  // Where amount yields 0, a page holds 20 poems.
  return { list: onePage(poems, params.page, amount(params.per_page, 100) || 20).map(poem => card(poem, world)) }
}

/** The library of poems: by textbook, collection, poet and theme, and what the pupil knows by heart. */
export const family = defineFamily({
  anyone: {
    '/api/product/yw/poem/summary': summary,
    '/api/product/yw/poem/classifys': ({ world }): Whole<PoemShelves> => ({
      authors: poetsFor(world).slice(0, RECOMMENDED),
      themes: poemThemes.map(({ id, title, intro, picture, poems }): Whole<PoemTheme> => ({ id, title, intro, image_url: pictureAt(world, picture), poem_total: poems.length })),
    }),
    '/api/product/yw/poem/list/by/book': listOfBook,
    '/api/product/yw/poem/list/by/author': listOfPoet,
    '/api/product/yw/poem/list/by/theme': listOfTheme,
    '/api/product/yw/poem/author/list': ({ world }): Whole<PoetList> => ({ list: poetsFor(world), recommend: poetsFor(world).slice(0, RECOMMENDED) }),
  },
  http: (app, world) => void app.get<{ Params: { id: string } }>(`${COVERS}:id.png`, async (request, reply) => {
    const poem = findText(Number(request.params.id))?.text
    // The address has no digest, so a browser may show an old cover for up to a day after the
    // drawing changes.
    return poem ? sendObject(request, reply, await keptDrawing(world, coverOf(poem), COVER_WIDTH), 'max-age=86400') : reply.callNotFound()
  }),
})
