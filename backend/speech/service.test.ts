// @vitest-environment node
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { createSpeechOrders, type SpeechOrder } from './orders.ts'
import { createSpeechService } from './service.ts'
import { createSpeechTokens } from './tokens.ts'

const recording = readFileSync(new URL('fixtures/two-lines.mp3', import.meta.url))
const kept: { recording: Buffer, userId: string }[] = []
const tokens = createSpeechTokens()
const orders = createSpeechOrders()
const service = createSpeechService({ tokens, orders, keep: (recording, userId) => `/kept/${kept.push({ recording, userId })}` })
const server = createServer().on('upgrade', (request, connection, head) => {
  if (!service.accept(request, connection, head)) connection.destroy()
})

beforeAll(() => new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve)))
afterAll(() => {
  service.close()
  server.close()
})

interface Answer { header: { name: string, status?: number }, payload?: { overall: number, audioUrl: string, integrity: number, sentenceInfo: { characters: { refText: string, overall: number, type?: string }[] }[] } }

/** Reads aloud to the service, and gives what it said until the connection ended. */
function readAloud(token: string, refText = '床前明月光') {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/speech/soe/zh-cmn-Hans-CN/chapter/v2/ws`, ['vxbl-speech', `token.${Buffer.from(token).toString('base64url')}`])
  const say = (name: string, payload?: unknown) => socket.send(JSON.stringify({ header: { namespace: 'SpeechEvaluator', name }, payload }))
  const answers: Answer[] = []
  socket.on('open', () => {
    say('StartEvaluation', { langType: 'zh-cmn-Hans-CN', format: 'mp3', looseness: 9, params: { mode: 'chapter', refText } })
    socket.send(recording)
    say('StopEvaluation')
  })
  socket.on('message', data => answers.push(JSON.parse(String(data))))
  return new Promise<Answer[]>((resolve, reject) => socket.on('close', () => resolve(answers)).on('error', reject))
}

test('a recording is scored, and kept for the user who asked for the token', async () => {
  const [{ header, payload }] = await readAloud(tokens.create('7'))
  expect(header.name).toBe('EvaluationResult')
  expect(payload!.overall).toBeGreaterThan(60)
  expect(payload!.audioUrl).toBe(`/kept/${kept.length}`)
  expect(kept.at(-1)!.userId).toBe('7')
  expect(kept.at(-1)!.recording.equals(recording)).toBe(true)
})

test('a token opens one assessment', async () => {
  const token = tokens.create('7')
  await readAloud(token)
  for (const spent of [token, 'made up', '']) {
    expect(await readAloud(spent)).toMatchObject([{ header: { name: 'EvaluationError', status: 11015 } }])
  }
})

test('a token ends after a minute', () => {
  let now = 0
  const old = createSpeechTokens(() => now)
  const token = old.create('7')
  now = 60_000
  expect(old.take(token)).toBeUndefined()
})

test('a test sets the scores of the next reading only', async () => {
  orders.add({ items: [90, 0, 60], overall: 75, integrity: 4 })
  const [{ payload }] = await readAloud(tokens.create('7'), '明月光')
  expect(payload).toMatchObject({ overall: 75, accuracy: 75, integrity: 4 })
  expect(payload!.sentenceInfo[0].characters).toMatchObject([{ overall: 90 }, { overall: 0, type: 'delete' }, { overall: 60 }])
  expect((await readAloud(tokens.create('7')))[0].payload!.overall).not.toBe(75)
})

test.each<[string, SpeechOrder, string[]]>([
  ['an error', { error: 23111 }, ['EvaluationError']],
  ['a warning', { warning: 20001 }, ['EvaluationWarning', 'EvaluationResult']],
  ['a connection lost at the start', { drop: 'open' }, []],
  ['a connection lost with the sound', { drop: 'sound' }, []],
  ['a connection lost before the result', { drop: 'result' }, []],
])('a test asks for %s', async (_, order, names) => {
  orders.add(order)
  expect((await readAloud(tokens.create('7'))).map(answer => answer.header.name)).toEqual(names)
})
