/*
 * Plays whole levels against the real game, runtime and level saving, with the server, the view
 * and the way to other pages replaced by mocks. `open` builds a game and brings it to the point
 * where strokes can be tapped; `tap`, `submit` and `finish` then act as the pupil on fake timers.
 * Strokes are named by their index in the character, while the answers list stroke codes, which
 * here are one higher. Each test leaves its traces in storage, the level cache and the dialogs,
 * which are cleared after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { goBack, navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import { createLevelSaving } from '../../flow/levelSaving'
import { createGameRuntime, type GameRuntime } from '../../runtime/gameRuntime'
import type { ChaiziWordItem } from '../answers'
import { chaiziLevelCache, LAST_LEVEL, TUTORIAL_DONE } from '../progress'
import { type ChaiziGame, createChaiziGame } from './chaiziGame'

// Only these two are replaced; the rest of the router stays real. What they were called with tells
// where the game wanted to go.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

/**
 * Each further argument is one way to build the character. The pinyin is the character itself,
 * which is why a preview reads “人 人”.
 */
const answer = (char: string, ...code_groups: number[][]) => ({ char, pinyin: char, code_groups })
/**
 * Index 0, 1 and 2 have the codes 1, 2 and 3. Tapping the strokes 2 and 1 gives the codes 3 and 2,
 * which build “人”.
 */
const DA: ChaiziWordItem = {
  id: 5,
  word: '大',
  strokes: ['横', '撇', '捺'].map((name, i) => ({ code: i + 1, name })),
  answers: [answer('一', [1]), answer('人', [2, 3]), answer('大', [1, 2, 3])],
}
/**
 * The same strokes, but each single one builds “一” here, as it has three code groups.
 */
const SAN: ChaiziWordItem = { ...DA, word: '三', answers: [answer('一', [1], [2], [3]), answer('二', [1, 2]), answer('三', [1, 2, 3])] }

const LEVEL = { level: '4', level_id: '14', word_id: '5' }
const create = vi.fn()
const findWord = vi.fn()
const copywriter = { shouldShow: vi.fn(() => false), award: vi.fn(), mark: vi.fn() }
let user: { userid: number }
let runtime: GameRuntime
let game: ChaiziGame

beforeEach(() => {
  vi.useFakeTimers()
  user = { userid: 7 }
  create.mockReset().mockResolvedValue({ id: 900 })
  copywriter.shouldShow.mockReturnValue(false)
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  vi.mocked(goBack).mockReset()
})
// The game goes first: disposing of an ordinary level writes `LAST_LEVEL`, which would otherwise
// outlast the clean-up.
afterEach(() => {
  game.dispose()
  dialogs.queue.length = 0
  for (const key of [TUTORIAL_DONE, LAST_LEVEL]) storage.remove(key)
  chaiziLevelCache.clear('7')
  vi.useRealTimers()
})

/**
 * The view writes and the character flies in no time. Without the `ready` at the end the game
 * would ignore taps on strokes.
 */
async function open(query: Record<string, string> = LEVEL, word = DA) {
  runtime = createGameRuntime('chaizi', { channels: [] })
  findWord.mockResolvedValue(word)
  game = createChaiziGame(runtime, {
    view: { animate: async () => {} },
    collect: async () => {},
    user: () => user,
    api: { word: findWord, list: async () => ({ list: [{ levels: [{ id: 14, word: { id: 5 } }, { id: 15, word: { id: 6 } }] }] }) },
    saving: createLevelSaving({ create }),
    copywriter,
  })
  game.load(query)
  await game.show()
  game.hear({ type: 'ready', revision: 1, id: 1, points: [], width: 1, height: 1 })
}

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
async function tap(...strokes: number[]) {
  for (const stroke of strokes) {
    game.toggle(stroke)
    await pass(150)
  }
}
/**
 * Half a second is longer than a found character is looked at in its slot, so the level has gone
 * on when this returns. Without strokes it submits what is already selected.
 */
async function submit(...strokes: number[]) {
  await tap(...strokes)
  game.check()
  await pass(500)
}
/**
 * The codes 1, then 3 and 2, then all three: “一”, “人” and “大” fill the level.
 */
async function finish() {
  for (const strokes of [[0], [2, 1], [0, 1, 2]]) await submit(...strokes)
}
const found = () => game.state.slots.filter(slot => slot.found).map(({ char }) => char).join('')

it('finds a character by its strokes in any order, and fills the slots from the left', async () => {
  await open()
  await tap(2)
  expect(game.state).toMatchObject({ preview: '捺 · 暂无匹配', matched: false })
  await tap(1)
  expect(game.state).toMatchObject({ preview: '当前组合：人 人', matched: true })
  await submit()
  expect([found(), game.state.slots[0]!.char, game.state.selected]).toEqual(['人', '人', []])
})

it.each([[0, 3], [2, 2], [3, 1]])('after %i mistakes the report has %i stars', async (mistakes, stars) => {
  await open()
  // The strokes 0 and 1 build nothing and stay selected after the refusal, so only the first round
  // taps them; later rounds submit them again. Tapping them anew would let them go.
  for (let i = 0; i < mistakes; i++) await submit(...i ? [] : [0, 1])
  game.reset()
  await finish()
  expect(create.mock.lastCall![0]).toMatchObject({ game_type: 'chaizi', entity_id: 14, stars, list: [{ id: 5, error_count: mistakes }] })
  expect(game.state.clear).toBe(true)
})

// The second hint is free, as nothing was submitted in between. Finding “一” and the wrong stroke 1
// each end that, so the third request that would cost something meets an empty stock.
it('hints at the easiest character, and charges once until the next submission', async () => {
  await open()
  game.hint()
  game.hint()
  expect(game.state).toMatchObject({ hints: [0], hintRemaining: 1, preview: '提示：试试组成「一」' })
  await submit(0)
  game.hint()
  expect(game.state).toMatchObject({ hints: [1, 2], hintRemaining: 0 })
  await submit(1)
  game.hint()
  expect(game.state.toast).toBe('本关提示已用完')
})

it('hints at both strokes where a character needs one code twice', async () => {
  await open(LEVEL, { ...DA, strokes: [1, 1, 2].map(code => ({ code })), answers: [answer('二', [1, 1])] })
  game.hint()
  expect(game.state.hints).toEqual([0, 1])
  await submit(1, 0)
  expect(found()).toBe('二')
})

it('doesn\'t go on to the next level before this one is stored, and stores it once', async () => {
  await open()
  const retry = vi.fn()
  let arrive = (_: object) => {}
  // The request tells the page that it is held and hands over a way to retry, then stays open
  // until `arrive` is called. So the save has failed for the pupil without being over.
  create.mockImplementation((_, { page }) => {
    page.held(retry)
    return new Promise((resolve) => { arrive = resolve })
  })
  await finish()
  expect([game.state.toast, game.state.clear]).toEqual(['进度保存失败，请重试', true])
  expect(game.saving).toMatchObject({ failed: true, held: true })
  const moving = game.next()
  await pass(0)
  expect([retry.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([1, 0])
  arrive({ id: 900 })
  await moving
  expect(create).toHaveBeenCalledOnce()
  // Level 2 comes from the place in the list, where 15 follows 14; the 4 of the opened level plays
  // no part in it.
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgGame/pages/chaiziGame/index', params: { level: 2, level_id: 15, word_id: 6 } })
})

it('says that a refused level isn\'t stored, and sends it again', async () => {
  await open()
  // Only the first request is refused. Nothing is held then, so going on has to create the record
  // a second time.
  create.mockRejectedValueOnce(new ApiError('x', 400))
  await finish()
  expect(game.saving).toMatchObject({ failed: true, held: false })
  await game.next()
  expect([create.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([2, 1])
})

it('leads a newcomer through nine steps, out of which there is no way before the end', async () => {
  await open({ word_id: '5', tutorial: '1' }, SAN)
  await game.back()
  expect(game.state.toast).toBe('请先完成新手教程')
  await tap(1)
  expect([game.state.toast, game.state.selected]).toEqual(['请点指引中的笔画', []])
  // One, two and three strokes with a submission after each make the nine steps. The stray tap
  // before them counts neither as a step nor as a mistake.
  for (const strokes of [[0], [0, 1], [0, 1, 2]]) await submit(...strokes)
  expect([found(), game.state.errors, storage.getRaw(TUTORIAL_DONE), dialogs.queue[0]?.title]).toEqual(['一二三', 0, '1', '教程完成'])
  dialogs.queue[0]!.answer(0)
  await pass(0)
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgGame/pages/chaiziLanding/index', params: { show_map: 1 } })
  expect(create).not.toHaveBeenCalled()
})

it('lets a newcomer leave a tutorial that can\'t be played', async () => {
  await open({ word_id: '5', tutorial: '1' }, SAN)
  game.hear({ type: 'failure' })
  await game.back()
  expect(navigate).toHaveBeenCalled()
})

it('stores nothing of a friend\'s level: the diploma comes first, then the way to the map', async () => {
  await open({ ...LEVEL, help: '1' })
  // Set after the level was opened and before it ends, which is when the game asks. The name of
  // the award comes back with the exercise renamed.
  copywriter.shouldShow.mockReturnValue(true)
  copywriter.award.mockResolvedValue({ awardName: '拆字练习大王', popupText: '', shareText: '我拆了', sealText: '', beatCount: 3 })
  await finish()
  expect(game.state.award).toMatchObject({ star: 3, awardName: '拆字挑战大王' })
  expect([game.state.awardVisible, dialogs.queue.length]).toEqual([true, 0])
  game.closeAward()
  expect(dialogs.queue[0]?.title).toBe('帮助成功')
  game.dispose()
  expect([create.mock.calls.length, storage.getRaw(LAST_LEVEL)]).toEqual([0, null])
})

it('takes every tap of a quick child: strokes that are still being written, and the next character while one flies to its slot', async () => {
  await open()
  // No time passes between the taps, and nothing is awaited: a character must count as found
  // within `check` itself.
  for (const strokes of [[0], [1, 2]]) {
    strokes.forEach(game.toggle)
    game.check()
  }
  expect(found()).toBe('一人')
})

it('asks for the level again when its pupil has signed in meanwhile', async () => {
  let refuse = (_: Error) => {}
  findWord.mockReturnValueOnce(new Promise((_, reject) => { refuse = reject }))
  void open()
  // Hiding drops the request that is still open. Its late refusal must leave no failure behind,
  // and the second `show` gets the word from a new request.
  game.hide()
  refuse(new ApiError('x', 601))
  await pass(0)
  await game.show()
  expect(game.word.value?.char).toBe('大')
})

it('counts no time while the game is paused, and clears an earlier failure once the character stands there', async () => {
  await open()
  await pass(5000)
  runtime.hide()
  game.hear({ type: 'loading' })
  // The minute in which the game is hidden must not show in the time at the end, which stays at
  // the five seconds before it.
  await pass(60_000)
  runtime.show()
  game.hear({ type: 'failure' })
  expect(game.state).toMatchObject({ ready: false, preview: '字形加载失败，请返回重试' })
  game.hear({ type: 'ready', revision: 2, id: 1, points: [], width: 1, height: 1 })
  expect(game.state).toMatchObject({ ready: true, error: '', preview: '点选笔画组合汉字' })
  expect(game.elapsed.value).toBe('00:05')
})

it('asks friends for help with the level, or dares them', async () => {
  await open()
  // The button's data choose the card: help, a dare, or without a scene the way to the game hall.
  const share = (dataset: Record<string, string>) => {
    const target = document.createElement('button')
    Object.assign(target.dataset, dataset)
    return game.share({ from: 'button', target })
  }
  await submit(0)
  expect(share({ shareScene: 'help' })).toMatchObject({
    title: '差一点就过关！大字我拆了1个字，你帮我看看吧！',
    path: '/pkgGame/pages/chaiziGame/index',
    params: { share_scene: 'help', level: 4, level_id: 14, word_id: 5, next_level_id: 15, help: 1 },
  })
  await finish()
  expect(share({ shareScene: 'showoff' }).title).toMatch(/^大字全拆了！3个汉字，\d+秒搞定，你能更快吗？$/)
  expect(share({}).path).toBe('/pkgLiteracy/pages/gameHall/index')
})
