// @vitest-environment node
import { afterAll, expect, test, vi } from 'vitest'
import type { Params } from './family.ts'
import { startTestServer } from './testing.ts'

const server = await startTestServer()
afterAll(() => server.close())

const family = await server.signIn('班级学生')
const stranger = await server.signIn('无班学生')
const NEIGHBOUR = 100_005
const POEM = 500_101

const poemRank = async () => (await server.call('/api/product/yw/read/rank', { article_id: POEM, level: 3 }, stranger.token)).data

/** What somebody tries who is in no class, with ordinary signed calls. */
test.each<[string, string, Params]>([
  ['the rank of a class', '/api/teach/homework/rank', { homework_id: 8151 }],
  ['the rank of its summer map', '/api/teach/level/rank', { plan_id: 8801 }],
  ['joining without the code', '/api/teach/classroom/join/apply', { class_id: 6001, nickname: '乐乐' }],
  ['who has a name in the class', '/api/teach/classroom/student/info', { class_id: 6001, nickname: '小满' }],
  ['points without work', '/api/product/user/point/task/complete', { task_slug: 'yw_ai_recitation_test' }],
  ['the days on which a pupil practised', '/api/product/yw/user/learning/date/query', { userid: NEIGHBOUR, start_date: '2026-01-01', end_date: '2026-12-31' }],
  ['what a pupil practised on one', '/api/product/yw/user/action/record/query', { userid: NEIGHBOUR, date: '2026-03-05' }],
  ['a pupil\'s report of a day', '/api/product/user/statistic/date', { userid: NEIGHBOUR, date: '2026-03-05' }],
  ['a pupil\'s learning report', '/api/product/yw/study/report/query', { userid: 200_001, date: '2026-03-05' }],
  ['how long a pupil has practised', '/api/product/user/statistic/summary', { userid: NEIGHBOUR, share_key: `4102444800.${'0'.repeat(64)}` }],
  ['a locked level', '/api/teach/student/level/task/submit', { task_id: 8_801_030, error_items: [] }],
])('%s is refused to a stranger, with a message', async (_, path, params) => {
  const answer = await server.call(path, params, stranger.token)
  expect(answer.code).not.toBe(200)
  expect(answer.msg).toMatch(/\p{Script=Han}/u)
})

test('nothing has changed by it', async () => {
  expect((await server.call('/api/teach/students/get', {}, stranger.token)).data.list).toEqual([])
  expect((await server.call('/api/product/user/point/info', {}, stranger.token)).data.info).toMatchObject({ total_usable_point: 0, total_un_gain_point: 0 })
})

test('who got a pupil\'s records shared sees these, for a while, and can pass them on', async () => {
  const { token: sharer } = await server.signIn('内部用户')
  const date = '2026-03-05'
  const { share_key } = (await server.call('/api/product/user/statistic/date', { date }, sharer)).data
  const open = async (userid: number) => server.call('/api/product/user/statistic/date', { userid, date, share_key }, (await server.signIn('无班学生')).token)
  expect((await open(NEIGHBOUR)).data.share_key).toBe(share_key)
  expect((await open(200_001)).code).toBe(403)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 91 * 24 * 60 * 60 * 1000 })
  const { code } = await open(NEIGHBOUR).finally(() => vi.useRealTimers())
  expect(code).toBe(403)
})

test('a score that nobody heard leads no rank', async () => {
  const reading = { chapter_id: POEM, chapter_name: '静夜思', sentence_index: 0, isend: 1, level: 3 }
  const store = (scoreinfo: Params) => server.call('/api/product/yw/read/record/store', { ...reading, scoreinfo }, stranger.token)
  await store({ SuggestedScore: 100 })
  await store({ SuggestedScore: 100, tmp_audio_url: await server.control('hear', { userid: family.userid, score: 100 }) })
  expect((await poemRank()).oneself_record).toBeNull()
  await store({ SuggestedScore: 100, tmp_audio_url: await server.control('hear', { userid: stranger.userid, score: 60 }) })
  expect((await poemRank()).oneself_record.score).toBeLessThan(75)
})

test('guessing class codes takes longer and longer', async () => {
  const codes = []
  for (let code = 100_000; code < 100_010; code++) codes.push((await server.call('/api/teach/classroom/query', { code: String(code) }, stranger.token)).code)
  expect(codes).toEqual([...Array(5).fill(404), ...Array(5).fill(429)])
})

test('a call of many megabytes is refused before anybody reads it', async () => {
  const answer = await server.call('/api/product/yw/read/record/store', { chapter_name: 'x'.repeat(5_000_000) }, stranger.token)
  expect(answer).toMatchObject({ code: 413, msg: expect.stringContaining('请求') })
})
