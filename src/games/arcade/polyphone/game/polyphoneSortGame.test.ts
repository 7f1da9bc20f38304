/*
 * Plays the whole sorting game with a real runtime, belt and effects, while the server, the
 * storage and the award texts are replaced. Time is faked, so belt, cooldown and play time move
 * only when pass() moves them. Before each test the game is shown with its level list loaded; a
 * test then begins a level with play() and drops words with sort(). Dialogs are answered through
 * the shared queue.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { fallbackAwardCopy } from '../../../shared/award/awardCopywriter'
import { createGameRuntime, type GameRuntime } from '../../runtime/gameRuntime'
import type { PolyphoneLevel, PolyphoneWordItem } from '../levels/polyphoneLevels'
import { polyphoneComboTitles } from './comboEffects'
import { createPolyphoneSortGame, type PolyphoneSortGame } from './polyphoneSortGame'

const level = (index: number, chapterId: PolyphoneLevel['chapterId'] = 'two'): PolyphoneLevel =>
  ({ id: index, wordId: 100 + index, levelNo: index, index, done: false, char: '长', chapterId, readingCount: 2 })

const WORDS = ['长江', '长大', '长城']
/**
 * Only 长大 has the second reading, so a test can tell the two bins apart by it.
 */
const item = (words = WORDS): PolyphoneWordItem => ({
  entry: { id: 101, char: '长', readings: [{ pinyin: 'cháng', words: ['长江'] }, { pinyin: 'zhǎng', words: ['长大'] }] },
  pinyin: new Map(),
  words: words.map(word => ({ word, readingIndex: word === '长大' ? 1 : 0 })),
})

const api = { list: vi.fn(), word: vi.fn(), create: vi.fn() }
let stored: Map<string, unknown>
let userid: number
let runtime: GameRuntime
let game: PolyphoneSortGame

beforeEach(async () => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  dialogs.queue = []
  dialogs.toast = null
  userid = 7
  // Three offers are used up for user 7, so a level starts its belt without asking about the
  // tutorial.
  stored = new Map([['polyphone_sort_tutorial_ask_v1_7', 3]])
  api.list.mockReset().mockImplementation(() => Promise.resolve([{ id: 'two', name: '两种读音', note: '', levels: [level(1), level(2)] }, { id: 'three', name: '三种读音', note: '', levels: [level(3, 'three')] }]))
  api.word.mockReset().mockResolvedValue(item())
  api.create.mockReset().mockResolvedValue({ id: 900, duration: 12, stars: 2 })
  runtime = createGameRuntime('polyphoneSort', { channels: ['effects'] })
  game = createPolyphoneSortGame(runtime, {
    user: () => ({ userid }), api, copywriter: { award: () => Promise.resolve(fallbackAwardCopy) },
    storage: { getRaw: <T>(key: string) => (stored.get(key) ?? null) as T, setRaw: (key, value) => void stored.set(key, value) },
  })
  await game.show()
})
afterEach(() => {
  game.dispose()
  vi.useRealTimers()
})

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
/**
 * Levels are counted from 1 here, as in their own index.
 */
const play = (index = 1, start = {}) => game.startLevel(game.map.levels.value[index - 1]!, start)

/** Waits for the next word and drops it. */
async function sort(isRight = true): Promise<void> {
  // The next word is on the belt by then; three words therefore take 1.2 seconds.
  await pass(400)
  const card = game.belt.state.card!
  // Stands for what the drag layer leaves on a card that is being carried.
  card.drag = { x: 10, y: 200 }
  // With two bins, 1 - readingIndex is the wrong one.
  game.sortInto(isRight ? card.readingIndex : 1 - card.readingIndex, card)
}

it('lets a word be read at once and cross the belt in 20 seconds; untouched it comes back behind the others and ends the combo', async () => {
  await play()
  await sort()
  await pass(400)
  const { state } = game.belt
  expect([state.card?.word, state.combo, state.score]).toEqual(['长大', 1, 10])
  await pass(500)
  expect(state.card!.x + state.card!.cardW).toBeLessThanOrEqual(state.beltWidth)
  await pass(19_300)
  expect(state.card?.word).toBe('长大')
  await pass(400)
  // Nobody touched 长大, which costs the combo but no points.
  expect([state.card?.word, state.combo, state.score]).toEqual(['长城', 0, 10])
  await sort()
  await pass(400)
  expect(state.card?.word).toBe('长大')
})

it('keeps a word halfway when the belt grows', async () => {
  await play()
  // The card's middle is at 112 + 96 / 2 = 160; on a belt of 400 it has to be at 200, so x becomes
  // 200 - 48 = 152.
  Object.assign(game.belt.state.card!, { x: 112, cardW: 96 })
  game.belt.resize(400)
  expect(game.belt.state.card!.x).toBeCloseTo(152)
})

it('takes points for a word once, and time for every error; meanwhile the word stays where it was dropped', async () => {
  await play()
  await sort()
  await sort(false)
  const { state } = game.belt
  // 10 points for the first word, less 5 for the error.
  expect(state).toMatchObject({ score: 5, errorCount: 1, combo: 0, wrongList: [{ word: '长大', rightPinyin: 'zhǎng', wrongPinyin: 'cháng' }] })
  expect(state.tip?.body).toBe('「长大」里的「长」\n正确读音是：zhǎng\n\n你放进了：cháng\n记住：看词语，再定读音！')
  expect([runtime.paused.value, state.card]).toMatchObject([true, { dropPinned: true, drag: { x: 10, y: 200 } }])
  const { x } = state.card!
  // A minute behind the tip must neither move the word nor count as play time.
  await pass(60_000)
  game.belt.closeTip()
  expect(state.card).toMatchObject({ x, drag: null, dropPinned: false })

  await sort(false)
  game.belt.closeTip()
  // The same word wrong again adds an error, but takes no more points and no second place in the
  // list.
  expect(state).toMatchObject({ score: 5, errorCount: 2, wrongList: [{}] })
  // Three waits of 400 ms make 1 whole second, and the two errors add 10 each.
  expect(state.playTimeSec).toBe(21)
})

it('rings higher with every right word in a row', async () => {
  const heard = vi.spyOn(runtime, 'play')
  await play()
  for (const isRight of [true, true, false]) await sort(isRight)
  // The rate is the third argument of play; where it is left out, it counts as 1.
  const [first, second, wrong] = heard.mock.calls.map(([, , rate = 1]) => rate)
  expect([first, wrong]).toEqual([1, 1])
  expect(second).toBeGreaterThan(1)
})

it('saves a passed level, opens the next one and gives the diploma', async () => {
  await play()
  // Three more words make a combo of 5, enough for a cheer, so the check below shows that the end
  // of the level cleared it.
  game.belt.state.combo = 2
  for (const _ of WORDS) await sort()
  // No time passes, but the promises of saving and of the award text get their turn.
  await pass(0)
  // A cheer for the last word would cover the stars.
  expect(game.effects).toMatchObject({ float: 0, cheer: null, particles: [], shaking: false })
  expect(api.create.mock.lastCall![0]).toEqual({ game_type: 'polyphonic_match', book_id: 0, article_id: 0, entity_id: 1, duration: 1, list: [{ id: 101, error_count: 0 }] })
  expect(game.state).toMatchObject({ gameStatus: 'end', stars: 2, awardVisible: true, award: { star: 2 } })
  // The duration in the server's answer replaces the 1 second that was measured.
  expect(game.belt.state.playTimeSec).toBe(12)
  expect(runtime.paused.value).toBe(true)
  game.closeAward()
  await play(2, { keepCombo: true })
  // The combo of 5 goes along into the next level; the points don't.
  expect([game.state.gameStatus, game.belt.state.combo, game.belt.state.score]).toEqual(['playing', 5, 0])
})

it('keeps a level that couldn\'t be sent, and shows on the map when it has arrived', async () => {
  let arrive = (_: unknown) => {}
  // The report is held back at once, and its promise stays open until the test calls arrive.
  api.create.mockImplementation((_, { page }) => {
    page.held(() => {})
    return new Promise((resolve) => { arrive = resolve })
  })
  await play()
  for (const _ of WORDS) await sort()
  await pass(0)
  expect(game.saving).toMatchObject({ failed: true, stored: null })
  // Leaving for the map forgets the report, so its late answer may not open a diploma there.
  game.openLevelMap()
  arrive({ id: 900, duration: 12, stars: 3 })
  await pass(0)
  expect(game.state).toMatchObject({ gameStatus: 'map', awardVisible: false })
  // Counted after the map has asked for its own list, so that the one more call belongs to
  // levelsStored.
  const { length } = api.list.mock.calls
  game.levelsStored()
  expect(api.list).toHaveBeenCalledTimes(length + 1)
})

it('offers the tutorial three times at most, once a visit, and plays it with a character of its own', async () => {
  // Two offers were made before, so this is the third and last.
  stored.set('polyphone_sort_tutorial_ask_v1_7', 2)
  await play()
  expect(game.state.showTutorialAsk).toBe(true)
  game.onTutorialAskEnter()
  const { state } = game.belt
  // The tutorial covers the game and pauses it, yet its word can be dragged.
  expect([state.char, game.belt.syllables('音乐'), runtime.paused.value, game.canDrag()]).toEqual(['乐', ['yīn', 'yuè'], true, true])
  // The wrong bin changes nothing in the tutorial; the right one below begins the real level from
  // its first word.
  game.sortInto(0, state.card!)
  expect(game.state.tutorialActive).toBe(true)
  game.sortInto(1, state.card!)
  expect([game.state.tutorialActive, state.char, state.card?.word, state.playTimeSec]).toEqual([false, '长', '长江', 0])
  expect(stored.get('polyphone_sort_tutorial_ask_v1_7')).toBe(3)
})

it('shows the answer at its price, and not again for half a minute, paused or not', async () => {
  await play()
  // Not awaited, since hint waits for the answer given below.
  void game.belt.hint()
  expect(runtime.paused.value).toBe(true)
  // Answers go by the place of the button: 1 confirms, 0 cancels.
  dialogs.queue[0]!.answer(1)
  await pass(0)
  expect(game.belt.state).toMatchObject({ tip: { kind: 'hint' }, hintCooldownLeft: 30, errorCount: 1, wrongList: [{ wrongPinyin: '提示' }] })
  await pass(18_000)
  game.belt.closeTip()
  await game.belt.hint()
  // The 18 seconds behind the tip count too: 30 - 18 = 12.
  expect(dialogs.toast?.title).toBe('提示还要等 12 秒')
})

it('stands still behind the card for sideways phones, also when that came while the level was loading', async () => {
  // Not awaited, so that the phone is turned while the words are still on their way.
  const loading = play()
  game.setViewportBlocked(true)
  await loading
  await pass(3000)
  expect([game.state.gameStatus, runtime.paused.value, game.belt.state.playTimeSec]).toEqual(['playing', true, 0])
  game.setViewportBlocked(false)
  await pass(1100)
  expect(game.belt.state.playTimeSec).toBe(1)
})

it('forgets a level that was loading when the page was left', async () => {
  void play()
  // The page is left before the words arrive, so their answer must not begin a level.
  game.hide()
  await pass(0)
  await game.show()
  expect(game.state).toMatchObject({ gameStatus: 'ready', levelLoading: false, dataStatus: 'ready' })
})

it('asks before a level is left, and forgets the question with the page', async () => {
  await play()
  game.goBackDashboard()
  expect(dialogs.queue[0]).toMatchObject({ title: '退出本关', buttons: ['退出', '继续练习'] })
  game.hide()
  await game.show()
  // The question is gone and the pause with it, but the level is still there to go on with.
  expect([dialogs.queue.length, runtime.paused.value, game.state.gameStatus]).toEqual([0, false, 'playing'])
  game.goBackDashboard()
  dialogs.queue[0]!.answer(0)
  await pass(0)
  expect(game.state.gameStatus).toBe('map')
})

// The step is the combo rounded down to a multiple of 5 and at most 50: 7 gives 5 and the first
// title, 60 gives 50 and the tenth.
it.each([[7, 5, 0], [10, 10, 1], [60, 50, 9]])('cheers %i in a row on level %i', async (combo, step, title) => {
  await play()
  game.belt.state.combo = combo - 1
  await sort()
  expect(game.effects.cheer).toEqual({ text: `x${combo} ${polyphoneComboTitles[title]}！`, level: step })
  // Switching the effects off takes away a cheer that is already showing.
  runtime.settings.effects = false
  expect(game.effects.cheer).toBeNull()
})
