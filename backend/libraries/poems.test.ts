// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findText } from '../content/articles.ts'
import { startTestServer, type TestServer } from '../testing.ts'

const POEM = '/api/product/yw/poem/'
const GOOSE = 500103

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

/**
 * Only poem and score vary between calls; the rest is the least that makes a finished recitation
 * of one sentence.
 */
const recite = async (token: string, chapter_id: number, score: number) =>
  await server.call('/api/product/yw/recite/record/store', { chapter_id, chapter_name: '', sentence_index: 0, isend: 1, scoreinfo: { SuggestedScore: score } }, token)

test('reciting a poem moves the pupil\'s own progress, once for each poem', async () => {
  const [pupil, other] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  // Stored one after the other with the lower score last, so an over_count of 1 proves that the
  // best score counts and not the latest.
  for (const score of [95, 60]) await recite(pupil.token, GOOSE, score)
  const summary = async (token?: string) => (await server.call(`${POEM}summary`, { book_id: 0, userid: pupil.userid }, token)).data
  // All three ask with the same pupil's userid. The zeros below show that the token decides whose
  // progress is told, not the parameter.
  const [own, others, guests] = [await summary(pupil.token), await summary(other.token), await summary()]
  expect(own.summary).toEqual({ total_count: 1, over_count: 1, limit_score: 90 })
  // The one poem stands in both collections and counts in each.
  expect(own.recommend.map((collection: { recite_count: number }) => collection.recite_count)).toEqual([1, 1])
  expect([others, guests].map(({ summary }) => summary.total_count)).toEqual([0, 0])
})

const list = async (by: string, params: object) => (await server.call(`${POEM}list/by/${by}`, params)).data

test('poems are found by textbook, collection, poet and theme, and all of them can be opened', async () => {
  const { data: { list: poets, recommend } } = await server.call(`${POEM}author/list`)
  const { data: { themes } } = await server.call(`${POEM}classifys`)
  // The three books must stay in front: the count of titles below skips them by position to look
  // at poets and themes alone.
  const lists = await Promise.all([
    ...[88, 93, 132948].map(book_id => list('book', { book_id })),
    ...poets.map(({ id }: { id: number }) => list('author', { author_id: id })),
    ...themes.map(({ id }: { id: number }) => list('theme', { theme_id: id, page: 1, per_page: 100 })),
  ])
  expect(lists[0].list).toHaveLength(300)
  expect(lists.filter(({ list }) => !list.length)).toEqual([])
  const found = (title: string) => lists.slice(3).filter(({ list }) => list.some((poem: { title: string }) => poem.title === title)).length
  expect(['赠刘景文', '迢迢牵牛星', '无衣'].map(found)).toEqual([3, 1, 1])
  expect(lists.flatMap(({ list }) => list).filter(({ id }) => !findText(id))).toEqual([])
  expect(Math.max(...themes.map(({ poem_total }: { poem_total: number }) => poem_total))).toBeGreaterThan(40)

  // Poets and themes bring image_url, poems bring cover. An empty image_url isn't replaced by ??,
  // so a recommended poet without a portrait fails here.
  const pictures = [...recommend, ...themes, ...lists[0].list.slice(0, 20)].map(({ image_url, cover }) => image_url ?? cover)
  expect((await Promise.all(pictures.map(address => fetch(address)))).filter(({ ok }) => !ok)).toEqual([])
})

test('a theme comes in pages, the last of which is empty', async () => {
  const page = async (page: number) => (await list('theme', { theme_id: 1, page, per_page: 50 })).list.length
  // Sixty poems in pages of 50: a full page, the remaining 10, then an empty list instead of a
  // refusal.
  expect(await Promise.all([1, 2, 3].map(page))).toEqual([50, 10, 0])
})

test('a poem that stands in a textbook only is opened by its lesson', async () => {
  // The lesson's id takes the place of the poem's own id, which such an item doesn't carry.
  expect((await list('book', { book_id: 3000391 })).list).toMatchObject([{ title: '无衣', pv_chapter_id: 702101 }])
})
