/*
 * Drives SingleWordAssessment through whole readings with fake collaborators and a stubbed speech
 * engine. `setup` wires them up: the engine factory captures the config it is given, and `answer`
 * and `fail` then speak through that config as the service would. Because of this, both work only
 * after `check.start()` has had an engine made. The fake `view` can be changed in the middle of a
 * test to move to another word.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import type { SpeechEngineConfig } from '@/study/speech/engine'
import { SingleWordAssessment } from './singleWordAssessment'

function setup() {
  const view = { active: true, word: { id: 24605, value: '思', py: 'sī' }, user: { userid: 7 } as { userid: number } | null }
  let service!: SpeechEngineConfig
  let clipDone = () => {}
  const engine = {
    startRecord: vi.fn(() => service.recorderCallback('onStart')),
    stopRecord: vi.fn(),
    repeat: vi.fn(),
    giveUp: vi.fn(() => ({})),
    destroyRecord: vi.fn(),
  }
  const parts = {
    active: () => view.active,
    word: () => view.word,
    user: () => view.user,
    permission: vi.fn(async () => {}),
    engine: (config: SpeechEngineConfig) => {
      service = config
      // Initialization is reported in a microtask, so the factory has returned its engine before
      // the callback runs.
      queueMicrotask(() => config.engineFirstInitDone())
      return engine
    },
    persist: vi.fn(async (_url: string, key: string, _isCurrent: () => boolean) => `https://cos/${key}`),
    play: vi.fn((_url: string, done: () => void) => { clipDone = done }),
    stopAudio: vi.fn(),
  }
  const check = new SingleWordAssessment(parts)
  return {
    check, parts, engine, view,
    state: check.state,
    // Advancing by 0 ms moves no clock but lets pending promises settle, so the outcome of
    // `persist` is already in the state when a test looks at it.
    answer: (overall: number, more = {}) => {
      service.getEvalMessage({ overall, audioUrl: 'https://speech/1.mp3', characters: [{ refText: '思', phn: overall, toneRef: 1, toneSoundLike: 1 }], ...more })
      return vi.advanceTimersByTimeAsync(0)
    },
    fail: (message: string) => service.errorCallback('', message, false),
    clipDone: () => clipDone(),
  }
}

beforeEach(() => {
  // The clock stands at 1000, which is why the storage key ends in `1000.mp3`.
  vi.useFakeTimers({ now: 1000 })
  dialogs.toast = null
})
afterEach(() => vi.useRealTimers())

test('a reading is recorded, scored and kept', async () => {
  const { check, state, engine, parts, answer } = setup()
  await check.start()
  // The reference text carries the tone as a digit: 思 with `sī` is sent as `思(si1)`.
  expect(engine.startRecord).toHaveBeenCalledWith({ params: { mode: 'chapter', refText: '思(si1)' } })
  expect(state.phase).toBe('recording')
  check.stop()
  expect(state.phase).toBe('scoring')
  // 85.6 is shown as the whole number 86.
  await answer(85.6)
  expect(state).toMatchObject({ phase: 'idle', score: '86', diagnostic: { allCorrect: true }, audio: 'https://cos/read/new_words/7/24605/1000.mp3' })
  expect(parts.persist).toHaveBeenCalledWith('https://speech/1.mp3', 'read/new_words/7/24605/1000.mp3', expect.any(Function))
})

test('the recording stays playable when it can\'t be kept', async () => {
  const { check, state, parts, answer } = setup()
  // With `persist` rejecting, the address that came with the result has to stay in the state.
  parts.persist.mockRejectedValue(new Error('offline'))
  await check.start()
  await answer(70)
  expect(state).toMatchObject({ score: '70', audio: 'https://speech/1.mp3' })
})

test('closing while the service scores leaves neither score nor upload', async () => {
  const { check, state, parts, answer } = setup()
  await check.start()
  check.stop()
  // Closing makes the attempt outdated, so the answer that follows must change nothing.
  check.close()
  await answer(90)
  expect(state).toMatchObject({ phase: 'idle', score: '', diagnostic: null })
  expect(parts.persist).not.toHaveBeenCalled()
})

test('a result for the word before is not for this one', async () => {
  const { check, state, view, answer } = setup()
  await check.start()
  // The id goes from 24605 to 1 while the recording runs, and the result still belongs to 24605.
  view.word = { id: 1, value: '光', py: 'guāng' }
  await answer(90)
  expect(state.score).toBe('')
})

test('silence has no score, an unusable recording says why', async () => {
  const { check, state, answer } = setup()
  await check.start()
  // A score of 0 without a tip counts as not having read: a toast, and no score or audio.
  await answer(0)
  expect(dialogs.toast?.title).toBe('请认真朗读哦')
  expect(state).toMatchObject({ score: '', audio: '' })

  // Cleared so that the null check below speaks for the second reading alone.
  dialogs.toast = null
  await check.start()
  // With a tip the same 0 is kept as a score, and the tip explains it in place of the toast.
  await answer(0, { characters: [{ refText: '思', audioInfo: { tipId: 90007 } }] })
  expect(dialogs.toast).toBeNull()
  expect(state).toMatchObject({ score: '0', diagnostic: { tip: '没听到声音，再读一次吧。' } })
})

test.each([
  ['a refused microphone', '请允许使用麦克风', async ({ check, parts }: ReturnType<typeof setup>) => {
    parts.permission.mockRejectedValue(new Error('请允许使用麦克风'))
    await check.start()
  }],
  ['a failed assessment', '语音评测失败，请重试', async ({ check, fail }: ReturnType<typeof setup>) => {
    await check.start()
    fail('语音评测失败，请重试')
  }],
])('after %s the pupil can begin again', async (_, message, go) => {
  const all = setup()
  await go(all)
  expect(dialogs.toast?.title).toBe(message)
  expect(all.state.phase).toBe('idle')
  // Lifts the refusal of the first case; the second case had permission all along.
  all.parts.permission.mockResolvedValue()
  await all.check.start()
  expect(all.state.phase).toBe('recording')
})

test('a sample keeps the microphone closed, the word\'s own clip gives way to it', async () => {
  const { check, state, parts, clipDone } = setup()
  check.play('sample.mp3', 'sample')
  await check.start()
  expect(state).toMatchObject({ phase: 'idle', playing: 'sample' })
  // Ends the sample, which makes room for the word's own clip.
  clipDone()
  check.play('word.mp3')
  await check.start()
  expect(state).toMatchObject({ phase: 'recording', playing: '' })
  // Ignored while recording, so the count stays at two: the sample and the word's clip before it.
  check.play('word.mp3')
  expect(parts.play).toHaveBeenCalledTimes(2)
})
