/*
 * Runs the paper dictation from its first reading to the record that is handed in, on a fake
 * clock. `begin` loads the words and starts them; after that a test moves time with `seconds`, and
 * the page's own ticks decide when a word is read again, left or handed in. With the default of 2
 * readings and 5 seconds after each, a word lasts 10 seconds.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dictationParts, mingYue, seconds, si } from '../dictation/testing'
import { createPaperDictation } from './paperDictation'

// Vitest lifts this call above the imports, so the page model gets the replaced `navigate` too.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
})

async function begin(words = [si, mingYue]) {
  const around = dictationParts(words)
  const page = createPaperDictation(around.parts)
  page.load({ catalog_id: '600101', word_ids: '24605,5' })
  await page.show()
  // Drops the ready clip. The array is emptied in place because the player goes on pushing to this
  // one.
  around.heard.length = 0
  page.readyGo()
  return { page, state: page.state, ...around, ...around.parts }
}

test('hands off: each word is read twice, and the last one ends the dictation', async () => {
  const { page, heard, api } = await begin()
  await seconds(5)
  expect(heard).toEqual(['si.mp3', 'si.mp3'])
  await seconds(5)
  expect([heard.at(-1), page.wordProgress.value]).toEqual(['ming-yue-slow.mp3', 0])
  // Ends the second word. The duration starts at 1 and has had 20 ticks, hence 21.
  await seconds(10)
  expect(api.store.mock.lastCall![0]).toEqual({
    userid: 7, catalog_id: 600101, title: '静夜思', duration: 21, type: 2, error_count: 0,
    words: [
      { id: 24605, error_count: 0, value: '思', py: 'sī', words: [{ error_count: 0, value: '思', py: 'sī' }] },
      { id: 5, error_count: 0, value: '明月', py: 'míng,yuè', words: [{ error_count: 0, value: '明', py: 'míng' }, { error_count: 0, value: '月', py: 'yuè' }] },
    ],
  })
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgLiteracy/pages/dictationOfflineReport/index', params: { record_id: '1', from: 'dictationOffline' } })
})

test('a word has its time from when it is heard, however slow the line is', async () => {
  const { page, state, speaker, toast } = await begin()
  // Starts without ever telling a position, so the tenth tick of waiting brings the toast.
  speaker.play.mockImplementation(() => speaker.tell('play'))
  page.move(1)
  await seconds(10)
  expect(toast()).toBe('声音还没加载好，请稍等')
  await seconds(20)
  expect([state.playing, state.wordTime, state.duration]).toEqual([true, 0, 31])
  // Position 0 doesn't end the wait yet, 0.2 does.
  speaker.hear([0, 0.2], 1)
  await seconds(4)
  expect(state.wordTime).toBe(4)
})

test('a pause stops the time of the word, not that of the dictation', async () => {
  const { page, state, heard, api } = await begin([si])
  await seconds(3)
  page.toggle()
  await seconds(5)
  // The duration is 1 + 3 + 5. The word keeps its 3 seconds, so 7 more fill its 10.
  expect([state.playing, state.wordTime, state.duration]).toEqual([false, 3, 9])
  page.toggle()
  expect(heard).toEqual(['si.mp3', 'si.mp3'])
  await seconds(7)
  expect(api.store.mock.lastCall![0]).toMatchObject({ duration: 16 })
})

test('new settings count from the closing of their sheet', async () => {
  const { page, state, heard } = await begin()
  // Has no effect while the sheet is closed.
  page.setting('times', 3)
  await seconds(4)
  page.openSettings()
  page.setting('times', 3)
  page.setting('gap', 15)
  // 7 is not among the choices, so the gap stays 15.
  page.setting('gap', 7)
  await seconds(20)
  expect(state).toMatchObject({ readTimes: 3, readGap: 15, wordTime: 4, playing: false })
  page.closeSettings()
  // Closing the sheet reads the word from 0 again, then at 15 and 30; it ends at 3 × 15 = 45.
  await seconds(44)
  expect(heard).toEqual(['si.mp3', 'si.mp3', 'si.mp3', 'si.mp3'])
  await seconds(1)
  expect(state.index).toBe(1)
})

test('a word whose readings were shortened comes to its end, though the phone locked over the settings', async () => {
  const { page, state } = await begin()
  await seconds(7)
  page.openSettings()
  page.setting('times', 1)
  // Hiding puts the word time back to 0. Left at 7 it would already be past the new limit of 5,
  // and the check for equality would never move on.
  page.hide()
  await page.show()
  page.toggle()
  await seconds(5)
  expect(state.index).toBe(1)
})

test('back and on by hand', async () => {
  const { page, state, api } = await begin()
  page.move(-1)
  expect(state.index).toBe(0)
  page.move(1)
  page.move(-1)
  page.move(1)
  await seconds(3)
  page.move(1)
  await seconds(0)
  expect(api.store).toHaveBeenCalledOnce()
  page.hide()
  await page.show()
  expect(state).toMatchObject({ index: 0, duration: 1, playing: true, tips: false })
})

test('whoever else wants to be heard pauses the dictation, and so does a broken sound', async () => {
  const { page, state, player, speaker, toast } = await begin()
  player.claim(Symbol('another page'), 'song.mp3', '', 1, () => {})
  // The tick finds another owner of the player and stops before it counts the second.
  await seconds(1)
  expect([state.playing, state.wordTime]).toEqual([false, 0])
  page.toggle()
  speaker.fail()
  expect([state.playing, toast()]).toEqual([false, '播放失败，请重试'])
})

test('a word without a sound says so', async () => {
  const { state, toast } = await begin([{ ...si, audio: '' }])
  expect([state.playing, toast()]).toEqual([false, '音频不可用'])
})
