/*
 * Plays the balloon model without a view: the scene merely remembers which balloons it was given,
 * and the host and `report` are mocks. Fake timers drive a real `GameClock`, so a test shoots,
 * lets time pass and then reads the model's state. The order of words and answers may differ from
 * run to run, so the tests look up the target and the answers instead of expecting fixed ones.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { GameClock } from '../../../shared/clock/gameClock'
import type { ModelFlow, ModelRuntime } from '../../view/gameView'
import { type Balloon, type BalloonGameModel, type BalloonScene, createBalloonGameModel } from './balloonGame'

const word = (id: number, text: string, pinyin: string) => ({ id, word: text, pinyin, phonetic: '' })
/**
 * The first two words share their reading, so each would be a right answer to the other's pinyin.
 */
const WORDS = [word(1, '风', 'fēng'), word(2, '封', 'fēng'), word(3, '山', 'shān'), word(4, '水', 'shuǐ')]

let shown: readonly Balloon[] = []
const scene: BalloonScene = { showBalloons: (balloons) => { shown = balloons }, fire: () => ({ x: 0, y: 0 }), draw: () => false, clear() {} }
const host = { getPlayCount: () => 3, setPlayCount: vi.fn(), noTarget: vi.fn(), confirmHint: vi.fn() }
const report = vi.fn(async () => {})
let runtime: ModelRuntime
let game: BalloonGameModel

function play(words = WORDS) {
  const flow: ModelFlow = { state: { loading: false, saving: false }, words, begin() {}, selectBook() {}, report }
  game = createBalloonGameModel(flow, runtime, host, scene)
  game.start()
}

beforeEach(() => {
  vi.useFakeTimers()
  report.mockClear()
  // Reactive, because the model has to notice when a test changes `visible`.
  const state = reactive({ visible: true, settingsOpen: false, dialog: false, hint: false, exit: false })
  const clock = new GameClock()
  runtime = {
    state, settings: reactive({ effects: true }), clock,
    get paused() { return !state.visible || state.dialog || state.hint },
    reset: () => { clock.clearAll(); Object.assign(state, { dialog: false, hint: false }) }, music() {}, play: vi.fn(), vibrate() {},
  }
})
afterEach(() => {
  // The game is disposed while the fake timers are still in place, so that none of its timers
  // passes into the next test.
  game.dispose()
  vi.useRealTimers()
})

const target = () => shown.find(({ id }) => id === game.state.targetId)!
/**
 * Shoots the first answer that is right, or the first that is wrong, wherever it stands.
 */
const answer = (isRight: boolean) => game.shoot(game.bullets.value.findIndex(({ correct }) => correct === isRight))

// Two words take three shots first: wrong, wrong, right. The second loop answers correctly until
// the game ends, so exactly two errors must be reported.
it('is over when every word was hit, or missed twice', () => {
  play(WORDS.slice(2))
  for (let shots = 0; shots < 3; shots++) {
    answer(shots === 2)
    vi.advanceTimersByTime(1000)
  }
  for (let shots = 0; shots < 3 && game.state.phase === 'playing'; shots++) {
    answer(true)
    vi.advanceTimersByTime(1000)
  }
  const [seconds, score, errors] = report.mock.lastCall as unknown as [number, number, Record<string, number>]
  // The loops let at most six seconds pass, so ten are reached only if more than the time played
  // is counted.
  expect(seconds).toBeGreaterThanOrEqual(10)
  expect(score).toBeGreaterThan(0)
  expect(Object.values(errors).reduce((sum, count) => sum + count, 0)).toBe(2)
})

// In the second pair the main readings differ, yàn and yān, and the clash comes only from
// `others`.
it.each([
  ['风', '封', WORDS],
  ['雁', '燕', [word(1, '雁', 'yàn'), { ...word(2, '燕', 'yān'), others: ['yàn'] }, ...WORDS.slice(2)]],
])('offers no wrong answer that would be right, too: %s and %s', (one, other, words) => {
  const twins = words.filter(({ word: text }) => [one, other].includes(text)).flatMap(({ word: text, pinyin }) => [text, pinyin])
  // One game could pass by luck, and the check applies only when the target is one of the pair,
  // hence thirty games.
  for (let games = 0; games < 30; games++) {
    play(words)
    const wrong = game.bullets.value.filter(({ correct }) => !correct).map(({ text }) => text)
    if (twins.includes(target().word.word)) expect(wrong.filter(text => twins.includes(text))).toEqual([])
    game.dispose()
  }
})

it('shows what is asked within two seconds, wherever its balloon was', () => {
  play()
  for (let shots = 0; shots < 3; shots++) {
    answer(true)
    vi.advanceTimersByTime(2000)
    // `y` is a percentage of the sky's height from the top, so below 75 the balloon has risen into
    // view.
    expect(target().y).toBeLessThan(75)
  }
})

it('asks for none of the words that are about to leave the sky', () => {
  play()
  // With every balloon near the top, a next target below 60 cannot be one of these at its old
  // place.
  for (const balloon of shown) balloon.y = 20
  answer(true)
  vi.advanceTimersByTime(160)
  expect(target().y).toBeGreaterThan(60)
  expect(new Set(shown.map(({ word: { id } }) => id)).size).toBe(3)
})

it('keeps a balloon for the laser that is on its way', () => {
  play()
  // Just above the top edge, the target is about to leave while the laser is still under way; the
  // hit must count all the same.
  target().y = -4.9
  answer(true)
  vi.advanceTimersByTime(160)
  expect(game.state).toMatchObject({ score: 10, combo: 1 })
})

it('lets a hint wait until somebody looks, then charges it and shoots by itself', () => {
  play()
  game.hint()
  expect(host.confirmHint).toHaveBeenCalled()
  runtime.state.visible = false
  // Agreed to while the page is hidden, the hint must not open yet.
  game.answerHint(true)
  expect(runtime.state.hint).toBe(false)
  runtime.state.visible = true
  // Nothing is awaited after `visible` changes, so the model has to react to it synchronously.
  expect(runtime.state).toMatchObject({ hint: true, dialog: false })
  // No time has passed on the fake clock, so the 30 seconds are the price of the hint alone.
  expect([game.state.seconds, game.hintTarget.value?.id]).toEqual([30, game.state.targetId])
  game.closeHint()
  vi.advanceTimersByTime(200)
  expect(game.state).toMatchObject({ score: 10, cooldown: 30 })
})
