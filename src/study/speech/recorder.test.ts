/*
 * Drives `SpeechRecorder` with a fake platform recorder, the tests playing the device: they keep
 * the callbacks it was given in `outcome` and report a file or a failure through them. The slot
 * for the active recording is module state, so it outlives a test and has to be freed after each
 * one. Fake timers stand for the waits after a stop. Files come from `keepFile`, and whether one
 * still resolves shows if the recorder removed it or left it to the caller.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emitApp } from '@/platform/appEvents'
import { keepFile, resolveLocalFile } from '@/platform/files'
import type { RecordingOutcome } from '@/platform/recorder/recording'
import { SpeechRecorder } from './recorder'
import { readRecording } from './recordingFile'

/**
 * The shortest useful header: 0xF3 & 0xFE is 0xF2, 0x88 & 0x0C is 0x08 and 0xC4 & 0xC0 is 0xC0, as
 * `checkMp3Header` wants. It also wants more than four bytes from the start of the sound.
 */
const mp3 = [0xFF, 0xF3, 0x88, 0xC4, 0, 0]
const fileOf = (bytes: number[]) => keepFile(new Blob([new Uint8Array(bytes)]))

let outcome: RecordingOutcome
const stop = vi.fn()
const platform = vi.fn((given: RecordingOutcome) => {
  outcome = given
  return { stop }
})
const createRecorder = (options = {}) => new SpeechRecorder(options, platform)
const createHooks = () => ({ start: vi.fn(), stop: vi.fn(), error: vi.fn() })

beforeEach(() => {
  vi.useFakeTimers()
  // A reset also drops the implementation, so a `stop` that throws in one test doesn't reach the
  // next.
  stop.mockReset()
})

afterEach(async () => {
  // Whatever a test left running frees the microphone for the next one.
  emitApp('hide')
  // The fake `stop` never reports an end by itself. The slot is freed only when the stop limit and
  // then the grace period have run out, and both are timers.
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

test('one recording at a time in the whole app, until its file has come', async () => {
  const [first, second] = [createRecorder(), createRecorder()]
  const hooks = createHooks()
  first.start(hooks)
  expect(hooks.start).toHaveBeenCalledOnce()

  // The second recorder doesn't own the active recording, so its calls must not reach the
  // platform.
  second.stop()
  second.cancel()
  expect(stop).not.toHaveBeenCalled()
  first.stop()
  expect(() => second.start(createHooks())).toThrow('录音正在结束，请稍后重试')

  const path = fileOf(mp3)
  outcome.done(path)
  // Without the check for a repeated path, this second report would find no hooks any more and
  // remove a file that now belongs to the caller.
  outcome.done(path)
  expect(hooks.stop).toHaveBeenCalledExactlyOnceWith({ tempFilePath: path })
  expect(resolveLocalFile(path)).toBeDefined()
  expect(() => second.start(createHooks())).not.toThrow()
})

test('a refused start leaves the microphone free', () => {
  platform.mockImplementationOnce(() => { throw new Error('busy') })
  expect(() => createRecorder().start(createHooks())).toThrow('busy')
  expect(() => createRecorder().start(createHooks())).not.toThrow()
})

// In both cases the hooks are taken before the platform is asked to stop, so the file that comes
// later has no taker and is removed. Only the background tells the caller why.
test.each([
  ['cancel', (recorder: SpeechRecorder) => recorder.cancel(), undefined],
  ['the background', () => emitApp('hide'), '录音已中断，请返回后重新录制'],
])('%s ends a recording and its file is thrown away', (_, end, message) => {
  const recorder = createRecorder()
  const hooks = createHooks()
  recorder.start(hooks)
  end(recorder)
  expect(stop).toHaveBeenCalledOnce()
  const path = fileOf(mp3)
  outcome.done(path)
  expect(resolveLocalFile(path)).toBeUndefined()
  expect(hooks.stop).not.toHaveBeenCalled()
  expect(hooks.error.mock.calls.map(([text]) => text)).toEqual(message ? [message] : [])
})

test('what was read before the phone locked is there if its page has ended the recording', () => {
  const recorder = createRecorder()
  const hooks = createHooks()
  recorder.start(hooks)
  // The order matters: after `stop` the recording counts as stopping, and the `hide` handler then
  // leaves its hooks alone.
  recorder.stop()
  emitApp('hide')
  const path = fileOf(mp3)
  outcome.done(path)
  expect(hooks.stop).toHaveBeenCalledExactlyOnceWith({ tempFilePath: path })
  expect(hooks.error).not.toHaveBeenCalled()
})

test.each([
  ['is silent', () => {}],
  ['throws', () => { throw new Error('gone') }],
])('a recorder that %s when it has to stop gives its caller an error and the microphone back', async (_, misbehave) => {
  stop.mockImplementation(misbehave)
  const recorder = createRecorder()
  const hooks = createHooks()
  recorder.start(hooks)
  recorder.stop()
  // A silent recorder gives its error now, after the stop limit, and the slot is freed 4000 ms
  // later. One that throws gave its error at once, and its slot is free already.
  await vi.advanceTimersByTimeAsync(4000)
  expect(hooks.error).toHaveBeenCalledOnce()
  expect(hooks.error.mock.calls[0]![0]).toBe('录音未能正常结束，请重试')
  await vi.advanceTimersByTimeAsync(4000)
  expect(() => recorder.start(createHooks())).not.toThrow()
})

test.each([
  ['nothing recorded', () => outcome.done(''), '录音为空，请重新录制'],
  ['no microphone', () => outcome.failed(new Error('unplugged')), '录音失败，请检查麦克风是否可用后重试'],
  ['another format', () => outcome.done(fileOf([0x52, 0x49, 0x46, 0x46, 0, 0])), '录音格式或读取异常，请重新录制'],
])('%s is an error', async (_, end, message) => {
  const hooks = createHooks()
  createRecorder({ requireMp3: true }).start(hooks)
  end()
  // The format check reads the file asynchronously, so the error may come after `end` has
  // returned.
  await vi.waitFor(() => expect(hooks.error).toHaveBeenCalledOnce())
  expect(hooks.error.mock.calls[0]![0]).toBe(message)
  expect(hooks.stop).not.toHaveBeenCalled()
})

test('a checked recording may begin with a tag', async () => {
  const hooks = createHooks()
  createRecorder({ requireMp3: true }).start(hooks)
  // Ten header bytes announce a tag of size 2 and two tag bytes follow, so `audioOffset` gives 10
  // + 2 = 12, exactly where `mp3` begins.
  outcome.done(fileOf([0x49, 0x44, 0x33, 3, 0, 0, 0, 0, 0, 2, 0, 0, ...mp3]))
  await vi.waitFor(() => expect(hooks.stop).toHaveBeenCalledOnce())
})

test('reading takes the bytes out and removes the file, also when it is refused', async () => {
  const [good, bad] = [fileOf(mp3), fileOf([1, 2, 3, 4, 5, 6])]
  expect([...await readRecording(good)]).toEqual(mp3)
  await expect(readRecording(bad)).rejects.toMatchObject({ reason: 'read_format_invalid', message: '录音格式异常，请重新录制' })
  // The first reading removed the file, so a second one fails with the general message, not the
  // one about the format.
  await expect(readRecording(good)).rejects.toThrow('无法读取录音，请重试')
  expect(resolveLocalFile(bad)).toBeUndefined()
})
