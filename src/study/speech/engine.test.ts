/*
 * Drives the real SpeechEngine through fakes for the microphone, files, token, socket and log.
 * Tests build a run with setup(), then play the recorder through its hooks and the service through
 * the socket events. Order matters: hooks exist only after the recorder was started, events only
 * after a connection was made. The clock is fake, so time limits pass without waiting. The last
 * test checks on its own how a token is taken from an answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LoginRequiredError } from '@/core/api/errors'
import type { SocketEvents } from '@/platform/socket'
import { SpeechEngine } from './engine'
import type { RecorderHooks } from './recorder'
import { RecordingReadError } from './recordingFile'
import { requestSpeechToken } from './token'

const recording = new Uint8Array([1, 2, 3])
const params = { mode: 'chapter', refText: '床前明月光' }

/**
 * Builds an engine with fake parts and the handles to play it. The fake recorder keeps the hooks
 * it is given and calls start() at once, so onStart is reported while recorder.start is still
 * running.
 */
function setup() {
  let hooks!: RecorderHooks
  let events!: SocketEvents
  const socket = { send: vi.fn(async (_frame: unknown) => {}), close: vi.fn() }
  const parts = {
    recorder: { start: vi.fn((given: RecorderHooks) => { (hooks = given).start() }), stop: vi.fn(), cancel: vi.fn() },
    read: vi.fn(async () => recording),
    discard: vi.fn(),
    ensurePermission: vi.fn(async () => {}),
    requestToken: vi.fn(async (_patience: number) => 'secret'),
    connect: vi.fn((_mode: string, _token: string, given: SocketEvents) => {
      events = given
      // The same socket serves every connection, so the frames of a repeated attempt are counted
      // on after those of the first.
      return socket
    }),
    report: vi.fn(),
    currentPage: () => '/pkgReading/pages/newRead/index',
  }
  const config = {
    coreType: { userId: '7', looseness: 9 },
    engineFirstInitDone: vi.fn(),
    recorderCallback: vi.fn(),
    recordedCallback: vi.fn(),
    errorCallback: vi.fn(),
    warningCallback: vi.fn(),
    getEvalMessage: vi.fn(),
  }
  const engine = new SpeechEngine(config, parts)
  // Moves the clock by nothing, but lets waiting promise callbacks run, which takes the engine
  // from one await to the next.
  const settle = () => vi.advanceTimersByTimeAsync(0)
  const say = (name: string, payload?: unknown, status?: unknown) => events.message(JSON.stringify({ header: { name, status }, payload }))
  return {
    engine, config, parts, socket, settle, say,
    // Getters, because both variables are filled in later: copied here as plain properties they
    // would stay undefined.
    get hooks() { return hooks },
    get events() { return events },
    async record() {
      engine.startRecord({ params })
      await settle()
    },
    async finish() {
      hooks.stop({ tempFilePath: 'blob:1' })
      await settle()
    },
    async send() {
      await this.record()
      await this.finish()
      events.open()
      await settle()
    },
    // Failures are reported without a topic and results with 'record-log', so leaving out the
    // calls that have one keeps the diagnostics alone.
    diagnostics: () => parts.report.mock.calls.filter(([, topic]) => !topic).map(([report]) => report),
  }
}

beforeEach(() => { vi.useFakeTimers() })
afterEach(() => { vi.useRealTimers() })

test('a reading is recorded, sent and scored', async () => {
  const run = setup()
  await run.record()
  run.engine.startRecord({ params: { ...params, refText: 'a second start is ignored' } })
  run.engine.stopRecord()
  expect(run.parts.recorder.stop).toHaveBeenCalledOnce()
  await run.finish()
  expect(run.parts.connect).toHaveBeenCalledExactlyOnceWith('chapter', 'secret', expect.anything())
  run.events.open()

  // There is no settle() after open(): all three frames must be handed to the socket in one go,
  // without waiting for the first send to resolve.
  const [start, sound, stop] = run.socket.send.mock.calls.map(([frame]) => frame)
  expect(JSON.parse(start as string)).toEqual({
    header: { namespace: 'SpeechEvaluator', name: 'StartEvaluation' },
    payload: { langType: 'zh-cmn-Hans-CN', format: 'mp3', looseness: 9, audioUrl: true, sampleRate: 16000, userId: '7', params },
  })
  expect(sound).toBe(recording)
  expect(stop).toBe('{"header":{"namespace":"SpeechEvaluator","name":"StopEvaluation"}}')

  run.say('EvaluationWarning', undefined, 99)
  run.say('EvaluationResult', { overall: 88 })
  expect(run.config.recorderCallback.mock.calls).toEqual([['onStart'], ['onStop']])
  expect(run.config.warningCallback).toHaveBeenCalledExactlyOnceWith(99, '评测音频质量异常')
  expect(run.config.getEvalMessage).toHaveBeenCalledExactlyOnceWith({ overall: 88 })
  expect(run.socket.close).toHaveBeenCalled()
  expect(run.parts.report).toHaveBeenCalledExactlyOnceWith({ userid: '7', page: '/pkgReading/pages/newRead/index', engine: 'zy', data: { overall: 88 } }, 'record-log')

  await run.record()
  expect(run.parts.recorder.start).toHaveBeenCalledTimes(2)
})

type Run = ReturnType<typeof setup>
/**
 * Makes one part reject, then goes on until the engine meets it. A refused permission shows within
 * record() already; the recorder is not started then, so finish() would find no hooks to call.
 */
const during = (step: keyof Run['parts'], error: unknown) => async (run: Run) => {
  (run.parts[step] as ReturnType<typeof vi.fn>).mockRejectedValue(error)
  await run.record()
  if (step !== 'ensurePermission') await run.finish()
}
const after = (react: (run: Run) => unknown) => async (run: Run) => {
  await run.send()
  await react(run)
}

// Each row holds the reason for the log, the text for the pupil, the way to provoke it and the
// service's status; without one an empty code is expected.
test.each<[reason: string, message: string, cause: (run: Run) => unknown, code?: string]>([
  ['permission_denied', '拒绝授权', during('ensurePermission', Object.assign(new Error('拒绝授权'), { reason: 'denied' }))],
  ['permission_failed', '请在系统设置中允许Voxbell使用麦克风', during('ensurePermission', 'no error object')],
  ['record_start_failed', '录音正在结束，请稍后重试', async (run) => {
    run.parts.recorder.start.mockImplementation(() => { throw new Error('录音正在结束，请稍后重试') })
    await run.record()
  }],
  ['recorder_error', '录音失败，请检查麦克风后重试', async (run) => {
    await run.record()
    run.hooks.error('')
  }],
  ['record_stop_failed', '结束录音失败，请重试', async (run) => {
    await run.record()
    run.parts.recorder.stop.mockImplementation(() => { throw new Error() })
    run.engine.stopRecord()
  }],
  ['read_timeout', '读取录音超时，请重新录制', during('read', new RecordingReadError('读取录音超时，请重新录制', 'read_timeout'))],
  ['read_failed', '无法读取录音，请重试', during('read', new Error('无法读取录音，请重试'))],
  ['login_required', '请登录后重新操作', during('requestToken', new LoginRequiredError())],
  ['authorization_failed', '获取评测授权失败，请检查网络后重试', during('requestToken', { errMsg: 'request:fail timeout' })],
  ['connect_failed', '无法连接语音评测，请检查网络后重试', async (run) => {
    await run.record()
    await run.finish()
    run.events.refused()
  }],
  ['connect_timeout', '连接语音评测超时，请检查网络后重试', async (run) => {
    await run.record()
    await run.finish()
    await vi.advanceTimersByTimeAsync(5000)
  }],
  ['send_failed', '发送录音失败，请重试', async (run) => {
    run.socket.send.mockRejectedValue(new Error('closed'))
    await run.send()
  }],
  ['send_timeout', '上传录音或等待评测超时，请重试', async (run) => {
    // A promise that never settles: the frame is neither sent nor refused, so only the time limit
    // can end the attempt.
    run.socket.send.mockReturnValue(new Promise(() => {}))
    await run.send()
    await vi.advanceTimersByTimeAsync(10_000)
  }],
  ['result_timeout', '上传录音或等待评测超时，请重试', after(() => vi.advanceTimersByTimeAsync(10_000))],
  ['vendor_error', '语音评测失败，请重新录制', after(run => run.say('EvaluationError', undefined, 500)), '500'],
  ['vendor_error', '语音评测授权已失效，请重试', after(run => run.say('EvaluationError', undefined, '11015')), '11015'],
  ['invalid_result', '语音评测结果无效，请重试', after(run => run.say('EvaluationResult', { overall: '88' }))],
  ['invalid_message', '无法读取语音评测结果，请重试', after(run => run.events.message('{'))],
  ['socket_error', '语音评测网络异常，请重试', after(run => run.events.error(new Error()))],
  ['socket_closed', '语音评测连接已断开，请重试', after(run => run.events.close())],
])('%s ends the attempt once: %s', async (reason, message, provoke, code = '') => {
  const run = setup()
  await provoke(run)
  // Once the recording has been read, it is there to be scored again.
  const isKept = run.parts.read.mock.settledResults[0]?.type === 'fulfilled'
  // The last argument is canRepeat: a failure while scoring leaves the recording in unscored,
  // while a failed permission, recorder or read leaves none. A single vendor error is still below
  // the limit of three.
  expect(run.config.errorCallback).toHaveBeenCalledExactlyOnceWith(code, message, true, isKept)
  // toMatchObject also compares the length of an array, so a second diagnostic would fail here.
  expect(run.diagnostics()).toMatchObject([{ scene: 'soe', error: { reason }, level: reason === 'permission_denied' ? 'warn' : 'error' }])

  // Whatever still comes is too late.
  run.events?.close()
  if (run.events) run.say('EvaluationResult', { overall: 90 })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(run.config.errorCallback).toHaveBeenCalledOnce()
  expect(run.config.getEvalMessage).not.toHaveBeenCalled()
})

test('the same recording is scored again with a new token', async () => {
  const run = setup()
  await run.send()
  run.events.close()
  run.engine.repeat()
  // The first repeat() has set a new attempt already, so this one is ignored and connect is called
  // twice, not three times.
  run.engine.repeat()
  await run.settle()
  run.events.open()
  expect(run.parts.connect).toHaveBeenCalledTimes(2)
  expect(run.parts.requestToken).toHaveBeenCalledTimes(2)
  // Three frames go out per attempt, so the sound of the second attempt is call 3 + 2 = 5.
  expect(run.socket.send).toHaveBeenNthCalledWith(5, recording)
  run.say('EvaluationResult', { overall: 88 })
  expect(run.config.getEvalMessage).toHaveBeenCalledOnce()
  run.engine.repeat()
  await run.settle()
  expect(run.parts.connect).toHaveBeenCalledTimes(2)
})

test('on a line that was too slow at first, the next attempt waits longer', async () => {
  const run = setup()
  await run.record()
  await run.finish()
  await vi.advanceTimersByTimeAsync(5000)
  expect(run.config.errorCallback).toHaveBeenCalledOnce()
  run.engine.repeat()
  // Six seconds are past the five that ended the first attempt. The repeat has patience 2, so it
  // is still waiting and can be opened.
  await vi.advanceTimersByTimeAsync(6000)
  run.events.open()
  await run.settle()
  run.say('EvaluationResult', { overall: 88 })
  expect(run.config.getEvalMessage).toHaveBeenCalledOnce()
  expect(run.parts.requestToken.mock.calls).toEqual([[1], [2]])
})

test('after three refusals the pupil hears why, and may read again', async () => {
  const run = setup()
  await run.send()
  // The count lives in the unscored recording, not in the attempt, so it survives repeat().
  // canRepeat is true after refusals 1 and 2; the third clears the recording and gives false.
  for (let refusals = 1; ; refusals++) {
    run.say('EvaluationError', undefined, 11012)
    expect(run.config.errorCallback).toHaveBeenLastCalledWith('11012', '语音评测服务暂不可用，请稍后重试', true, refusals < 3)
    if (refusals === 3) break
    run.engine.repeat()
    await run.settle()
    run.events.open()
  }
})

test('reading too softly is told to the pupil, not to the error log', async () => {
  const run = setup()
  await run.send()
  run.say('EvaluationError', undefined, 23104)
  // 23104 is in HOPELESS, so the recording is dropped at once, and diagnose() returns before it
  // reports: both flags are false.
  expect(run.config.errorCallback).toHaveBeenCalledExactlyOnceWith('23104', '声音过小，请大声朗读', false, false)
  expect(run.parts.report).not.toHaveBeenCalled()
})

test('a diagnostic tells how far the attempt came, once', async () => {
  const run = setup()
  run.engine.startRecord({ params: { mode: 'Chapter', refText: '春' } })
  await run.settle()
  await run.finish()
  run.events.open()
  await run.settle()
  run.say('EvaluationWarning', { taskId: 'task_1-a' }, 42)
  run.say('Progress', { taskId: 'no.task' })
  await vi.advanceTimersByTimeAsync(700)
  // The first giveUp() ends the attempt and the second finds none, hence the empty object. The
  // fake clock moves Date too, so the 700 ms show up as elapsed_ms.
  expect([run.engine.giveUp('result_timeout'), run.engine.giveUp('result_timeout')]).toEqual([{ reported: true, canRepeat: true }, {}])
  expect(run.diagnostics()).toEqual([{
    userid: '7', scene: 'soe', engine: 'zy-wss', level: 'error',
    error: { name: 'SpeechEngineError', code: undefined, reason: 'result_timeout' },
    data: { attempt_id: expect.stringMatching(/^[\da-z]+-\d+$/), mode: 'unknown', stage: 'result', elapsed_ms: 700, audio_bytes: 3, task_id: 'task_1-a', warning_code: '42' },
  }])
})

// The second column tells whether recorder.cancel is due. needsMicrophone holds from startRecord
// until the recorder's stop hook, so it is true in the first two rows and false once the file is
// being read.
test.each([
  ['the permission dialog', true, (run: Run) => run.engine.startRecord({ params })],
  ['the recording', true, (run: Run) => run.record()],
  ['reading the file', false, async (run: Run) => {
    await run.record()
    run.hooks.stop({ tempFilePath: 'blob:1' })
  }],
  ['waiting for the result', false, (run: Run) => run.send()],
])('an engine destroyed during %s stays silent, and closes the microphone only if that is its own: %s', async (_, closes, reach) => {
  const run = setup()
  await reach(run)
  // Getting this far has called some callbacks already, such as onStart; those calls are wiped so
  // that only what follows destroyRecord counts.
  Object.values(run.config).forEach(callback => typeof callback === 'function' && callback.mockClear())
  run.engine.destroyRecord()
  run.engine.startRecord({ params })
  // In the first row the recorder was not started, so there are no hooks. Elsewhere the attempt is
  // gone, and the late file must be discarded instead of read.
  run.hooks?.stop({ tempFilePath: 'blob:late' })
  if (run.events) run.say('EvaluationResult', { overall: 90 })
  await vi.advanceTimersByTimeAsync(30_000)

  expect(run.parts.recorder.cancel).toHaveBeenCalledTimes(closes ? 1 : 0)
  if (run.hooks) expect(run.parts.discard).toHaveBeenCalledExactlyOnceWith('blob:late')
  const { coreType: _settings, ...callbacks } = run.config
  for (const callback of Object.values(callbacks)) expect(callback).not.toHaveBeenCalled()
})

// The inner token wins over the outer one, an answer in the form of a JSON string is parsed, and a
// blank token or no data makes the request fail.
test.each([
  [{ data: { token: 'inner' }, token: 'outer' }, 'inner'],
  ['{"token":"outer"}', 'outer'],
  [{ data: { token: ' ' } }, undefined],
  [null, undefined],
])('the token in %j is %s', async (data, token) => {
  const answer = requestSpeechToken({ request: vi.fn(async () => ({ code: 200, msg: '', data })) as never })
  await (token ? expect(answer).resolves.toBe(token) : expect(answer).rejects.toThrow())
})
