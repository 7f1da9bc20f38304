import { expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import type { AudioPlayer } from '@/platform/audio/player'
import { PhonemeApi } from './phonemeApi'
import { createPhonemeDetail } from './phonemeDetail'
import { SequentialClipPlayer } from './sequentialClipPlayer'

function fakePlayer() {
  const events: Record<string, () => void> = {}
  const played: string[] = []
  const audio = { src: '', play: () => played.push(audio.src), pause() {}, destroy() {}, on: (name: string, listener: () => void) => { events[name] = listener }, onError: (listener: () => void) => { events.error = listener } }
  const create = vi.fn(() => audio as unknown as AudioPlayer)
  return { player: new SequentialClipPlayer(create), played, events, create }
}

test('clips follow each other on one player, and a broken one ends the run', () => {
  const { player, played, events, create } = fakePlayer()
  player.play(['a', '', 'b'], 'tones')
  player.play([undefined], 'nothing')
  expect([player.state.type, player.isAt(0, 2)]).toEqual(['tones', true])
  events.ended!()
  // Fewer clips than titles light the last ones.
  expect([played, player.isAt(1, 2), player.isAt(2, 3)]).toEqual([['a', 'b'], true, true])
  events.ended!()
  expect(player.state.type).toBe('')
  player.play(['c', 'd'], 'word')
  events.error!()
  events.ended!()
  expect([played, player.state.type, create.mock.calls.length]).toEqual([['a', 'b', 'c'], '', 1])
})

const spelling = Array.from({ length: 23 }, (_, i) => ({ id: i + 1, title1: 'b', title2: 'ā', symbol: 'bā', title1_audio: `b${i}`, title2_audio: `a${i}`, audio: `ba${i}` }))
const phonemes = ['a', 'o'].map((symbol, i) => ({ id: i + 1, symbol, tones: [] }))

async function open({ zm = 'a', request = vi.fn(async (path: string) => ({ data: path.endsWith('/words') ? JSON.stringify([{ words: spelling }]) : { name: '%E9%9F%B5', phonemes, symbol: ['a', 'o'] } })) } = {}) {
  const { player, played } = fakePlayer()
  const page = createPhonemeDetail({ api: new PhonemeApi({ request } as never), player })
  page.load({ list_name: '单韵母', ids: '1,2', zm })
  page.prepare()
  await page.show()
  return { page, state: page.state, request, played }
}

test('the words of a letter come in tens, and each sounds when it is reached', async () => {
  const { page, state, request, played } = await open()
  expect(state.name).toBe('韵')
  expect(page.phoneme.value!.wordGroups!.map(({ length }) => length)).toEqual([10, 10, 3])
  page.openWord(11)
  expect(state).toMatchObject({ wordIndex: 10, group: 1, opened: true })
  page.selectWord(23)
  expect([state.wordIndex, played]).toEqual([10, ['b10']])

  page.select(1)
  expect(state).toMatchObject({ selected: 1, group: 0, wordIndex: 0, opened: false })
  await vi.waitUntil(() => page.words.value.length)
  page.select(0)
  expect(request).toHaveBeenCalledTimes(3)
})

test('an unknown letter opens the first', async () => {
  expect((await open({ zm: 'x' })).state.selected).toBe(0)
})

test('a letter without words does without them until it is chosen again', async () => {
  const request = vi.fn(async (path: string): Promise<{ data: unknown }> => {
    if (path.endsWith('/words') && request.mock.calls.length < 3) throw new Error('offline')
    return { data: path.endsWith('/words') ? [{ words: spelling }] : { phonemes, symbol: [] } }
  })
  const { page } = await open({ request: request as never })
  expect(page.words.value).toEqual([])
  page.select(0)
  await vi.waitUntil(() => page.words.value.length)
})

test.each([
  [new ApiError('没有找到这些拼音', 404), '没有找到这些拼音'],
  [{ errMsg: 'request:fail timeout' }, '网络不太好，请稍后再试'],
  [new TypeError('no list'), '请求错误'],
])('a failed load says what a pupil understands', async (error, expected) => {
  const request = vi.fn(async () => { throw error })
  expect((await open({ request: request as never })).state.failure).toBe(expected)
})
