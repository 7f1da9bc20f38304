/*
 * Tests how the report after a reading greets, rewards and takes likes when the pupil leaves and
 * returns at awkward moments. API, points and storage are replaced by mocks and a map. A test
 * opens a report, calls show() and hide() in the order under test, and then looks at the state and
 * at how often the server was asked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { TaskCompletionResult } from '@/core/points/service'
import type { ReadReport } from '@/reading/report/records'
import { createExtraReport } from './extraReport'

const api = { readReport: vi.fn(), like: vi.fn() }
const completeTask = vi.fn()
/**
 * Lasts through one test, so a second report opened in it finds what the first one stored, as
 * after a reload.
 */
let kept: Map<string, unknown>
let userid: number

beforeEach(() => {
  kept = new Map()
  userid = 7
  api.readReport.mockReset().mockImplementation(async () => ({ _id: 5, SuggestedScore: 88, level_info: { level: 1 }, like_count: 2, user: { userid: 7 } }))
  api.like.mockReset().mockResolvedValue({})
  completeTask.mockReset().mockResolvedValue({ is_popup: false, is_complete: true })
})

/**
 * The query and options given here come last in their spreads and override the defaults of a fresh
 * reading that isn't shared.
 */
function openReport(query: object = {}, options: object = {}) {
  const report = createExtraReport<ReadReport>({
    shared: false, taskSlug: 'task', isShowGoods: false, encouragementFrom: '', likeFrom: 'material', sourcePage: '', share: () => ({}) as never, challenge() {}, ...options,
  }, { user: () => ({ userid }), stopAudio() {}, api, points: { completeTask }, storage: { getRaw: key => kept.get(key) as never, setRaw: (key, value) => void kept.set(key, value) }, track() {} })
  report.load({ scoreid: '5', assessment_done: '1', ...query })
  return report
}

test('whoever leaves while the points are on their way, or the stars land, is greeted on coming back, and rewarded once', async () => {
  let answer!: (result: TaskCompletionResult) => void
  // The promise stays open until answer() is called, which lets the test hide the page while the
  // points are still on their way.
  completeTask.mockReturnValue(new Promise(resolve => answer = resolve))
  const report = openReport()
  await report.show()
  expect(report.state.tipUrl).toMatch('read-tips-002.mp3')
  report.hide()
  answer({ is_popup: false, is_complete: true, record_id: 3 })
  // Round one comes back after the points arrived unseen, round two after leaving before landed().
  // Both must still find the greeting and the reward.
  for (const _ of ['points', 'stars']) {
    await report.show()
    expect(report.state).toMatchObject({ encouragement: 'high', reward: { record_id: 3 }, tipUrl: '' })
    report.hide()
  }

  // landed() ends the greeting: from then on showing the page brings neither encouragement nor
  // reward.
  report.landed()
  await report.show()
  report.hide()
  await report.show()
  expect(report.state).toMatchObject({ encouragement: '', tipUrl: '', reward: null })
  // The browser loads the same address again.
  await openReport().show()
  expect(completeTask).toHaveBeenCalledOnce()
})

test.each([
  ['seen again later', { from: 'record', assessment_done: '' }, {}],
  ['shown to others', {}, { shared: true }],
])('a report that is %s greets nobody', async (_, query, options) => {
  const { state, show } = openReport(query, options)
  await show()
  expect([state.encouragement, state.tipUrl, completeTask.mock.calls.length]).toEqual(['', '', 0])
})

test('another pupil gets no points for the reading', async () => {
  const report = openReport()
  // The report reads the user through a function, so this changes the pupil under an open report.
  // The record still belongs to 7.
  userid = 8
  report.forget()
  await report.show()
  expect(completeTask).not.toHaveBeenCalled()
})

test('two quick taps are one like, also if the phone is locked before its answer', async () => {
  const report = openReport()
  await report.show()
  // Both calls are made before either answer arrives, and a third follows after the page was
  // hidden and shown. The count goes from 2 to 3, not to 5.
  const taps = [report.like(), report.like()]
  report.hide()
  await report.show()
  await Promise.all([...taps, report.like()])
  expect(api.like).toHaveBeenCalledOnce()
  expect(report.state.record).toMatchObject({ is_like: true, like_count: 3 })
})

test('a record that exists no more leads away, where the page knows the way', async () => {
  api.readReport.mockResolvedValue(null)
  const leave = vi.fn()
  const { state, show } = openReport({}, { leave })
  await show()
  // The page is left once, and no failure is shown in its place.
  expect([leave.mock.calls.length, state.failure]).toEqual([1, ''])
})
