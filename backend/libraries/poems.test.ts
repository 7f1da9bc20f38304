// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

const POEM = '/api/product/yw/poem/'
const GOOSE = 500103

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const recite = async (token: string, chapter_id: number, score: number) =>
  await server.call('/api/product/yw/recite/record/store', { chapter_id, chapter_name: '', sentence_index: 0, isend: 1, scoreinfo: { SuggestedScore: score } }, token)

test('reciting a poem moves the pupil\'s own progress, once for each poem', async () => {
  const [pupil, other] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  for (const score of [95, 60]) await recite(pupil.token, GOOSE, score)
  const summary = async (token?: string) => (await server.call(`${POEM}summary`, { book_id: 0, userid: pupil.userid }, token)).data
  const [own, others, guests] = [await summary(pupil.token), await summary(other.token), await summary()]
  expect(own.summary).toEqual({ total_count: 1, over_count: 1, limit_score: 90 })
  expect(own.recommend.map((collection: { recite_count: number }) => collection.recite_count)).toEqual([1, 1])
  expect([others, guests].map(({ summary }) => summary.total_count)).toEqual([0, 0])
})
