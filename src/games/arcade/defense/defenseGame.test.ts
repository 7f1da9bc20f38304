/*
 * Plays the game through its public methods with fake timers, a stubbed word source and a storage
 * kept in a map. `begin` brings a game to the point where the battle runs, and the small helpers
 * below tap keys by letter and read back what the pupil would see. Time passes through `wait`
 * alone, so a test can tell what moves during a pause and what doesn't. The reports are read from
 * the calls of `source.create`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createGameRuntime, type GameRuntime } from '../runtime/gameRuntime'
import type { GameWord } from '../words/gameWords'
import { type DefenseBattlefield, battlefieldOf } from './battlefield'
import { createDefenseGame, type DefenseGame } from './defenseGame'

const word = (id: number, text: string, pinyin: string): GameWord => ({ id, word: text, pinyin, phonetic: '' })
const GUANG = word(1, '光', 'guāng')

let runtime: GameRuntime
let game: DefenseGame
let battlefield: DefenseBattlefield
const source = { words: vi.fn(), create: vi.fn() }
const stored = new Map<string, unknown>()
/**
 * A missing key gives null, which the game takes as a guide not shown yet.
 */
const storage = { getRaw: (key: string) => stored.get(key) as never ?? null, setRaw: (key: string, value: unknown) => void stored.set(key, value) }

// The guide counts as shown, or it would hold every battle at step 0. `create` returns a promise
// that stays open, so tests look at what was sent and not at what follows.
beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  stored.clear()
  stored.set('word_defense_guide_shown', true)
  source.create.mockReset().mockReturnValue(new Promise(() => {}))
  runtime = createGameRuntime('wordTowerDefense', { channels: [] })
  game = createDefenseGame(runtime, { user: () => ({ userid: 7 }) as never, source, storage })
  battlefield = battlefieldOf(runtime)
  // Has to come before `start` and before `packet` is read, as both use the attached battlefield.
  game.attach(battlefield)
  game.load({ catalog_id: '600101', article_id: '500101', book_id: '12' })
})
afterEach(() => {
  game.dispose()
  vi.useRealTimers()
})

/**
 * The order is needed: `start` does nothing without loaded words, and it makes the view not ready
 * again, so the `drawn` message has to follow it.
 */
async function begin(...words: GameWord[]): Promise<void> {
  source.words.mockResolvedValue({ title: '静夜思', words })
  await game.show()
  game.start()
  game.receive({ type: 'drawn' })
}

const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)
/**
 * A letter without a free key becomes id -1. The question id can be given to play a tap that comes
 * too late.
 */
const tap = (letter: string, questionId = game.view.questionId) =>
  game.select(game.view.keyboard.find(key => key.letter === letter && !key.used)?.id ?? -1, questionId)
const spell = (letters: string) => Array.from(letters).forEach(letter => tap(letter))
const answer = () => game.view.slots.map(({ text }) => text).join('')
const wrongKeys = () => game.view.keyboard.filter(({ wrong }) => wrong).length

it.each([
  [GUANG, 'guang'],
  [word(2, '举', 'jǔ'), 'ju'],
  [word(3, '绿', 'lǜ'), 'lv'],
])('lets $word be spelled letter by letter, which builds a tower', async (asked, letters) => {
  await begin(asked)
  spell(letters)
  expect(answer()).toBe(letters)
  expect(game.engine.value?.towers).toHaveLength(1)
  expect(game.canAnswer.value).toBe(false)
  // The next question comes half a second after a right one, so a second is enough to see it, with
  // empty slots.
  wait(1)
  expect([game.view.questionId, answer()]).toEqual([2, ''])
})

it('frees a letter that was wrong too early, and ends the question with the third mistake', async () => {
  await begin(GUANG)
  tap('u')
  expect(wrongKeys()).toBe(1)
  tap('g')
  expect(wrongKeys()).toBe(0)
  // The key is used again here, now in its right place. With the two letters below, where `a` was
  // due, the mistakes are three: u, n and g.
  tap('u')
  expect(answer()).toBe('gu')
  tap('n')
  tap('g')
  // All five letters are shown although just two were typed, because a missed question reveals its
  // answer.
  expect([answer(), game.canAnswer.value, game.view.feedback]).toEqual(['guang', false, '光 读作 guāng'])
  expect(game.engine.value?.towers).toHaveLength(0)
})

it('takes no letter for a question that is over', async () => {
  await begin(GUANG)
  spell('guang')
  wait(1)
  // Both questions ask for the same word, so `g` would be right for the second one too; the old id
  // 1 is what keeps it out.
  tap('g', 1)
  expect(answer()).toBe('')
})

it('stands still while it is hidden or can not be seen, and goes on with the same battle', async () => {
  await begin(GUANG)
  spell('guang')
  wait(20)
  const battle = game.engine.value!
  // Taken as numbers, since the battle object itself goes on changing.
  const { step, lives } = battle
  // Three ways to stop: the page hidden, the view gone, and the question about a hint. Each lasts
  // a minute, in which monsters would have walked far.
  const pauses: [() => void, () => void][] = [
    [() => { battlefield.suspend(); game.hide() }, () => { battlefield.recover(); void game.show() }],
    [battlefield.suspend, battlefield.recover],
    [game.hint, game.cancelHint],
  ]
  for (const [pause, goOn] of pauses) {
    pause()
    wait(60)
    goOn()
    // Recovering leaves the view not ready until it has drawn again.
    game.receive({ type: 'drawn' })
  }
  expect(game.engine.value).toBe(battle)
  expect([battle.step, battle.lives, battle.towers.length]).toEqual([step, lives, 1])
  wait(1)
  expect(battle.step).toBeGreaterThan(step)
})

it('shows the next battle after one that was dropped out of view', async () => {
  await begin(GUANG)
  // `forget` leaves the battlefield suspended; starting the next battle has to clear that.
  battlefield.suspend()
  game.forget()
  await begin(GUANG)
  expect([game.packet.value.visible, game.state.sceneReady]).toEqual([true, true])
})

it('holds everything while the guide points at the letters, once on a device', async () => {
  stored.clear()
  await begin(GUANG)
  wait(30)
  expect(game.engine.value?.step).toBe(0)
  for (const letter of 'guang') {
    // The id is used as an index here, so a key's id has to be its place on the keyboard.
    expect(game.view.keyboard[game.view.guideKeyId]?.letter).toBe(letter)
    game.select(game.view.guideKeyId, 1)
  }
  expect(game.guideVisible.value).toBe(false)
  // Spelling the word has stored the mark, so a second battle begins without the guide.
  game.start()
  expect(game.state.guide).toBe(false)
})

it('reports how often each word was asked and missed; a question counts one error at most, whatever went wrong', async () => {
  await begin(GUANG)
  game.hint()
  game.confirmHint()
  expect(game.state.hintWord).toEqual(GUANG)
  game.finishHint()
  expect([game.canHint.value, game.view.cooldown]).toEqual([false, 25])
  // All three are wrong, as the word begins with `g`. The question now has a hint and three
  // mistakes, yet counts as one error.
  for (const letter of 'uan') tap(letter)
  wait(200)
  expect(game.state.phase).toBe('lost')
  const [report] = source.create.mock.lastCall!
  expect(report).toMatchObject({ game_type: 'defense', book_id: '12', article_id: '500101', stars: 1 })
  const [{ id, error_count, total_count }] = report.list
  expect(id).toBe(1)
  // Nobody answers the later questions, so each of them runs out of time and is an error too.
  expect(error_count).toBe(total_count)
  expect(total_count).toBeGreaterThan(2)
})

it('has every short sound at hand before it is heard, also that of the end', async () => {
  const [fetched, heard] = [vi.spyOn(runtime, 'prepare'), vi.spyOn(runtime, 'play')]
  await begin(GUANG)
  spell('guang')
  wait(200)
  expect(game.state.phase).toBe('lost')
  // Compares all sounds that were played with all that were prepared, so a new sound in the game
  // has to be prepared as well.
  expect(fetched.mock.calls.flat()).toEqual(expect.arrayContaining(heard.mock.calls.map(([sound]) => sound)))
})

it('counts a hint as an error also when the battle ends before its question', async () => {
  await begin(GUANG)
  game.hint()
  game.confirmHint()
  game.finishHint()
  // Set from outside, so that the next step finds the battle lost while the hinted question is
  // still open.
  game.engine.value!.lives = 0
  wait(1)
  expect(source.create.mock.lastCall![0].list).toEqual([{ id: 1, error_count: 1, total_count: 1 }])
})

it('takes a lesson without anything to spell for a failed load, and can try again', async () => {
  // Just the first call gets the empty lesson. As nothing counts as loaded after it, the `show`
  // inside `begin` asks again.
  source.words.mockResolvedValueOnce({ title: '', words: [] })
  await game.show()
  expect(game.state).toMatchObject({ loaded: false, loading: false, failure: '加载失败，请重试' })
  await begin(GUANG)
  expect(game.state).toMatchObject({ phase: 'playing', failure: '' })
})
