import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import * as router from '@/core/router/router'
import type { SpeechEngineConfig } from '@/study/speech/engine'
import type { SpeechEngineFactory } from '@/study/speech/runner'
import { database } from '@/platform/database'
import { createCustomPractice } from './customPractice'
import { blankedLine, practiceSections } from './customText'

vi.mock('@/platform/claim', () => ({ claim: async () => () => {} }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

let config: SpeechEngineConfig
const engine: ReturnType<SpeechEngineFactory> = { startRecord: vi.fn(), stopRecord: vi.fn(), repeat: vi.fn(), giveUp: vi.fn(), destroyRecord: vi.fn() }
const submit = vi.fn()
const rejoin = vi.fn()
const navigate = vi.fn()

beforeEach(async () => {
  await database.remove('')
  vi.useFakeTimers()
  setActivePinia(createPinia())
  rejoin.mockReset()
  submit.mockReset().mockResolvedValue({ record_id: 31 })
  navigate.mockReset().mockResolvedValue({ status: 'success' })
  vi.spyOn(router, 'navigate').mockImplementation(navigate)
})

async function open(lines: string[], query = {}) {
  const page = createCustomPractice({
    mode: 'read',
    user: () => ({ userid: 7 }),
    texts: { article: async () => ({ title: '春天', full_text: lines }) },
    submit,
    rejoin,
    permission: async () => {},
    engine: (given) => {
      config = given
      queueMicrotask(() => given.engineFirstInitDone())
      return engine
    },
    report: () => {},
  })
  page.load({ homework_id: '8', memberid: '5', ...query })
  await page.show()
  return page
}

async function read(page: { finish(): void }, seconds: number, overall: number): Promise<void> {
  config.recorderCallback('onStart')
  await vi.advanceTimersByTimeAsync(1000 * seconds)
  page.finish()
  config.getEvalMessage(heard(overall))
  await vi.advanceTimersByTimeAsync(0)
}
const heard = (overall: number) => ({ overall, audioUrl: 'a.mp3', characters: [{ refText: '春', overall }] })

const long = '春天来了'.repeat(75)

test('two sections below the mark send nothing; above it they become one record, and a failed move is only repeated', async () => {
  const page = await open([long, '花开了'])
  expect(page.state.sections).toHaveLength(2)
  page.start()
  await vi.advanceTimersByTimeAsync(3000)
  await read(page, 5, 79)
  page.next()
  await vi.advanceTimersByTimeAsync(0)
  await read(page, 4, 80)
  expect([page.state.modal, page.isBelowMark.value]).toEqual([true, true])
  await page.submit()
  expect(submit).not.toHaveBeenCalled()

  page.state.results[0]!.SuggestedScore = 81
  navigate.mockResolvedValueOnce({ status: 'failed' })
  await page.submit()
  await page.submit()
  expect(submit).toHaveBeenCalledOnce()
  expect(submit.mock.calls[0]![0]).toMatchObject({ homework_id: '8', memberid: '5', duration: 9, score: 80.5, sections: [{ audio_url: 'a.mp3' }, {}] })
  expect(navigate).toHaveBeenCalledTimes(2)
})

test('a phone that locks in the middle keeps the section; during the countdown the pupil begins anew', async () => {
  const page = await open(['春天来了'])
  page.start()
  await vi.advanceTimersByTimeAsync(1000)
  page.hide()
  expect(page.state.phase).toBe('ready')
  await page.show()
  page.start()
  await vi.advanceTimersByTimeAsync(3000)
  config.recorderCallback('onStart')
  await vi.advanceTimersByTimeAsync(10_000)
  page.hide()
  await page.show()
  config.getEvalMessage(heard(90))
  // Nobody is asked to hand in what broke off.
  expect([page.state.phase, page.isCutOff.value, page.state.modal, page.isComplete.value]).toEqual(['done', true, false, true])
  page.dispose()
  expect((await open(['春天来了'])).isCutOff.value).toBe(true)
})

test('sections that were read are there on a later visit, until the teacher changes the text', async () => {
  const page = await open([long, '花开了'])
  page.start()
  await vi.advanceTimersByTimeAsync(3000)
  await read(page, 5, 90)
  page.dispose()

  const later = await open([long, '花开了'])
  expect([later.state.phase, later.state.index, later.isComplete.value]).toEqual(['done', 0, false])
  later.next()
  await vi.advanceTimersByTimeAsync(0)
  await read(later, 4, 0)
  expect([later.state.phase, later.state.results]).toEqual(['done', [expect.objectContaining({ SuggestedScore: 90 })]])
  expect((await open([long, '叶子绿了'])).state.phase).toBe('ready')
})

test('a recording without a score is still there after the page was left', async () => {
  const page = await open(['春天来了'])
  page.start()
  await vi.advanceTimersByTimeAsync(3000)
  config.recorderCallback('onStart')
  await vi.advanceTimersByTimeAsync(5000)
  page.finish()
  engine.unscored = { params: { mode: 'chapter', refText: page.current.value!.section }, sound: Uint8Array.of(0xFF, 0xF3, 0x48, 0xC0, 0), refusals: 0 }
  config.recordedCallback()
  for (let attempt = 0; attempt < 2; attempt++) config.errorCallback('', '连接已断开', false, true)
  expect(page.state.phase).toBe('unscored')
  await vi.advanceTimersByTimeAsync(2000)
  expect(engine.repeat).toHaveBeenCalledTimes(2)
  page.dispose()
  await vi.advanceTimersByTimeAsync(0)
  vi.mocked(engine.repeat).mockClear()

  const later = await open(['春天来了'])
  await vi.advanceTimersByTimeAsync(0)
  expect([later.state.phase, vi.mocked(engine.repeat).mock.calls.length]).toEqual(['assessing', 1])
  config.getEvalMessage(heard(90))
  expect(later.state.results).toMatchObject([{ SuggestedScore: 90, duration: 5 }])
})

test('a text that is on its way to the class is not handed in again by whoever opens it before it arrives', async () => {
  const page = await open(['春天来了'])
  page.start()
  await vi.advanceTimersByTimeAsync(3000)
  await read(page, 5, 90)
  page.dispose()
  rejoin.mockResolvedValue({ record_id: 31 })
  await open(['春天来了'])
  await vi.advanceTimersByTimeAsync(0)
  expect(submit).not.toHaveBeenCalled()
  expect(navigate.mock.lastCall![1].params).toMatchObject({ record_id: '31' })
})

test('sections hold less than 300 characters, and none without Chinese', () => {
  expect(practiceSections(['一'.repeat(200), '二'.repeat(99), '三']).map(({ section }) => section.length)).toEqual([299, 1])
  expect(() => practiceSections(['春天', 'a'.repeat(300)])).toThrow('练习内容为空')
})

test('whoever recites sees only what divides the lines', () => {
  expect(blankedLine('春天！ (a)|花，').map(character => character || '_').join('')).toBe('____(_)|_，')
})
