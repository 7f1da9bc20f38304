/*
 * Plays whole elimination games against a stubbed server, with fake timers in place of real
 * seconds. `open` builds a game, loads its words and stops at the start of the countdown, so most
 * tests first let 3000 ms pass. They then tap cards by their face through `choose` and `clear`,
 * and check the game's state, the calls to the stubs and the page that is navigated to. Router
 * mocks and dialogs are shared by the tests and are reset before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { Delivery } from '@/study/outbox/outbox'
import type { EliminationRecord } from '../answers'
import { createEliminationGame, type EliminationGameParts } from './eliminationGame'
import { buildEliminationRounds } from './rounds'

// Only the two functions that leave the page are replaced; the rest of the router module stays
// real.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

/**
 * 风 and 封 share one pinyin on purpose, for the test of characters that sound alike.
 */
const pinyin: Record<string, string> = { 风: 'fēng', 封: 'fēng', 山: 'shān', 水: 'shuǐ', 火: 'huǒ', 木: 'mù', 土: 'tǔ', 日: 'rì', 月: 'yuè', 田: 'tián' }
/**
 * Ids follow the position in the text: in 山水火 the character 山 is 10, 水 is 11 and 火 is 12. Some
 * expectations below rely on these numbers.
 */
const wordsOf = (text: string) => [...text].map((value, i) => ({ id: 10 + i, value, py: pinyin[value]!, audio: `${value}.mp3` }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  vi.mocked(goBack).mockReset()
  Object.assign(dialogs, { toast: null, queue: [] })
})

/**
 * The async variant also lets promises settle between timers, so `pass(0)` is enough to deliver
 * the answers of the stubs.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

async function open(query: Record<string, string> = { catalog_id: '7' }, text = '山水火') {
  // The holder is mutable and read at each call, so a test can change the pupil in the middle of a
  // game.
  const user = { current: { userid: 5 } }
  const api = {
    query: vi.fn(async () => ({ title: '识字', book_id: 12, catalog_id: 7, words: wordsOf(text) })),
    byIds: vi.fn(async () => wordsOf(text)),
    group: vi.fn(async () => 88),
    sections: vi.fn(async () => ({ sections: [{ id: 3 }, 5] as unknown[], group_id: 12 })),
    store: vi.fn(async (_: EliminationRecord, __?: Delivery) => ({ id: 501 }) as { id: number } | null),
    handedIn: vi.fn(async (..._: unknown[]) => ({ record_id: 9 })),
    mistake: vi.fn(async () => ({})),
  }
  const parts = {
    user: () => user.current,
    shareInfo: async () => ({}),
    music: vi.fn(), sound: vi.fn(), say: vi.fn(), stopSound: vi.fn(), vibrate: vi.fn(),
    refuseTwice: vi.fn(),
  }
  const game = createEliminationGame({ api, ...parts } as unknown as EliminationGameParts)
  game.load(query)
  void game.show()
  await pass(0)

  // A character card shows its `text`, a pinyin card its `sub`. Cards that blink or are hidden are
  // not found and give -1, which `game.choose` ignores.
  const place = (face: string) => game.cards.value.findIndex(card => face === (card.text ?? card.sub) && card.visible === 'display')
  const choose = (character: string, sub = pinyin[character]!) => {
    game.choose(place(character))
    game.choose(place(sub))
  }
  async function clear(characters = text): Promise<void> {
    for (const character of characters) {
      choose(character)
      // 300 ms is the time a pair takes to settle; without the wait the next taps would only be
      // queued.
      await pass(300)
    }
  }
  return { game, state: game.state, api, parts, user, place, choose, clear }
}

const answer = async (index: number) => {
  dialogs.queue[0]!.answer(index)
  await pass(0)
}

test('the pinyin of a word of several characters reads like pinyin', () => {
  const { rounds } = buildEliminationRounds([{ id: 1, value: '砚台', py: 'yàn,tái' }], () => 0.4)
  // Each word gives two cards, one for the character and one for the pinyin, and both carry `sub`:
  // hence the same text twice.
  expect(rounds.flat().map(({ sub }) => sub)).toEqual(['yàn tái', 'yàn tái'])
})

test('nine words make a board, and a character that comes twice stays once', () => {
  // Eleven words go in, but 风 occurs twice, so ten remain: nine pairs make 18 cards, and the tenth
  // pair makes a second board of 2.
  const words = [...wordsOf('风封山水火木土日月田'), { id: 99, value: '风', py: 'fèng' }]
  const { list, rounds } = buildEliminationRounds(words, () => 0.4)
  expect([list.length, ...rounds.map(round => round.length)]).toEqual([10, 18, 2])
  // The first entry wins: the later 风 with the reading fèng is left out.
  expect(list.find(({ value }) => value === '风')?.py).toBe('fēng')
  expect(rounds.flat().filter(({ text }) => text).map(({ text }) => text)).toHaveLength(10)
})

test('a game from the countdown to its report', async () => {
  const { game, state, api, parts, place, clear } = await open()
  game.choose(place('山'))
  // A tap during the countdown chooses nothing.
  expect([state.phase, state.text, state.count]).toEqual(['countdown', -1, 3])
  await pass(3000)
  expect([state.phase, parts.music.mock.lastCall]).toEqual(['playing', [true]])

  game.choose(place('山'))
  game.choose(place('水'))
  // A second character replaces the first instead of being paired with it; a second tap on the
  // same card then takes the choice back.
  expect(state.text).toBe(place('水'))
  game.choose(place('水'))
  expect(state.text).toBe(-1)

  await clear('山')
  // One of three pairs is cleared: 100 / 3 rounds to 33.
  expect(game.progress.value).toBe(33)
  await pass(9000)
  await clear('水火')
  expect([state.phase, parts.music.mock.lastCall]).toEqual(['finished', [false]])
  // Play lasts 300 + 9000 ms before 水 and another 300 ms before 火, so the last pair is judged at
  // 9.6 s, when nine whole seconds have been counted. The settling afterwards no longer matters.
  expect(api.store.mock.calls[0]![0]).toMatchObject({ book_id: 12, catalog_id: 7, catalog_name: '识字', duration: 9, stars: 3 })
  expect(api.store.mock.calls[0]![0]).not.toHaveProperty('word_group_id')
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgLiteracy/pages/wordXxlScore/index', params: { from: 'wordXxl', record_id: 501 } })
})

test('who guesses gets one star, however quickly', async () => {
  const { api, choose, clear } = await open()
  await pass(3000)
  // Two wrong pairs for three characters cost the stars here, although hardly a second is played.
  for (const [character, wrong] of [['山', 'shuǐ'], ['水', 'huǒ']]) {
    choose(character!, wrong)
    await pass(300)
  }
  await clear()
  expect(api.store.mock.calls[0]![0].stars).toBe(1)
})

test('of two characters that sound alike each takes either pinyin', async () => {
  const { game, api, place } = await open({ catalog_id: '7' }, '风封')
  await pass(3000)
  // Both pinyin cards read fēng, so searching by face could return either one. The card of 封 is
  // picked by its id, 11, to make sure that the pair is a mixed one.
  const [wind, foreign] = [place('风'), game.cards.value.findIndex(card => !card.text && card.id === 11)]
  game.choose(wind)
  game.choose(foreign)
  await pass(300)
  game.choose(place('封'))
  // Only the pinyin card of 风 is left on the board by now, so the second pair is mixed as well.
  game.choose(place('fēng'))
  await pass(300)
  expect(api.store.mock.calls[0]![0].word_detail.map(({ err_count }) => err_count)).toEqual([0, 0])
})

test('a wrong pair comes back, counts for its character and is noted once', async () => {
  const { state, api, parts, choose, clear, game } = await open()
  await pass(3000)
  choose('山', 'huǒ')
  expect([state.locked, parts.sound.mock.lastCall]).toEqual([true, ['miss']])
  // Both taps fall into the settling and are queued; hiding the page drops them.
  choose('水')
  await pass(100)
  game.hide()
  await pass(2000)
  // The clock is held while the page is hidden, so the pair stays locked however long that takes.
  expect(state.locked).toBe(true)
  void game.show()
  await pass(300)
  // Nothing is chosen: had the queued taps survived, 水 and its pinyin would have been judged as
  // soon as the lock went.
  expect([state.locked, state.text]).toEqual([false, -1])
  choose('山', 'huǒ')
  await pass(300)
  await clear()
  // Only the first of the two mistakes is sent to the server, with the id 10 of 山, while the
  // record counts both.
  expect(api.mistake.mock.calls).toEqual([[10]])
  expect(api.store.mock.calls[0]![0].word_detail.find(({ value }) => value === '山')?.err_count).toBe(2)
})

test('quick taps count in their order while a pair settles, but not those on the pair itself', async () => {
  const { game, state, api, choose, place } = await open()
  await pass(3000)
  for (const character of '山水火') {
    choose(character)
    // A tap on a card of the settling pair itself must not be queued.
    if (character === '山') game.choose(state.text)
  }
  // Three pairs settle one after another, 300 ms each: the taps for 火 are queued a second time
  // while 水 settles.
  await pass(900)
  expect([state.phase, api.mistake.mock.calls]).toEqual(['finished', []])

  game.restart()
  await pass(3000)
  choose('山')
  game.choose(place('水'))
  game.interceptExit()
  game.continueExit()
  await pass(300)
  // Asking about the exit empties the queue. Otherwise 水 would be chosen once the pair has
  // settled.
  expect([state.locked, state.text]).toEqual([false, -1])
})

test('a hint costs half a minute and then has to wait', async () => {
  const { game, state, parts } = await open()
  await pass(4000)
  void game.hint()
  await pass(5000)
  // Four seconds passed, three of them in the countdown. The five seconds of the open question are
  // not counted.
  expect(state.seconds).toBe(1)
  await answer(1)
  expect([state.seconds, state.tips]).toEqual([31, true])
  game.sample(game.list.value[0]!)
  expect(parts.say).toHaveBeenCalledWith(game.list.value[0]!.audio)
  await pass(2000)
  game.closeTips()
  // The clock runs on while the list is open, 31 + 2, and the pause between hints begins only when
  // the list is closed.
  expect([state.seconds, state.cooldown]).toEqual([33, 30])
  await pass(1000)
  void game.hint()
  expect([dialogs.toast?.title, dialogs.queue.length]).toEqual(['提示冷却中 (29s)', 0])
})

test('while the pupil is asked about leaving, everything stands still', async () => {
  const { game, state, choose, parts } = await open()
  await pass(3000)
  choose('山')
  game.interceptExit()
  await pass(5000)
  // Neither the seconds nor the settling of the pair moves on until `continueExit`.
  expect([state.seconds, state.locked, parts.music.mock.lastCall]).toEqual([0, true, [false]])
  game.continueExit()
  await pass(1000)
  expect([state.seconds, state.locked, parts.music.mock.lastCall]).toEqual([1, false, [true]])
  game.exit()
  expect(goBack).toHaveBeenCalledOnce()
})

test('a game that can\'t be stored yet says so, and is stored only once', async () => {
  const { game, api, clear } = await open()
  await pass(3000)
  let arrive!: (record: { id: number }) => void
  const retry = vi.fn()
  // The stub reports the record as held straight away but leaves the promise open until `arrive`
  // is called, so the game has failed for now and can still succeed.
  api.store.mockImplementationOnce((_, delivery) => new Promise((resolve) => {
    arrive = resolve
    delivery!.page!.held(retry)
  }))
  await clear()
  expect([game.delivery.failed, game.delivery.saving, game.delivery.held]).toEqual([true, false, true])
  void game.submitAgain()
  game.hide()
  void game.show()
  arrive({ id: 502 })
  await pass(0)
  // Trying again goes through the `retry` that came with the hold; a second `store` would create a
  // second record.
  expect([retry.mock.calls.length, api.store.mock.calls.length]).toEqual([1, 1])
  expect(vi.mocked(navigate).mock.calls.map(([, { params }]) => params?.record_id)).toEqual([502])
})

test('a game that is refused after it was held says why, and can be sent once more', async () => {
  const { game, api, clear } = await open()
  await pass(3000)
  let refuse = () => {}
  // Held first and refused later: the reason of the refusal is shown, and after that a new attempt
  // does call `store` again.
  api.store.mockImplementationOnce((_, delivery) => new Promise((_, reject) => {
    refuse = () => reject(new Error('练习已截止'))
    delivery!.page!.held(() => {})
  }))
  await clear()
  refuse()
  await pass(0)
  expect([game.delivery.held, dialogs.toast?.title]).toEqual([false, '练习已截止'])
  void game.submitAgain()
  await pass(0)
  expect([api.store.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([2, 1])
})

test('what arrived while the page was hidden opens its report at the next showing', async () => {
  const { game, api, clear } = await open()
  await pass(3000)
  let arrive!: (record: { id: number }) => void
  api.store.mockImplementationOnce(() => new Promise((resolve) => { arrive = resolve }))
  await clear()
  game.hide()
  arrive({ id: 503 })
  await pass(0)
  // A report must not open over whatever the pupil is looking at now; it waits for the next
  // `show`, which needs no second `store`.
  expect(navigate).not.toHaveBeenCalled()
  void game.show()
  await pass(0)
  expect([api.store.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([1, 1])
})

test.each([
  ['takes', undefined, { record_id: 501, hw_record_id: 9 }],
  ['doesn\'t take', new Error('作业已截止'), { record_id: 501 }],
])('homework is handed in once the game is stored, and its report opens also if the class %s it', async (_, refusal, params) => {
  const { game, api, clear } = await open({ homework_id: '31', memberid: '4' })
  // The task names its words in two forms, `{ id: 3 }` and a bare 5; both end up as ids.
  expect(api.query).toHaveBeenCalledWith({ word_group_id: '', word_ids: [3, 5] })
  await pass(3000)
  if (refusal) api.handedIn.mockRejectedValueOnce(refusal)
  await clear()
  expect([game.delivery.failed, api.store.mock.calls.length]).toEqual([false, 1])
  expect(api.store.mock.lastCall![1]!.handIns).toMatchObject([{ path: '/api/teach/homework/submit/yw', body: { homework_id: '31', memberid: '4' } }])
  // The class is asked with the id of the stored record, 501, so this can happen only after
  // `store` has answered. If the class refuses, the report opens without `hw_record_id`.
  expect(api.handedIn).toHaveBeenCalledExactlyOnceWith(501, expect.anything())
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgHomework/pages/wordXxlHomeworkScore/index', params })
})

test.each([
  ['a summer plan', { from: 'summer_plan_homework', plan_id: '6', student_id: '2', summer_plan_sections: '%5B3%2C5%5D' }, { path: '/api/teach/student/level/task/submit', body: { task_id: 6, student_id: 2, error_items: [] } }],
  ['the summer camp', { from: 'summer_plan_default', plan_id: '6', catalog_id: '7' }, { path: '/api/product/yw/pre/study/done', body: { plan_id: 6, score: 0 } }],
] as const)('%s hears of the game', async (_, query, told) => {
  const { api, clear } = await open(query)
  await pass(3000)
  await clear()
  expect(api.store.mock.lastCall![1]!.handIns).toEqual([{ ...told, fromRecord: { record_id: 'id' } }])
  expect(navigate).toHaveBeenCalledOnce()
  if (query.from === 'summer_plan_homework') {
    // The words of a summer plan are fetched by their ids, not through `query`, and are stored as
    // a group: the stub's 88 appears in the record as a string.
    expect([api.byIds.mock.calls, api.query.mock.calls]).toEqual([[[[3, 5]]], []])
    expect(api.store.mock.calls[0]![0]).toMatchObject({ catalog_name: '错字练习', word_group_id: '88' })
  }
})

// A task without sections falls back to its own group, 12; with no task at all the group from the
// page's query, 4, is used.
test.each([[{ homework_id: '31' }, { sections: [], group_id: 12 }, { word_group_id: '12', word_ids: [] }], [{ homework_id: '31', word_group_id: '4' }, null, { word_group_id: '4', word_ids: [] }]])(
  'the words of %j', async (query, task, asked) => {
    const { api } = await open()
    api.sections.mockResolvedValue(task as never)
    const { loadEliminationWords, parseEliminationQuery } = await import('./eliminationWords')
    await loadEliminationWords(api as never, parseEliminationQuery(query))
    // `open` has already made one query of its own, so only the last call counts.
    expect(api.query).toHaveBeenLastCalledWith(asked)
  })

test('another pupil begins anew, and a lesson without words says so', async () => {
  const { game, state, api, user, clear } = await open()
  await pass(3000)
  await clear('山')
  user.current = { userid: 6 }
  // Answers just one request with an empty lesson; the request after the next showing gets the
  // usual three words again.
  api.query.mockResolvedValueOnce({ title: '', book_id: 12, catalog_id: 7, words: [] })
  game.hide()
  game.forget()
  void game.show()
  await pass(0)
  expect([game.total.value, state.failure]).toEqual([0, '暂无可练习汉字'])
  game.hide()
  void game.show()
  await pass(0)
  expect([game.total.value, game.progress.value, state.phase]).toEqual([3, 0, 'countdown'])
  game.dispose()
  await pass(3000)
  // Disposing must also stop the repeating tick of the countdown that has just begun.
  expect(vi.getTimerCount()).toBe(0)
})
