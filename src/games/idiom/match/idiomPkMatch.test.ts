/*
 * Plays contests on fake timers, with the server, sounds and chance replaced, and compares the
 * state after exact stretches of time. open creates a match, loads and shows it; pass then moves
 * the clock through search, countdown and questions. The later tests hide the page, leave or
 * change the pupil in between, and the last two check the replay of a rival and the refusal of bad
 * match data directly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { Delivery } from '@/study/outbox/outbox'
import { IdiomPkClient } from '../idiomPkClient'
import type { IdiomPkMatchData, IdiomPkRecord } from '../answers'
import { rehearseRival } from './contestRecord'
import { createIdiomPkMatch } from './idiomPkMatch'

// The router's other exports stay real; only the two calls that would change the page are
// replaced.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  vi.mocked(goBack).mockReset()
  // The dialogs are one object for all tests, so a toast or question left over would show up in
  // the next.
  Object.assign(dialogs, { toast: null, queue: [] })
})

/**
 * The async form also lets promises settle, so pass(0) is enough to deliver an answer from the
 * server.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/** Questions whose first option, the 0, is right, and how the rival answered them. */
const matchOf = (rb_record: IdiomPkMatchData['share_record']['rb_record'] = [], questions = 3): IdiomPkMatchData => ({
  questions: Array.from({ length: questions }, (_, id) => ({
    id, idiom: `成语${id}`, question: '？', type: 1, options: [0, 1, 2].map(option => ({ option, word: '字', is_correct: Number(option === 0) })),
  })),
  share_record: { id: 77, score: 66, duration: 9000, rb_record },
  share_nickname: '',
})

/**
 * With a duration of 0 the rival has answered as soon as the question appears.
 */
const quick = { is_correct: 1, duration: 0 }
/**
 * The shortest search, since random gives 0 in these tests and adds nothing to it.
 */
const SEARCH = 3000
/**
 * The search, one second of 'ready' and three of countdown: 7000 in all.
 */
const UNTIL_PLAYING = SEARCH + 1000 + 3000

/**
 * A function in place of the data lets a test decide when, and whether, the search succeeds.
 */
async function open(data: IdiomPkMatchData | (() => Promise<IdiomPkMatchData>) = matchOf([quick, quick, { is_correct: 0, duration: 2000 }]), query = {}) {
  const user = { current: { userid: 5 } }
  const api = { match: vi.fn(async (_: number) => typeof data === 'function' ? data() : data), create: vi.fn(async (_: IdiomPkRecord, __?: Delivery) => 501) }
  const parts = { music: vi.fn(), sound: vi.fn(), stopSound: vi.fn() }
  const match = createIdiomPkMatch({ api, user: () => user.current, ...parts, random: () => 0 })
  match.load({ grade_id: '3', ...query })
  // Not awaited, because show waits for the search, which some tests leave open.
  void match.show()
  await pass(0)
  return { match, state: match.state, api, parts, user }
}

test('the rival\'s answers show only after the pupil\'s, and the contest is handed in as it was played', async () => {
  const { match, state, api, parts } = await open(undefined, { vacation_plan: 'idiom-pk:12' })
  // Too early: nothing can be chosen during the search, and the scores below would differ if it
  // counted.
  match.choose(0)
  await pass(SEARCH)
  expect(state.phase).toBe('ready')
  // One second of 'ready' and three of countdown, with a tick at 3, 2 and 1. The rival has already
  // chosen 0, but the score stays 0 until the pupil answers.
  await pass(4000)
  expect([state.phase, parts.sound.mock.calls.length, state.rival, state.scoreRival, match.question.value?.id]).toEqual(['playing', 3, 0, 0, 0])

  await pass(600)
  // Options are compared as text, so '0' finds 0 and the state holds the option's own 0. The
  // second choice comes too late.
  match.choose('0')
  match.choose(1)
  expect([state.self, state.scoreSelf, state.addSelf, state.scoreRival, state.done]).toEqual([0, 33, 33, 33, true])
  await pass(1000)
  expect([state.index, state.self, state.addSelf, state.progress]).toEqual([1, undefined, 0, 0])
  match.choose(0)
  await pass(1000)
  // Two of three are 66.67 per cent, shown as 66.
  expect(state.scoreSelf).toBe(66)
  // The time runs out without a choice, hence -1. The rival's wrong answer came after 2000 and is
  // the first wrong option, 1.
  await pass(15_000)
  expect([state.self, state.rival, state.done, state.scoreSelf, state.progress]).toEqual([-1, 1, true, 66, 100])
  await pass(1000)

  const record = api.create.mock.calls[0]![0]
  // The duration is 600 + 0 + 15,000.
  expect(record).toMatchObject({ grade_id: 3, total: 3, score: 66, duration: 15_600, share_nickname: '用户', share_record_id: 77, share_score: 66, share_duration: 9000 })
  expect(record.pk_detail.map(({ is_correct, select_option, duration, share_is_correct, share_select_option }) => [is_correct, select_option, duration, share_is_correct, share_select_option]))
    .toEqual([[1, 0, 600, 1, 0], [1, 0, 0, 1, 0], [0, -1, 15_000, 0, 1]])
  expect(api.create.mock.calls[0]![1]!.errand).toEqual({ task: 'idiom-pk:12' })
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgLiteracy/pages/wordIdiomPkScore/index', params: { record_id: 501 } })
})

test('a slow rival is waited for with a full ring', async () => {
  const { match, state } = await open(matchOf([{ is_correct: 1, duration: 20_000 }]))
  await pass(UNTIL_PLAYING)
  match.choose(0)
  // The pupil's time would be up at 15,000, so the ring stops at 100 while the rival still has 200
  // to go.
  await pass(19_800)
  expect([state.done, state.progress]).toEqual([false, 100])
  // 200 until the rival answers, then 1000 in which both answers are shown.
  await pass(1200)
  expect(state.index).toBe(1)
})

test('every phase stands still while the page is hidden, and goes on', async () => {
  const { match, state } = await open()
  const look = () => JSON.stringify([state.phase, state.count, state.index, state.progress, state.done])
  // The stops fall in the search, in 'ready', in the countdown and twice in the first question.
  for (const time of [1000, 2600, 2000, 2400, 1000]) {
    await pass(time)
    const before = look()
    match.hide()
    await pass(60_000)
    // In play the rival has already answered, so a choice that got through would turn done to
    // true.
    match.choose(0)
    expect([look(), vi.getTimerCount()]).toEqual([before, 0])
    void match.show()
  }
  expect(state.phase).toBe('playing')
})

test('a search goes on after the page was hidden; only a failure that somebody sees is told', async () => {
  const calls: { resolve(data: IdiomPkMatchData): void, reject(error: unknown): void }[] = []
  const { match, state } = await open(() => new Promise((resolve, reject) => calls.push({ resolve, reject })))
  match.hide()
  calls[0]!.reject({ errMsg: 'request:fail' })
  await pass(0)
  expect([dialogs.toast, state.failure]).toEqual([null, ''])

  void match.show()
  // The second request is still under way, so showing the page again starts no third.
  match.hide()
  void match.show()
  calls[1]!.reject({ errMsg: 'request:fail' })
  await pass(0)
  expect([calls.length, dialogs.toast?.title, state.failure, state.loading]).toEqual([2, '网络不太好，请稍后再试', '网络不太好，请稍后再试', false])

  void match.show()
  // Longer than the search has to last, so only the missing rival holds the contest back, and the
  // answer leads straight to 'ready'.
  await pass(5000)
  expect(state.phase).toBe('loading')
  calls[2]!.resolve(matchOf())
  await pass(0)
  expect(state.phase).toBe('ready')
})

test('a pupil who wants to leave is asked while the contest stands still; whoever hides the page takes the question back', async () => {
  const { match, state } = await open()
  await pass(UNTIL_PLAYING + 1000)
  const { progress } = state
  void match.exit()
  await pass(5000)
  match.choose(0)
  expect([state.progress, state.self, dialogs.queue[0]!.title]).toEqual([progress, undefined, '确定放弃这场PK吗？'])
  // Hiding aborts the open question, which empties the queue; after the next showing the clock
  // runs again without an answer.
  match.hide()
  void match.show()
  await pass(1000)
  expect([dialogs.queue.length, state.exitPending, state.progress > progress]).toEqual([0, false, true])

  void match.exit()
  // 0 declines and the contest goes on; 1 below confirms, and the page is left with the clock
  // stopped.
  dialogs.queue[0]!.answer(0)
  await pass(1000)
  expect([vi.mocked(goBack).mock.calls.length, state.exitPending]).toEqual([0, false])
  void match.exit()
  dialogs.queue[0]!.answer(1)
  await pass(0)
  expect([vi.mocked(goBack).mock.calls.length, vi.getTimerCount()]).toEqual([1, 0])
})

test('a contest that is hidden while it is handed in opens its report at the next showing; another pupil begins anew', async () => {
  const { match, state, api, user } = await open(matchOf([quick], 1))
  // Keeps the server's answer back until the test calls it.
  let arrived = (_: number) => {}
  api.create.mockImplementation(() => new Promise((resolve) => { arrived = resolve }))
  await pass(UNTIL_PLAYING)
  // The only question, so this answer already hands the contest in, a second before the phase is
  // 'finished'.
  match.choose(0)
  await pass(1000)
  expect([state.phase, match.delivery.saving]).toEqual(['finished', true])
  match.hide()
  arrived(502)
  await pass(0)
  expect(navigate).not.toHaveBeenCalled()
  // Opens the report with the id that arrived meanwhile; the record isn't created twice.
  await match.show()
  expect([vi.mocked(navigate).mock.calls.length, api.create.mock.calls.length]).toEqual([1, 1])

  user.current = { userid: 6 }
  match.hide()
  match.forget()
  void match.show()
  await pass(0)
  expect([state.phase, state.scoreSelf, api.match.mock.calls.length]).toEqual(['loading', 0, 2])
})

test('the rival is replayed as well as the record allows', () => {
  const data = matchOf([{ is_correct: 1, duration: -5 }, { is_correct: 0, duration: 'soon' as never }], 4)
  // Leaves the last question without a wrong option, so the rival, who has no record for it, ends
  // with -1.
  data.questions[3]!.options = [{ option: 'a', is_correct: 1 }]
  // Of the wrong options 1 and 2, 0.9 picks the second. The third question has no record either,
  // so it is wrong at the full 15,000.
  expect(rehearseRival(data, () => 0.9).map(({ option, is_correct, duration }) => [option, is_correct, duration]))
    .toEqual([[0, 1, 0], [2, 0, 15_000], [2, 0, 15_000], [-1, 0, 15_000]])
})

// The second case has a rival and one good question, so only the empty options can be the reason;
// the third lacks just the rival.
test.each([
  [{ questions: [] }, '暂无可练习题目'],
  [{ questions: [{ options: [{}] }, { options: [] }], share_record: {} }, '对战题目异常，请重新匹配'],
  [{ questions: [{ options: [{}] }] }, '对战题目异常，请重新匹配'],
])('a match answer of %j is refused', async (data, message) => {
  const client = new IdiomPkClient({ request: async () => ({ code: 200, msg: '', data }) as never }, { send: vi.fn() })
  await expect(client.match(1)).rejects.toThrow(message)
})
