/*
 * Drives the ninja game through its public methods, with a stub for the runtime, the flow and the
 * canvas but a real GameClock on fake timers. Tests start a game, let time pass with wait() and
 * send touches as a start, moves and an end, then read the state or the reported result. Many pass
 * a constant `random`, which makes the throws repeatable, so their waits and heights are tuned to
 * where the plaques fly at that moment. The last tests call the word queue, the choice of
 * distractors and the geometry directly, without a game.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive, shallowReactive, shallowRef } from 'vue'
import { GameClock } from '../../../shared/clock/gameClock'
import type { ModelFlow, ModelRuntime } from '../../view/gameView'
import { createWordQueue } from '../../words/wordQueue'
import { pointsOf } from './blades'
import { createNinjaGameModel, type NinjaGameModel } from './ninjaGame'
import { cutPoint, ninjaMetrics, type WordPlaque } from './plaques'
import { distractorsFor } from './questions'

const word = (id: number, text: string, pinyin: string) => ({ id, word: text, pinyin, phonetic: '' })
const MOON = word(1, '月亮', 'yuè liang')

/**
 * Takes any drawing call: each property reads as a function that does nothing, except `canvas`,
 * which needs a `style`. The set trap must return true, or assignments would throw in strict mode.
 */
const canvas = new Proxy({}, { get: (_, name) => name === 'canvas' ? { style: {} } : () => {}, set: () => true }) as CanvasRenderingContext2D
let runtime: ModelRuntime
let flow: ModelFlow & { report: ReturnType<typeof vi.fn> }
let game: NinjaGameModel

function create(random?: () => number) {
  game = createNinjaGameModel(flow, runtime, { size: shallowReactive({ width: 375, height: 600, left: 0, top: 0 }), context: shallowRef(canvas) }, random)
}

beforeEach(() => {
  vi.useFakeTimers()
  const state = reactive({ visible: true, settingsOpen: false, dialog: false, hint: false, exit: false })
  const clock = new GameClock()
  runtime = {
    state, settings: reactive({ effects: true }), clock,
    // A getter, so that the game sees the state of the moment and not the one at creation.
    get paused() { return state.dialog || state.hint },
    reset: () => clock.clearAll(), music() {}, play() {}, vibrate() {},
  }
  flow = { state: { loading: false, saving: false }, words: [MOON], begin() {}, selectBook() {}, report: vi.fn(async () => {}) }
  create()
})
afterEach(() => {
  game.dispose()
  vi.useRealTimers()
})

const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)

it('ends when its word has failed twice, and charges each hint', () => {
  // Some throws leave the sky empty at the moment of the hint.
  let draw = 0
  // Gives 0.37, 0.74, 0.11 and so on, so the throws vary and are still the same on every run.
  create(() => draw = (draw + 0.37) % 1)
  game.start()
  for (let attempt = 1; attempt <= 2; attempt++) {
    wait(2)
    game.hint()
    game.confirmHint()
    expect(runtime.state).toMatchObject({ dialog: false, hint: true })
    game.closeHint()
    // A second hint right after the first is refused, so no question opens.
    game.hint()
    expect(game.state.confirm).toBe(false)
    wait(45)
  }
  // The float and the damage flash are gone as well, so neither is left standing at the end.
  expect(game.state).toMatchObject({ phase: 'ended', score: 0, float: '', damaged: false })
  const [seconds, score, errors] = flow.report.mock.lastCall!
  expect(seconds).toBeGreaterThan(60)
  expect([score, errors]).toEqual([0, { 月亮: 2 }])
})

it('is over with the last right cut, though wrong plaques are still to come', () => {
  // Right, wrong, right, wrong, one after the other.
  create(() => 0.5)
  game.start()
  // Strokes up the middle from near the bottom to half the height. Touches without an identifier
  // share the trail of the mouse, and each start replaces it.
  const cutRising = () => {
    game.touch({ changedTouches: [{ x: 187, y: 590 }] }, 'start')
    game.touch({ changedTouches: [{ x: 187, y: 300 }] }, 'move')
    game.touch({ changedTouches: [{ x: 187, y: 300 }] }, 'end')
  }
  wait(0.7)
  cutRising()
  expect(flow.report).not.toHaveBeenCalled()
  wait(2.4)
  cutRising()
  // Two right cuts at 50 points each, after 0.7 + 2.4 = 3.1 seconds, of which 3 are counted.
  expect(flow.report).toHaveBeenCalledExactlyOnceWith(3, 100, {})
  // The round runs on for a second after the last right cut. A stroke within it must neither count
  // as a mistake nor report again.
  wait(0.8)
  cutRising()
  expect(game.state).toMatchObject({ phase: 'playing', floatError: false })
  wait(0.2)
  expect(game.state.phase).toBe('ended')
  expect(flow.report).toHaveBeenCalledOnce()
})

it('brings a question back that nobody touched, with more time each time, and blames nobody', () => {
  create(() => 0.5)
  game.start()
  const lengths: number[] = []
  for (let question = 1; question <= 5; question++) {
    const { seconds } = game.state
    // Only time moves the level on, so the loop lasts exactly as long as the question does, to
    // within 0.1 seconds.
    while (game.state.level === question) wait(0.1)
    lengths.push(game.state.seconds - seconds)
  }
  // Nobody touches anything, so the growth comes from the untouched questions alone.
  expect(lengths[4]).toBeGreaterThan(1.5 * lengths[0]!)
  expect(game.state).toMatchObject({ phase: 'playing', combo: 0 })
  expect(flow.report).not.toHaveBeenCalled()
})

it('counts a stroke through two crossing plaques for the right one, and cuts nothing once the finger or the button is up', () => {
  // All are thrown from the middle, the right one first. It meets the next one on its way down.
  create(() => 0.5)
  game.start()
  wait(2.3)
  const move = (from: number, to: number) => {
    game.touch({ changedTouches: [{ x: 187, y: from }] }, 'start')
    // The end lies far from the start but cuts nothing: it only closes the trail, and the move
    // after it is ignored.
    game.touch({ changedTouches: [{ x: 187, y: to }] }, 'end')
    game.touch({ changedTouches: [{ x: 187, y: to }] }, 'move')
  }
  move(590, 10)
  expect(game.state).toMatchObject({ score: 0, combo: 0 })
  const stroke = () => {
    game.touch({ changedTouches: [{ x: 187, y: 590 }] }, 'start')
    // One move spans nearly the whole height, so a single piece of the stroke meets both plaques.
    game.touch({ changedTouches: [{ x: 187, y: 10 }] }, 'move')
    game.touch({ changedTouches: [{ x: 187, y: 10 }] }, 'end')
    wait(0.2)
  }
  stroke()
  expect(game.state).toMatchObject({ score: 50, combo: 1, floatError: false })
  // The right plaque is gone by now, so the same stroke meets the wrong one. The combo is lost but
  // the score stays.
  stroke()
  expect(game.state).toMatchObject({ score: 50, combo: 0, float: '斩错啦！' })
})

it('spares a wrong plaque that flies into the way of a slow stroke after the right one', () => {
  create(() => 0.5)
  game.start()
  wait(1.6)
  game.touch({ changedTouches: [{ x: 187, y: 10 }] }, 'start')
  game.touch({ changedTouches: [{ x: 187, y: 250 }] }, 'move')
  wait(0.3)
  // The finger was never lifted, so this piece goes on from y = 250 in the same trail, the one
  // that has already cut the right plaque.
  game.touch({ changedTouches: [{ x: 187, y: 590 }] }, 'move')
  wait(0.2)
  expect(game.state).toMatchObject({ score: 50, combo: 1, floatError: false })
})

it('cuts what the child saw, however late the game hears of the stroke', () => {
  create(() => 0.5)
  game.start()
  wait(0.4)
  const cutAcross = (y: number, late: number) => {
    game.touch({ changedTouches: [{ x: 20, y }] }, 'start')
    // Only the move carries `late`, since a start cuts nothing and has no use for it.
    game.touch({ changedTouches: [{ x: 350, y, late }] }, 'move')
    game.touch({ changedTouches: [{ x: 350, y }] }, 'end')
  }
  const LOW = 520
  wait(0.3)
  cutAcross(LOW, 0)
  expect(game.state.score).toBe(0)
  // At 0.7 seconds the plaque is no longer at this height. Going back 500 ms, to 0.2 seconds,
  // finds it there.
  cutAcross(LOW, 500)
  expect(game.state.score).toBe(50)
})

it('begins with a guide, during which no second counts', () => {
  game.start(2)
  wait(10)
  // Ten seconds have passed and none was counted, for the guide waits for a stroke.
  expect(game.state).toMatchObject({ guide: 2, seconds: 0 })
  game.touch({ changedTouches: [{ x: 20, y: 300 }] }, 'start')
  game.touch({ changedTouches: [{ x: 350, y: 300 }] }, 'move')
  expect(game.state.guideSliced).toBe(true)
  wait(3)
  expect(game.state).toMatchObject({ guide: 0, level: 1 })
  expect(game.state.seconds).toBeGreaterThan(0)
})

it('offers no wrong answer that sounds like the right one', () => {
  const goose = word(2, '雁', 'yàn')
  // Three are asked for though the list holds just one that fits, so only the first place and the
  // absence of 燕 are checked.
  const others = distractorsFor(goose, [goose, word(3, '燕', 'yàn'), word(4, '山', 'shān')], 3, () => 0.5).map(({ word: text }) => text)
  expect(others[0]).toBe('山')
  expect(others).not.toContain('燕')
})

it('lets a word go after a perfect answer or two failures', () => {
  const queue = createWordQueue([MOON, word(5, '苹果', 'píng guǒ')], () => 0)
  const [first, second] = [queue.next()!, queue.next()!]
  queue.record(first, 'perfect')
  queue.record(second, 'failed')
  // Being left untouched doesn't count as a failure: the word is still asked here and goes only
  // with the second real one.
  queue.record(second, 'untouched')
  expect([queue.isDone(), queue.next()]).toEqual([false, second])
  queue.record(second, 'failed')
  expect([queue.isDone(), queue.next()]).toEqual([true, undefined])
})

// The quick points lie 18 apart from first to last, more than 1.5 * 4 = 6, so all four are taken.
// The slow ones span 1.5, and the event alone stands for them.
it.each([['quick', 6, 4], ['slow', 0.5, 1]])('takes from a %s stroke only points that can cut', (_, apart, taken) => {
  const points = [1, 2, 3, 4].map(step => ({ clientX: step * apart, clientY: 0 }))
  const event = { ...points[3], getCoalescedEvents: () => points } as unknown as PointerEvent
  expect(pointsOf(event)).toHaveLength(taken)
})

it.each([
  ['across it', [0, 100], [200, 100], true],
  ['inside it', [95, 100], [105, 102], true],
  ['past its end', [0, 160], [200, 160], false],
  ['past a corner that was cut off', [50, 79], [57, 72], false],
  ['away from it', [0, 100], [20, 100], false],
])('a stroke %s', (_, from, to, hits) => {
  // At angle 0 it reaches from x = 50 to 150 around its middle. A stroke that ends at 20 therefore
  // falls short, while one from 95 to 105 counts although it crosses no edge.
  const plaque = { x: 100, y: 100, width: 100, angle: 0 } as WordPlaque
  const point = ([x, y]: number[]) => ({ x: x!, y: y! })
  expect(!!cutPoint(plaque, ninjaMetrics(375), point(from), point(to))).toBe(hits)
})
