/*
 * Checks the contest's dates, word marks, ranking and result without a page or a server. The
 * ranking and the result take their collaborators as arguments, so the tests hand in made-up
 * answers, users and, for the ranking, a clock. Toasts and navigation are replaced as modules
 * instead. Toasts gather in one array that is emptied before each test, while a test about
 * navigation reads the last call of the mock.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { contestDateWindow, isContestDate } from './contestDates'
import { createDailyRanking } from './dailyRanking'
import { createDailyResult } from './dailyResult'
import { buildScoredArticle, markWordScores } from './scoredArticle'

/**
 * The mocks below are lifted above the imports, so the array they write to has to be lifted along
 * with them.
 */
const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/dialogs', async original => ({ ...await original<object>(), showToast: ({ title }: { title: string }) => toasts.push(title) }))
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))
// Emptied in place, because the mocked showToast keeps pushing to this same array.
beforeEach(() => void (toasts.length = 0))

const scored = (...words: [string, number?][]) => words.map(([Word, SuggestedScore]) => ({ Word, SuggestedScore }))

// In the first row `y` moves the cursor to 2, and `x` isn't found from there on. In the second, 70
// and 60.5 both lie above 60 and not above 70, so they warn. In the third, a missing score becomes
// NaN, which fails every comparison and ends as excellent; `*` and the blank are skipped. In the
// last, `span` is searched in the plain text and not in the marks already made.
test.each([
  ['a word is only searched behind the one before', 'xy', scored(['y', 90], ['x', 90]), 'x<span class="excellent">y</span>', []],
  ['what is missing doesn\'t count', 'xy', scored(['x', 70], ['y', 60.5], ['x', 65]), '<span class="warn">x</span><span class="warn">y</span>', ['x', 'y']],
  ['a word without a score was read well', 'x*', scored(['x'], ['*', 5], [' ', 5]), '<span class="excellent">x</span>*', []],
  ['no word is found in the marks of another', 'a span', scored(['a', 85], ['span', 0]), '<span class="normal">a</span> <span class="error">span</span>', []],
])('%s', (_, text, words, marked, warn) => {
  expect(markWordScores(text, words)).toMatchObject({ text: marked, warn })
})

// Joined without a border, the text would be `abcd` and `bc` would be found in it. As `bc` is
// missing, the cursor stays behind `a`, and `d` can still be marked.
test('words don\'t reach over the border of two paragraphs', () => {
  const article = { title: 'T', author: 'A', full_text: ['ab', 'cd'] }
  expect(buildScoredArticle(article, scored(['a', 90], ['bc', 90], ['d', 65])).content)
    .toBe('<p class="title">T</p><p class="author">A</p><div class=""><p class="one_p"><span class="excellent">a</span>b</p><p class="one_p">c<span class="warn">d</span></p></div>')
  expect(buildScoredArticle(article, []).content).toBe('<div class="error"><p>ab</p><p>cd</p></div>')
})

// Twenty days before 3 June is 14 May, so the fixed 27 May is the lower limit; before 1 July it is
// 11 June. Both limits are themselves closed. Dates are compared as text, so `2025-6-03` sorts
// behind the upper limit.
test.each([
  ['2025-06-03', ['2025-05-28', '2025-06-03'], ['2025-05-27', '2025-06-04', '2025-6-03', '2025-02-30']],
  ['2025-07-01', ['2025-06-12', '2025-07-01'], ['2025-06-11', '2025-07-02', '']],
])('on %s one can look back to the first contest, or twenty days', (today, open, closed) => {
  // With a time and no zone the text is read as local time, so the day is the same wherever the
  // test runs.
  const range = contestDateWindow(new Date(`${today}T12:00`))
  expect([...open, ...closed].filter(date => isContestDate(date, range))).toEqual(open)
})

const row = (score: number) => ({ userid: 8, record_id: 1, rank: 1, score })

/**
 * Opens the ranking at noon on 5 March as pupil 7, with one rival in it. `before` runs between
 * load and show, while the page isn't visible yet. The clock is an object, so a test can move it
 * and the next show reads the new time.
 */
async function openRanking(date = '2026-03-04', before = (_: ReturnType<typeof createDailyRanking>) => {}) {
  const clock = { now: new Date('2026-03-05T12:00') }
  const api = { challenge: vi.fn(async () => 5), ranks: vi.fn(async () => [row(90)]), mine: vi.fn(async () => null) }
  const loadArticle = vi.fn(async (id: number) => ({ id, title: '', full_text: [] }))
  const ranking = createDailyRanking({ user: () => ({ userid: 7 }), api, loadArticle, loadShareTexts: async () => ({}), book: () => null, now: () => clock.now })
  ranking.load({ date })
  before(ranking)
  await ranking.show()
  return { ...ranking, api, clock }
}

// The empty date becomes 5 March at load and moves on with the day. 4 March was chosen on purpose
// and is still within the window, so it stays.
test.each([
  ['today\'s', '', '2026-03-06'],
  ['an earlier one', '2026-03-04', '2026-03-04'],
])('whoever looked at %s the evening before finds that in the morning', async (_, date, expected) => {
  const { state, hide, show, clock } = await openRanking(date)
  hide()
  clock.now = new Date('2026-03-06T07:00')
  await show()
  expect(state.date).toBe(expected)
})

// Showing the same day again keeps the key, and with it the rows. Another day empties them before
// it asks, so the failure finds nothing to fall back on. An id of 0 means that there is no
// contest, which is told by a toast and isn't a failure.
test('a ranking that was seen outlasts a failure, but not another day', async () => {
  const { state, api, hide, show, chooseDate } = await openRanking()
  hide()
  api.ranks.mockRejectedValue(new Error('offline'))
  await show()
  expect([state.ranks.length, toasts]).toEqual([1, []])
  await chooseDate('2026-03-05')
  expect([state.ranks.length, state.failure]).toEqual([0, '排行榜加载失败'])
  api.challenge.mockResolvedValue(0)
  await chooseDate('2026-03-03')
  expect([state.article, state.failure, toasts]).toEqual([null, '', ['暂无挑战']])
})

// Both chooseDate and show go through reload, yet a single question for the chosen day is
// expected.
test('a day that is chosen while the app still starts is shown with the start', async () => {
  const { state, api } = await openRanking('2026-03-05', ranking => void ranking.chooseDate('2026-03-02'))
  expect([state.date, state.ranks, api.challenge.mock.calls]).toEqual(['2026-03-02', [row(90)], [[1, '2026-03-02']]])
})

test('the answer for a day that isn\'t looked at any more is dropped', async () => {
  const { state, api, chooseDate } = await openRanking()
  let answer = (_: ReturnType<typeof row>[]) => {}
  api.ranks.mockImplementationOnce(() => new Promise((resolve) => { answer = resolve }))
  const late = chooseDate('2026-03-02')
  // The second call has to take the hanging answer before another day is chosen, or that day would
  // get it.
  await vi.waitFor(() => expect(api.ranks).toHaveBeenCalledTimes(2))
  await chooseDate('2026-03-05')
  answer([row(1)])
  await late
  expect(state.ranks).toEqual([row(90)])
})

// The ranking sends its day along. A link without one gets the day on which load ran, which is 5
// March here, too.
test.each([
  ['opened from the ranking', async () => {
    await (await openRanking('2026-03-05')).report(1)
    return vi.mocked(navigate).mock.lastCall![1].params as Record<string, string>
  }],
  ['opened by a link', async () => ({ scoreid: '1' })],
])('a rival\'s result that was %s yesterday leads to the text that the rival has read', async (_, open) => {
  // Only the date is faked, so that whatever waits on real timers still goes on.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-05T20:00') })
  const record = { _id: 1, chapter_id: 5, user: { userid: 8 } }
  const result = createDailyResult({ user: () => ({ userid: 7 }), api: { readReport: async () => record, like: vi.fn() } as never, loadShareTexts: async () => ({}) })
  result.load(await open())
  await result.show()
  vi.setSystemTime(new Date('2026-03-06T07:00'))
  result.challenge()
  vi.useRealTimers()
  expect(vi.mocked(navigate).mock.lastCall![1].params).toMatchObject({ id: 5, day: '2026-03-05' })
})
