// @vitest-environment node
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { dayOf } from '../accounts.ts'
import { startTestServer } from '../testing.ts'
import { today } from './practices.ts'

const server = await startTestServer()
afterAll(() => server.close())

let pupil: string
// The tests share one server, so each begins with a reset and signs in after it. Nothing that an
// earlier test recorded may be counted on.
beforeEach(async () => {
  await server.control('reset')
  pupil = (await server.signIn()).token
})

/**
 * By default this is a whole reading with the score 88 that begins a new record. What is in `more`
 * comes last and wins: `record_id` goes on with an earlier reading, and `made_at`, in seconds,
 * moves it to another day.
 */
const read = async (chapter_id: number, isend = 1, more = {}) => (await server.call('/api/product/yw/read/record/store', {
  record_id: '', sentence_index: 0, isend, level: 1, duration: 9, chapter_id, chapter_name: '静夜思', scoreinfo: { SuggestedScore: 88 }, ...more,
}, pupil)).data.record_id

/**
 * The answer groups its records; they are flattened here, so the tests see one list for the day.
 * The default date is worked out at each call.
 */
const recordsOf = async (userid: number, date = today(), share_key = '') => {
  const { data } = await server.call('/api/product/yw/user/action/record/query', { userid, date, share_key }, pupil)
  return data.list.flatMap((group: { records: object[] }) => group.records)
}

test('only its owner takes a record out of the list, and its report stays', async () => {
  const id = await read(500101)
  await read(500101, 0)
  // The half-read text was read last and therefore stands first, with the score 0 until it is
  // finished.
  expect(await recordsOf(100001)).toMatchObject([{ score: 0 }, { id, score: 88, like_count: 0 }])
  const remove = (token: string) => server.call('/api/product/yw/user/action/record/delete', { id, userid: 100001 }, token)
  const { token: stranger } = await server.signIn('无班学生')
  // The three calls run in this order. All name the owner's userid, so the stranger's 403 comes
  // from the token, and the owner's second try finds nothing left to remove.
  expect([(await remove(stranger)).code, (await remove(pupil)).code, (await remove(pupil)).code]).toEqual([403, 200, 404])
  expect(await recordsOf(100001)).toHaveLength(1)
  // Removing hides the row from the list, while the reading behind it can still be opened by its
  // record_id.
  expect((await server.call('/api/product/yw/read/record/query', { record_id: id }, pupil)).data.SuggestedScore).toBe(88)
})

test('a half-read text that was taken out of the list comes back as a whole one when it is finished', async () => {
  const yesterday = Date.now() / 1000 - 24 * 60 * 60
  const id = await read(500104, 0, { made_at: yesterday })
  await server.call('/api/product/yw/user/action/record/delete', { id }, pupil)
  // Going on with the reading without finishing it leaves it out of the list; finishing it brings
  // it back under the same id, on today's list. An empty list in toMatchObject matches only an
  // empty one.
  for (const [isend, records] of [[0, []], [1, [{ id, score: 88 }]]] as const) {
    await read(500104, isend, { record_id: id })
    expect(await recordsOf(100001)).toMatchObject(records)
    // Yesterday's half was removed and doesn't return, not even when the whole one does.
    expect(await recordsOf(100001, dayOf(1000 * yesterday))).toEqual([])
  }
  // The finished row can be removed once more: 200 and not 404 shows that it counts as a row in
  // the list again.
  expect((await server.call('/api/product/yw/user/action/record/delete', { id }, pupil)).code).toBe(200)
  expect(await recordsOf(100001)).toEqual([])
})

test('a text that was finished the next day stays there when its half is taken out of the day before', async () => {
  const yesterday = Date.now() / 1000 - 24 * 60 * 60
  const record_id = await read(500104, 0, { made_at: yesterday })
  await read(500104, 1, { record_id })
  const days = () => Promise.all([dayOf(1000 * yesterday), today()].map(day => recordsOf(100001, day)))
  const [[half], [whole]] = await days()
  // Both rows lead to the same record, but the score belongs to the day on which it was finished.
  expect([half, whole]).toMatchObject([{ record_id, score: 0 }, { record_id, score: 88 }])
  // The call sends just the id of a row, so the half and the whole need different ids, or removing
  // one would take the other with it.
  const remove = async ({ id }: { id: number }) => (await server.call('/api/product/yw/user/action/record/delete', { id }, pupil)).code
  expect([await remove(half), await remove(half)]).toEqual([200, 404])
  expect(await days()).toEqual([[], [whole]])
  expect(await remove(whole)).toBe(200)
  expect(await days()).toEqual([[], []])
})

test('a day stays readable, and a task earns its points, when a challenge or its own row is left without its reading', async () => {
  // This test has a server of its own, because its data must be in the store from the start. The
  // row and the challenge name the readings 7 and 8, but neither is put there.
  const left = await startTestServer({
    prepare({ store }) {
      const row = { id: 7, userid: 100001, action: 'read', from: 'textbook', title: '静夜思', at: Date.now(), done_at: Date.now(), complete: true, score: 90 }
      store.collection('practice-log').put(7, row)
      store.collection('challenges').put('7-8', { id: 9, type: 'article-read', challengerRecordId: 7, sharerRecordId: 8, at: 0 })
    },
  })
  const { token } = await left.signIn()
  const { data } = await left.call('/api/product/yw/user/action/record/query', { userid: 100001, date: today() }, token)
  // A challenge whose readings can't be found is answered as null, and the rest of the day is
  // still listed.
  expect(data.list[0].records).toMatchObject([{ id: 7, pk_info: null }])
  expect((await left.call('/api/product/user/point/task/complete', { task_slug: 'yw_ai_reading_test' }, token)).code).toBe(200)
  await left.close()
})

test('every marked day of a classmate has records whose reports open', async () => {
  // Somebody outside the family needs a share_key to see records, so it goes along with the calls
  // that ask for a list or for days.
  const share_key = await server.control<string>('share-key', { userid: 200001 })
  const practised = (start_date: string, end_date: string) => server.call('/api/product/yw/user/learning/date/query', { userid: 200001, share_key, start_date, end_date }, pupil)
  const { data: days } = await practised('2026-12-01', '2026-12-07')
  // 2026-12-06 is missing because it is a Sunday. Days after today are never marked, so the week
  // has to lie behind the clock of the test.
  expect(days).toEqual(['2026-12-01', '2026-12-02', '2026-12-03', '2026-12-04', '2026-12-05', '2026-12-07'])
  // The range is cut to the days from 2025-01-01 until today before a list is built. Otherwise
  // this question would run through more than three and a half million days.
  expect((await practised('0001-01-01', '9999-12-31')).data).toHaveLength((await practised('2025-01-01', today())).data.length)
  // The first date has no four-digit year, and the second has the right shape but a month that
  // doesn't exist.
  expect([(await practised('-271821-04-20', today())).code, (await practised('9999-99-99', today())).code]).toEqual([400, 400])
  // Before 1970 the number of a day is negative and could not pick a poem from the list. The day
  // is turned down before that, so it is empty and not an error.
  expect(await recordsOf(200001, '1969-07-21', share_key)).toEqual([])
  const [{ record_id }] = await recordsOf(200001, '2026-12-01', share_key)
  expect((await server.call('/api/product/yw/read/record/query', { record_id }, pupil)).data.user.userid).toBe(200001)
})

test('what waited for a network is filed under the day on which it was done', async () => {
  const DAY = 24 * 60 * 60
  const made_at = Math.floor(Date.now() / 1000) - 2 * DAY
  const then = dayOf(1000 * made_at)
  const { token: pupil, userid } = await server.signIn('无班学生')
  // `params` comes after `made_at`, so a call can bring another moment, or take it out with
  // undefined and so be counted as done now.
  const tell = (path: string, params: object) => server.call(`/api/product/${path}`, { made_at, ...params }, pupil)
  const points = (params: object) => tell('user/point/task/complete', { task_slug: 'yw_listen_book', ...params })
  const [{ day_plans: [{ articles: [text] }] }] = (await tell('yw/morn/read/plan/query', { grade_id: 2 })).data
  const scoreinfo = { SuggestedScore: 90, tmp_audio_url: await server.control('hear', { userid, score: 90 }) }

  await tell('yw/learning/store', { action: 'listen', article_id: 500101, title: '静夜思' })
  // The text is spread into its characters, and each gets an entry in `wordscore`, as if every one
  // had been heard.
  await tell('yw/material/record/store', { id: text.id, week: 1, day: 1, wordscore: [...text.full_text.join('')].map(Word => ({ Word })), scoreinfo })
  await tell('user/statistic', { listen_count: 1 })
  // Done while the device's clock was years back.
  await tell('user/statistic', { read_count: 1, made_at: 1 })

  const { data } = await tell('user/statistic/date', { date: then })
  // The material reading is named among the records but doesn't raise `read_count`; that counter
  // moves when the app reports it.
  expect(data).toMatchObject({ listen_count: 1, read_count: 0, listen_records: [{ title: '静夜思' }], read_records: [{ title: text.title }] })
  // The count sent with `made_at: 1`, a second after the start of 1970, was not believed and
  // stands under today.
  expect((await tell('user/statistic/date', { date: dayOf(Date.now()) })).data).toMatchObject({ read_count: 1, listen_count: 0 })
  expect((await tell('yw/morn/read/statistic', { grade_id: 2 })).data).toEqual({ read_count: 1, done_day: 1, today_read_count: 0 })
  // Points are given once a day, by the day of the deed: two days ago earns, today earns, and two
  // days ago again is refused with 667.
  expect([await points({}), await points({ made_at: undefined }), await points({})]).toMatchObject([{ code: 200 }, { code: 200 }, { code: 667 }])
})

test('of a text that went round and round without a network, each minute counts once, and the day\'s report names it once', async () => {
  const { token } = await server.signIn('内部用户')
  // Noon keeps all the rounds within one day, and two days back keeps them in the past.
  const noon = new Date(Date.now() - 2 * 24 * 60 * 60 * 1000).setHours(12, 0, 0, 0) / 1000
  const listen = (article_id: number, seconds: number) => server.call('/api/product/yw/learning/store', { action: 'listen', article_id, made_at: noon + seconds }, token)
  // The rounds arrive out of order, as from a queue. They lie 24 seconds apart, so their minutes
  // overlap: added up they would make 600 seconds, but they cover 276.
  for (const round of [4, 0, 9, 2, 7, 1, 8, 3, 6, 5]) await listen(500_101, 24 * round)
  await listen(500_103, 1000)
  const { data } = await server.call('/api/product/user/statistic/date', { date: dayOf(1000 * noon) }, token)
  // A minute before the first round's end, nine rounds, and a minute of the other text; each call takes its moment.
  expect(Math.abs(data.online_duration - 1000 * (60 + 9 * 24 + 60))).toBeLessThan(10_000)
  // The later text comes first: 1000 seconds after noon is 12:16:40. The other is named once, with
  // its latest round, 9 times 24 or 216 seconds after noon, although that round arrived third.
  expect(data.listen_records.map(({ chapter_id, created_at }: { chapter_id: number, created_at: string }) => [chapter_id, created_at.slice(11, 16)])).toEqual([[500_103, '12:16'], [500_101, '12:03']])
})

test('a text that is finished on another day stands on both, and has its score and its reward on the later one', async () => {
  const { token, userid } = await server.signIn('两天新生')
  // `days` says how long ago the deed was done; 0 means now.
  const ask = async (path: string, params: object, days = 0) =>
    (await server.call(`/api/product/${path}`, { made_at: Math.floor(Date.now() / 1000) - days * 24 * 60 * 60, ...params }, token)).data
  const read = async (days: number, part: object) => ask('yw/read/record/store', {
    chapter_id: 500104, scoreinfo: { SuggestedScore: 90, tmp_audio_url: await server.control('hear', { userid, score: 90 }) }, ...part,
  }, days)
  // Without `isend` the reading stays open. The next call finishes it five days later, by its
  // record_id.
  const { record_id } = await read(6, { sentence_index: 0 })
  await read(1, { sentence_index: 1, isend: 1, record_id })

  const [first, between, last] = [6, 4, 1].map(days => dayOf(Date.now() - days * 24 * 60 * 60 * 1000)) as [string, string, string]
  // The range covers the days in between as well, but just the two on which something was done are
  // marked.
  expect(await ask('yw/user/learning/date/query', { start_date: first, end_date: today() })).toEqual([first, last])
  const scores = (date: string) => ask('yw/user/action/record/query', { date }).then(({ list }) => list.flatMap((group: { records: { score: number }[] }) => group.records.map(({ score }) => score)))
  expect([await scores(first), await scores(between), await scores(last)]).toEqual([[0], [], [90]])
  // The report of a day lists finished readings, so the day of the half has none, though it counts
  // as a day of study below.
  const reports = await Promise.all([first, last].map(date => ask('user/statistic/date', { date })))
  expect(reports.map(({ read_records }) => read_records.length)).toEqual([0, 1])
  expect((await ask('user/statistic/summary', {})).study_days).toBe(2)
  // The reward is asked for with yesterday's moment, the day on which the reading was finished.
  expect(await ask('user/point/task/complete', { task_slug: 'yw_ai_reading_test', record_id }, 1)).toMatchObject({ record_id: expect.any(Number) })
})

test('the learning report tells what a new pupil did in two days', async () => {
  const { token, userid } = await server.signIn('两天新生')
  const daysAgo = (days: number) => dayOf(Date.now() - days * 24 * 60 * 60 * 1000)
  // Each call is a finished reading of 30 seconds. `goose` is the score of the single character 鹅,
  // apart from the score of the whole text.
  const read = async (days: number, chapter_id: number, score: number, goose = 40) => server.call('/api/product/yw/read/record/store', {
    made_at: Math.floor(Date.now() / 1000) - days * 24 * 60 * 60, chapter_id, chapter_name: '咏鹅', sentence_index: 0, isend: 1, level: 1, duration: 30,
    scoreinfo: { SuggestedScore: score, tmp_audio_url: await server.control('hear', { userid, score }) }, wordscore: [{ Word: '鹅', SuggestedScore: goose }],
  }, token)
  const report = async (days: number) => server.call('/api/product/yw/study/report/query', { userid, date: daysAgo(days) }, token)

  expect(await report(1)).toMatchObject({ code: 404, msg: '未找到报告' })
  await read(2, 500101, 92)
  // Halting, but with nothing misread: the app would say that much was.
  await read(1, 500103, 70, 80)
  await read(1, 500103, 76)
  const made_at = Math.floor(Date.now() / 1000) - 3 * 24 * 60 * 60
  // These 2000 milliseconds online fall on a day without any reading or listening.
  await server.call('/api/product/user/statistic', { online_duration: 2000, made_at }, token)
  // This listening lies 23 days back, outside the week of the report, yet it counts in the totals.
  await server.call('/api/product/yw/learning/store', { action: 'listen', article_id: 500101, made_at: made_at - 20 * 24 * 60 * 60 }, token)
  const { data: { report_data, date_at } } = await report(1)
  expect([date_at, report_data.is_latest]).toEqual([daysAgo(1), 1])
  // Yesterday's two readings are of one text, hence one article, and their score is the mean of 70
  // and 76. The minute of listening shows in the total but not in the day.
  expect(report_data.study_data).toMatchObject({ today_read_article_cnt: 1, today_read_cnt: 2, today_read_score: 73, total_read_cnt: 3, total_recite_cnt: 0, today_listen_duration: 0, total_listen_duration: 60_000 })
  // The mean of all three readings, 92, 70 and 76, is 79.3, shown as 79.
  expect(report_data.ability).toMatchObject({ article_read_score: 79, article_recite_score: 0 })
  expect(report_data.excellent.tips).toContain('92')
  // The reading with 76 is picked and not the one with 70, because in it 鹅 scored 40.
  expect(report_data.bad_record).toMatchObject({ myself: { score: 76, tips: expect.stringContaining('“鹅”') }, other: { score: expect.any(Number) } })
  expect(report_data.weekday_durations.self_durations.slice(-2)).toEqual([{ date: daysAgo(2), duration: 30_000 }, { date: daysAgo(1), duration: 60_000 }])
  // Whoever only looked into the app on a day hasn't learnt on it.
  expect(report_data.weekday_durations.tips).toContain('学了2天')
  // An earlier report counts up to its own day, so yesterday's two readings are in neither number.
  expect((await report(2)).data.report_data.study_data).toMatchObject({ today_read_cnt: 1, total_read_cnt: 1 })
})

test('the learning report tells of classmates until the pupil has come, and from then on only of the pupil', async () => {
  const DAY = 24 * 60 * 60 * 1000
  const [yesterday, today] = [dayOf(Date.now() - DAY), dayOf(Date.now())]
  // Days without study are in the list with a duration of 0, so they are filtered out before
  // counting.
  const daysOfStudy = async (date: string) => {
    const { report_data } = (await server.call('/api/product/yw/study/report/query', { date }, pupil)).data
    return report_data.weekday_durations.self_durations.filter(({ duration }: { duration: number }) => duration).length
  }
  // They rest on Sundays.
  expect(await daysOfStudy(yesterday)).toBe(6)
  await read(500101)
  // The clock moves on by a day, so that today is over when its report is asked for. Date alone is
  // faked, and the requests still run.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + DAY })
  // The pupil's own reading is the one day left; the six made-up days are gone.
  expect(await daysOfStudy(today)).toBe(1)
  vi.useRealTimers()
})
