/*
 * Drives the whole word-reading session through its page object, with the speech engine, the
 * storing calls and the clock replaced. `setup` loads a query, shows the page and hands back
 * levers for the engine's answers, so a test plays the pupil and the scoring service in turn. Time
 * stands still unless a test advances it, which also lets pending promises settle. Router and
 * database are mocked for the whole module, so their traces are cleared before each test; a later
 * visit is played by a second `setup` within the same test, which finds what the first one left
 * behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { navigate } from '@/core/router/router'
import { database } from '@/platform/database'
import { dialogs } from '@/platform/dialogs'
import { datesOf } from '@/study/drafts/homeworkDates'
import type { Delivery, WaitingPage } from '@/study/outbox/outbox'
import type { SpeechEngineConfig } from '@/study/speech/engine'
import { RecordingLost } from '@/study/speech/copyRecording'
import type { WordItem } from '../words/wordItem'
import { createWordReadSession } from './wordReadSession'

// The other exports of the router stay real. `vi.mock` is hoisted above the imports, so the
// session gets this `navigate` as well.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))
// The helper is imported inside the factory because the hoisted call runs before a static import
// could supply it.
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

/**
 * Two single characters and one word of two cover both ways of asking for a score: a character
 * goes out with its toned reading in mode `chapter`, the word as plain text in mode `word`.
 */
const WORDS: WordItem[] = [
  { id: 1, value: '思', py: 'sī', audio: 'https://cos/si.mp3' },
  { id: 2, value: '曲', py: 'qū', audio: 'https://cos/qu.mp3' },
  { id: 3, value: '明月', py: 'míng,yuè', audio: 'https://cos/mingyue.mp3' },
]

/**
 * Opens a page as a pupil would and returns once its words are loaded. `others` is spread last, so
 * a test can replace any part, such as `rejoin`. No `now` is given, so the session takes the faked
 * `Date.now`; the timers must be faked before this runs.
 */
async function setup(query: Record<string, string> = { catalog_id: '600101' }, words = WORDS, others = {}) {
  let service!: SpeechEngineConfig
  const list = { title: '静夜思', catalog_id: 600101, words }
  const startRecord = vi.fn(() => service.recorderCallback('onStart'))
  const repeat = vi.fn()
  const parts = {
    api: { query: vi.fn(async () => list), store: vi.fn(async (_: object, _delivery: Delivery) => ({ record_id: 5 })), mistake: vi.fn(async () => {}) },
    homework: { query: vi.fn(async () => list) },
    submit: vi.fn(async () => ({ record_id: 6 })),
    rejoin: vi.fn(),
    event: vi.fn(),
    user: () => ({ userid: 7 }),
    // Keeps the engine's configuration, whose callbacks are the way in for scores and errors.
    // Readiness is reported in a microtask, after the caller has received the engine object.
    engine(config: SpeechEngineConfig) {
      service = config
      queueMicrotask(() => config.engineFirstInitDone())
      return { startRecord, stopRecord: vi.fn(), repeat, giveUp: () => ({}), destroyRecord: vi.fn() }
    },
    persist: vi.fn(async (_url: string, key: string) => key),
    play: vi.fn(),
    stopAudio: vi.fn(),
    ...others,
  }
  const page = createWordReadSession(parts as never)
  page.load(query)
  await page.show()

  // One complete reading: the recording starts and its score arrives at once, with no time
  // passing. A call to `start` that the page refuses goes unnoticed here, so the phase has to be
  // idle for a new recording.
  async function read(overall: number, audioUrl = 'https://speech/1.mp3'): Promise<void> {
    await page.start()
    service.getEvalMessage({ overall, audioUrl, waveTime: 1500, characters: [{ refText: '思', phn: overall, toneScore: overall }] })
  }
  return {
    page, parts, startRecord, read, repeat,
    // The connection breaks during a recording or its scoring. The first break is followed by a
    // repeat without the pupil's doing; after a second one the word stays `unscored`.
    breakOff: () => service.errorCallback('', '连接已断开', false, true),
    // A score for the recording that is already under way, without starting another.
    answer: (overall: number) => service.getEvalMessage({ overall, audioUrl: 'https://speech/1.mp3' }),
    state: page.state,
    // Reads and moves on. `next` refuses on the last word and below a homework's minimum, so the
    // page stays there and a further score would go to the same word.
    async readAll(...scores: number[]): Promise<void> {
      for (const score of scores) {
        await read(score)
        page.next()
      }
    },
  }
}

// `mockReset` also drops answers queued with `Once`, which could otherwise leak into the next
// test. The fixed clock makes the day folder in the recording keys predictable.
beforeEach(async () => {
  localStorage.clear()
  await database.remove('')
  vi.useFakeTimers({ now: new Date(2026, 4, 6) })
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  dialogs.toast = null
})
afterEach(() => vi.useRealTimers())

/**
 * With a minimum of 80, a score of 80 passes and 79 does not.
 */
const HOMEWORK = { practice_context: 'homework', homework_id: '8111', memberid: '7001', submit_score: '80' }

// The limit for the mistake book is inclusive: 60 puts word 2 into it, 60.01 leaves word 3 out.
// The record's score is the mean to two decimals: (85 + 60 + 60.01) / 3 = 68.34.
test('words are read one by one, stored and reported; then it begins anew', async () => {
  const { page, parts, state, startRecord, readAll } = await setup({ catalog_id: '600101', vacation_plan: 'word_read:9' })
  await readAll(85, 60, 60.01)
  expect(startRecord.mock.calls).toEqual([
    [{ params: { mode: 'chapter', refText: '思(si1)' } }], [{ params: { mode: 'chapter', refText: '曲(qu1)' } }], [{ params: { mode: 'word', refText: '明月' } }],
  ])
  expect(parts.api.mistake.mock.calls).toEqual([[2]])

  await page.createReport()
  const [record, { errand }] = parts.api.store.mock.calls[0]!
  expect(record).toMatchObject({ userid: 7, catalog_id: 600101, title: '静夜思', duration: 4, score: 68.34, word_group_id: '' })
  expect(record).not.toHaveProperty('article_id')
  expect(record).toMatchObject({ words: [{ id: 1, audio: 'si.mp3', read_audio: expect.stringMatching(/^private\/vxbl\/7\/w_read\/20260506\/\d+\.mp3$/) }, {}, {}] })
  expect(errand).toEqual({ task: 'word_read:9', score: 68.34 })
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgLiteracy/pages/wordReadScore/index', params: { record_id: '5', from: 'wordRead' } })

  page.hide()
  await page.show()
  expect(state).toMatchObject({ index: 0, results: new Map() })
})

// 70 is below 80, so `next` is refused, yet the reading is kept: the later visit has two results
// and opens at index 1. There 90 replaces 70 and the mean becomes (85 + 90 + 95) / 3 = 90. Three
// words are handed in, but this visit copies just the two recordings it made itself.
test('the words of a homework that were read well are there on a later visit', async () => {
  const first = await setup(HOMEWORK)
  await first.readAll(85, 70)
  first.page.dispose()
  await vi.advanceTimersByTimeAsync(0)

  const { page, parts, state, readAll } = await setup(HOMEWORK)
  expect([state.index, state.results.size]).toEqual([1, 2])
  await readAll(90, 95)
  await page.createReport()
  expect(parts.persist).toHaveBeenCalledTimes(2)
  expect(parts.submit.mock.calls[0]).toMatchObject([{ score: 90, wordscore: [{ id: 1 }, {}, {}] }, expect.anything()])
  // Practice with the same words doesn't pick up what was read for homework.
  const practice = await setup()
  expect(practice.state.results.size).toBe(0)
})

// All three words pass the minimum, so the second visit asks `rejoin` while loading. Its promise
// brings the record, and the page goes to that report without a tap.
test('homework that is on its way to the class is not handed in again by whoever opens it before it arrives', async () => {
  const { readAll, page } = await setup(HOMEWORK)
  await readAll(85, 85, 85)
  page.dispose()
  const rejoin = vi.fn(async () => ({ record_id: 6 }))
  const later = await setup(HOMEWORK, WORDS, { rejoin })
  await vi.advanceTimersByTimeAsync(0)
  expect(later.parts.submit).not.toHaveBeenCalled()
  expect(navigate).toHaveBeenCalledWith('redirectTo', expect.objectContaining({ params: expect.objectContaining({ scoreid: '6' }) }))
})

// `submit` never answers here, so the report is started without waiting for it. The outbox gets a
// function instead of a fixed value, because the page may be left after the homework was handed
// over.
test('whoever has left before the class has answered is told by the outbox if it refuses', async () => {
  const { page, parts, readAll } = await setup(HOMEWORK)
  parts.submit.mockReturnValue(new Promise(() => {}))
  await readAll(90, 90, 90)
  void page.createReport()
  await vi.advanceTimersByTimeAsync(0)
  const [, waiting] = parts.submit.mock.lastCall as unknown as [object, WaitingPage]
  expect(waiting.isPageGone()).toBe(false)
  page.dispose()
  expect(waiting.isPageGone()).toBe(true)
})

// After one second `finish` does nothing, since the time is below 2; after two it stops the
// recording. Hiding the page leaves a recording alone that is being assessed. A score of 0 counts
// as silence: it brings a toast and leaves the 90 in place.
test('a recording lasts two seconds at least, and silence keeps the earlier reading', async () => {
  const { page, state, read } = await setup()
  await page.start()
  await vi.advanceTimersByTimeAsync(1000)
  page.finish()
  expect(state.phase).toBe('recording')
  await vi.advanceTimersByTimeAsync(1000)
  page.finish()
  expect(state.phase).toBe('assessing')
  page.hide()
  await page.show()

  await read(90)
  await read(0)
  expect(dialogs.toast?.title).toBe('请认真朗读哦')
  expect(page.currentResult.value?.score).toBe(90)
})

// For word 2, 40 loses to 85 and becomes `weaker`. The diagnosis follows that latest reading,
// while the mistake book isn't touched although 40 is below its limit. 95 then replaces 85 and the
// weaker one disappears. The record holds (90 + 95 + 80) / 3 = 88.33.
test('of two readings of a word the better one counts: the weaker one gets its advice, and no more', async () => {
  const { page, parts, read, readAll } = await setup()
  await readAll(90)
  await read(85)
  await read(40)
  expect([page.currentResult.value?.score, page.weaker.value?.score, page.diagnostic.value.items[0]?.state]).toEqual([85, 40, 'retry'])
  expect(parts.api.mistake).not.toHaveBeenCalled()
  await read(95)
  expect([page.currentResult.value?.score, page.weaker.value]).toEqual([95, undefined])
  page.next()
  await read(80)
  await page.createReport()
  expect(parts.api.store).toHaveBeenCalledWith(expect.objectContaining({ score: 88.33 }), expect.anything())
})

// Leaving stores a finished practice list by itself. An incomplete list is not stored, and
// complete homework is not handed in, since that takes the pupil's tap. No report opens, as the
// page is gone.
test.each([
  ['every word', {}, [85, 70, 90], 1],
  ['some of the words', {}, [85, 70], 0],
  ['homework that wasn\'t handed in', HOMEWORK, [85, 85, 90], 0],
])('after the way back %s is stored as it should be', async (_, query, scores, records) => {
  const { page, parts, readAll } = await setup({ catalog_id: '600101', ...query })
  await readAll(...scores)
  page.dispose()
  await vi.advanceTimersByTimeAsync(0)
  expect(parts.api.store).toHaveBeenCalledTimes(records)
  expect(parts.submit).not.toHaveBeenCalled()
  expect(navigate).not.toHaveBeenCalled()
})

// In the `before` case the third word is still being recorded when the page is hidden: hiding ends
// the recording, and its score arrives afterwards. Either way the list is stored once while
// hidden, and the report waits for `show`.
test.each([['after', 90], ['before', 0]])('whoever puts the phone away %s the last score finds the report on coming back', async (_, last) => {
  const { page, parts, readAll, answer } = await setup()
  await readAll(...last ? [85, 85, last] : [85, 85])
  if (!last) {
    await page.start()
    await vi.advanceTimersByTimeAsync(3000)
  }
  page.hide()
  if (!last) answer(90)
  await vi.advanceTimersByTimeAsync(0)
  expect([parts.api.store.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([1, 0])
  await page.show()
  expect([parts.api.store.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([1, 1])
})

// While a word is `unscored` the phase isn't idle, so `start` does nothing and `startRecord` stays
// at one call. `scoreAgain` sends the same recording a second time instead of asking the pupil to
// read again.
test('a word that was read without a network waits for its score, and no other reading takes its place before', async () => {
  const { page, state, startRecord, breakOff, answer, repeat } = await setup()
  await page.start()
  breakOff()
  await vi.advanceTimersByTimeAsync(2000)
  breakOff()
  expect([state.phase, repeat.mock.calls.length]).toEqual(['unscored', 1])
  await page.start()
  page.scoreAgain()
  expect([state.phase, repeat.mock.calls.length, startRecord.mock.calls.length]).toEqual(['assessing', 2, 1])
  answer(85)
  expect(state).toMatchObject({ phase: 'idle', results: { size: 1 } })
})

// Three seconds are enough for `hide` to finish the recording instead of dropping it. The break is
// answered by one repeat, and the word is still being assessed when the page returns. A second
// `hide` in that phase must not reset it, or the answer of 85 would find nobody waiting.
test('what was read before the phone locks still gets its score', async () => {
  const { page, state, breakOff, answer, repeat } = await setup()
  await page.start()
  await vi.advanceTimersByTimeAsync(3000)
  page.hide()
  breakOff()
  await page.show()
  expect([state.phase, repeat.mock.calls.length]).toEqual(['assessing', 1])
  page.hide()
  answer(85)
  await page.show()
  expect(state).toMatchObject({ phase: 'idle', results: { size: 1 } })
})

// The homework asks for 80. With 80 the word is done, so hiding drops the new recording and its
// late score is ignored. With 79 it is not done, so the recording is finished and 95 replaces the
// old score.
test.each([
  ['keeps its good score', {}, [97, 40], 97],
  ['keeps the score that its homework asks for', HOMEWORK, [80, 40], 80],
  ['gets the new score if its homework asks for a better one', HOMEWORK, [79, 95], 95],
])('a word that is read once more when the phone locks %s', async (_, query, [first, second], kept) => {
  const { page, read, answer } = await setup({ catalog_id: '600101', ...query })
  await read(first!)
  await page.start()
  await vi.advanceTimersByTimeAsync(3000)
  page.hide()
  answer(second!)
  await page.show()
  expect([page.state.phase, page.currentResult.value?.score]).toEqual(['idle', kept])
})

// Two breaks leave a reading without a score. After the first word a second one is still missing,
// so no date is noted. When the last missing word is read, the date is set although its score is
// outstanding. The clock stands still after `finish`, so the expected time, in seconds, is the end
// of the recording and not its start three seconds earlier.
test('homework counts from when its last missing word was read, though the app may end before that has a score', async () => {
  const { page, answer, breakOff } = await setup(HOMEWORK, WORDS.slice(0, 2))
  const waitForScore = async () => {
    await page.start()
    await vi.advanceTimersByTimeAsync(3000)
    page.finish()
    breakOff()
    breakOff()
    expect(page.state.phase).toBe('unscored')
  }
  await waitForScore()
  expect(datesOf(7, 7001)).toEqual({})
  page.scoreAgain()
  answer(85)
  page.next()
  await waitForScore()
  expect(datesOf(7, 7001)).toEqual({ 8111: Date.now() / 1000 })
})

// The first word's copy fails for good, so its result is removed and the page goes back to index
// 0. The new reading also has the key of place 0, so the limit of four calls is what lets its copy
// succeed. Two calls of `next` then pass the words that kept their results.
test('a recording that can\'t be had any more leads back to its word, and the others stay', async () => {
  const { page, parts, state, readAll, read } = await setup()
  parts.persist.mockImplementation(async (_, key) => {
    if (parts.persist.mock.calls.length <= 4 && page.state.results.get(0)?.key === key) throw new RecordingLost('录音下载失败')
    return key
  })
  await readAll(85, 85, 85)
  await page.createReport()
  expect(dialogs.toast?.title).toBe('录音下载失败')
  expect(state).toMatchObject({ index: 0, phase: 'idle' })
  expect([...state.results.keys()]).toEqual([1, 2])

  await read(85)
  page.next()
  page.next()
  await page.createReport()
  expect(parts.api.store).toHaveBeenCalledOnce()
})

// The refusal names word ids, 2 and 3, while results are kept by place, so the result at place 0
// remains. Coming back to an incomplete list must not hand it in again, hence still one call of
// `submit`. The removal is lasting: the later visit also starts at index 1 with one result.
test('words whose recordings the server has lost are read once more, and the others stay, also on a later visit', async () => {
  const { page, parts, state, readAll } = await setup(HOMEWORK)
  await readAll(90, 90, 90)
  parts.submit.mockRejectedValueOnce(new ApiError('有的字词录音找不到了，请再读一遍', 410, { data: { lost: [2, 3] } }))
  await page.createReport()
  expect([state.index, [...state.results.keys()], dialogs.toast?.title]).toEqual([1, [0], '有的字词录音找不到了，请再读一遍'])

  // The phone locks before the word is read.
  dialogs.toast = null
  page.hide()
  await page.show()
  expect([dialogs.toast, parts.submit.mock.calls.length]).toEqual([null, 1])

  page.dispose()
  const later = await setup(HOMEWORK)
  expect([later.state.index, later.state.results.size]).toEqual([1, 1])
  await later.readAll(90, 90)
  await later.page.createReport()
  expect(navigate).toHaveBeenCalledOnce()
})

// The first call of `rejoin` answers true, the second rejects. The refusal shows as a toast and
// clears the way, so a tap submits the readings that were restored.
test('homework of an earlier visit that is refused in the end is handed in anew by the next tap', async () => {
  await (await setup(HOMEWORK)).readAll(90, 90, 90)
  const rejoin = vi.fn().mockReturnValueOnce(true).mockImplementationOnce(async () => { throw new ApiError('服务暂停', 400) })
  const { page, parts } = await setup(HOMEWORK, WORDS, { rejoin })
  await vi.advanceTimersByTimeAsync(0)
  expect(dialogs.toast?.title).toBe('服务暂停')
  await page.createReport()
  expect(parts.submit).toHaveBeenCalledOnce()
  expect(navigate).toHaveBeenCalledOnce()
})

// One copy fails and the others never settle. The report must stop waiting for them within three
// seconds, so it is started without `await`: the faked clock has to move while it is pending.
test('a weak line holds up the copies of the recordings, but not the record', async () => {
  const { page, parts, readAll } = await setup()
  parts.persist.mockRejectedValueOnce({ errMsg: 'downloadFile:fail' }).mockReturnValue(new Promise(() => {}))
  await readAll(85, 85, 85)
  const saved = page.createReport()
  await vi.advanceTimersByTimeAsync(3000)
  await saved
  expect(parts.api.store).toHaveBeenCalledOnce()
  expect(navigate).toHaveBeenCalledOnce()
})

// The answer arrives while the page is hidden, so no report may open yet. `show` finds a delivery
// that has begun and a full list, and goes on with it instead of storing again.
test('what is being stored while the page is hidden is reported when it comes back', async () => {
  const { page, parts, state, readAll } = await setup()
  let arrive = (_: { record_id: number }) => {}
  parts.api.store.mockReturnValue(new Promise((resolve) => { arrive = resolve }))
  await readAll(85, 85, 85)
  const saved = page.createReport()
  await vi.advanceTimersByTimeAsync(0)
  page.hide()
  arrive({ record_id: 5 })
  await saved
  expect(navigate).not.toHaveBeenCalled()
  await page.show()
  expect(navigate).toHaveBeenCalledOnce()
  expect([state.phase, page.delivery.reported]).toEqual(['idle', true])
})

// The stored promise never settles; calling `held` is what frees the page. A 40 loses to 85 and
// leaves the waiting delivery alone, so the next tap calls `retry` instead of storing anew. A 95
// changes the list, so the old delivery is forgotten and a second record is stored.
test('without a network the pupil may go on, and a better reading is stored instead', async () => {
  const { page, parts, state, readAll, read } = await setup()
  const retry = vi.fn()
  let fail = () => {}
  // This `page` is the one handed over with the delivery and hides the session's page of the same
  // name.
  parts.api.store.mockImplementationOnce((_, { page }) => {
    fail = () => page!.held(retry)
    fail()
    return new Promise(() => {})
  })
  await readAll(85, 85, 85)
  void page.createReport()
  await vi.advanceTimersByTimeAsync(0)
  expect([state.phase, page.delivery.held, page.delivery.saving]).toEqual(['idle', true, false])
  await read(40)
  expect(page.delivery.held).toBe(true)
  void page.createReport()
  expect(retry).toHaveBeenCalledOnce()
  expect(page.delivery.saving).toBe(true)
  fail()
  await vi.waitFor(() => expect(page.delivery.saving).toBe(false))
  await read(95)
  await page.createReport()
  expect(parts.api.store).toHaveBeenCalledTimes(2)
  expect(navigate).toHaveBeenCalledOnce()
})

// First the outbox holds the list, then its promise rejects. The refusal must also end the held
// state, or the next tap would try the refused delivery again instead of storing a second time.
test('a list that is refused after it was held can be handed in once more', async () => {
  const { page, parts, state, readAll } = await setup()
  let refuse = () => {}
  parts.api.store.mockImplementationOnce((_, { page }) => new Promise((_, reject) => {
    refuse = () => reject(new Error('练习已截止'))
    page!.held(() => {})
  }))
  await readAll(85, 85, 85)
  void page.createReport()
  await vi.advanceTimersByTimeAsync(0)
  refuse()
  await vi.advanceTimersByTimeAsync(0)
  expect([state.phase, page.delivery.held]).toEqual(['idle', false])
  await page.createReport()
  expect([parts.api.store.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([2, 1])
})

// The record has arrived and just the navigation failed, so the second tap opens the report
// without another `store`. A reading of 99 replaces 85 and thereby makes a new record necessary.
test('a report that didn\'t open is asked for again without storing twice, unless a word was read anew', async () => {
  const { page, parts, readAll, read } = await setup()
  vi.mocked(navigate).mockResolvedValueOnce({ status: 'failed', url: '', error: null })
  await readAll(85, 85, 85)
  await page.createReport()
  expect(dialogs.toast).toMatchObject({ title: '报告打开失败，请重试' })
  await page.createReport()
  expect(parts.api.store).toHaveBeenCalledOnce()
  await read(99)
  await page.createReport()
  expect(parts.api.store).toHaveBeenCalledTimes(2)
})

// 50 opens the notice and keeps the page on word 1; homework adds nothing to the mistake book. On
// the last word 79 is refused by `createReport` too. 80 passes, and the 55 after it changes
// nothing, so the score handed in is 80.
test('homework wants each word read well enough', async () => {
  const { page, parts, state, readAll, read } = await setup(HOMEWORK)
  await readAll(50)
  expect(state).toMatchObject({ minimumOpen: true, index: 0 })
  expect(parts.api.mistake).not.toHaveBeenCalled()
  await readAll(80, 80)
  await read(79)
  await page.createReport()
  expect(state.minimumOpen).toBe(true)
  await read(80)
  await read(55)
  await page.createReport()
  expect(parts.submit).toHaveBeenCalledWith(expect.objectContaining({ homework_id: '8111', memberid: '7001', score: 80 }), expect.anything())
  expect(navigate).toHaveBeenCalledWith('redirectTo', expect.objectContaining({ params: { scoreid: '6', from: 'wordRead', homework_id: '8111', memberid: '7001', submit_score: 80 } }))
})

// The mocked list has three words whatever is asked for. In the second case word 2 has the first
// tone where the text wants the third; in the last one reading stands against three words. The
// words stay empty, so nothing can be read.
test.each([
  ['homework without its member', { ...HOMEWORK, memberid: '' }, '班级练习参数缺失，请从作业重新进入'],
  ['another reading than the text\'s', { word_ids: '1,2,3', target_pinyin: 'sī,qǔ,míng', target_tone: '1,3,2' }, '生字读音与课文不一致，请返回报告重试'],
  ['fewer readings than words', { word_ids: '1', target_pinyin: 'sī', target_tone: '1' }, '生字读音与课文不一致，请返回报告重试'],
])('%s is told before the first word', async (_, query, message) => {
  const { state } = await setup(query)
  expect([state.failure, state.words]).toEqual([message, []])
})

// In NFD a vowel and its tone mark are separate characters. The comparison brings both sides to
// NFC first, so the same reading matches in either form.
test('a tone mark may be written in two ways', async () => {
  const query = { word_ids: '1,2', target_pinyin: 'sī,qū'.normalize('NFD'), target_tone: '1,1' }
  expect((await setup(query, WORDS.slice(0, 2))).state.words).toHaveLength(2)
})

// Before anything is read the page can simply be restored; after the first score it holds
// something that exists here alone, hence `true`. `forget` empties it for the next pupil.
test('what was read waits for its pupil to sign in again, another pupil begins anew', async () => {
  const { page, state, readAll } = await setup()
  expect(page.outlivesSession).toBe('restorable')
  await readAll(85)
  expect(page.outlivesSession).toBe(true)
  page.forget()
  expect(state).toMatchObject({ index: 0, results: new Map() })
})
