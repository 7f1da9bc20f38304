/*
 * Checks the report model against a mocked query, a fixed user and a player that makes no sound.
 * Most tests go through one helper, which creates the model, hands it the page's parameters and
 * waits for the first load. The api class is tested apart, with a mocked request, for how it tells
 * a missing report from other refusals.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { createLearningReport } from './learningReport'
import { StudyReportApi } from './studyReportApi'

const query = vi.fn()
const clips = { play: vi.fn(), stop: vi.fn(), destroy: vi.fn() }
let userid = 7

beforeEach(() => {
  // One millisecond short of a minute, so that rounding down must give 0 where rounding up would
  // give 1.
  query.mockReset().mockResolvedValue({ report_data: { study_data: { today_listen_duration: 59_999 } } })
  userid = 7
})

async function openReport(given = {}) {
  // Months count from 0, so this is 1 March 2026, and the day before it is 28 February.
  const report = createLearningReport({ user: () => ({ userid }) as never, api: { query } as never, createPlayer: () => clips, now: () => new Date(2026, 2, 1) })
  report.load(given)
  await report.show()
  return report
}

test.each([
  [{}, 7, '2026-02-28', undefined],
  [{ date: '2026-01-01' }, 7, '2026-02-28', undefined],
  [{ userid: '8', date: '2026-01-01', share_key: 'key' }, '8', '2026-01-01', 'key'],
  [{ userid: '8', date: '' }, '8', '2026-02-28', undefined],
])('opened with %j it asks for the report of %s and %s', async (given, ...asked) => {
  await openReport(given)
  expect(query).toHaveBeenCalledWith(...asked)
})

// Without is_latest each load goes back to tab 0. The first latest answer moves to tab 1; the next
// load finds a latest report already shown and leaves the chosen 0 alone.
test('only the latest report opens with the study data, and keeps the tab that was chosen', async () => {
  const report = await openReport()
  report.state.tab = 1
  await report.show()
  expect([report.state.tab, report.study.value.today_listen_duration]).toEqual([0, 0])
  query.mockResolvedValue({ report_data: { ability: {}, is_latest: 1 } })
  await report.show()
  expect([report.state.tab, report.hasReport.value]).toEqual([1, false])
  report.state.tab = 0
  await report.show()
  expect(report.state.tab).toBe(0)
})

test('a report that fails or is no report can be asked for again', async () => {
  // The two single answers are used up first, so the third try gets the default from beforeEach.
  query.mockResolvedValueOnce({ report_data: [] }).mockRejectedValueOnce({ errMsg: 'request:fail' })
  const report = createLearningReport({ user: () => ({ userid }) as never, api: { query } as never, createPlayer: () => clips })
  const outcomes: [string, boolean][] = []
  for (let i = 0; i < 3; i++) {
    await report.show()
    outcomes.push([report.state.failure, report.hasReport.value])
  }
  expect(outcomes).toEqual([['加载失败，点击重试', false], ['网络不太好，请稍后再试', false], ['', true]])
})

test('a day without a report is no failure, other refusals are', async () => {
  const request = vi.fn()
  const api = new StudyReportApi({ request })
  const refusal = (code: number, msg: string) => new ApiError(msg, code)
  // Both have code 404, so only the message can tell them apart.
  request.mockRejectedValueOnce(refusal(404, '未找到报告')).mockRejectedValueOnce(refusal(404, '请求的接口不存在'))
  expect(await api.query(7, '2026-03-05')).toBeNull()
  await expect(api.query(7, '2026-03-05')).rejects.toThrow('请求的接口不存在')
})

test('times become shares of their sum', async () => {
  const report = await openReport()
  expect(report.timeShares.value).toEqual([0, 0, 0])
  report.state.data = { study_durations: { read_ms: 1, recite_ms: 2 } }
  expect(report.timeShares.value).toEqual([33.33, 66.67, 0])
})

test('a second tap on a recording ends it', async () => {
  const report = await openReport()
  report.play('one', 'a.mp3')
  report.play('other', 'a.mp3')
  expect(report.state.playing).toBe('other')
  report.play('other', 'a.mp3')
  expect(report.state.playing).toBe('')
})
