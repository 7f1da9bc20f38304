// @vitest-environment node
import { readFileSync, utimesSync } from 'node:fs'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { Judge, judge } from './judge.ts'
import { keepRecording, mostFor } from './keptRecordings.ts'
import type { SpeechOrder } from './order.ts'
import { framesOf } from './recording.ts'
import { speechStatus } from './status.ts'
import { orderReadings, readAloud } from './testing.ts'
import { createSpeechTokens } from './tokens.ts'
import { startTestServer, type TestServer } from '../testing.ts'

const file = (name: string) => readFileSync(new URL(`../speech/fixtures/${name}.mp3`, import.meta.url))
const twoLines = file('two-lines')
let server: TestServer
let session: string

beforeAll(async () => {
  server = await startTestServer()
  session = (await server.signIn()).token
})
afterAll(() => server.close())

const newToken = async () => (await server.call('/api/product/zy/tk/create', {}, session)).data.token as string
const read = async (refText = '床前明月光疑是地上霜', recording = twoLines) => readAloud(server, await newToken(), recording, refText)

test('a recording is scored and can be played', async () => {
  const [{ header, payload }] = await read()
  expect(header.name).toBe('EvaluationResult')
  expect(payload!.overall).toBeGreaterThan(80)

  const whole = await fetch(payload!.audioUrl)
  expect(Buffer.from(await whole.arrayBuffer()).equals(twoLines)).toBe(true)
  const part = await fetch(payload!.audioUrl, { headers: { range: 'bytes=100-199' } })
  expect(part.status).toBe(206)
  expect(Buffer.from(await part.arrayBuffer()).equals(twoLines.subarray(100, 200))).toBe(true)
})

test('whoever was doubted twice in a row at a character is believed, but not for sending the same sound again', async () => {
  const isRight = async (recording: Buffer<ArrayBuffer>) => (await read('好(hao3)', recording))[0].payload!.overall >= 80
  // The first character of the two lines, cut off a little later each time.
  const sayChuang = (time: number) => isRight(Buffer.concat(framesOf(twoLines).slice(0, 20 + time)))
  expect([await sayChuang(1), await isRight(file('hao3')), await sayChuang(2), await sayChuang(3)]).toEqual([false, true, false, false])
  expect([await sayChuang(3), await isRight(file('silence')), await sayChuang(4), await sayChuang(4), await sayChuang(3)]).toEqual([false, false, true, true, false])
  // That gives the points, and no praise for another sound.
  const [{ payload }] = await read('好(hao3)', Buffer.concat(framesOf(twoLines).slice(0, 25)))
  expect(payload!.overall).toBeGreaterThan(80)
  expect(payload).toMatchObject({ sentenceInfo: [{ characters: [{ type: 'replace', phonemes: [{ phoneme: 'h', score: 37 }, {}] }] }] })
})

test('silence is refused, and a text of many pages isn\'t even looked at', async () => {
  expect(await read('床前明月光', file('silence'))).toMatchObject([{ header: { name: 'EvaluationError', status: 23104 } }])
  expect(await read('床'.repeat(50_000))).toEqual([])
})

test('a token opens one assessment, and only signed-in users get one', async () => {
  const token = await newToken()
  expect(await readAloud(server, token, twoLines, '床', { stops: 3 })).toHaveLength(1)
  for (const spent of [token, 'made up', '']) {
    expect(await readAloud(server, spent, twoLines, '床')).toMatchObject([{ header: { name: 'EvaluationError', status: 11015 } }])
  }
  expect(await server.call('/api/product/zy/tk/create')).toMatchObject({ code: 601 })
})

const question = { task: { mode: 'chapter', refText: '床前明月光疑是地上霜', looseness: 9 }, recording: twoLines, order: {} }

test('pupils who finish together all get their scores, and who has gone costs them no time', async () => {
  const gone = Array.from({ length: 5 }, () => judge.assess(7, question, () => false).then(() => 'gone'))
  const answers = await Promise.all(Array.from({ length: 5 }, () => read()))
  expect(answers.map(([{ header }]) => header.name)).toEqual(Array(5).fill('EvaluationResult'))
  expect(await Promise.race([...gone, 'nobody'])).toBe('nobody')
})

/** Who was heard by a server that listens to one recording after the other. */
function hearInTurn() {
  const busy = new Judge(1)
  const heard: string[] = []
  const ask = (name: string, userid: number, recording = twoLines) => busy.assess(userid, { ...question, recording }, () => true).then(() => heard.push(name))
  return { heard, ask }
}

test('one account that has much to be heard lets others go first', async () => {
  const { heard, ask } = hearInTurn()
  await Promise.all([...['brother', 'sister', 'father', 'machine', 'machine'].map(name => ask(name, 7)), ask('classmate', 8)])
  expect(heard).toEqual(['brother', 'sister', 'father', 'classmate', 'machine', 'machine'])
})

test('a poem is heard before a long story, but an old one doesn\'t wait for it', async () => {
  const { heard, ask } = hearInTurn()
  const story = Buffer.concat(Array(3).fill(twoLines))
  vi.setSystemTime(Date.now() - 60_000)
  const old = ask('old story', 7, story)
  vi.useRealTimers()
  await Promise.all([old, ask('story', 8, story), ask('poem', 9)])
  expect(heard).toEqual(['old story', 'poem', 'story'])
})

test('a recording at which the service breaks is refused, but only once a text was scored: a bad update would cost everybody\'s homework', async () => {
  const judge = new Judge(1)
  const assess = (order: SpeechOrder, task = question.task) => judge.assess(7, { ...question, task, order }, () => true)
  const breaking = { items: 5 } as never
  await expect(assess(breaking)).rejects.toBeInstanceOf(TypeError)
  await assess({}, { mode: 'word', refText: '好(hao3)', looseness: 9 })
  await expect(assess(breaking)).rejects.toBeInstanceOf(TypeError)
  await assess({})
  await expect(assess(breaking)).rejects.toMatchObject({ status: speechStatus.broken })
})

test('what older servers heard counts, although they kept no list', async () => {
  const day = 24 * 60 * 60
  const most: unknown[] = []
  const upgraded = await startTestServer({
    prepare(world) {
      const keep = (daysAgo: number, scores?: Parameters<typeof keepRecording>[3]) => {
        const path = keepRecording(world, 7, Buffer.concat([twoLines, Buffer.of(9 + daysAgo)]), scores)
        const at = Date.now() / 1000 - daysAgo * day
        utimesSync(world.blobs.find(path)!.path, at, at)
        return path
      }
      const recordings = [keep(1), keep(0, { overall: 60, accuracy: 60, fluency: 60, integrity: 60 }), keep(-1), 'made up']
      most.push(...recordings.map(path => mostFor(world, 7, path)))
    },
  })
  await upgraded.close()
  expect(most).toEqual([100, 60, undefined, undefined])
})

test('a token ends after a minute', () => {
  let now = 0
  const tokens = createSpeechTokens(() => now)
  const token = tokens.create(7)
  now = 60_000
  expect(tokens.take(token)).toBeUndefined()
})

test('a test sets the scores of the next reading only', async () => {
  await orderReadings(server, { items: [90, 0, 60], overall: 75, integrity: 4 })
  const [{ payload }] = await read('明月光')
  expect(payload).toMatchObject({ overall: 75, accuracy: 75, integrity: 4 })
  expect(payload!.sentenceInfo[0].characters).toMatchObject([{ overall: 90 }, { overall: 0, type: 'delete' }, { overall: 60 }])
  expect((await read())[0].payload!.overall).not.toBe(75)
})

test('a device that gives up a call and calls again gets what was ordered for that reading', async () => {
  await orderReadings(server, { overall: 70 }, { overall: 80 })
  void readAloud(server, await newToken(), twoLines, '床前', { stops: 0 })
  const scores = []
  for (const text of ['床前', '明月']) scores.push((await read(text))[0].payload!.overall)
  expect(scores).toEqual([70, 80])
})

test.each<[string, SpeechOrder, string[]]>([
  ['an error', { error: 23111 }, ['EvaluationError']],
  ['a warning', { warning: 20001 }, ['EvaluationWarning', 'EvaluationResult']],
  ['a connection lost at the start', { drop: 'open' }, []],
  ['a connection lost with the sound', { drop: 'sound' }, []],
  ['a connection lost before the result', { drop: 'result' }, []],
])('a test asks for %s', async (_, order, names) => {
  await orderReadings(server, order)
  expect((await read()).map(answer => answer.header.name)).toEqual(names)
})
