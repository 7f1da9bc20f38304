// @vitest-environment node
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

const POINTS = '/api/product/user/point/'
/**
 * One server serves nearly all tests here, so what a pupil did in an earlier test still counts in
 * a later one.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())
afterEach(() => vi.useRealTimers())

/** Reads a poem, and gives the id of its record. */
const readPoem = async ({ token, userid }: Awaited<ReturnType<TestServer['signIn']>>, params = {}, score = 90) => (await server.call('/api/product/yw/read/record/store', {
  chapter_id: 500101, chapter_name: '静夜思', sentence_index: 0, isend: 1, level: 1,
  scoreinfo: { SuggestedScore: score, tmp_audio_url: await server.control('hear', { userid, score }) }, ...params,
}, token)).data.record_id as number

test('a reading earns points for who is signed in, whatever the call says', async () => {
  const [reader, other] = [await server.signIn('无班学生'), await server.signIn('两天新生')]
  const call = async (path: string, params: object, who = reader) => await server.call(POINTS + path, params, who.token)
  // In the answers below, task_status 1 is open, 3 is earned but unclaimed, and 2 is done.
  const state = async () => (await call('task/list', {})).data.daily_task_list.find((row: { slug: string }) => row.slug === 'yw_listen_book')

  expect(await state()).toMatchObject({ task_status: 1 })
  await call('set/wish', { goods_id: 2 })
  // The foreign unionid must have no effect: the token decides whose account earns.
  const done = await call('task/complete', { task_slug: 'yw_listen_book', unionid: other.unionid })
  // Nothing is claimed yet, so the whole daily allowance of 1000 is left, the 50 wait, and the
  // usable total is still 0. The wish set before comes back as gift_goods.
  expect(done.data).toMatchObject({ can_gain_point: 1000, un_gain_point: 50, total_usable_point: 0, gift_goods: { id: 2 } })
  expect((await fetch(done.data.gift_goods.cover.replace('localhost', '127.0.0.1'))).headers.get('content-type')).toBe('image/png')
  expect(await state()).toMatchObject({ task_status: 3, record_id: done.data.record_id })
  expect((await call('task/complete', { task_slug: 'yw_listen_book' })).code).toBe(667)

  // Record ids are looked up in the caller's own account, so another pupil cannot claim this one.
  expect((await call('convert/usable', { record_id: done.data.record_id }, other)).code).toBe(404)
  // A gain_status of 0 means that the daily limit cut nothing off: all 50 move from waiting to
  // usable.
  expect((await call('convert/usable', { record_id: done.data.record_id })).data).toEqual({ gain_status: 0, gain_points: 50, total_usable_point: 50, un_gain_point: 0 })
  expect((await call('convert/usable', { record_id: done.data.record_id })).code).toBe(404)
  expect(await state()).toMatchObject({ task_status: 2 })
  expect((await call('record/list', { page: 1 })).data).toMatchObject({ list: [{ is_add: true, gain_point: 50 }], summary: { total_usable_point: 50 } })
  // Both calls name the other pupil's or the reader's ids, and both answers follow the token.
  expect((await call('info', { user_id: other.userid, user_union_id: other.unionid })).data.info.total_usable_point).toBe(50)
  expect((await call('info', { unionid: reader.unionid }, other)).data.info.total_usable_point).toBe(0)
})

test('the task with sums leads to their page on this server', async () => {
  const { data } = await server.call(`${POINTS}task/list`, {}, (await server.signIn()).token)
  const { nav_url } = data.daily_task_list.find((row: { slug: string }) => row.slug === 'yw_visit_maths')
  // The task's address is a path inside the app, so it needs a base to be parsed; searchParams
  // also decodes the page's address within it.
  const address = new URL(nav_url, server.url).searchParams.get('pageUrl')!
  expect(await (await fetch(address.replace('localhost', '127.0.0.1'))).text()).toContain('今天练什么')
})

test('homework is a task for who has a child in a class; who has left it can still claim what it earned', async () => {
  const reader = await server.signIn('无班学生')
  const ask = async (path: string, params = {}) => (await server.call(path, params, reader.token)).data
  const tasks = async () => (await ask(`${POINTS}task/list`)).daily_task_list.filter(({ slug }: { slug: string }) => slug.startsWith('teach_'))
  // Without a class, homework tasks that are still open are left out of the list.
  expect(await tasks()).toEqual([])

  const room = { class_id: 6003, nickname: '乐乐' }
  await ask('/api/teach/classroom/query', { code: '481930' })
  await ask('/api/teach/classroom/join/apply', room)
  const open = await tasks()
  expect(open).toHaveLength(4)
  await readPoem(reader)
  // Completed but not claimed, which is what keeps this task listed after leaving the class.
  await ask(`${POINTS}task/complete`, { task_slug: 'teach_yw_read' })
  const [{ memberid }] = (await ask('/api/teach/students/get')).list
  await ask('/api/teach/student/drop/out/classroom', { ...room, memberid })
  // The other three were open and vanish. The id is unchanged because rows are numbered before
  // they are filtered.
  expect(await tasks()).toMatchObject([{ id: open[0].id, slug: 'teach_yw_read', task_status: 3 }])
})

test('a reading earns one reward on its own day, whoever asks for it, how often and as what', async () => {
  const HOUR = 60 * 60 * 1000
  // Date.now() is already the faked time here, so the steps add up: noon plus 20 hours is 8:00 the
  // next day, and 30 more make it 14:00 the day after.
  const passHours = (hours: number) => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * HOUR })
  // Starting at noon keeps the date from changing while the first steps run. With Date alone
  // faked, real timers still run.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setHours(12, 0, 0, 0) })
  const reader = await server.signIn('两天新生')
  const call = (path: string, params: object) => server.call(path, params, reader.token)
  const read = (params?: object, score?: number) => readPoem(reader, params, score)
  // Gives the reward's id and whether today's allowance covers it, or the bare code of a refusal.
  // A reading without a reward gives undefined and false.
  const ask = async (task_slug: string, reading?: number) => {
    const { code, data } = await call(`${POINTS}task/complete`, { task_slug, record_id: reading })
    return data ? [data.record_id, data.can_gain_point >= data.un_gain_point] : code
  }

  expect(await ask('yw_ai_reading_test')).toBe(400)
  const first = await read()
  // Asked without a name, by its record and as homework, the reading gives the same reward 1. The
  // id counts on this pupil having completed nothing in earlier tests.
  expect([await ask('yw_ai_reading_test'), await ask('yw_ai_reading_test', first), await ask('teach_yw_read')]).toEqual(Array(3).fill([1, true]))
  const secondPart = { record_id: first, sentence_index: 1 }
  // The second part at 90 joins the first record; the weaker one at 80 gets a record of its own,
  // yet leads back to reward 1.
  const [whole, weaker] = [await read(secondPart), await read(secondPart, 80)]
  expect([whole === first, weaker === first, await ask('yw_ai_reading_test', weaker)]).toEqual([true, false, [1, true]])
  const second = await read()
  const nothing = [undefined, false]
  // The day's reward is taken, so an unnamed ask is refused with 667, while naming the second
  // reading is answered without a reward.
  expect([await ask('yw_ai_reading_test'), await ask('yw_ai_reading_test', second), await ask('yw_ai_reading_test', first)]).toEqual([667, nothing, [1, true]])
  await call(`${POINTS}convert/usable`, { record_id: 1 })

  passHours(20)
  // Reward 1 is claimed by now, so there is nothing left to offer and the allowance shows as 0.
  // The second reading cannot earn on a later day.
  expect([await ask('yw_ai_reading_test'), await ask('yw_ai_reading_test', first), await ask('yw_ai_reading_test', second)]).toEqual([667, [1, false], nothing])
  await read()
  expect(await ask('yw_ai_reading_test')).toEqual([2, true])
  passHours(30)
  // The newest reading is 30 hours old and no longer found as evidence, hence 400 and not 667.
  expect(await ask('yw_ai_reading_test')).toBe(400)
  // What had earned nothing on its day does so when it is read once more, but not twice.
  const again = await read({ ...secondPart, record_id: second }, 80)
  // Each score is lower than the one before, 90, 80, 70, so three records exist for one reading,
  // and they share reward 3.
  const andAgain = await read({ ...secondPart, record_id: again }, 70)
  expect([new Set([second, again, andAgain]).size, await ask('yw_ai_reading_test', again), await ask('yw_ai_reading_test', andAgain)]).toEqual([3, [3, true], [3, true]])
})

test('each day without a network has its own reward weeks later, once for all devices, but a clock that was set back brings a week at most', async () => {
  // In seconds, as made_at is; the clock needs milliseconds, hence the factor 1000 below.
  const DAY = 24 * 60 * 60
  const start = new Date().setHours(12, 0, 0, 0)
  const { token } = await server.signIn('渠道会员')
  const days = Array.from({ length: 30 }, (_, day) => day)
  // Claims at once what it completes, but the result tells only whether completing was accepted.
  const isPaid = async (task_slug: string, day: number) => {
    const { code, data } = await server.call(`${POINTS}task/complete`, { task_slug, made_at: start / 1000 + day * DAY }, token)
    if (data) await server.call(`${POINTS}convert/usable`, { record_id: data.record_id }, token)
    return code === 200
  }
  const paidDays = async (task_slug: string) => {
    const paid: number[] = []
    for (const day of days) if (await isPaid(task_slug, day)) paid.push(day)
    return paid
  }

  // These three days are completed with the clock standing on them, as by a device with a network.
  for (const day of [0, 1, 2]) {
    vi.useFakeTimers({ toFake: ['Date'], now: start + day * 1000 * DAY })
    expect(await isPaid('yw_listen_book', day)).toBe(true)
  }
  vi.setSystemTime(start + days.length * 1000 * DAY)
  // Days 0 to 2 were paid at the time, so the first round pays 3 to 29 and the second none.
  expect([await paidDays('yw_listen_book'), await paidDays('yw_listen_book')]).toEqual([days.slice(3), []])
  // Sharing does not reach back as far as listening. Days 0 to 23 share one reward, which day 0
  // takes as the first to ask; with days 24 to 29 that makes seven.
  expect(await paidDays('yw_share_study')).toEqual([0, ...days.slice(-6)])
})

test('an account of a former version, which held all its movements, goes on with its points and records', async () => {
  const DAY = 24 * 60 * 60 * 1000
  const noon = new Date().setHours(12, 0, 0, 0)
  vi.useFakeTimers({ toFake: ['Date'], now: noon })
  const completions = [
    { id: 1, slug: 'yw_first_poetry', at: noon - 300 * DAY, reward: 60, claimed: 60, held: false },
    { id: 2, slug: 'yw_sync_read', at: noon - 200 * DAY, reward: 150, claimed: 0, held: false },
  ]
  // Each entry is days ago, kind and points, oldest first. The 900 claimed today leave 100 of the
  // daily 1000.
  const movements = (small: number) => [[400, 'gift', 500], [100, 'gift', 300], [99, 'exchange', -100], ...Array(small).fill([98, 'gift', 1]), [0, 'claim', 900]]
    .map(([days, kind, points], place) => ({ id: place + 1, kind, title: '', at: noon - days * DAY, points, held: 0 }))
  // The number of one-point gifts: 150 makes the account long enough for accountOf to move its
  // movements out on reading, while 0 leaves them inside until something changes.
  const former = { 班级学生: 150, 无班学生: 0 }
  const upgraded = await startTestServer({
    prepare({ accounts, store }) {
      for (const [name, small] of Object.entries(former)) {
        const { userid } = accounts.list().find(({ nickname }) => nickname === name)!
        store.collection('points').put(userid, { completions, movements: movements(small) })
      }
    },
  })
  for (const [name, small] of Object.entries(former)) {
    const { token } = await upgraded.signIn(name)
    const ask = async (path: string, params = {}) => (await upgraded.call(POINTS + path, params, token)).data
    const gained = async (page: number) => (await ask('record/list', { page })).list.map((row: { gain_point: number }) => row.gain_point)
    // The 100 spent 99 days ago came out of the oldest gift of 500, whose rest has expired since.
    // What remains is 300 + 900 and the small ones.
    expect((await ask('info')).info.total_usable_point).toBe(1200 + small)
    expect((await ask('task/list')).novice_task_list).toContainEqual(expect.objectContaining({ slug: 'yw_first_poetry', task_status: 2 }))
    // Of the reward of 150, today's limit lets 100 through, and 50 stay waiting.
    expect(await ask('convert/usable', { record_id: 2 })).toMatchObject({ gain_points: 100, total_usable_point: 1300 + small, un_gain_point: 50 })
    // A page holds 20 rows: the new claim, the 900 and 18 small gifts. Without small gifts all
    // five rows fit, and the exchange shows a gain of 0.
    expect(await gained(1)).toEqual([100, 900, ...Array(Math.min(18, small)).fill(1), ...small ? [] : [0, 300, 500]])
    // There are 155 rows, and seven pages take 140. The last 15 are 12 small gifts and the three
    // oldest movements.
    if (small) expect(await gained(8)).toEqual([...Array(12).fill(1), 0, 300, 500])
  }
  // The gift of 300 and the small ones are now about 400 days old and expired; the 900 and the 100
  // claimed remain. A stored sum must not outlive that expiry.
  vi.setSystemTime(noon + 300 * DAY)
  for (const name of Object.keys(former)) {
    const { token } = await upgraded.signIn(name)
    expect((await upgraded.call(`${POINTS}record/list`, {}, token)).data.summary.total_usable_point).toBe(1000)
  }
  await upgraded.close()
})
