/*
 * Runs the dictation model on fake timers with a silent player, so that minutes pass at once and
 * `heard` tells which sounds were started. `open` loads homework 8117 for child 7001 up to the
 * tips, and `begin` goes on until the first word starts to sound. Drafts lie in one in-memory
 * database, so what a test keeps can be found by a later one. Expected times are sums of 800 ms a
 * sound, the 1.5 s gaps and the 15 s for writing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DeadEnd } from '@/core/api/errors'
import { goBack, navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createSilentPlayer, type SilentPlayer } from '@/study/audio/testing'
import { dropDraft, homeworkPlace } from '@/study/drafts/draft'
import { datesOf } from '@/study/drafts/homeworkDates'
import { photoDraft } from '../upload/photoDraft'
import { createDictationModel } from './dictationModel'
import { DictationWordsClient } from './dictationWords'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const LENGTH = 800

let heard: string[]
let user: { userid: number } | null
const words = vi.fn()

/** A player whose sounds end after a while. */
function audio(): SilentPlayer {
  const player = createSilentPlayer()
  let timer: ReturnType<typeof setTimeout>
  // A sound ends by itself after 800 ms, or fails if its address contains "broken", which gives
  // both outcomes that the model waits for.
  player.play.mockImplementation(() => {
    heard.push(player.src.split('/').at(-1)!)
    timer = setTimeout(() => player.src.includes('broken') ? player.fail() : player.end(), LENGTH)
  })
  // Without clearing the timer, a stopped sound would still report its end later, perhaps into the
  // next word's reading.
  player.stop.mockImplementation(() => {
    clearTimeout(timer)
    player.tell('stop')
  })
  return player
}

async function open(createPlayer = audio) {
  const model = createDictationModel({ words, user: () => user, audio: createPlayer, standing: () => 'open' })
  model.load({ homework_id: '8117', memberid: '7001' })
  await model.show()
  return model
}

async function begin(createPlayer = audio) {
  const model = await open(createPlayer)
  heard = []
  // Not awaited: `start` settles only after timers that the test itself must advance. The 300 ms
  // are the model's wait before the first word, so on return that word has just begun.
  void model.start()
  await pass(300)
  return { model, state: model.state }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  vi.mocked(goBack).mockReset()
  heard = []
  user = { userid: 7 }
  words.mockReset().mockResolvedValue([{ text: '床', audio: 'chuang.mp3' }, { text: '前', audio: '' }, { text: '月', audio: 'broken.mp3' }])
})
afterEach(() => { vi.useRealTimers() })

test('each word is read three times, 1.5 s apart, and then there are 15 s to write it', async () => {
  const { state } = await begin()
  // 3 × 800 + 2 × 1500 = 5400 ms; one millisecond earlier the third reading is still sounding.
  await pass(3 * LENGTH + 2 * 1500 - 1)
  expect([heard, state.waiting]).toEqual([['chuang.mp3', 'chuang.mp3', 'chuang.mp3'], false])
  await pass(1)
  expect([state.waiting, state.countdown]).toEqual([true, 15])
  await pass(15_000)
  expect([state.index, state.repeat]).toEqual([1, 1])
  // The second word has no audio, so only the two gaps pass, 3000 ms, and nothing is added to
  // `heard`.
  await pass(3000)
  expect([state.waiting, heard.length]).toEqual([true, 3])
  // After the 15 s the third word starts, and its sound fails 800 ms later. A failed reading still
  // counts, so `repeat` is 1.
  await pass(15_000 + LENGTH)
  expect([state.index, state.repeat, dialogs.toast?.title]).toEqual([2, 1, '音频播放失败，请重试'])
})

test('a pause keeps the seconds for writing, and takes none of the dictation\'s', async () => {
  const { model, state } = await begin()
  await pass(3 * LENGTH + 3000 + 6000)
  expect(state.countdown).toBe(9)
  const { duration } = state
  model.pause()
  await pass(20_000)
  model.pause()
  await pass(0)
  expect([state.countdown, state.duration, heard.length]).toEqual([9, duration, 3])
  await pass(1000)
  expect([state.countdown, state.duration]).toEqual([8, duration + 1])

  model.hint()
  await pass(5000)
  expect([state.paused, state.countdown, heard.length]).toEqual([true, 8, 4])
})

test('a word that was interrupted is read anew, and who left the app goes on by hand', async () => {
  const { model, state } = await begin()
  // This is 100 ms into the gap after the first reading, and hiding pauses there. Going on starts
  // the word from its first reading, so 1 + 3 = 4 sounds.
  await pass(LENGTH + 100)
  model.hide()
  await pass(60_000)
  await model.show()
  expect([state.paused, heard.length]).toEqual([true, 1])
  model.pause()
  await pass(3 * LENGTH + 3000)
  expect([state.waiting, heard.length]).toEqual([true, 4])
})

test('where another app takes the sound, the dictation waits; a pause of its own, told late, changes nothing', async () => {
  const players: SilentPlayer[] = []
  const { model, state } = await begin(() => {
    players.push(audio())
    return players.at(-1)!
  })
  const [player] = players
  // A pause event counts only while a sound is awaited and the player really is paused. Here it
  // still plays, so the event must not stop the dictation.
  player!.paused = false
  player!.tell('pause')
  await pass(100)
  expect(state.paused).toBe(false)
  player!.paused = true
  player!.tell('pause')
  const { duration } = state
  await pass(60_000)
  expect([state.paused, state.duration, heard.length]).toEqual([true, duration, 1])
  model.pause()
  await pass(3 * LENGTH + 3000)
  expect([state.waiting, heard.length]).toEqual([true, 4])
  player!.tell('pause')
  expect(state.paused).toBe(false)
})

test('the last word ends the dictation, whose time goes along with the photos', async () => {
  const { model, state } = await begin()
  await pass(4000)
  // No word has index -1, so this is ignored. Of the three `next`, two move on to index 2 and the
  // last one ends the dictation.
  model.skip(-1)
  model.next()
  model.next()
  model.next()
  await pass(10_000)
  expect([state.ended, state.index]).toEqual([true, 2])
  await model.upload()
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgHomework/pages/dictationUpload/index', params: { homework_id: '8117', memberid: '7001', duration: 4 } })
})

test.each([
  ['ended', 5, 0],
  ['put away over its last word', 10, 6000],
])('a dictation that was %s lacks only its photo in the evening, also for whose session had run out', async (_, duration, writing) => {
  // Both cases write to the same place, so the sheet and the date of the former must go first.
  await dropDraft('7/')
  localStorage.clear()
  const { model } = await begin()
  await pass(4700)
  // The model keeps the id from its last `show`, so the sheet is still stored under user 7.
  user = null
  model.skip(2)
  // At 5 s the third word begins. Its readings take 5.4 s, even though they fail, so the sheet is
  // kept at 10.4 s with 10 as its duration. The other case ends at once with 5.
  if (writing) await pass(writing)
  else model.next()
  model.dispose()
  user = { userid: 7 }
  expect(datesOf(7, '7001')).toEqual({ 8117: expect.any(Number) })

  // Whoever tapped too fast hears the words again, and loses nothing by giving that up.
  const { model: again, state } = await begin()
  expect([state.started, state.ended, heard]).toEqual([true, false, ['chuang.mp3']])
  again.dispose()
  const evening = await open()
  expect([evening.state.start, evening.state.ended]).toEqual([true, false])
  evening.skipWords()
  expect([evening.state.start, evening.state.ended]).toEqual([false, true])
  evening.upload()
  expect(navigate).toHaveBeenCalledWith('navigateTo', expect.objectContaining({ params: expect.objectContaining({ duration }) }))
})

test('who has photos of the sheet that are not handed in yet goes on with them', async () => {
  const draft = photoDraft(homeworkPlace(7, '8117', '7001'))
  await draft.keep('photo', { url: '', key: 'photo', duration: 92 })
  const { model } = await begin()
  expect([words.mock.calls.length, model.state.ended]).toEqual([0, true])
  model.upload()
  expect(navigate).toHaveBeenCalledWith('navigateTo', expect.objectContaining({ params: expect.objectContaining({ duration: 92 }) }))
  // The database outlives the test; a photo left there would end the following dictations before
  // they start.
  draft.remove('photo')
})

test('without words the page goes back, unless the pupil tries again', async () => {
  words.mockRejectedValueOnce(new DeadEnd('暂无数据'))
  const model = createDictationModel({ words, user: () => user, audio, standing: () => 'open' })
  model.load({ homework_id: '8117', memberid: '7001' })
  await model.show()
  expect(model.state.failure).toBe('暂无数据')
  // Coming back fetches anew and cancels the planned return, which would fall due 1.5 s after the
  // failure; waiting 2 s shows that it doesn't happen.
  model.hide()
  await model.show()
  await pass(2000)
  expect([goBack, model.state.start]).toEqual([expect.toSatisfy(() => !vi.mocked(goBack).mock.calls.length), true])
})

test('a dictation that was handed in holds no work', async () => {
  const model = createDictationModel({ words, user: () => user, audio, standing: () => 'arrived' })
  model.load({ homework_id: '8117', memberid: '7001' })
  await model.show()
  expect([model.state.ended, model.outlivesSession]).toEqual([true, 'restorable'])
})

test('an ended session keeps the dictation, another pupil begins anew', async () => {
  const { model, state } = await begin()
  expect(model.outlivesSession).toBe(true)
  model.forget()
  await model.show()
  expect([state.started, state.start, state.duration]).toEqual([false, true, 0])
})

test('words are found by their ids, as records or bare, in the order of the homework', async () => {
  // Four answers serve three calls: the first call needs sections and words, the second stops at
  // the invalid id, and the third finds no sections.
  const request = vi.fn()
    .mockResolvedValueOnce({ data: { sections: [{ id: 5, value: '明月' }, 7, { id: '' }] } })
    .mockResolvedValueOnce({ data: JSON.stringify({ words: [{ value: '明月', audio: 'a.mp3' }, { value: '' }, { value: '床' }, { value: '目', audio: 'mu.mp3', read_audio: 'mu-guang.mp3' }] }) })
    .mockResolvedValueOnce({ data: { sections: ['x'] } })
    .mockResolvedValueOnce({ data: null })
  const client = new DictationWordsClient({ request })
  expect(await client.words('1', '7001')).toEqual([{ text: '明月', audio: 'a.mp3' }, { text: '床', audio: '' }, { text: '目', audio: 'mu-guang.mp3' }])
  expect(request).toHaveBeenLastCalledWith('/api/product/yw/words/get/by/id', { word_ids: [5, 7] })
  await expect(client.words('1', '7001')).rejects.toThrow('字词参数无效，请重新进入')
  await expect(client.words('1', '7001')).rejects.toThrow('暂无数据')
})
