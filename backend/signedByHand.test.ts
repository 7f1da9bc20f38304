// @vitest-environment node
import { readFileSync } from 'node:fs'
import { afterAll, expect, test } from 'vitest'
import type { Params } from './family.ts'
import { readAloud } from './speech/testing.ts'
import { startTestServer } from './testing.ts'

// What somebody who signs calls by hand could do to other pupils: lead their ranks, write on their pages, fill the disk.

const server = await startTestServer()
afterAll(() => server.close())

const family = await server.signIn('班级学生')
const stranger = await server.signIn('无班学生')
const POEM = 500_101

const call = (path: string, params: Params, { token } = stranger) => server.call(path, params, token)

test('a single syllable leads no rank, whatever the speech service is told about it', async () => {
  const syllable = readFileSync(new URL('speech/fixtures/hao3.mp3', import.meta.url))
  const poem = '床前明月光疑是地上霜举头望明月低头思故乡'
  for (const [mode, refText] of [['phoneme', poem], ['word', poem], ['chapter', poem.replace(/./g, '$&(hao3)')]] as const) {
    const { data: speech } = await call('/api/product/zy/tk/create', {})
    const [{ payload }] = await readAloud(server, speech.token, syllable, refText, { mode })
    await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, level: 3, scoreinfo: { SuggestedScore: 100, tmp_audio_url: payload!.audioUrl } })
  }
  const { list, oneself_record } = (await call('/api/product/yw/read/rank', { article_id: POEM, level: 3 })).data
  expect(oneself_record).toMatchObject({ rank: list.length, userid: stranger.userid })
})

test('nothing that a pupil\'s calls say is written on a page that other families read', async () => {
  const INSULT = '臭鸡蛋'
  const [POEM_READ, WORDS_READ, TEACHERS_TEXT, THINK] = [8101, 8111, 8131, '思'.codePointAt(0)!]
  const heard = await server.control('hear', { userid: family.userid, score: 95 })
  const store = async (path: string, params: Params) => {
    const { code, msg, data } = await call(path, params, family)
    expect([path, code, msg]).toEqual([path, 200, expect.any(String)])
    return data
  }
  const wrote = { refText: INSULT, readText: INSULT, ReadText: INSULT, type: INSULT, pinyin: INSULT, rawPinyin: INSULT, py: INSULT, value: INSULT, audio: INSULT, phonemes: [{ phoneme: INSULT }], words: [{ value: INSULT, py: INSULT }] }
  const wordscore = ['床', '我', INSULT].map(Word => ({ ...wrote, Word, SuggestedScore: 10 }))
  const scoreinfo = { SuggestedScore: 95, tmp_audio_url: heard, readtext: INSULT }

  const reading = await store('/api/product/yw/read/record/store', { chapter_id: POEM, chapter_name: INSULT, group: 'material', isend: 1, level: 3, scoreinfo, wordscore })
  await store('/api/teach/homework/submit/yw', { memberid: 7001, homework_id: POEM_READ, record_id: reading.record_id })
  const ownText = await store('/api/teach/homework/submit/yw', { memberid: 7001, homework_id: TEACHERS_TEXT, sections: [{ audio_url: heard, scoreinfo, wordscore, title: INSULT }] })
  const { sections } = (await call('/api/teach/homework/sections', { homework_id: WORDS_READ }, family)).data
  const words = await store('/api/teach/homework/submit/yw', { memberid: 7001, homework_id: WORDS_READ, wordscore: sections.map(({ id }: Params) => ({ ...wrote, id, overall: 95, audioUrl: heard })) })
  const practice = { title: INSULT, word_group_id: INSULT, article_id: INSULT, words: [{ ...wrote, id: THINK }] }
  const readWords = await store('/api/product/yw/word/read/record/store', practice)
  const dictation = await store('/api/product/yw/word/write/record/store', practice)
  const game = await store('/api/product/yw/game/xxl/create', { catalog_name: INSULT, word_group_id: INSULT, word_detail: [{ ...wrote, id: THINK, err_count: 1 }] })
  await store('/api/product/yw/learning/store', { action: 'listen', article_id: POEM, title: INSULT })

  const now = new Date()
  const pages: [string, Params][] = [
    ['/api/product/yw/read/record/query', reading],
    ...['textbook', 'material'].map((from): [string, Params] => ['/api/product/yw/read/rank', { article_id: POEM, level: 3, from }]),
    ...[POEM_READ, WORDS_READ, TEACHERS_TEXT].map((homework_id): [string, Params] => ['/api/teach/homework/analyse', { homework_id }]),
    ['/api/teach/classroom/weekly/report', { id: 6001 }],
    ['/api/teach/homework/record/item', ownText],
    ['/api/teach/homework/record/item', words],
    ['/api/product/yw/word/read/record/detail', readWords],
    ['/api/product/yw/word/write/record/detail', dictation],
    ['/api/product/yw/game/xxl/detail', game],
    ['/api/product/user/statistic/date', { userid: family.userid, date: now.toLocaleDateString('sv'), share_key: await server.control('share-key', { userid: family.userid }) }],
  ]
  for (const [path, params] of pages) {
    const answer = await call(path, params)
    expect([path, answer.code, JSON.stringify(answer.data).includes(INSULT)]).toEqual([path, 200, false])
  }
  expect((await call('/api/teach/homework/analyse', { homework_id: POEM_READ })).data.analyse.errors['80%']).toEqual(['床'])
})
