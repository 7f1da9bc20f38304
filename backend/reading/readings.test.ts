// @vitest-environment node
import { readFileSync } from 'node:fs'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { sectionsOfWhole } from '../../src/study/lessons/sections.ts'
import { hanziOnly } from '../../src/study/text/hanzi.ts'
import { dayOf } from '../accounts.ts'
import { article, findText } from '../content/articles.ts'
import { textNamed, texts } from '../content/texts.ts'
import { keepRecording, shareRead } from '../speech/keptRecordings.ts'
import { orderReadings, readAloud } from '../speech/testing.ts'
import type { Params } from '../family.ts'
import { startTestServer } from '../testing.ts'
import type { World } from '../world.ts'
import { ENOUGH_READ } from './bests.ts'
import { partsToRead } from './store.ts'

const POEM = 500101
const STORY = 500104
const partsOf = (id: number) => partsToRead(article(findText(id)!.text))
const twoLines = readFileSync(new URL('../speech/fixtures/two-lines.mp3', import.meta.url))

let world: World
const server = await startTestServer({ prepare(prepared) { world = prepared } })
afterAll(() => server.close())

let pupil: string
let classmate: string

beforeEach(async () => {
  await server.control('reset')
  pupil = (await server.signIn('班级学生')).token
  classmate = (await server.signIn('无班学生')).token
})

/** One section as the app stores it; the whole of a short text unless told otherwise. */
async function store(score: number, { kind = 'read', token = pupil, sound, ...params }: Params = {}) {
  const userid = token === pupil ? 100001 : 100002
  return server.call(`/api/product/yw/${kind}/record/store`, {
    record_id: '', retry: 0, sentence_index: 0, chapter_id: POEM, chapter_name: '静夜思', group: 'primary-textbook', level: 3, isend: 1, duration: 12,
    scoreinfo: { SuggestedScore: score, PronAccuracy: score, PronFluency: 0.9, PronCompletion: 1, tmp_audio_url: sound ?? await server.control('hear', { userid, score }) },
    wordscore: [{ Word: '月', SuggestedScore: score, toneScore: 88 }, { Word: '上', SuggestedScore: 95, toneScore: 92 }],
    ...params,
  }, token)
}

const report = async (record_id: number, { kind = 'read', token = pupil } = {}) =>
  (await server.call(`/api/product/yw/${kind}/record/query`, { record_id }, token)).data

async function record() {
  const { data } = await server.call('/api/product/zy/tk/create', {}, pupil)
  const [{ payload }] = await readAloud(server, data.token, twoLines, '床前明月光')
  return payload!.audioUrl
}

test('the sections of a long reading become one record, and a repeated section replaces itself', async () => {
  const long = { chapter_id: STORY, is_section: 1 }
  const { data: { record_id } } = await store(90, { ...long, isend: '', read_sections: [1, 3], sound: await record() })
  await store(40, { ...long, isend: '', record_id, sentence_index: 1 })
  await store(80, { ...long, isend: '', record_id, sentence_index: 1, retry: 1, sound: await record() })
  const last = await store(70, { ...long, record_id, sentence_index: 2, sound: '' })
  expect(last.data).toEqual({ record_id, score: 80, duration: 36 })

  const told = await report(record_id)
  expect(told).toMatchObject({ _id: record_id, SuggestedScore: 80, PronFluency: 90, PronCompletion: 100, read_sections: [1, 3], level_info: { level: 3, title: '王者' }, chapter: { title: '月亮跟我走' } })
  expect(told.wordscore.map((word: Params) => word.SuggestedScore)).toEqual([90, 95, 80, 95, 70, 95])
  expect((await (await fetch(told.audio_url)).arrayBuffer()).byteLength).toBe(2 * twoLines.length)
})

test('a record takes what the longest text needs, and doesn\'t grow for ever', async () => {
  const wordscore = Array.from({ length: 300 }, () => ({ Word: '床', SuggestedScore: 90, phonemes: Array(50).fill({ phoneme: 'ch', irphone: 0 }) }))
  const { data: { record_id } } = await store(90, { wordscore })
  const codes: number[] = []
  for (let sentence_index = 1; sentence_index < 7; sentence_index++) codes.push((await store(90, { record_id, sentence_index: Math.min(4, sentence_index), wordscore })).code)
  expect(codes).toEqual([200, 200, 200, 413, 413, 413])
})

test('a recording counts beside others for the text that was read in it, and for no longer one', async () => {
  const read = async (refText: string) => {
    await orderReadings(server, { overall: 97 })
    const { data } = await server.call('/api/product/zy/tk/create', {}, pupil)
    return (await readAloud(server, data.token, twoLines, refText))[0].payload!.audioUrl
  }
  const rank = async (article_id: number) => (await server.call('/api/product/yw/read/rank', { article_id, level: 3 }, pupil)).data.oneself_record?.rank
  const syllable = await read('好')
  for (const chapter_id of [POEM, STORY]) {
    await store(97, { chapter_id, sound: syllable })
    expect(await rank(chapter_id)).toBeUndefined()
    await store(97, { chapter_id, sound: await read(partsOf(chapter_id).join('')) })
    expect(await rank(chapter_id)).toBe(1)
  }
})

const soundOf = (text: string) => keepRecording(world, 100_001, twoLines, { overall: 90, accuracy: 90, fluency: 90, integrity: 100, text })

test('a recording counts for no text that merely stood among others, or in pieces too short to be told apart', () => {
  const verses = partsOf(POEM)
  const poem = hanziOnly(verses.join(''))
  const others = ['ri4 zhao4 xiang1 lu2 '.repeat(5) + poem, [...poem].map(character => `hao3 ${character}`).join(' '), hanziOnly(partsOf(STORY).join('')) + poem]
  expect([...others.map(text => [text]), verses.map(hanziOnly)].map(read => shareRead(world, read.map(soundOf), verses))).toEqual([0, 0, 0, 0])
})

test.each([
  [
    '元宵节我拉着兔子灯我走兔子灯也走我停兔子灯也停小狗来了碰一碰它它不动汪小狗叫一声兔子不说话我又走了呀兔子灯也走了小狗呢在奶奶身后',
    ['正月十五元宵节，我拉着兔子灯。', '我停下来。', '小狗来了，碰一碰兔子灯的耳朵，它不动。', '“汪！”小狗叫一声，兔子不说话。', '我又走了。呀，兔子灯也走了！', '小狗呢？在奶奶身后。'],
  ],
  ['我张开嘴少了一颗门牙爷爷张开嘴少了一口牙爷爷问你的牙呢在屋顶上我说爷爷你的牙呢在杯子里', ['我张开嘴，少了一颗门牙。', '爷爷也张开嘴，他少了一口牙。', '爷爷问：“你的牙呢？”', '“在屋顶上！”我说，“爷爷，你的牙呢？”', '“在杯子里。”']],
])('a recording of "%s" still counts when some words of the text are others now, and those of other texts don\'t', (before, now) => {
  expect(shareRead(world, [soundOf(before)], now)).toBeGreaterThan(ENOUGH_READ)
  const others = texts.filter(({ id }) => findText(id)).map(({ id }) => hanziOnly(partsOf(id).join(''))).filter(text => text.slice(-6) !== before.slice(-6))
  expect(world.store.together(() => others.filter(text => shareRead(world, [soundOf(text)], now) > 0))).toEqual([])
})

test('whoever reads all that the app asks for has read the whole text, whichever it is', () => {
  const known = texts.filter(({ id }) => findText(id))
  const shares = world.store.together(() => known.map((text) => {
    const sounds = sectionsOfWhole(article(text)).map(({ refText }) => soundOf(refText))
    return [text.name, shareRead(world, sounds, partsOf(text.id))]
  }))
  expect(known.length).toBeGreaterThan(300)
  expect(shares.filter(([, share]) => share !== 1)).toEqual([])
})

test.each(['read', 'recite'])('the record of a text to %s that was mended meanwhile keeps every character, and its report has the words of then', async (kind) => {
  const { id, earlier: [lines] } = textNamed('tu-zi-deng')
  const before = lines!.map(([words]) => words)
  const wordscore = [...hanziOnly(before.join(''))].map(Word => ({ Word, SuggestedScore: 50 }))
  const { data: { record_id } } = await store(50, { kind, chapter_id: id, wordscore })
  const { chapter, article: recited = chapter, wordscore: read, recite_record } = await report(record_id, { kind })
  expect([recited.full_text, read ?? recite_record.sections[0].wordscore]).toEqual([before, wordscore])
})

test('a section whose answer got lost is stored once, also when the app asks again too early', async () => {
  await server.lose('/api/product/yw/read/record/store')
  await expect(store(90, { repeat_key: 'a' })).rejects.toThrow()
  const again = await Promise.all([store(90, { repeat_key: 'a' }), store(90, { repeat_key: 'a' })])
  const other = await store(90, { repeat_key: 'b' })
  const ids = [...again, other].map(({ data }) => data.record_id)
  expect([new Set(ids).size, ids[1]]).toEqual([2, ids[0]])
  // Somebody else's key is no way to somebody's answer.
  expect((await store(90, { repeat_key: 'a', token: classmate })).data.record_id).not.toBe(ids[0])
})

test.each([
  ['a textbook', POEM, 80],
  ['a book for reading outside school', 500217, 90],
  ['the library of poems', 500201, 80],
  ['a textbook, known by its lesson', 700503, 80],
])('a finished reading lights the star of a text of %s from enough points on', async (_, chapter_id, enough) => {
  const stars = async () => (await server.call('/api/product/yw/learning/query/v4', { article_ids: [chapter_id] }, pupil)).data.light_ups
  await store(enough - 1, { chapter_id })
  const { data: { record_id } } = await store(enough, { chapter_id, isend: '' })
  expect(await stars()).toEqual({})
  await store(enough, { chapter_id, record_id, sentence_index: 1 })
  expect(await stars()).toEqual({ [chapter_id]: ['read'] })
})

test('a report compares with the last reading of the same text', async () => {
  const { data: first } = await store(70)
  await store(99, { chapter_id: STORY })
  await store(99, { token: classmate })
  const { data: second } = await store(92)
  expect((await report(first.record_id)).progress).toBeUndefined()
  expect((await report(second.record_id)).progress).toEqual({ previous_score: 70, previous_low_score_count: 1, current_low_score_count: 0 })
})

test.each([
  ['each child of an account with its own last reading', [7001, 7006, 7001], 70],
  ['a child also with what was read for no class', [7006, undefined, 7001], 80],
])('a report compares %s', async (_, members, previous_score) => {
  const ids: number[] = []
  for (const [index, memberid] of members.entries()) ids.push((await store(70 + 10 * index, { memberid })).data.record_id)
  expect((await report(ids[2]!)).progress).toMatchObject({ previous_score })
})

test('half a poem has no better rhythm than what was read of it', async () => {
  const rhythm = async (PronFluency: number, PronCompletion: number) => {
    const { data } = await store(50, { scoreinfo: { SuggestedScore: 50, PronFluency, PronCompletion } })
    return (await report(data.record_id)).rhythm.sense
  }
  expect([await rhythm(0.95, 0.5), await rhythm(0.7, 1)]).toEqual([50, 70])
})

test('a finished reading that was better stays as it was, with its place and its flower, and the weaker one has a record of its own', async () => {
  const yesterday = Date.now() / 1000 - 24 * 60 * 60
  const again = async (score: number, { record_id }: Params) => (await store(score, { record_id })).data
  const { data: good } = await store(95, { made_at: yesterday })
  const weak = await again(50, good)
  // Better than before, it takes that one's place.
  expect([weak.score, await again(70, weak)]).toEqual([50, { ...weak, score: 70 }])

  expect((await report(good.record_id)).SuggestedScore).toBe(95)
  expect((await server.call('/api/product/yw/read/rank', { article_id: POEM, level: 3 }, pupil)).data.oneself_record).toMatchObject({ record_id: good.record_id, user_flower: 1 })
  const days = await Promise.all([yesterday, Date.now() / 1000].map(at => server.call('/api/product/user/statistic/date', { date: dayOf(1000 * at) }, pupil)))
  expect(days.map(({ data }) => data.read_records.map((row: Params) => row.score))).toEqual([[95], [70]])
})

test('a recitation has a report of its own', async () => {
  const { data: { record_id } } = await store(88, { kind: 'recite', group: undefined, sound: await record() })
  const { recite_record, recite_user, article } = await report(record_id, { kind: 'recite', token: classmate })
  expect(recite_record).toMatchObject({ score: 88, fluency: 90, art_id: POEM, group: 'primary-textbook', sections: [{ wordscore: [{ Word: '月' }, { Word: '上' }] }] })
  expect(recite_user.nickname).toBe('班级学生')
  expect(article.category).toBe('古诗')
  expect(await report(record_id)).toBeNull()
})

test('nobody adds to another pupil\'s record or takes another pupil\'s recording', async () => {
  const sound = await record()
  const { data: { record_id } } = await store(90, { sound })
  expect(await store(10, { record_id, token: classmate })).toMatchObject({ code: 403 })
  expect(await store(10, { record_id, chapter_id: STORY })).toMatchObject({ code: 400 })
  const { data: other } = await store(90, { sound, token: classmate })
  expect((await report(other.record_id)).audio_url).toBe('')
  expect((await report(record_id)).SuggestedScore).toBe(90)
})

test('a reading is liked once by each pupil, and its reader hears of it', async () => {
  const { data: { record_id } } = await store(90)
  for (const _ of [1, 2]) await server.call('/api/product/yw/like/store', { record_id }, classmate)
  expect(await report(record_id)).toMatchObject({ like_count: 1, is_like: false })
  expect(await report(record_id, { token: classmate })).toMatchObject({ like_count: 1, is_like: true })
  const likes = async (page: number) => (await server.call('/api/product/yw/like/list', { page, size: 10 }, pupil)).data.list
  expect(await likes(1)).toMatchObject([{ record_id, nickname: '无班学生', action_cn: '朗读', title: '静夜思' }])
  expect(await likes(2)).toEqual([])
})

test('the leaderboard has everybody\'s best reading of one level, and every row opens a report', async () => {
  const board = async (level: number) => (await server.call('/api/product/yw/read/rank', { article_id: POEM, level, from: 'textbook' }, pupil)).data
  await store(60)
  const { data: { record_id } } = await store(100)
  await store(50, { isend: '' })
  const { list, oneself_record, chapter_name } = await board(3)
  expect(chapter_name).toBe('静夜思')
  expect(oneself_record).toMatchObject({ rank: 1, record_id, score: 100, nickname: '班级学生' })
  expect(list.filter((row: Params) => row.nickname === '班级学生')).toHaveLength(1)
  // The picker of readers and the leaderboard read different members of the same row.
  expect(list[1]).toMatchObject({ rank: 2, chapter_id: POEM, level: 3, read_sections: [], avatar: expect.any(String), user_flower: expect.any(Number), point_num: expect.any(Number), honor_title_img: expect.any(String), audio_url: expect.any(String) })
  expect((await board(2)).oneself_record).toBeNull()
  await store(100, { level: 2, read_sections: [1] })
  expect(await board(2)).toMatchObject({ list: expect.not.arrayContaining([expect.objectContaining({ userid: 100_001 })]), oneself_record: { rank: 0, score: 100 } })

  const second = await report(list[1].record_id)
  expect(second).toMatchObject({ SuggestedScore: list[1].score, user: { nickname: list[1].nickname } })
  expect((await fetch(second.audio_url)).status).toBe(200)
})

test('places that a former version gave for half a text of a unit\'s book are set right, and a whole reading behind them comes back', async () => {
  const [UNIT_TEXT, group] = [500_107, 'sync_unit']
  const reading = { kind: 'read', userid: 100_001, articleId: UNIT_TEXT, level: 3, paragraphs: [], complete: true }
  const upgraded = await startTestServer({
    prepare({ store }) {
      store.collection('heard-recordings').put('2.mp3', { overall: 48, accuracy: 96, fluency: 97, integrity: 50 })
      for (const [id, score, more] of [[1, 60, {}], [2, 81, { group }]] as const) {
        store.collection('readings').put(id, { ...reading, ...more, id, at: id, sections: [{ index: 0, score, sound: `${id}.mp3`, words: [] }] })
        store.collection('practice-log').put(id, { ...reading, ...more, id, at: id, score, action: 'read', chapter_id: UNIT_TEXT })
      }
      // Its reading is gone.
      store.collection('practice-log').put(3, { ...reading, group, id: 3, at: 3, score: 99, action: 'read', chapter_id: UNIT_TEXT })
      store.collection('best-readings').put(`read-${UNIT_TEXT}-3-100001`, { ...reading, group, id: 2, at: 2, score: 81 })
    },
  })
  const { token } = await upgraded.signIn()
  const { data } = await upgraded.call('/api/product/yw/read/rank', { article_id: UNIT_TEXT, level: 3 }, token)
  expect(data.oneself_record).toMatchObject({ record_id: 1, score: 60 })
  await upgraded.close()
})

test('homework takes a record that reaches the pass mark, once', async () => {
  const submit = async (score: number, { token = pupil, ...reading }: Params = {}) => {
    const { data: { record_id } } = await store(score, { token, ...reading })
    const hand = () => server.call('/api/teach/homework/submit/yw', { homework_id: 8101, record_id, score: 100 }, token)
    return [await hand(), await hand()]
  }
  expect(await submit(75)).toMatchObject([{ code: 503, msg: '分数未达标' }, { code: 503 }])
  const [first, again] = await submit(85)
  expect(first).toMatchObject({ code: 200, data: { record_id: expect.any(Number) } })
  expect(again).toEqual(first)
  expect(await submit(85, { chapter_id: STORY })).toMatchObject([{ code: 400 }, { code: 400 }])
  expect(await submit(85, { token: classmate })).toMatchObject([{ code: 404 }, { code: 404 }])
  expect((await server.call('/api/teach/homework/sections', { homework_id: '8102' }, pupil)).data).toEqual({ sections: [2, 3], config: { recite_mode: 3 } })
})

test('a challenge sets two readings of one text against each other', async () => {
  const [{ data: shared }, { data: own }, { data: other }] = [await store(80, { token: classmate }), await store(90), await store(90, { chapter_id: STORY })]
  const challenge = (challenger_record_id: number) =>
    server.call('/api/product/yw/record/pk/submit', { challenger_record_id, sharer_record_id: shared.record_id, record_type: 'article-read' }, pupil)
  const { data } = await challenge(own.record_id)
  expect((await challenge(own.record_id)).data).toEqual(data)
  expect((await server.call('/api/product/yw/record/pk/result', data, pupil)).data).toMatchObject({
    record_type: 'read', status: 1, challenger: { userid: 100001, score: 90 }, sharer: { score: 80, record_id: shared.record_id },
  })
  const unfinished = await store(99, { isend: '' })
  expect([(await challenge(other.record_id)).code, (await challenge(unfinished.data.record_id)).code]).toEqual([400, 410])
  expect(await challenge(shared.record_id)).toMatchObject({ code: 403 })
})

test('plan tasks are done for the pupil who says so', async () => {
  await server.call('/api/product/yw/pre/study/done', { plan_id: '12', record_id: 3, score: 85 }, pupil)
  expect(await server.call('/api/product/yw/pre/study/done', { plan_id: 'x' }, pupil)).toMatchObject({ code: 400 })
  expect(await server.control('done-tasks')).toMatchObject([
    { userid: 100001, plan: 'study', task: [12], score: 85 },
  ])
})

test('good readings earn red flowers, and classmates give likes', async () => {
  const { data: { record_id } } = await store(90)
  await store(89)
  // However often a text is recited once more, there is one flower for it, whichever try has earned it.
  let recital = ''
  for (const score of [79, 75, 85, 82, 81]) recital = (await store(score, { kind: 'recite', record_id: recital })).data.record_id
  await store(100, { isend: '', is_section: 1 })
  await server.call('/api/product/yw/like/store', { record_id }, classmate)
  const earned = async (token: string) => (await server.call('/api/product/user/info/get', {}, token)).data
  expect(await earned(pupil)).toMatchObject({ user_flower: 2, like_count: 1 })
  expect(await earned(classmate)).toMatchObject({ user_flower: 0, like_count: 0 })
})

test('the report of a day tells what was done on it, however the date is written', async () => {
  const { data: { record_id } } = await store(55)
  await server.call('/api/product/yw/learning/store', { action: 'listen', article_id: POEM, title: '静夜思' }, pupil)
  await server.call('/api/product/user/statistic', { listen_count: 1 }, pupil)
  const day = (date: string) => server.call('/api/product/user/statistic/date', { userid: 100001, date }, classmate)
  const now = new Date()
  const { data } = await day([now.getFullYear(), now.getMonth() + 1, now.getDate()].join('-'))
  expect(data).toMatchObject({
    listen_count: 1,
    read_records: [{ record_id, title: '静夜思', score: 55, error_count: 1, duration: 12 }],
    recite_records: [],
    listen_records: [{ title: '静夜思', chapter_id: POEM }],
  })
  expect(await day(now.toLocaleDateString('sv'))).toMatchObject({ data })
  expect((await day('2025-3-6')).data).toMatchObject({ listen_count: 0, read_records: [] })
  expect((await day('gestern')).code).toBe(400)
})
