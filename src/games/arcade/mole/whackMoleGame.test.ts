/*
 * Plays whole rounds of the mole game on fake timers, with a real runtime and a stubbed flow, and
 * checks the state and the report they lead to. play() leaves a started game in the shared `game`;
 * the tests then move time on, mostly in steps of 100 ms, and hit whatever mole fits. Rising,
 * sinking and the end of a round all hang on the runtime's clock, so nothing happens until the
 * timers are advanced.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import { dialogs } from '@/platform/dialogs'
import { createGameRuntime, type GameRuntime } from '../runtime/gameRuntime'
import type { GameWord } from '../words/gameWords'
import { createWhackMoleGame, type WhackMoleGame } from './whackMoleGame'

const word = (id: number, text: string, pinyin: string): GameWord => ({ id, word: text, pinyin, phonetic: '' })
/**
 * The first two share their pinyin, so neither may stand as a wrong mole for the other. That
 * leaves 山 as the wrong answer to both.
 */
const WORDS = [word(1, '风', 'fēng'), word(2, '封', 'fēng'), word(3, '山', 'shān')]

const report = vi.fn()
let runtime: GameRuntime
let game: WhackMoleGame

function play(words = WORDS) {
  let dice = 1
  // A seeded generator, so that each game draws the same numbers on every run. The product stays
  // far below 2 ** 53 and is exact.
  const random = () => (dice = dice * 16807 % 2147483647) / 2147483647
  const flow = { state: { loading: false, saving: false }, words: shallowRef(words), report, begin() {}, selectBook: vi.fn() }
  game = createWhackMoleGame(flow as never, runtime, random)
  game.start()
  // The count falls from 3 to 0 in three ticks and the fourth begins play, at 4000 ms. The rest of
  // the time leaves a first mole standing.
  vi.advanceTimersByTime(4200)
  return flow
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  dialogs.queue = []
  report.mockReset()
  runtime = createGameRuntime('whackMole', { channels: ['effects'] })
  runtime.show()
})
afterEach(() => {
  game.dispose()
  runtime.dispose()
  vi.useRealTimers()
})

const active = () => game.holes.flatMap((mole, index) => mole?.status === 'active' ? [{ mole, index }] : [])
const isAsked = ({ mole }: ReturnType<typeof active>[number]) => mole.word.word === game.target.value?.word

/** Waits for a mole of that kind and hits it. */
function hitNext(isRight: boolean): void {
  for (let step = 0; step < 400; step++) {
    const found = active().find(entry => isAsked(entry) === isRight)
    if (found) return game.hit(found.index)
    vi.advanceTimersByTime(100)
  }
  throw new Error('no such mole came')
}

it('is over once every word was hit, and tells how it went', () => {
  play()
  for (let hits = 0; hits < 3; hits++) hitNext(true)
  expect(game.state).toMatchObject({ score: 30, combo: 3, phase: 'ending' })
  // The seconds depend on the draws and are left out. The last argument is a callback that tells
  // whether the ending is still on.
  const [, ...result] = report.mock.lastCall!
  const isLastSceneOn = result.pop()
  expect([result, isLastSceneOn(), game.isPlaying()]).toEqual([[30, {}], true, false])
  // The third hit in a row is seen for 520 + 160 * 3 = 1000 ms, and then the phase turns to ended.
  vi.advanceTimersByTime(2000)
  expect([report.mock.calls.length, isLastSceneOn()]).toEqual([1, false])
})

it('waits for a child who needs five seconds for each word', () => {
  play()
  for (let step = 0; step < 3000 && !report.mock.lastCall; step++) {
    const right = active().find(isAsked)
    // A first stay of 4200 ms is too short for this child. One escape makes it 5250, and with one
    // of three words done it takes two: 3533 * 1.25 ** 2 is about 5520. Escapes are no errors.
    if (right && runtime.clock.now() - right.mole.spawnTime >= 5000) game.hit(right.index)
    vi.advanceTimersByTime(100)
  }
  expect(report.mock.lastCall!.slice(1, 3)).toEqual([30, {}])
})

it('blames the word that was asked for, and lets it go after two mistakes', () => {
  play([WORDS[0]!, WORDS[2]!])
  for (let hits = 0; hits < 4; hits++) hitNext(false)
  vi.advanceTimersByTime(2000)
  const [seconds, score, errors] = report.mock.lastCall!
  // Four wrong hits cost 5 seconds each, on top of the time played.
  expect(seconds).toBeGreaterThanOrEqual(20)
  expect([score, errors]).toEqual([0, { 风: 2, 山: 2 }])
})

it('still shows the right mole after a wrong hit, but takes no hit on it any more', () => {
  play()
  while (!active().some(isAsked) || active().length < 2) vi.advanceTimersByTime(100)
  const right = active().find(isAsked)!
  hitNext(false)
  // The told mole stays for 1800 ms: still there after 1000, gone after 2000.
  vi.advanceTimersByTime(1000)
  expect(game.holes[right.index]).toMatchObject({ id: right.mole.id, status: 'told' })
  game.hit(right.index)
  expect(game.state.score).toBe(0)
  vi.advanceTimersByTime(1000)
  expect(game.holes[right.index]?.id).not.toBe(right.mole.id)
})

it('leaves no cross on the word that is asked next', () => {
  play([WORDS[0]!, WORDS[2]!])
  hitNext(false)
  // Less than the 650 ms a cross stays, so one that was not sunk would still be found here.
  vi.advanceTimersByTime(300)
  const crossed = game.holes.filter(mole => mole?.status === 'wrongHit')
  expect(crossed.filter(mole => mole!.word.word === game.target.value!.word)).toEqual([])
})

it('never sends a mole that sounds like the right one, nor leaves one standing', () => {
  play()
  for (let step = 0; step < 600; step++) {
    vi.advanceTimersByTime(100)
    const asked = game.target.value!
    const twins = active().filter(({ mole }) => mole.word.pinyin === asked.pinyin && mole.word.word !== asked.word)
    expect(twins).toEqual([])
  }
})

it('charges a hint, and hits by itself; a question that is hidden costs nothing', async () => {
  play()
  void game.hint()
  expect(runtime.paused.value).toBe(true)
  runtime.hide()
  await nextTick()
  await Promise.resolve()
  expect([dialogs.queue.length, runtime.state.dialog, runtime.state.hint]).toEqual([0, false, false])
  runtime.show()

  const { seconds } = game.state
  void game.hint()
  dialogs.queue[0]!.answer(1)
  await vi.waitFor(() => expect(runtime.state.hint).toBe(true))
  // Read before the hint closes, because the hit that follows moves on to the next word.
  const asked = game.target.value!.word
  game.closeHint()
  expect(game.state).toMatchObject({ seconds: seconds + 30, score: 10, combo: 0, cooldown: 30 })
  expect(game.errors).toEqual({ [asked]: 1 })
})

it('needs two words', () => {
  play([WORDS[0]!])
  expect(game.state.phase).toBe('ready')
  expect(play([]).selectBook).toHaveBeenCalled()
})
