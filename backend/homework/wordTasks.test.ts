// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { dayOf } from '../accounts.ts'
import { wordId } from '../content/words.ts'
import { startTestServer, type TestServer } from '../testing.ts'
import type { World } from '../world.ts'

/**
 * Caught while the server starts, so that the last test can reach the database beneath it.
 */
let world: World
let server: TestServer
beforeAll(async () => { server = await startTestServer({ prepare: (own) => { world = own } }) })
afterAll(() => server.close())

/**
 * The ids of the tasks in wordTasks.ts: one to read aloud, one game with fixed words and one game
 * with a word group.
 */
const [READ, CLEAR, CLEAR_GROUP] = [8111, 8112, 8113]

test('words are read aloud as homework: all of them, each well enough, and then again at will', async () => {
  const { token, userid } = await server.signIn('班级学生')
  const teach = (path: string, params: object) => server.call(`/api/teach/homework/${path}`, params, token)
  const { sections } = (await teach('sections', { homework_id: READ })).data
  // What the app claims for each word is overall, what the server heard in the recording is heard.
  // They are equal unless a step sets them apart.
  const hand = async (overall: number, ids = sections, heard = overall) => {
    const audioUrl = await server.control('hear', { userid, score: heard })
    const wordscore = ids.map(({ id }: { id: number }) => ({ id, overall, refText: '字', audio: 'cos/a.mp3', audioUrl, read_audio: `private/vxbl/${userid}/b.mp3` }))
    return teach('submit/yw', { homework_id: READ, memberid: '7001', duration: 9, score: 100, wordscore })
  }

  // One word is left out, which is refused as incomplete before the pass mark is looked at.
  expect((await hand(90, sections.slice(1))).code).toBe(400)
  // 79 lies just under the pass mark of 80. The second try claims 100 for a recording heard at 60,
  // and the claim doesn't help it.
  expect([(await hand(79)).code, (await hand(100, sections, 60)).code]).toEqual([503, 503])
  const { record_id } = (await hand(81)).data
  // 40 would fail the pass mark, but the homework has been handed in by now and the mark no longer
  // applies.
  expect((await hand(40)).code).toBe(200)

  const { data } = await teach('record/item', { record_id })
  // The score is the mean of the words, 81, and not the 100 that was sent along as score.
  expect(data).toMatchObject({ product_user_id: userid, score: 81, chapter_title: '静夜思', sections: sections.map(() => ({ overall: 81, audio: expect.stringMatching(/^http/) })) })

  // A family may leave the report open, and listen on the next day.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60 * 1000 })
  // Only Date is faked, so the timers that fetch may need go on running.
  const sound = await fetch(data.sections[0].read_audio)
  vi.useRealTimers()
  expect([sound.status, sound.headers.get('content-type')]).toEqual([200, 'audio/mpeg'])
})

test('a game counts as homework by the share of characters without an error', async () => {
  const { token } = await server.signIn('班级学生')
  const { group_id, sections } = (await server.call('/api/teach/homework/sections', { homework_id: CLEAR_GROUP }, token)).data
  // This task has no words of its own; they are found through its group_id.
  expect(sections).toEqual([])
  const { words } = (await server.call('/api/product/yw/words/get', { word_group_id: group_id, word_ids: [] }, token)).data
  // Three words get errors. The 67 expected below is 6 of 9 words without one, rounded; that there
  // were two errors each makes no difference.
  const word_detail = words.map((word: object, i: number) => ({ ...word, err_count: i < 3 ? 2 : 0 }))
  const { id } = (await server.call('/api/product/yw/game/xxl/create', { word_detail }, token)).data

  const hand = (homework_id: number) => server.call('/api/teach/homework/submit/yw', { homework_id, record_id: id }, token)
  // The fixed words of the other game aren't all in this record, so it can't count for that task.
  expect((await hand(CLEAR)).code).toBe(400)
  const { record_id } = (await hand(CLEAR_GROUP)).data
  // Handing in the same game again leads to the same record, not to a second one.
  expect((await hand(CLEAR_GROUP)).data).toEqual({ record_id })
  expect((await server.call('/api/teach/homework/record/item', { record_id }, token)).data.score).toBe(67)
})

test('what the class doesn\'t take any more was practised all the same, and once, however often it is handed in', async () => {
  const { token, userid } = await server.signIn('五天新生')
  const hear = () => server.control('hear', { userid, score: 90 })
  // The mean of 90 and 70 is the 80 expected below. The 70 would miss the pass mark, but practice
  // is noted without it.
  const wordscore = [{ id: wordId('床'), overall: 90, audioUrl: await hear() }, { id: wordId('光'), overall: 70, audioUrl: await hear() }]
  const ownText = { duration: 60, sections: [{ audio_url: await hear(), wordscore: [] }] }
  const codes = []
  // Both results come twice and in turn, so a repeat has to be recognised even with another result
  // in between.
  for (const result of [{ duration: 30, wordscore }, ownText, { duration: 30, wordscore }, ownText]) {
    codes.push((await server.call('/api/teach/homework/submit/yw', { homework_id: READ, memberid: '7001', ...result }, token)).code)
  }
  expect(codes).toEqual([404, 404, 404, 404])
  const { data } = await server.call('/api/product/yw/user/action/record/query', { userid, date: dayOf(Date.now()) }, token)
  // The list must match in length too: one entry after four submissions.
  expect(data.list.flatMap(({ records }: { records: object[] }) => records)).toMatchObject([{ title: '静夜思', score: 80 }])
  // 30 and 60 seconds make 90,000 milliseconds; the two repeats add no time.
  expect((await server.call('/api/product/user/statistic/date', { userid, date: dayOf(Date.now()) }, token)).data).toMatchObject({ online_duration: 90_000 })
})

test('words that a full disk doesn\'t take in are there when they come again, with the child and with its class', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await server.reset()
  const { token, userid } = await server.signIn('班级学生')
  const { sections } = (await server.call('/api/teach/homework/sections', { homework_id: READ }, token)).data
  const { database } = world.store
  // Bound before the spy replaces it, so that the replacement can still run the real statements.
  const exec = database.exec.bind(database)
  // Infinity minus one stays Infinity, so no commit fails until a step sets a number.
  let left = Infinity
  vi.spyOn(database, 'exec').mockImplementation((sql) => {
    // Counts the commits down and fails the one that reaches zero. Later ones go below zero and
    // pass, so the second try succeeds.
    if (sql === 'COMMIT' && --left === 0) throw new Error('database or disk is full')
    return exec(sql)
  })
  // Each step breaks a later commit than the one before. Step 4 can only answer 500 while at least
  // four commits come before the answer.
  const STEPS = 4
  for (let step = 1; step <= STEPS; step++) {
    const audioUrl = await server.control('hear', { userid, score: 90 })
    // The key is the same for both tries of a step and new for the next step, so a retry can be
    // told from further practice.
    const words = { homework_id: READ, memberid: 7001, repeat_key: step, wordscore: sections.map(({ id }: { id: number }) => ({ id, overall: 90, audioUrl })) }
    const hand = () => server.call('/api/teach/homework/submit/yw', words, token)
    left = step
    // The step stands on both sides so that a failure tells which commit it was.
    expect([step, (await hand()).code]).toEqual([step, 500])
    const { record_id } = (await hand()).data
    // The class has to point to the recording of this very step, not to that of an earlier one.
    expect((await server.call('/api/teach/homework/record/item', { record_id }, token)).data.sections[0].audioUrl).toBe(new URL(audioUrl as string).pathname)
    const { data } = await server.call('/api/product/yw/user/action/record/query', { userid, date: dayOf(Date.now()) }, token)
    // One more entry for each step: the broken try has neither lost the reading nor left it there
    // twice.
    expect(data.list.flatMap(({ records }: { records: object[] }) => records)).toHaveLength(step)
  }
})
