// @vitest-environment node
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { today } from '../records/practices.ts'
import { startTestServer, type TestServer } from '../testing.ts'
import { newRecordId, notePractice, type PracticeAction } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { statisticsOf } from './statistics.ts'

let server: TestServer
/**
 * The server's own world, so that tests can write practices and read stored counters without a
 * route for it.
 */
let world: World
beforeAll(async () => { server = await startTestServer({ prepare(prepared) { world = prepared } }) })
afterAll(() => server.close())
// Without this, the tests that follow would go on in March 2027.
afterEach(() => void vi.useRealTimers())

/**
 * Only Date is replaced. Timers stay real, because the requests to the server still need them.
 */
const at = (time: string) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`2027-03-${time}`) })

test('whoever has practised was in the app so long, also before it tells; no time counts twice, and none is lost', async () => {
  const { token } = await server.signIn('两天新生')
  const ask = async (path: string, params = {}) => (await server.call(`/api/product/${path}`, params, token)).data
  // Gives today's and the total time in minutes, and checks on the way that the summary and the
  // single day agree.
  const told = async () => {
    const { online_duration, today_online_duration } = await ask('user/statistic/summary')
    const { online_duration: ofDay } = await ask('user/statistic/date', { date: today() })
    expect(ofDay).toBe(today_online_duration)
    return [today_online_duration, online_duration].map(time => time / 60_000)
  }
  const read = (sentence_index: number, record_id = '', isend = 0) => ask('yw/read/record/store', { chapter_id: 500104, record_id, sentence_index, isend, duration: 120 })

  at('04T20:00')
  const { record_id } = await read(0)
  await ask('yw/learning/store', { action: 'listen', article_id: 500101 })
  // Two minutes for the reading of 120 seconds and one for the listening.
  expect(await told()).toEqual([3, 3])
  // Each further listening adds only the 15 seconds since the one before, so three of them make
  // 3.75 minutes out of 3.
  for (const second of [15, 30, 45]) {
    at(`04T20:00:${second}`)
    await ask('yw/learning/store', { action: 'listen', article_id: 500101 })
  }
  expect(await told()).toEqual([3.75, 3.75])
  // The reported ten minutes include the 3.75 already noted, so the day has 10 and not 13.75.
  await ask('user/statistic', { online_duration: 10 * 60_000 })
  expect(await told()).toEqual([10, 10])

  // A new day begins with nothing: the reading gives it 2 minutes, and the total becomes 10 + 2,
  // although the record was begun the evening before.
  at('05T00:20')
  await read(1, record_id, 1)
  expect(await told()).toEqual([2, 12])
  // In view since ten to midnight.
  await ask('user/statistic', { online_duration: 30 * 60_000 })
  // At 00:20 only 20 of the 30 minutes fit into the new day, and they cover the 2 it had. The
  // other 10 go to the day before, which then has 20, so the total is 40.
  expect(await told()).toEqual([20, 40])
})

test('the counters of a pupil are what was counted, and its records and days those of the learning records', async () => {
  // At noon, no practice comes near midnight and slips into a neighbouring day.
  at('04T12:00')
  const [pupil, other] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  const summary = async () => (await server.call('/api/product/user/statistic/summary', { userid: pupil.userid }, other.token)).data
  // Names the other pupil but carries this pupil's token. The summary below shows that the token
  // decides whose counters grow.
  const count = (counters: object) => server.call('/api/product/user/statistic', { userid: other.userid, ...counters }, pupil.token)

  await count({ online_duration: 60_000 })
  // Time in the app alone makes neither a day of study nor a record.
  expect(await summary()).toMatchObject({ study_days: 0, today_record_count: 0, today_online_duration: 60_000 })
  await count({ read_count: 1 })
  await count({ listen_count: 1 })
  await count({ download_count: 1 })
  await count(Object.fromEntries(Array.from({ length: 90 }, (_, n) => [`made_up_${n}_duration`, 1])))
  expect(await summary()).toMatchObject({ study_days: 0, read_count: 1, listen_count: 1, recite_count: 0, download_count: 1, today_record_count: 0 })
  // Of the 90 invented names at most a part may be kept, so a client can't make a day's entry grow
  // at will.
  expect(Object.keys(statisticsOf(world, pupil.userid)[today()]!).length).toBeLessThan(50)

  const practise = (action: PracticeAction, daysAgo = 0) =>
    notePractice(world, { id: newRecordId(world), userid: pupil.userid, action, from: 'textbook', title: '静夜思', at: Date.now() - daysAgo * 24 * 60 * 60 * 1000, complete: true })
  practise('word_read')
  practise('read')
  practise('game')
  practise('listen', 2)
  practise('read', 2)
  practise('game', 5)
  // Games count for neither figure: today has three practices but two records, and the day with
  // only a game is no day of study. That leaves today and the day before yesterday.
  expect(await summary()).toMatchObject({ study_days: 2, today_record_count: 2 })
})

test('others learn a pupil\'s name and picture, nothing else', async () => {
  const [pupil, other] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  const cards = async (userids: string) => (await server.call('/api/product/yw/users/info', { userids }, other.token)).data
  expect(await cards(String(pupil.userid))).toEqual([{ userid: pupil.userid, nickname: '班级学生', avatar: '', avatar_frame_img: '', honor_title_img: '', user_flower: 0 }])
  // An id without an account is left out of the answer.
  expect(await cards('1')).toEqual([])
})

test('following the official account counts for who is signed in', async () => {
  const [pupil, other] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  // Both pupils send the same unionid, so different answers can only come from their tokens.
  const state = async ({ token }: { token: string }) => (await server.call('/api/product/subscribe/query', { unionid: pupil.unionid }, token)).data
  await fetch(`${server.url}/phone/official-account/followers`, {
    method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify({ account: pupil.userid, following: true }),
  })
  expect([await state(pupil), await state(other)]).toEqual([{ is_subscribe: true }, { is_subscribe: false }])
})

test('the pictures and web pages of the welfare tasks are there', async () => {
  const { data: tasks } = await server.call('/api/product/tasks/list', {}, (await server.signIn()).token)
  const addresses = tasks.flatMap((task: Record<string, string>) => [task.image, task.target_url_yw]).filter((address: string) => address.startsWith('http'))
  // Guards the loop below, which would pass without checking anything if the filter left no
  // addresses.
  expect(addresses.length).toBeGreaterThan(tasks.length)
  for (const address of addresses) expect((await fetch(address)).status, address).toBe(200)
})
