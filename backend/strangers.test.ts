// @vitest-environment node
import { readFileSync } from 'node:fs'
import { afterAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Params } from './family.ts'
import { pupils } from './homework/classes.ts'
import { orderReadings, readAloud } from './speech/testing.ts'
import { startTestServer } from './testing.ts'

const XIAOYU = 5001

/** 小语 keeps its practices private. */
const server = await startTestServer({ prepare: world => pupils(world).put(XIAOYU, { ...pupils(world).get(XIAOYU)!, isPrivate: true }) })
afterAll(() => server.close())

/**
 * Both sessions and the one server are shared by all tests below, so what one test stores is still
 * there for the next. Tests that expect an empty rank or a list with one entry depend on this
 * order.
 */
const family = await server.signIn('班级学生')
const stranger = await server.signIn('无班学生')
const NEIGHBOUR = 100_005
const POEM = 500_101

/**
 * Asks as the stranger and for level 3 alone. Readings stored at level 1, as `read` does further
 * down, belong to another level.
 */
const poemRank = async () => (await server.call('/api/product/yw/read/rank', { article_id: POEM, level: 3 }, stranger.token)).data

/** What somebody tries who is in no class, with ordinary signed calls. */
test.each<[string, string, Params]>([
  ['the rank of a class', '/api/teach/homework/rank', { homework_id: 8151 }],
  ['the tasks of somebody else\'s child', '/api/teach/homework/for/student/v2', { student_id: 5101, classroom_id: 61001 }],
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
  // The refusals carry different codes, so only success is ruled out here. The message has to hold
  // at least one Chinese character, which a bare English error text would not.
  expect(answer.code).not.toBe(200)
  expect(answer.msg).toMatch(/\p{Script=Han}/u)
})

// Runs after the table above and with the same token: a call that was refused but still joined a
// class or gave points would show here.
test('nothing has changed by it', async () => {
  expect((await server.call('/api/teach/students/get', {}, stranger.token)).data.list).toEqual([])
  expect((await server.call('/api/product/user/point/info', {}, stranger.token)).data.info).toMatchObject({ total_usable_point: 0, total_un_gain_point: 0 })
})

test('who got a pupil\'s records shared sees these, for a while, and can pass them on', async () => {
  const { token: sharer } = await server.signIn('内部用户')
  const date = '2026-03-05'
  const { share_key } = (await server.call('/api/product/user/statistic/date', { date }, sharer)).data
  // Signs in for each call, so that the last one, made with the clock moved ahead, doesn't rest on
  // a session that is 91 days old by then.
  const open = async (userid: number) => server.call('/api/product/user/statistic/date', { userid, date, share_key }, (await server.signIn('无班学生')).token)
  // The visitor's answer carries the same key that the sharer got, which is what lets it be passed
  // on. The next line keeps key and date and changes only the pupil, so it shows that a key opens
  // one pupil's records and no other's.
  expect((await open(NEIGHBOUR)).data.share_key).toBe(share_key)
  expect((await open(200_001)).code).toBe(403)
  // Only `Date` is replaced. Real timers keep running, since the request to the server may need
  // them. The `finally` below brings the clock back even if the call fails, or later tests would
  // run 91 days ahead.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 91 * 24 * 60 * 60 * 1000 })
  const { code } = await open(NEIGHBOUR).finally(() => vi.useRealTimers())
  expect(code).toBe(403)
})

test('a score that nobody heard leads no rank', async () => {
  const reading = { chapter_id: POEM, chapter_name: '静夜思', sentence_index: 0, isend: 1, level: 3 }
  const store = (scoreinfo: Params) => server.call('/api/product/yw/read/record/store', { ...reading, scoreinfo }, stranger.token)
  // Three claims follow that must not count: a score without a recording, one whose recording was
  // heard from another pupil, and one whose recording is the stranger's own but holds a single
  // syllable.
  await store({ SuggestedScore: 100 })
  await store({ SuggestedScore: 100, tmp_audio_url: await server.control('hear', { userid: family.userid, score: 100 }) })
  // A single syllable, read aloud, is no poem.
  await orderReadings(server, { overall: 97 })
  const { data: speech } = await server.call('/api/product/zy/tk/create', {}, stranger.token)
  const [answer] = await readAloud(server, speech.token, readFileSync(new URL('speech/fixtures/two-lines.mp3', import.meta.url)), '好')
  await store({ SuggestedScore: 97, tmp_audio_url: answer!.payload!.audioUrl })
  expect((await poemRank()).oneself_record).toBeNull()
  // Claims 100 where the service heard 60. The bound of 75 lies between the two, so the test fails
  // if the claimed score is taken, without fixing how the heard one is turned into the rank's.
  await store({ SuggestedScore: 100, tmp_audio_url: await server.control('hear', { userid: stranger.userid, score: 60 }) })
  expect((await poemRank()).oneself_record.score).toBeLessThan(75)
})

test('guessing class codes takes longer and longer', async () => {
  const codes = []
  // Each call waits for the one before, which fixes the order of the answers: 100000 to 100004 are
  // looked up and not found, 100005 to 100009 are turned away with 429. Sent all at once, the
  // codes could come back mixed.
  for (let code = 100_000; code < 100_010; code++) codes.push((await server.call('/api/teach/classroom/query', { code: String(code) }, stranger.token)).code)
  expect(codes).toEqual([...Array(5).fill(404), ...Array(5).fill(429)])
})

test('a list in place of a number doesn\'t keep the server busy', async () => {
  const numbers = Array.from({ length: 400_000 }, (_, n) => n)
  // JavaScript makes a number of a list by first joining all its items into one string, and does
  // so with nested lists too. Hence both shapes are tried; as JSON, the flat one has about 2.7
  // million characters.
  for (const author_id of [numbers, [numbers]]) expect(await server.call('/api/product/yw/poem/list/by/author', { author_id }, stranger.token)).toMatchObject({ code: 413 })
})

test('a call of many megabytes is refused before anybody reads it', async () => {
  const answer = await server.call('/api/product/yw/read/record/store', { chapter_name: 'x'.repeat(5_000_000) }, stranger.token)
  // `checkSize` also answers 413 for a record of this length, but its message doesn't contain 请求.
  // Matching that word tells the early refusal of the whole call from the later one of a single
  // record.
  expect(answer).toMatchObject({ code: 413, msg: expect.stringContaining('请求') })
})

test('a large call is read only for who is signed in, and all others are asked to sign in: a pupil\'s work waits for that', async () => {
  const { token } = await server.signIn('两天新生')
  // Each word takes 71 characters as JSON, so the 4000 of them come to about 288,000: far more
  // than an ordinary call, far less than the five million refused above.
  const send = (session: string) => server.call('/api/rdx/chapters', { book_id: 132_948, words: Array(4000).fill({ word: 'x'.repeat(60) }) }, session)
  expect([await send(''), await send(token)]).toMatchObject([{ code: 601 }, { code: 200 }])
  await server.revoke({ token })
  // The same body with the same token passed a moment ago. Once the token is revoked, the answer
  // has to be the request to sign in and not a complaint about size.
  expect(await send(token)).toMatchObject({ code: 601 })
})

test('nothing more is received of who brings the speech service no token', async () => {
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}/speech/soe/zh-cmn-Hans-CN/chapter/v2/ws`, ['vxbl-speech'])
  let sent = 0
  // Offers 50 MB in ten messages. The callback gets an error for a message that could not be
  // written, so `sent` counts only those that went out.
  socket.on('open', () => { for (let i = 0; i < 10; i++) socket.send(Buffer.alloc(5_000_000), (error) => { sent += error ? 0 : 1 }) })
  const answers: string[] = []
  socket.on('message', data => answers.push(String(data)))
  // Waits for the server to end the connection. If it stayed open, the test would run into its
  // timeout instead of reaching the checks.
  await new Promise(resolve => socket.on('close', resolve))
  expect(answers).toEqual([expect.stringContaining('11015')])
  expect(sent).toBeLessThan(10)
})

interface Pupil { userid: number, token: string }

/** Reads a poem aloud to the speech service, or only says so. */
async function read({ userid, token }: Pupil, { isHeard = true, ...more }: Params = {}): Promise<number> {
  // With `isHeard` false the address is `false` too, so the record holds a score of 95 with
  // nothing to back it.
  const scoreinfo = { SuggestedScore: 95, tmp_audio_url: isHeard && await server.control('hear', { userid, score: 95 }) }
  // `more` comes last and so can replace any field or add one, as the test of recordings does with
  // `audio_url`.
  const reading = { chapter_id: POEM, chapter_name: '静夜思', sentence_index: 0, isend: 1, level: 1, duration: 9, scoreinfo, ...more }
  return (await server.call('/api/product/yw/read/record/store', reading, token)).data.record_id
}
const hand = (params: Params) => server.call('/api/teach/homework/submit/yw', { memberid: 7001, ...params }, family.token)

test('what a child keeps private opens for nobody but those who got its card', async () => {
  const sharer_record_id = await read(family)
  expect((await hand({ homework_id: 8101, record_id: sharer_record_id })).code).toBe(200)
  const pk = (call: string, params: Params, { token }: Pupil = stranger) => server.call(`/api/product/yw/record/pk/${call}`, { record_type: 'article-read', ...params }, token)
  // Stores a new reading for each attempt, so the second one can't fail or pass because of a
  // record used in the first. No key is sent along.
  const answer = async () => pk('submit', { sharer_record_id, challenger_record_id: await read(stranger) })

  expect((await server.call('/api/product/yw/read/record/query', { record_id: sharer_record_id }, stranger.token)).code).toBe(403)
  // Without a valid key, `target` answers with empty data, while the record itself and the
  // challenge are refused with 403.
  expect((await pk('target', { sharer_record_id })).data).toBeNull()
  expect((await pk('target', { sharer_record_id, share_key: '0'.repeat(64) })).data).toBeNull()
  expect((await answer()).code).toBe(403)

  const { share_key } = (await pk('target', { sharer_record_id }, family)).data
  expect((await pk('target', { sharer_record_id, share_key })).data).toMatchObject({ score: 95, share_key })
  // The same call was refused above. It goes through now that the stranger has opened the card
  // with its key, so the order of these steps matters.
  const { data: { pk_id } } = await answer()
  const { data: result } = await pk('result', { pk_id })
  expect(result).toMatchObject({ status: 3, sharer: { record_id: sharer_record_id } })
  const onlooker = await server.signIn('两天新生')
  expect((await pk('result', { pk_id }, onlooker)).data).toBeNull()
  expect((await pk('result', { pk_id, share_key: result.share_key }, onlooker)).data).toMatchObject({ status: 3 })
  // The onlooker sends no key for the reading itself. Having opened the result with the result's
  // key in the line before is enough to see it.
  expect((await pk('target', { sharer_record_id }, onlooker)).data).toMatchObject({ score: 95 })
})

test('a recording isn\'t found by the minute in which it was made', async () => {
  // Everything in this name can be known or tried out: the pupil's id, the poem and the time in
  // milliseconds.
  const name = `read/soe/extra/${family.userid}/${POEM}/${Date.now()}.mp3`
  await read(family, { audio_url: name })
  expect((await fetch(`${server.url}/cos/${name}`)).status).toBe(403)
})

test('a challenge isn\'t won by a score that nobody heard', async () => {
  const [heard, unheard] = [await read(family), await read(stranger, { isHeard: false })]
  // The first id is the caller's own record and the token must belong to its reader, so the two
  // calls below swap both ids and session.
  const challenge = (challenger_record_id: number, sharer_record_id: number, { token }: Pupil) =>
    server.call('/api/product/yw/record/pk/submit', { challenger_record_id, sharer_record_id, record_type: 'article-read' }, token)
  // For all the server knows, it has lost the recording of the first.
  expect([await challenge(unheard, heard, stranger), await challenge(heard, unheard, family)]).toMatchObject([{ code: 410 }, { code: 400 }])
})

test('homework isn\'t done by somebody or something else', async () => {
  expect((await hand({ homework_id: 8101, record_id: await read(stranger) })).code).toBe(403)
  const [STORY, TWO_PARAGRAPHS, MOLE] = [500_104, 8102, 8115]
  const recite = async (read_sections: number[]) => {
    const scoreinfo = { SuggestedScore: 95, tmp_audio_url: await server.control('hear', { userid: family.userid, score: 95 }) }
    const { data } = await server.call('/api/product/yw/recite/record/store', { chapter_id: STORY, chapter_name: '月亮跟我走', read_sections, isend: 1, scoreinfo }, family.token)
    return hand({ homework_id: TWO_PARAGRAPHS, record_id: data.record_id })
  }
  // Both recitations were heard with 95 and differ only in their paragraphs: the first alone
  // doesn't fulfil this homework, the second and third together do.
  expect([await recite([1]), await recite([2, 3])]).toMatchObject([{ code: 400 }, { code: 200 }])

  const { sections } = (await server.call('/api/teach/homework/sections', { homework_id: MOLE }, family.token)).data
  const play = async (game_type: string, words: { id: number }[]) => {
    const { data } = await server.call('/api/product/yw/game/report/create', { game_type, duration: 40, list: words.map(({ id }) => ({ id, error_count: 0 })) }, family.token)
    return hand({ homework_id: MOLE, record_id: data.id })
  }
  // The array is awaited from left to right: the right game without words, the wrong game with the
  // right words, then both right. The accepted one comes last, so the refusals can't be due to
  // homework already done.
  expect([await play('whack_a_mole', []), await play('balloon', sections), await play('whack_a_mole', sections)]).toMatchObject([{ code: 400 }, { code: 400 }, { code: 200 }])
})

test('a like for what was read before anybody came stands in its reader\'s list', async () => {
  expect((await server.call('/api/product/yw/like/store', { record_id: 50_010_115 }, stranger.token)).code).toBe(200)
  // `toMatchObject` also compares the length of a list, so this expects exactly one like.
  expect((await server.call('/api/product/yw/like/list', {}, family.token)).data.list).toMatchObject([{ action_cn: '朗读', title: '静夜思', nickname: '无班学生' }])
})
