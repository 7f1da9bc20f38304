// @vitest-environment node
import { afterAll, beforeEach, expect, test } from 'vitest'
import { sectionsOfWhole } from '../../src/study/lessons/sections.ts'
import { readJson } from '../content/json.ts'
import { findMaterial, morningTexts, morningWeeks } from '../content/materials.ts'
import { twisters } from '../content/twisters.ts'
import { startTestServer } from '../testing.ts'

/**
 * Checks the weekly reading plan, long texts read in parts, and tongue twisters, partly on the
 * content itself and partly through calls to a test server. `store` sends a reading as the app
 * would, and `ask` fetches the plan, statistic or report that shows what became of it. Each test
 * begins after a reset with the same pupil signed in, but within a test the readings build on each
 * other, so their order matters. Two tests need readings or a plan in a certain state and set it
 * up first.
 */
const server = await startTestServer()
afterAll(() => server.close())

let token = ''
beforeEach(async () => {
  await server.control('reset')
  token = (await server.signIn('无班学生')).token
})

const ask = async (call: string, params: object = {}) => (await server.call(`/api/product/yw/${call}`, params, token)).data
/**
 * Only Chinese characters are sent, without punctuation. The server tells by the first eight of
 * them which part of a text was read.
 */
const words = (text: string) => [...text].filter(char => /\p{Script=Han}/u.test(char)).map(Word => ({ Word, SuggestedScore: 90 }))
/**
 * The score of 85 lies between the two marks used below: a wanted score of 90 is missed, one of 80
 * is reached. Without week and day in `more` a reading is kept, but doesn't count for the plan.
 */
const store = async (id: number, text: string, more: object = {}) => {
  const tmp_audio_url = await server.control('hear', { userid: 100002, score: 85 })
  return ask('material/record/store', { id, wordscore: words(text), scoreinfo: { SuggestedScore: 85, PronFluency: 0.9, PronCompletion: 1, tmp_audio_url }, duration: 5, level: 1, ...more })
}

test.each([1, 2, 3, 4, 5, 6])('grade %i reads three texts of three kinds each week, and none of them in a later one', (grade) => {
  expect(new Set(morningWeeks(grade).map(week => String(week.map(line => line.length))))).toEqual(new Set(['3,3,3']))
  const texts = morningTexts(grade).map(id => findMaterial(id)?.article.full_text.join(''))
  // Keeps what is missing, empty or there before. Words are compared, not ids, so one text under
  // two ids would be found, too.
  expect(texts.filter((text, i) => !text || texts.indexOf(text) !== i)).toEqual([])
})

const explainedFor = (grade: number) => Object.keys(readJson(`explanations/grade-${grade}.json`) as object)

test.each([1, 2, 3, 4, 5, 6])('grade %i reads nothing that is explained for pupils much older', (grade) => {
  const weeks = (readJson('mornings.json') as Record<string, { texts: string[][] }[]>)[grade]!
  // Grade 1 may meet what is explained up to grade 5, grade 2 up to 6, and from grade 3 on the
  // limit stays at 7.
  const tooHard = [5, 6, 7, 8, 9, 10, 11].filter(other => other > Math.min(grade + 4, 7)).flatMap(explainedFor)
  expect(weeks.flatMap(({ texts }) => texts.flat()).filter(name => tooHard.includes(name))).toEqual([])
})

test('a tongue twister that has another one in its place is told as it was read', async () => {
  const { id, earlier } = twisters.find(({ earlier }) => earlier.length > 1)!
  // An earlier wording under today's id. No title is sent, so the server has to recognise it by
  // its words. The name hides the helper only in here; `store` still uses that one.
  const words = earlier[0]!.map(([words]) => words)
  const { record_id } = await store(id, words.join(''))
  expect((await ask('material/record/query', { record_id })).chapter.full_text).toEqual(words)
})

test('every character of a tongue twister has its syllable', () => {
  for (const { id } of twisters) {
    const { full_text, text_py } = findMaterial(id)!.article
    expect([...full_text.join('')].map(char => /\p{Script=Han}/u.test(char))).toEqual(text_py.map(Boolean))
  }
})

test('a reading counts for the plan once it reaches the wanted score, and a later day waits for the first', async () => {
  const [week] = await ask('morn/read/plan/query', { grade_id: 2 })
  const [first, second] = week.day_plans
  expect([first.articles[0].disabled, second.articles[0].disabled]).toEqual([false, true])
  const { id, full_text } = first.articles.at(-1)
  await store(id, full_text.join(''), { week: 1, day: 1, clock_in_score: 90 })
  expect((await ask('morn/read/statistic', { grade_id: 2 })).read_count).toBe(0)
  // A text of fewer than 60 characters is wanted twice, so one reading of each wouldn't open the
  // second day.
  for (const { id, total_times, full_text } of first.articles) {
    for (let turn = 0; turn < total_times; turn++) await store(id, full_text.join(''), { week: 1, day: 1, clock_in_score: 80 })
  }
  const { day_plans } = await ask('morn/read/week/plan', { grade_id: 2, week: 1 })
  expect([day_plans[0].done_count, day_plans[1].articles[0].disabled]).toEqual([3, false])
  await ask('morn/read/plan/reset', { grade_id: 2 })
  expect(await ask('morn/read/statistic', { grade_id: 2 })).toEqual({ read_count: 0, done_day: 0, today_read_count: 0 })
})

test('a plan that was read to its end stands at 100 per cent', async () => {
  const weeks = await ask('morn/read/plan/query', { grade_id: 1 })
  for (const { week } of weeks) {
    const { day_plans } = await ask('morn/read/week/plan', { grade_id: 1, week })
    // One after the other, in the order of the days: a text of a day that isn't open yet would be
    // passed over silently.
    for (const { day, articles } of day_plans) for (const { id } of articles) await ask('morn/read/mark/done', { week, day, id })
  }
  const [id] = morningTexts(1)
  const { record_id } = await store(id!, findMaterial(id!)!.article.full_text.join(''))
  expect((await ask('material/record/query', { record_id })).morning_reading_statistic.progress).toBe(100)
})

const longText = () => {
  const id = morningTexts(4).find(id => findMaterial(id)!.article.title === '会唱歌的信箱')!
  return { id, parts: sectionsOfWhole(findMaterial(id)!.article).map(({ refText }) => refText) }
}

test('a long text that was read to its end is finished, though its first part was read on another device meanwhile', async () => {
  const { id, parts } = longText()
  const here = []
  for (const part of parts) {
    here.push((await store(id, part)).record_id)
    // The first record has gone further than its first part, so this begins a second one. A third
    // part must still join the record that holds the second, not the newest.
    if (here.length === 2) await store(id, parts[0]!)
  }
  expect((await ask('material/record/query', { record_id: here.at(-1) })).sections).toHaveLength(parts.length)
})

test('a later part is refused when the one before it is lost, so that the text begins anew', async () => {
  const { id, parts } = longText()
  // After the reset there is no reading whose first part this could follow.
  expect(await store(id, parts[1]!)).toEqual({ lost: [] })
})

test('the parts of a long text become one record, whichever is read again', async () => {
  const { id, parts } = longText()
  expect(parts.length).toBeGreaterThan(1)
  const records = []
  const [week] = await ask('morn/read/plan/query', { grade_id: 4 })
  const { day } = week.day_plans.find(({ articles }: { articles: { id: number }[] }) => articles.some(one => one.id === id))
  // The days before have to be done, or the day of the long text would be closed and its reading
  // never count. These ticks count as readings, hence the comparison with `read_count` below.
  for (const earlier of week.day_plans.slice(0, day - 1)) for (const text of earlier.articles) await ask('morn/read/mark/done', { week: 1, day: earlier.day, id: text.id })
  const { read_count } = await ask('morn/read/statistic', { grade_id: 4 })

  const place = { week: 1, day, level: 2 }
  records.push((await store(id, parts[0]!)).record_id)
  // The first part is read again here: a record that holds nothing else is begun anew under its
  // old id, now with level 2. At its end 85 misses the wanted 90, so the plan stays as it was.
  for (const part of parts) records.push((await store(id, part, { ...place, clock_in_score: 90 })).record_id)
  expect((await ask('morn/read/statistic', { grade_id: 4 })).read_count).toBe(read_count)
  // Read better at last, it counts, but only once.
  for (let again = 0; again < 2; again++) records.push((await store(id, parts.at(-1)!, { ...place, clock_in_score: 80 })).record_id)
  expect((await ask('morn/read/statistic', { grade_id: 4 })).read_count).toBe(read_count + 1)

  expect(new Set(records).size).toBe(1)
  const report = await ask('material/record/query', { record_id: records[0] })
  expect(report).toMatchObject({ from: 'MorningReading', chapter_id: id, level: 2 })
  expect(report.sections).toHaveLength(parts.length)

  // What a rival has heard stays as it was.
  await ask('record/pk/submit', { challenger_record_id: records[0], sharer_record_id: (id * 10 + 1) * 10, record_type: 'material-read' })
  // The challenge has fixed the old record, so the last part goes into a new one, which the next
  // reading of that part then shares.
  const { record_id } = await store(id, parts.at(-1)!)
  expect([record_id === records[0], (await store(id, parts.at(-1)!)).record_id]).toEqual([false, record_id])
  // Both records hold more than the first part, so neither is replaced.
  expect((await store(id, parts[0]!)).record_id).not.toBe(records[0])
  expect(await ask('material/record/query', { record_id: 999_999 })).toEqual({ errCode: -1 })
})

test('a reading stays what it was when another text has its place, and its morning stays done', async () => {
  const poem = async () => (await ask('morn/read/plan/query', { grade_id: 4 }))[0].day_plans[0].articles.find(({ title }: { title: string }) => title === '鹿柴')
  const { id, full_text } = await poem()
  // The page was opened when this text still stood there.
  const before = await store(id, '死去元知万事空，', { title: '示儿', week: 1, day: 1 })
  // One reading shows as two of two: its record bears another title than the text now in that
  // place, and such a turn counts as all that is wanted.
  expect(await poem()).toMatchObject({ total_times: 2, done_times: 2, is_done: true })

  const { record_id } = await store(id, full_text.join(''), { week: 1, day: 1 })
  const now = await ask('material/record/query', { record_id })
  expect(now).toMatchObject({ chapter_name: '鹿柴', chapter: { title: '鹿柴' } })
  expect(now.progress).toBeUndefined()
  const report = await ask('material/record/query', { record_id: before.record_id })
  // The list must have just this one title. The later reading found its morning done and added no
  // turn, and the turn and the record of 示儿 merge into one.
  expect(report).toMatchObject({ chapter_name: '示儿', chapter: { title: '示儿' }, morning_reading_statistic: { articles: [{ title: '示儿' }] } })
  expect(report.wordscore).toHaveLength(7)
  expect((await ask('read/rank', { article_id: id, level: 1, from: 'material' })).oneself_record.record_id).toBe(record_id)
})

test('a pupil who was further stays there, though an earlier morning has a text now that is to be read more often', async () => {
  const upgraded = await startTestServer({
    prepare({ store }) {
      // One turn on each of the first three days. Days 1 and 2 count as done because a later day
      // was begun. Day 3 shows none: its turn names the third text of the line, while the plan has
      // the second there, (1 + 3) % 3 = 1.
      const turns = morningWeeks(5)[0]!.flat().slice(0, 3).map((id, i) => ({ week: 1, day: i + 1, id, date: '2026-12-01' }))
      store.collection('morning-reading').put('100002-5', turns)
    },
  })
  const { token } = await upgraded.signIn('无班学生')
  const { data } = await upgraded.call('/api/product/yw/morn/read/plan/query', { grade_id: 5 }, token)
  const days: { done_count: number, articles: { disabled: boolean }[] }[] = data[0].day_plans
  expect(days.slice(0, 3).map(({ done_count }) => done_count)).toEqual([3, 3, 0])
  expect(days[2]!.articles[0]!.disabled).toBe(false)
  await upgraded.close()
})

test('whoever takes up a tongue twister stands on its board, and is counted', async () => {
  const row = async (id: number) => (await ask('material/list', { level: twisters.find(one => one.id === id)!.level })).find((one: { id: number }) => one.id === id)
  const board = async (id: number) => (await ask('read/rank', { article_id: id, level: 1, from: 'material' })).list
  const [known, unread] = [twisters[0]!.id, twisters.at(-1)!.id]
  expect([(await row(known)).learn_count, (await board(known)).length]).toEqual([5, 5])
  expect([(await row(unread)).learn_count, await board(unread)]).toEqual([0, []])

  const { record_id } = await store(unread, findMaterial(unread)!.article.full_text.join(''))
  expect(await row(unread)).toMatchObject({ learn_count: 1, highest_score: 85, user_record_id: record_id })
  // The first on the board is one of the five who were there before, and that record opens like a
  // pupil's own.
  const [{ record_id: rival }] = await board(known)
  expect(await ask('material/record/query', { record_id: rival })).toMatchObject({ from: 'TongueTwister', chapter_id: known })
})
