// @vitest-environment node
import { afterAll, beforeEach, expect, test } from 'vitest'
import { dayOf } from '../accounts.ts'
import { books } from '../content/books.ts'
import { recitedEarlier } from '../content/earlierBooks.ts'
import { today } from '../records/practices.ts'
import { startTestServer } from '../testing.ts'
import { LONG_TEXT } from './poem-challenge.ts'

/**
 * Plays the daily reading contest through the calls of one shared test server. Before each test
 * the server is reset, a pupil signs in and today's grade 6 text is looked up; `pupil` and `text`
 * carry these into the helpers. A test stores a reading with `read`, hands its record id to
 * `enter`, then checks with `ask` what ranking, card and history say. In grade 6 there are no
 * rivals, so ranks there come only from the entries a test makes.
 */
const server = await startTestServer()
afterAll(() => server.close())

const PATH = '/api/product/yw/poem/challenge'
let pupil: string
let text: number
beforeEach(async () => {
  await server.control('reset')
  pupil = (await server.signIn()).token
  text = (await ask('', { grade_id: 6 })).id
})

const ask = async (call: string, params: object, token = pupil) => (await server.call(PATH + call, { date: today(), ...params }, token)).data

async function read(score: number, { duration = 20, isend = 1, chapter_id = text, completion = 1, token = pupil, record_id = 0, daysAgo = 0 } = {}): Promise<number> {
  const tmp_audio_url = await server.control('hear', { userid: token === pupil ? 100001 : 100002, score })
  const body = { made_at: Date.now() / 1000 - daysAgo * 24 * 60 * 60, record_id, sentence_index: 0, isend, level: 1, duration, chapter_id, chapter_name: '', scoreinfo: { SuggestedScore: score, PronCompletion: completion, tmp_audio_url } }
  return (await server.call('/api/product/yw/read/record/store', body, token)).data.record_id
}

/**
 * Score and seconds are sent wrong on purpose: the entry takes both from the record, so the
 * ranking must show 93, not 100. Only the code comes back, so that refusals can be compared.
 */
const enter = async (record_id: number, token = pupil, more = {}) => (await server.call(`${PATH}/store`, { id: text, score: 100, seconds: 1, record_id, ...more }, token)).code

test('home card, ranking and history tell of the same entries', async () => {
  expect(await ask('/user', { id: text })).toMatchObject({ userid: 100001, rank: null })
  const { token: other } = await server.signIn('无班学生')
  const best = await read(93)
  // The same record twice, then a weaker one: an entry is replaced only by one that compares
  // better, so the first 93 stays.
  for (const id of [best, best, await read(88)]) expect(await enter(id)).toBe(200)
  // An equal score is decided by time: 15 seconds beat the usual 20, which puts the second pupil
  // first.
  await enter(await read(93, { duration: 15, token: other }), other)

  expect((await ask('/rank', { id: text })).list).toMatchObject([{ userid: 100002, rank: 1 }, { userid: 100001, rank: 2, score: 93, record_id: best }])
  expect((await ask('', { grade_id: 6 })).total).toBe(2)
  expect(await ask('/records', { grade_id: 6 })).toMatchObject({ list: [{ date_at: today(), score: 93, rank: 2 }], summary: { total: 1, rank_two: 1 } })
})

// `said` and `counts` are days before today, negative ones still to come. The named day holds only
// if it is the day of the reading or one next to it: read 3 days ago, 4 is accepted; read today, 2
// is not, and the reading's own day counts.
test.each([
  ['in New York, where it is still yesterday', { said: 1, counts: 1 }],
  ['on a tablet whose clock is half a day ahead', { said: -1, counts: -1 }],
  ['three days ago, without a network', { daysAgo: 3, said: 4, counts: 4 }],
  ['on a day that can\'t have been', { said: 2, counts: 0 }],
  ['by an app that names no day', { counts: 0 }],
])('what was read %s counts for the contest that was read', async (_, { daysAgo = 0, said, counts }: { daysAgo?: number, said?: number, counts: number }) => {
  const dayBefore = (days: number) => dayOf(Date.now() - days * 24 * 60 * 60 * 1000)
  const record_id = await read(93, { daysAgo })
  expect(await enter(record_id, pupil, said === undefined ? {} : { day: dayBefore(said) })).toBe(200)
  expect((await ask('/user', { id: text, date: dayBefore(counts) })).rank).toMatchObject({ record_id })
})

test('on the day of an update the texts stay that pupils have begun to read', async () => {
  // A server of its own, which no reset has touched.
  const updated = await startTestServer()
  const answers = await Promise.all([1, 2, 3, 4, 5, 6].map(grade_id => updated.call(PATH, { grade_id, date: today() })))
  const before = [...books.flatMap(({ book_id }) => recitedEarlier(book_id)).map(({ id }) => id), LONG_TEXT.id]
  for (const { data } of answers) expect(before).toContain(data.id)
  await updated.close()
})

test('an entry\'s report stays as it was, though the pupil reads on', async () => {
  const record_id = await read(93)
  await enter(record_id)
  // Entering has sealed the record, so this weaker reading under the same id must not change its
  // report.
  await read(70, { record_id })
  expect((await server.call('/api/product/yw/read/record/query', { record_id }, pupil)).data.SuggestedScore).toBe(93)
})

test('only the pupil\'s own reading of the whole text is an entry', async () => {
  const { token } = await server.signIn('无班学生')
  expect(await enter(await read(93), token)).toBe(403)
  expect(await enter(await read(93, { isend: 0 }))).toBe(410)
  // Half read is too little, whatever the score; the next one is read whole, but is another text
  // than the one entered for.
  expect(await enter(await read(48, { completion: 0.5 }))).toBe(400)
  expect(await enter(await read(93, { chapter_id: 500101 }))).toBe(400)
})

test('a crowded ranking shows fifty, and their reports open', async () => {
  const { id } = await ask('', { grade_id: 2 })
  const { list } = await ask('/rank', { id, page: 1, size: 50 })
  expect(list).toHaveLength(50)
  // The last row of the page belongs to a rival, yet the pupil can open its report, and score and
  // reader agree with the row.
  expect((await server.call('/api/product/yw/read/record/query', { record_id: list[49].record_id }, pupil)).data).toMatchObject({ SuggestedScore: list[49].score, user: { userid: list[49].userid } })
  expect((await ask('/rank', { id, page: 2, size: 50 })).list.length).toBeGreaterThan(5)
})

test('every grade up to nine has a poem for each day, with three different faces of its best readers', async () => {
  const days = await Promise.all([1, 2, 3, 4, 5, 6, 7, 8, 9].map(grade_id => ask('', { grade_id, date: '2026-10-01' })))
  expect(days.every(day => day.id && day.content)).toBe(true)
  // Nobody takes part in grade 6.
  expect(days.map(({ users }) => new Set(users.map(({ avatar }: { avatar: string }) => avatar)).size)).toEqual([3, 3, 3, 3, 3, 0, 3, 3, 3])
  expect(await ask('', { grade_id: 10 })).toBeNull()

  const current = await ask('', { grade_id: 2 })
  // A date that can't be read gives the same answer as today's.
  expect(await ask('', { grade_id: 2, date: 'tomorrow' })).toEqual(current)
  const face = current.users[0].avatar.replace('localhost', '127.0.0.1')
  expect((await fetch(face)).headers.get('content-type')).toBe('image/png')
})
