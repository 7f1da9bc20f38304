/*
 * Checks the daily report with a stubbed API, a fixed clock and a recorded `open`, as the pupil
 * with the id 7. The tests follow the report from its query through fetching and failing to the
 * pages it leads to.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createStudyReport } from './studyReport'

const query = vi.fn()
const open = vi.fn()
beforeEach(() => {
  // One millisecond over a minute, so that rounding up shows: 60,001 ms count as 2 minutes.
  query.mockReset().mockResolvedValue({ online_duration: 60_001 })
  open.mockReset()
})

function openPage(given = {}) {
  // Months count from 0 in `Date`, so this is the 5th of March. `load` only takes in the query;
  // nothing is fetched until `show`.
  const report = createStudyReport({ user: () => ({ userid: 7 }), api: { query }, now: () => new Date(2026, 2, 5), open })
  report.load(given)
  return report
}

// Three showings make two requests, since the second finds the report loaded. A date from the
// query goes to the server as written, while today's is padded with zeros.
test('a report is fetched once, for today or for the day as it was written', async () => {
  const report = openPage({ date: '2025-3-5' })
  await report.show()
  await report.show()
  await openPage().show()
  expect([report.dateLabel.value, report.minutes.value]).toEqual(['2025年3月5日', 2])
  expect(query.mock.calls).toEqual([[7, '2025-3-5', undefined], [7, '2026-03-05', undefined]])
})

test('a report that failed is tried again on the next showing', async () => {
  // Only the first request fails; the next one falls back to the answer set before each test.
  query.mockRejectedValueOnce(new Error('offline'))
  const report = openPage()
  await report.show()
  expect(report.state.failure).toBe('offline')
  await report.show()
  expect(report.state).toMatchObject({ loaded: true, failure: '' })
})

// The id in a query is text while the user's is a number, so '7' must still count as the pupil's
// own. Only another id is passed on.
test.each([
  [{ date: '2026-03-01' }, { t: 'read', datetime: '2026-03-01' }],
  [{ date: '2026-03-01', userid: '7' }, { t: 'read', datetime: '2026-03-01' }],
  [{ date: '2026-03-01', userid: '8' }, { t: 'read', datetime: '2026-03-01', share_userid: '8' }],
])('opened with %j it leads to the records with %j', (given, params) => {
  openPage(given).openLearningRecords('read')
  expect(open).toHaveBeenCalledWith('navigateTo', expect.objectContaining({ params }))
})

// Four records lead to three pages, as the reading from 'elsewhere' has no report. The same
// dictation opens one page for its owner and another for somebody who looks at a shared report.
test('every record has its own report, or none, and another child\'s dictation is nobody else\'s', () => {
  const record = (from: string) => ({ id: 1, record_id: 2, from })
  for (const [from, action] of [['roda', 'recite'], ['elsewhere', 'read'], ['online', 'word_write']] as const) openPage().openRecord(record(from), action)
  openPage({ userid: '8' }).openRecord(record('online'), 'word_write')
  expect(open.mock.calls.map(([, to]) => to)).toEqual([
    { url: '/pkgReading/pages/reciteScore/index', params: { scoreid: 2, from: 'record', channel: 'roda' } },
    { url: '/pkgLiteracy/pages/dictationOnlineReport/index', params: { record_id: 2, from: 'learningRecords' } },
    { url: '/pkgLiteracy/pages/dictationOnlineShare/index', params: { record_id: 2, from: 'learningRecords' } },
  ])
})
