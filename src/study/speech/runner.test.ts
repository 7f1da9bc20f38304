/*
 * Puts `AssessmentRunner` through its attempts with a fake engine. The factory keeps the
 * configuration the runner hands over, and the tests call its callbacks to play the engine: ready,
 * recording, stopped, scored or failed. What the runner does in return shows in the calls to
 * `engine` and `events`. Its time limits run on fake timers. Both mocks are shared by all tests,
 * so their calls are cleared after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SpeechEngineConfig } from './engine'
import { AssessmentRunner } from './runner'

let engineConfig: SpeechEngineConfig
/**
 * By default `giveUp` returns neither `reported` nor `canRepeat`, so a timeout is final and its
 * error a plain one.
 */
const engine = { startRecord: vi.fn(), repeat: vi.fn(), stopRecord: vi.fn(), giveUp: vi.fn(() => ({})), destroyRecord: vi.fn() }
const events = { start: vi.fn(), time: vi.fn(), result: vi.fn(), error: vi.fn(), record: vi.fn() }

function createRunner({ duration = 59_000, level = 1 } = {}) {
  return new AssessmentRunner((config) => {
    engineConfig = config
    return engine
  }, duration, 7, level, events)
}

/**
 * Brings a runner to the point where the microphone records. `start` waits for `ready`, so the
 * engine has to report itself ready first.
 */
async function startRecording(mode?: string) {
  const runner = createRunner()
  engineConfig.engineFirstInitDone()
  await runner.start('床前明月光', mode)
  engineConfig.recorderCallback('onStart')
  return runner
}

beforeEach(() => { vi.useFakeTimers() })
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

test('the recording stops at the time limit, at the tick that reports it, whatever becomes of the device\'s clock', async () => {
  await startRecording()
  // The device's clock jumps a year ahead. The runner measures with `performance.now()`, so the
  // jump must not count as recorded time.
  vi.setSystemTime(Date.now() + 365 * 24 * 60 * 60 * 1000)
  // One millisecond before the tick for second 59, which reports the time first and then stops, as
  // 59 >= 59,000 / 1000.
  await vi.advanceTimersByTimeAsync(58_999)
  expect(engine.stopRecord).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  expect(engine.stopRecord).toHaveBeenCalledOnce()
  // Seconds 1 to 59, each once: the clock is cleared with the stop, so the five seconds advanced
  // above add no further ticks.
  expect(events.time.mock.calls.map(([seconds]) => seconds)).toEqual(Array.from({ length: 59 }, (_, index) => index + 1))
})

test('starting and stopping twice makes one attempt, and a result makes room for the next', async () => {
  const runner = createRunner()
  engineConfig.engineFirstInitDone()
  // Both calls wait for `ready`; the first to go on marks the attempt as pending, and the second
  // then returns without an error.
  await Promise.all([runner.start('春'), runner.start('春')])
  expect(engine.startRecord).toHaveBeenCalledExactlyOnceWith({ params: { mode: 'chapter', refText: '春' } })
  engineConfig.recorderCallback('onStart')
  runner.stop()
  runner.stop()
  // The engine's own report of the end leads to `stop` again, which does nothing while the result
  // is awaited.
  engineConfig.recorderCallback('onStop')
  expect(engine.stopRecord).toHaveBeenCalledOnce()

  engineConfig.getEvalMessage({ overall: 80 })
  // The first result ended the attempt, so a second one finds nothing pending and is dropped.
  engineConfig.getEvalMessage({ overall: 10 })
  expect(events.result).toHaveBeenCalledOnce()
  await runner.start('夏')
  expect(engine.startRecord).toHaveBeenCalledTimes(2)
})

test('a blank text is refused before anything is recorded', async () => {
  const runner = createRunner()
  engineConfig.engineFirstInitDone()
  await expect(runner.start(' \n')).rejects.toThrow('朗读内容为空，请重新选择段落')
  expect(engine.startRecord).not.toHaveBeenCalled()
})

// The second column is what `giveUp` answers for both `reported` and `canRepeat`. Only the last
// case has a recording that can be sent again.
test.each([
  ['the engine never gets ready', false, () => createRunner(), '语音启动超时，请重试'],
  ['the recorder never starts', false, async () => {
    const runner = createRunner()
    engineConfig.engineFirstInitDone()
    await runner.start('春')
  }, '录音启动超时，请重试'],
  ['the result never comes', true, async () => {
    const runner = await startRecording()
    runner.stop()
    await vi.advanceTimersByTimeAsync(20_000)
    // The first timeout is not told to anybody: the runner sends the recording again by itself.
    // The recording lasted 0 ms, so nothing is added to the 20 seconds, and the second wait ends
    // in the test below.
    expect([engine.repeat.mock.calls.length, events.error.mock.calls.length]).toEqual([1, 0])
  }, '评测结果超时，请重新朗读'],
])('%s', async (_, reported, reach, message) => {
  engine.giveUp.mockReturnValue({ reported, canRepeat: reported })
  const runner = await reach()
  // Only the first case returns its runner. There no attempt has begun, so the failure shows as a
  // rejected `ready` and not as an `error` event.
  const ready = runner instanceof AssessmentRunner ? expect(runner.ready).rejects.toThrow(message) : undefined
  await vi.advanceTimersByTimeAsync(20_000)
  await ready
  if (ready) return expect(events.error).not.toHaveBeenCalled()
  expect(events.error.mock.calls).toMatchObject([[{ message, ...(reported && { name: 'SpeechEngineError', speechReported: true }) }, reported]])
})

test.each([
  ['13002', '', '请在系统设置中允许Voxbell使用麦克风'],
  ['23104', '声音过小，请大声朗读', '声音过小，请大声朗读 (23104)'],
  ['23111', '网络不可用，请检查网络后重试', '当前网络不可用,请检查网络后重试 (23111)'],
  ['11015', '语音评测授权已失效，请重试', '语音评测授权已失效，请重试'],
  ['42', '', '网络异常...请稍后重新朗读 (42)'],
])('the pupil reads of a failure with code %s', async (code, message, shown) => {
  await startRecording()
  // No `canRepeat` is passed, so the runner takes it as false and reports the failure at once,
  // without sending anything again.
  engineConfig.errorCallback(code, message, false)
  expect(events.error.mock.calls).toEqual([[expect.objectContaining({ name: 'SpeechEngineError', code, message: shown }), false]])
})

test('a recording that couldn\'t be scored is sent once more before anybody hears of it, and then whenever its owner wants', async () => {
  const runner = await startRecording()
  runner.stop()
  const breakOff = () => engineConfig.errorCallback('', '语音评测连接已断开，请重试', true, true)
  breakOff()
  // The first break leads to a silent repeat, and only the second one reaches the owner.
  expect([engine.repeat.mock.calls.length, events.error.mock.calls.length]).toEqual([1, 0])
  breakOff()
  expect(events.error).toHaveBeenLastCalledWith(expect.anything(), true)
  runner.again()
  // The call before has made the attempt pending, so this one does nothing. The two repeats are
  // the automatic one and the owner's.
  runner.again()
  expect(engine.repeat).toHaveBeenCalledTimes(2)
  engineConfig.getEvalMessage({ overall: 80 })
  expect(events.result).toHaveBeenCalledOnce()
})

test('nothing is heard of a runner that was disposed of', async () => {
  const early = createRunner()
  early.dispose()
  await expect(early.ready).rejects.toThrow('录音已退出')

  const runner = await startRecording()
  runner.stop()
  runner.dispose()
  expect(engine.destroyRecord).toHaveBeenCalledTimes(2)
  // Forgets the `start` event from before the disposal, so the loop at the end sees only what came
  // after it.
  vi.clearAllMocks()
  engineConfig.getEvalMessage({ overall: 80 })
  engineConfig.errorCallback('', 'late', false)
  await vi.advanceTimersByTimeAsync(60_000)
  for (const event of Object.values(events)) expect(event).not.toHaveBeenCalled()
})

// Levels 0 and 4 have no entry of their own and fall back to 9. The numeric user id reaches the
// engine as text.
test.each([[1, 9], [2, 5], [3, 1], [0, 9], [4, 9]])('level %i is judged with looseness %i', (level, looseness) => {
  createRunner({ level })
  expect(engineConfig.coreType).toEqual({ userId: '7', looseness })
})

test('a result becomes what records keep', async () => {
  const runner = await startRecording()
  // The characters are spread over two sentences and must come out as one list. The first has no
  // `toneConfidence` and takes the payload's 7, the second keeps its own 3. Their scores of 45 and
  // 45.5 lie on either side of the limit for completion.
  const payload = {
    overall: 80, accuracy: 82, hypothesis: '床前', waveTime: 2500, audioUrl: 'a.mp3', taskId: 't', toneConfidence: 7,
    sentenceInfo: [{ characters: [{ refText: '床', hypothesis: '床', phn: 90, overall: 45 }] }, { characters: [{ refText: '前', hypothesis: '*千', overall: 45.5, fluency: 50, type: 'replace', toneConfidence: 3 }] }],
  }
  engineConfig.getEvalMessage(payload)
  expect(events.record).toHaveBeenCalledExactlyOnceWith(payload)
  expect(events.result).toHaveBeenCalledExactlyOnceWith({
    readtext: '床前', duration: 2.5, tmp_audio_url: 'a.mp3', TaskId: 't', SuggestedScore: 80, PronAccuracy: 82, PronFluency: 0, PronCompletion: 1,
    Words: [
      { Word: '床', ReadText: '床', PronAccuracy: 90, SuggestedScore: 45, PronFluency: 1, PronCompletion: 0, toneConfidence: 7 },
      { Word: '前', ReadText: '*', PronAccuracy: 0, SuggestedScore: 45.5, PronFluency: 0.5, PronCompletion: 1, type: 'replace', toneConfidence: 3 },
    ],
  })

  // In this mode the items come from `syllables`. Their text is trimmed, and `ReadText` stays
  // empty although something was heard.
  await runner.start('ā', 'phoneme')
  engineConfig.getEvalMessage({ overall: 60, fluency: 90, integrity: 50, syllables: [{ refText: ' ā ', hypothesis: 'a', overall: 60 }] })
  expect(events.result.mock.lastCall![0]).toMatchObject({ PronFluency: 0.9, PronCompletion: 0.5, Words: [{ Word: 'ā', ReadText: '' }] })
})
