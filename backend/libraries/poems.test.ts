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

test('every grade up to nine has a poem for each day, whose readers take part', async () => {
  const ask = async (grade_id: number, date?: string) => (await server.call(`${POEM}challenge`, { grade_id, date })).data
  const days = await Promise.all([1, 2, 3, 4, 5, 6, 7, 8, 9].map(grade => ask(grade, '2026-10-01')))
  expect(days.every(day => day.id && day.content)).toBe(true)
  expect(await ask(10)).toBeNull()

  const today = await ask(2)
  expect(await ask(2, 'tomorrow')).toEqual(today)
  const { token } = await server.signIn()
  await server.call('/api/product/yw/read/record/store', { chapter_id: today.id, chapter_name: '', sentence_index: 0, isend: 1, scoreinfo: { SuggestedScore: 80 } }, token)
  expect((await ask(2)).total).toBe(today.total + 1)
  const face = today.users[0].avatar.replace('localhost', '127.0.0.1')
  expect((await fetch(face)).headers.get('content-type')).toBe('image/png')
})
