/*
 * Checks redaction, the batching of the log sink and the filters of the error reporter on a clock
 * that only the tests move. The sink gets a fake sender, and the reporter gets a sink that merely
 * collects records.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '../api/errors'
import { redactSecrets, sanitizeForLog, sanitizeRoute } from './redact'
import { ErrorReporter } from './reporter'
import { LogSink, type LogTopic } from './sink'

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
})

// The escaped quote in the last row must not end the match, or the rest of the password would stay
// in the text.
test.each([
  ['https://x/?a=1&token=abc&b=2', 'https://x/?a=1&token=[REDACTED]&b=2'],
  ['Authorization: Bearer ab.c-d_~1 end', 'Authorization: Bearer [REDACTED] end'],
  ['{"password": "p\\"w", "n": 1}', '{"password": "[REDACTED]", "n": 1}'],
])('takes the secret out of %s', (text, clean) => {
  expect(redactSecrets(text)).toBe(clean)
})

test('redacts by name, cuts depth and length, and writes a repeated object once', () => {
  const twice = { n: 1 }
  const deep = { a: { a: { a: { a: { a: { a: { a: 1 } } } } } } }
  // The name alone decides, so even a number or an object is replaced. "phoneme" survives because
  // of the lookahead after "phone", and the second `twice` is marked although it is no cycle.
  expect(sanitizeForLog({ accessToken: 5, openid: { x: 1 }, phoneme: 'a', phone: '1', first: twice, second: twice })).toEqual({
    accessToken: '[REDACTED]', openid: '[REDACTED]', phoneme: 'a', phone: '[REDACTED]', first: { n: 1 }, second: '[CIRCULAR]',
  })
  // Seven nested objects have the depths 0 to 6, so just the innermost one reaches the limit.
  expect(JSON.stringify(sanitizeForLog(deep))).toContain('[MAX_DEPTH]')
  expect(JSON.stringify(sanitizeForLog(deep, 0, new Set(), true))).not.toContain('[MAX_DEPTH]')
  expect(sanitizeForLog(Array(200).fill(0))).toHaveLength(100)
})

test('tells only the app\'s own routes', () => {
  expect(['/pages/index/index?x=1', 'https://a.b/c', 'pkgReading/pages/list/index'].map(sanitizeRoute))
    .toEqual(['pages/index/index', '(unknown)', 'pkgReading/pages/list/index'])
})

test('batches hold one topic, follow each other at once, and a failed one is sent twice', async () => {
  const sent: [LogTopic, number][] = []
  let status = 200
  const sink = new LogSink(async (topic, body) => {
    sent.push([topic, body.logs.length])
    return { statusCode: status, data: null }
  })
  // The tenth report starts a flush at once, and the others queue up while that batch is under
  // way. The remaining 15 leave as 10 and 5, and the record waits because a batch holds one topic.
  for (let n = 0; n < 25; n++) void sink.report('realtime-log', { data: n })
  void sink.report('record-log', { data: 'r' })
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toEqual([['realtime-log', 10], ['realtime-log', 10], ['realtime-log', 5], ['record-log', 1]])

  status = 503
  const report = sink.report('record-log', { data: 'again' })
  // 500 ms until the flush and 1000 ms until the second attempt make 1500.
  await vi.advanceTimersByTimeAsync(1500)
  expect(await report).toMatchObject({ statusCode: 503 })
  // Four batches from before and two attempts at this one.
  expect(sent).toHaveLength(6)
})

test('a full queue gives up records before errors', async () => {
  const sink = new LogSink(() => new Promise(() => {}))
  // With a sender that never answers, the first 10 stay under way and the other 40 fill the queue.
  // No record waits that could make room, so the newcomer is given up at once.
  for (let n = 0; n < 50; n++) void sink.report('realtime-log', { data: n })
  expect(await sink.report('record-log', { data: 'dropped' })).toBeUndefined()
})

function reporter() {
  const records: Record<string, unknown>[] = []
  const sink = { report: async (_: LogTopic, record: Record<string, unknown>) => void records.push(record) }
  const context = { userid: () => 7, page: () => 'pages/index/index', device: () => ({ deviceId: 'd' }), version: () => '1.0.0', platform: () => 'app-android', networkType: () => 'wifi', diagnostics: () => ({ pages: [] }) }
  return { records, reporter: new ErrorReporter(sink, context) }
}

test('what a pupil may hear every day is no fault', async () => {
  const { records, reporter: log } = reporter()
  await log.report({ error: '请认真朗读哦~' })
  await log.report({ error: new Error('请认真背诵！') })
  await log.report({ error: new ApiError('分数未达标', 503) })
  // This speech engine code is expected on both topics; the three cases above are dropped on the
  // realtime topic only.
  await log.report({ error: { name: 'SpeechEngineError', code: 23104 }, scene: 'soe' }, 'record-log')
  expect(records).toEqual([])
  // The same words are kept here, because the other topic isn't filtered by text.
  await log.report({ error: '请认真朗读哦~', data: 1 }, 'record-log')
  expect(records).toMatchObject([{ userid: 7, device_id: 'd', data: 1 }])
})

test('diagnostics travel with the first fault of a kind in ten seconds', async () => {
  const { records, reporter: log } = reporter()
  await log.report({ error: new TypeError('a') })
  vi.advanceTimersByTime(3000)
  await log.report({ error: new TypeError('b') })
  await log.report({ error: new Error('WebAssembly out of memory') })
  await log.report({ error: new Error('everyday') })
  // The second TypeError comes 3 seconds after the first and gets none. WebAssembly faults have a
  // pause of their own, and the last message matches no pattern worth diagnostics.
  expect(records.map(record => !!record.diagnostics)).toEqual([true, false, true, false])
})
