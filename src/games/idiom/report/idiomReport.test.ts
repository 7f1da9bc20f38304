/*
 * Checks how a report writes durations and how it pairs wrong answers with their explanations,
 * using a replaced server.
 */
import { expect, test, vi } from 'vitest'
import type { IdiomPkReport } from '../answers'
import { createIdiomReport, formatIdiomDuration } from './idiomReport'

// Parts of a second are dropped: 75,400 is 75 seconds, and 9999 stays at 9. Full minutes are
// written without seconds.
test.each([[75_400, '1分15秒'], [120_000, '2分钟'], [61_000, '1分1秒'], [9999, '9秒'], [0, '0秒']])('%i ms are written as %s', (milliseconds, text) => {
  expect(formatIdiomDuration(milliseconds)).toBe(text)
})

test('every wrong answer gets its own explanation, in whatever order they come', async () => {
  const answers = [['甲', 1], ['乙', 0], ['丙', 1], ['丁', 0], ['戊', 0], ['己', 0]].map(([idiom, is_correct], id) => ({ id, idiom, is_correct, share_is_correct: 1 }))
  const api = {
    detail: vi.fn(async () => ({ pk_result: 2, pk_detail: answers }) as IdiomPkReport),
    analysis: vi.fn(async () => [{ id: 99, idiom: '丁', desc: '说丁' }, { id: '1', idiom: '乙', desc: '说乙' }, { idiom: '？', desc: '说戊' }]),
  }
  const report = createIdiomReport({ api, user: () => ({ userid: 5 }), music() {}, random: () => 0.99 })
  report.load({ record_id: '8' })
  await report.show()
  await report.openErrors()
  report.closeErrors()
  await report.openErrors()
  // Places count from 1 among all answers, right ones included.
  expect(report.errors.value.map(({ errIndex }) => errIndex)).toEqual([2, 4, 5, 6])
  // 丁 is found by its idiom despite the foreign id, 戊 gets the entry that names no known idiom,
  // and 己 is left with an empty text.
  expect(report.state.analyses.map(({ desc }) => desc)).toEqual(['说乙', '说丁', '说戊', ''])
  // Opening the errors a second time uses the explanations already fetched.
  expect([report.state.resultText, api.analysis.mock.calls.length]).toEqual(['没关系，查漏补缺，下次惊艳众人', 1])
})
