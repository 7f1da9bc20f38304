// @vitest-environment node
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Fastify from 'fastify'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { serveControls } from './controlDoor.ts'
import { defineCollection, Store } from './store.ts'
import { startTestServer, type TestServer } from './testing.ts'
import type { World } from './world.ts'

const INFO = '/api/product/user/info/get'
/**
 * Goes out without the signing of server.call, for calls that have to be refused.
 */
const json = (body: string) => ({ method: 'POST', headers: { 'content-type': 'application/json' }, body })
let server: TestServer

beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

test('a signed call finds its user by the token alone', async () => {
  const { token, userid } = await server.signIn('内部用户')
  // The userid among the parameters is somebody else's and must be ignored.
  expect(await server.call(INFO, { userid: 1 }, token)).toMatchObject({ code: 200, data: { userid, nickname: '内部用户' } })
  expect(JSON.stringify(await server.call(INFO, {}, token))).not.toContain(token)
})

test('a wrong signature, an unknown call and a missing session are refused in the envelope', async () => {
  const unsigned = await fetch(server.url + INFO, json('{"sign":"0"}'))
  // The HTTP status stays 200 even for a refusal; the app finds the reason in the envelope's code.
  expect([unsigned.status, (await unsigned.json() as { code: number }).code]).toEqual([200, 403])
  expect((await server.call('/api/nothing')).code).toBe(404)
  expect((await server.call(INFO)).code).toBe(601)
})

// Spreading the array gives an object of 1000 members, the row of 240,000 brackets is nested
// deeply and never closed, and the empty options make fetch send a GET.
test.each([
  ['a body that is no JSON', json('{oops'), 426],
  ['a body of another kind', { method: 'POST', headers: { 'content-type': 'text/csv' }, body: 'a' }, 426],
  ['a list', json('[]'), 413],
  ['what has more members than any call', json(JSON.stringify({ ...Array(1000).fill(0) })), 413],
  ['what nobody could read without keeping others waiting', json('['.repeat(240_000)), 413],
  ['another method', {}, 404],
])('%s is refused in the envelope too', async (_, init, code) => {
  const answer = await fetch(server.url + INFO, init)
  expect([answer.status, await answer.json()]).toEqual([200, { code, msg: expect.stringMatching(/^请求/), data: null }])
})

test('a long text arrives with all that is known of its characters', async () => {
  const { token } = await server.signIn()
  const phonemes = [{ phoneme: 'h', irphone: 0, score: 90 }, { phoneme: 'ao', irphone: 1, score: 90 }]
  const scores = { PronAccuracy: 90, SuggestedScore: 90, PronFluency: 1, PronCompletion: 1, toneScore: 90 }
  const character = { Word: '好', ReadText: '好', ...scores, pinyin: 'hao', rawPinyin: 'hǎo', tonePinyin: 'hao3', toneRef: 3, phonemes }
  // The same 4500 characters go out twice, at the top and inside a section, so 9000 characters
  // with two phonemes each must pass the limits that refuse the bodies above.
  const wordscore = Array(4500).fill(character)
  expect((await server.call(INFO, { wordscore, sections: [{ wordscore }] }, token)).code).toBe(200)
})

// Times are in seconds since 1970, so 1000 lies about a quarter of an hour after its beginning.
test.each([undefined, 'soon', 1000])('a signed call of the time %s is refused', async (timestamp) => {
  const { token } = await server.signIn()
  expect(await server.call(INFO, { timestamp }, token)).toMatchObject({ code: 403, msg: '设备时间不正确，请校准后重试' })
})

test('a clock that is months ahead is told, though by it all sessions have run out', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const late = await startTestServer()
  const tokens: string[] = []
  for (const name of ['班级学生', '无班学生', '两天新生', '五天新生', '内部用户']) tokens.push((await late.signIn(name)).token)
  // Taken before the clock is moved, so the calls carry the right time while the server believes
  // it is 120 days later. That is beyond the 90 days that an unused session lasts.
  const timestamp = Math.floor(Date.now() / 1000)
  // Only Date is faked: the network and the timers behind the calls have to go on running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 120 * 24 * 60 * 60 * 1000 })
  try {
    const callWith = async (token: string) => (await late.call(INFO, { timestamp }, token)).msg
    // Five made-up tokens and four real ones aren't enough for the message. Otherwise strangers
    // with invented tokens, or a few devices with a wrong clock, could set it off.
    for (const token of ['a', 'b', 'c', 'd', 'e', ...tokens.slice(1)]) expect(await callWith(token)).toContain('设备时间不正确')
    expect(told).not.toHaveBeenCalled()
    // The fifth real session brings the message, and it comes once.
    await callWith(tokens[0]!)
    expect(told).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('clock of this machine is wrong'))
  }
  finally {
    // The real clock must be back whatever failed above, or the tests after this one would run in
    // the future.
    vi.useRealTimers()
    await late.close()
  }
})

test('a revoked session is over for every call', async () => {
  const { token } = await server.signIn()
  await server.revoke({ token })
  expect((await server.call(INFO, {}, token)).code).toBe(601)
})

test('planned outcomes come once, and every call is remembered', async () => {
  const { token } = await server.signIn()
  // Planned outcomes are used up in the order in which they were planned: first the error, then
  // the dropped connection, then the ordinary answer.
  await server.answer(INFO, 500, '坏了')
  await server.drop(INFO)
  expect(await server.call(INFO, {}, token)).toMatchObject({ code: 500, msg: '坏了' })
  await expect(server.call(INFO, {}, token)).rejects.toThrow()
  expect((await server.call(INFO, {}, token)).code).toBe(200)
  const seen = await server.calls(INFO)
  // A dropped call is remembered too, with the code 0, as it never got an answer.
  expect(seen.slice(-3).map(({ code }) => code)).toEqual([500, 0, 200])
  expect(seen.at(-1)).toMatchObject({ params: { v: '1.0' }, headers: { 'content-type': 'application/json' } })
  // What is remembered of a call must not give away its session.
  expect(JSON.stringify(seen)).not.toContain(token)
})

test('a refused call and a repeated one are told with their pupil', async () => {
  const lines: string[] = []
  const told = await startTestServer({ tell: line => lines.push(line) })
  const { token, userid } = await told.signIn()
  const feedback = (description: string) => told.call('/api/product/feedback', { type: 1, description, repeat_key: description }, token)
  // The empty description is refused. Of the two equal ones the first is stored without a line,
  // and the second has the same repeat_key, so it is told as repeated: three calls, two lines.
  for (const description of ['', '字太小了', '字太小了']) await feedback(description)
  const call = `${userid} /api/product/feedback`
  expect(lines).toEqual([expect.stringContaining(`refused ${call}: 400`), `repeated ${call} 字太小了`])
  await told.close()
})

test('reported logs can be read until the reset, on their own server only', async () => {
  const other = await startTestServer()
  const entry = { contents: { error: 'x' }, time: 1 }
  await fetch(`${server.url}/tracklog?topic_id=a`, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify({ logs: [entry], source: '' }) })
  // Both servers run in one process, so logs kept in a variable of a module would turn up in the
  // other one as well.
  expect([await server.logs(), await other.logs()]).toEqual([[{ ...entry, topic: 'a' }], []])
  await server.reset()
  expect(await server.logs()).toEqual([])
  await other.close()
})

test('the controls exist only when asked for', async () => {
  const plain = await startTestServer({ controls: false })
  // Signing in for tests goes through the controls itself, so its 404 shows that they are absent.
  await expect(plain.signIn()).rejects.toThrow('404')
  await plain.close()
})

test('nothing stored and no test control has two owners', () => {
  defineCollection('gifts-given')
  expect(() => defineCollection('gifts-given')).toThrow('gifts-given')
  // The same family given twice stands for two families that claim one control.
  const family = { controls: { clock: () => null } }
  expect(() => serveControls(Fastify(), [family, family], {} as World)).toThrow('clock')
})

test('sessions survive a restart', async () => {
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  const first = await startTestServer({ data })
  const { token } = await first.signIn()
  // The first server has to let go of the folder before the second opens it.
  await first.close()
  const second = await startTestServer({ data })
  expect((await second.call(INFO, {}, token)).code).toBe(200)
  await second.close()
})

test('a new database begins with the files of earlier versions, once, and not while one of them is damaged', async () => {
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  const record = {
    id: 7, kind: 'read', userid: 100001, articleId: 500101, title: '静夜思', group: 'primary-textbook', level: 1, paragraphs: [], complete: true, at: 5,
    sections: [{ index: 0, score: 95, accuracy: 95, fluency: 1, completion: 1, duration: 9, words: [] }],
  }
  mkdirSync(join(data, 'store'))
  const write = (name: string, text: string) => writeFileSync(join(data, 'store', `${name}.json`), text)
  write('readings', JSON.stringify({ 7: record }))
  write('likes', JSON.stringify({ '7-100002': { id: '7-100002', recordId: 7, userid: 100002, at: 6 } }))
  // JSON that breaks off in the middle, as after an interrupted write. The start must fail and
  // name the file.
  write('points', '{"1": ')
  await expect(startTestServer({ data })).rejects.toThrow('points.json')
  // The failed start must not count as the one import: the readings and likes still have to arrive
  // at the next one.
  rmSync(join(data, 'store', 'points.json'))

  // The first start shows the one like from the files. The friend then adds another, so the second
  // start shows two, which proves that what was stored since the import is kept.
  for (const likes of [1, 2]) {
    const earlier = await startTestServer({ data })
    const [reader, friend] = [await earlier.signIn(), await earlier.signIn('两天新生')]
    expect((await earlier.call(INFO, {}, reader.token)).data).toMatchObject({ user_flower: 1, like_count: likes })
    expect((await earlier.call('/api/product/yw/read/rank', { article_id: 500101, level: 1 }, reader.token)).data.oneself_record).toMatchObject({ record_id: 7, score: 95 })
    await earlier.call('/api/product/yw/like/store', { record_id: 7 }, friend.token)
    await earlier.close()
  }
})

test('whoever has data of an earlier version is told that it takes its time, and nobody else', async () => {
  const said = vi.spyOn(console, 'log')
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  await (await startTestServer({ data })).close()
  expect(said).not.toHaveBeenCalled()
  const store = new Store(join(data, 'voxbell.db'))
  // SQLite keeps this number in the file. Set back to 0, it makes the database look like one from
  // before the upgrades.
  store.database.exec('PRAGMA user_version = 0')
  store.close()
  // The first of these starts upgrades and says so; the second finds the work done and stays
  // silent.
  for (let start = 0; start < 2; start++) await (await startTestServer({ data })).close()
  expect(said).toHaveBeenCalledOnce()
})

test('a damaged database stops the server, and an empty key is replaced', async () => {
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  // Long enough to be a database, but without the header that SQLite expects. The error must name
  // the file.
  writeFileSync(join(data, 'voxbell.db'), 'x'.repeat(5000))
  await expect(startTestServer({ data })).rejects.toThrow('voxbell.db')
  rmSync(join(data, 'voxbell.db'))
  // readSecret accepts a file of exactly 64 bytes, so this one is replaced by a new key instead of
  // being used.
  writeFileSync(join(data, 'secret'), '')
  await (await startTestServer({ data })).close()
  expect(readFileSync(join(data, 'secret'), 'utf8')).toMatch(/^[0-9a-f]{64}$/)
})

test('pupils\' work is stored whatever the disk has damaged of old answers, or of an index that a former version had of them', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  const file = join(data, 'voxbell.db')
  // Starts a server, stores the same reading twice under one repeat_key and returns both ids. They
  // are equal when the repetition was recognised.
  const store = async (repeat_key: string) => {
    const running = await startTestServer({ data })
    const { token } = await running.signIn()
    const ids: unknown[] = []
    for (let time = 0; time < 2; time++) {
      ids.push((await running.call('/api/product/yw/read/record/store', { chapter_id: 500_101, sentence_index: 0, isend: 1, scoreinfo: {}, repeat_key }, token)).data?.record_id)
    }
    await running.close()
    return ids
  }
  await store('before')
  const earlier = new Store(file)
  const { database } = earlier
  // Adds by hand the index that a former version had, so that damage to it is tried as well.
  database.exec(`CREATE INDEX "repeatable-answers by at" ON "repeatable-answers" (document ->> '$.at')`)
  // The table and its indexes each have a row here, and rootpage tells at which page of the file
  // each begins.
  const pages = database.prepare("SELECT rootpage FROM sqlite_schema WHERE tbl_name = 'repeatable-answers'").raw().all().flat() as number[]
  const [{ page_size }] = database.pragma('page_size') as [{ page_size: number }]
  earlier.close()
  const whole = readFileSync(file)
  expect(pages).toHaveLength(3)
  for (const page of pages) {
    // SQLite counts pages from 1: with pages of 4096 bytes, page 3 covers the bytes from 8192 up
    // to 12288. Each round damages a fresh copy of the whole file, so the damages don't add up.
    writeFileSync(file, Buffer.from(whole).fill(0, (page - 1) * page_size, page * page_size))
    const [first, again] = await store('after')
    // The reading gets an id despite the damage, and its repetition gets the same one, so the
    // repaired store remembers answers again.
    expect([first, again]).toEqual([expect.any(Number), first])
    const afterwards = new Store(file)
    // Copying reads the whole database and would fail on a page that is still damaged.
    afterwards.database.exec(`VACUUM INTO '${join(data, `copy ${page}.db`)}'`)
    afterwards.close()
  }
  // One message for each damaged page: the repair is told, and it isn't needed again within the
  // round.
  expect(told).toHaveBeenCalledTimes(pages.length)
})

test.each(['/assets/vxbl/fonts/../../../package.json', '/assets/vxbl/fonts/%2e%2e/%2e%2e/accounts.ts', '/nothing.json'])('%s is not served', async (path) => {
  // fetch would resolve the dots, also the encoded ones, before sending. node:http sends the path
  // as it stands.
  const { request } = await import('node:http')
  const status = await new Promise(resolve => request(`${server.url}`, { path }, answer => resolve(answer.statusCode)).end())
  expect([400, 403, 404]).toContain(status)
})
