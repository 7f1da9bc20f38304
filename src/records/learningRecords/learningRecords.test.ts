/*
 * Tests the page of a pupil's daily records, the own ones or those shared by somebody else.
 * openPage builds it with a faked API, a movable clock and user 7, then runs load and show. Many
 * tests hold an answer back or let one request fail, and then check which day, tab, records or
 * message the state ends up with.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { dialogs } from '@/platform/dialogs'
import type { StudySummary } from '@/core/profile/answers'
import type { ActionRecord, ActionRecordGroup, FamilyMember, RecordKind } from '../answers'
import { createLearningRecords } from './learningRecords'

/**
 * record_id differs from id by 100, so a test would notice if one were used for the other.
 */
const record = (id: number, more: Partial<ActionRecord> = {}): ActionRecord =>
  ({ id, record_id: 100 + id, from: 'textbook', action: 'read', like_count: 0, ...more })
const group = (key: RecordKind, ...records: ActionRecord[]): ActionRecordGroup => ({ key, name: key, records })
const someDay = [group('read', record(1)), group('recite', record(2, { action: 'recite' }), record(3, { action: 'recite' }))]

const api = {
  summary: vi.fn(async (): Promise<StudySummary> => ({})),
  user: vi.fn(async (userid: number | string) => ({ userid: Number(userid), nickname: '小满' })),
  family: vi.fn(async (): Promise<FamilyMember[]> => [{ userid: 7 }, { userid: 8, nickname: '弟弟' }]),
  dates: vi.fn(async () => ['2026-03-05']),
  records: vi.fn(async (_: unknown, __: string) => someDay),
  remove: vi.fn(async () => {}),
  like: vi.fn(async () => {}),
}
const open = vi.fn()
let today: Date

beforeEach(() => {
  vi.clearAllMocks()
  // Clearing the mocks forgets their calls only. The reset also drops single answers that a test
  // left unused.
  api.summary.mockReset().mockResolvedValue({})
  api.records.mockReset().mockImplementation(async () => someDay)
  // Months count from 0, so this is 5 March.
  today = new Date(2026, 2, 5)
  dialogs.toast = null
})

async function openPage(query = {}) {
  const page = createLearningRecords({ user: () => ({ userid: 7 }), api: api as never, now: () => today, open, likeReported: () => {} })
  page.load(query)
  await page.show()
  return page
}
const keysOf = ({ state }: Awaited<ReturnType<typeof openPage>>) => state.groups.map(({ key }) => key)

test('after quick taps the day that was tapped last is shown', async () => {
  const page = await openPage()
  let answerFirst = (_: ActionRecordGroup[]) => {}
  // Keeps the resolver, so the answer for the first tap can be given after the one for the second.
  api.records.mockReturnValueOnce(new Promise((resolve) => { answerFirst = resolve })).mockResolvedValueOnce([group('listen', record(9))])
  page.selectDate('2026-03-04')
  page.selectDate('2026-03-03')
  await vi.waitFor(() => expect(page.state.records).toBe('ready'))
  answerFirst(someDay)
  await Promise.resolve()
  expect(keysOf(page)).toEqual(['listen'])
})

test('what was deleted or liked stays so, whatever an older answer says', async () => {
  const page = await openPage({ t: 'recite' })
  let answer = (_: ActionRecordGroup[]) => {}
  api.records.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  const loading = page.loadRecords()
  // Removes record 2 while the request is still open. The answer below still contains it, and
  // still has record 1 without a like.
  await page.remove(page.state.groups[1]!.records[0]!)
  // Two likes at the same moment may send just one request.
  await Promise.all([page.like(page.state.groups[0]!.records[0]!), page.like(page.state.groups[0]!.records[0]!)])
  answer(someDay)
  await loading
  expect(page.state.groups.map(({ records }) => records.map(({ id, like_count }) => [id, like_count]))).toEqual([[[1, 1]], [[3, 0]]])
  expect(api.like).toHaveBeenCalledOnce()
  expect(page.state.tab).toBe('recite')
  // Record 3 was the last one of its group, so the tab has to go back to one that still exists.
  await page.remove(page.state.groups[1]!.records[0]!)
  expect([page.state.tab, dialogs.toast?.title]).toEqual(['read', '删除成功'])
})

// The reason depends on the error: a lost connection has its own text, a 500 hides the server's
// words behind a general one, and a 400 shows them.
test.each([
  [{ errMsg: 'request:fail' }, '网络不太好，请稍后再试'],
  [new ApiError('数据库忙', 500), '获取失败请重试'],
  [new ApiError('日期无效', 400), '日期无效'],
])('a day that didn\'t come can be asked for again by its own tap', async (error, reason) => {
  const page = await openPage()
  const summaries = api.summary.mock.calls.length
  api.records.mockRejectedValueOnce(error)
  page.selectDate('2026-03-04')
  await vi.waitFor(() => expect(page.state.records).toBe('failed'))
  expect(page.state.recordsFailure).toBe(reason)
  page.selectDate('2026-03-04')
  await vi.waitFor(() => expect(keysOf(page)).toEqual(['read', 'recite']))
  // The day is there now, so this tap sends nothing: the three record requests are the opening,
  // the failure and the second try.
  page.selectDate('2026-03-04')
  expect(api.records).toHaveBeenCalledTimes(3)
  expect(api.summary).toHaveBeenCalledTimes(summaries + 1)
})

test('a page left open overnight offers the new day and keeps the chosen one', async () => {
  // A date that can't be read is passed over, and the page starts with today. The latest day on
  // offer is the one after today.
  const page = await openPage({ datetime: 'NaN-NaN-NaN' })
  page.hide()
  today = new Date(2026, 2, 6)
  await page.show()
  expect(page.state).toMatchObject({ date: '2026-03-05', today: '2026-03-06', max: '2026-03-07' })
})

// The device clock still says 5 March while the summary says the 6th. The server's day replaces a
// day that was merely the default, but neither a tapped one nor one from the query.
test('a device in another time zone shows the server\'s day, unless another one was chosen', async () => {
  // An evening in Los Angeles.
  api.summary.mockResolvedValue({ today: '2026-03-06' })
  const page = await openPage()
  expect(page.state).toMatchObject({ date: '2026-03-06', today: '2026-03-06', max: '2026-03-07' })
  expect(api.records).toHaveBeenLastCalledWith(7, '2026-03-06', undefined)
  page.selectDate('2026-03-05')
  await page.show()
  expect(page.state).toMatchObject({ date: '2026-03-05', today: '2026-03-06' })
  expect((await openPage({ datetime: '2026-03-05' })).state.date).toBe('2026-03-05')
})

test('returning doesn\'t move the list, and an asked-for tab counts once', async () => {
  const page = await openPage({ t: 'listen' })
  // There is no listening group yet, so the page settles on reading. When one arrives later, the
  // request for that tab is already used up and must not pull the pupil away from reciting.
  expect(page.state.tab).toBe('read')
  page.scrolledTo('recite')
  const before = page.state.into
  api.records.mockResolvedValueOnce([...someDay, group('listen', record(9))])
  await page.show()
  expect([page.state.tab, page.state.into === before]).toEqual(['recite', true])
})

test.each([
  ['the own records', {}, {}, true],
  ['shared records', { share_userid: '8' }, { userid: 8 }, false],
])('%s lead to their owner\'s report and are deleted only by the owner', async (_, query, params, isOwn) => {
  const page = await openPage(query)
  page.openReport()
  expect(open).toHaveBeenCalledWith('navigateTo', expect.objectContaining({ params }))
  // A long press offers a record for deletion. On shared records the removal sends no request, and
  // in both cases no record is left marked.
  page.longPress(record(1), 'read')
  await page.remove(record(1))
  expect([page.state.deleteId, api.remove.mock.calls.length]).toEqual([null, isOwn ? 1 : 0])
})

test('a card of somebody who can\'t be found may be tried again', async () => {
  // Only the first lookup fails, so showing the page again is enough to recover.
  api.user.mockRejectedValueOnce(undefined)
  const page = await openPage({ share_userid: '8' })
  expect(page.state).toMatchObject({ current: null, failure: '加载失败请重试' })
  page.hide()
  await page.show()
  expect(page.state).toMatchObject({ current: { userid: 8 }, failure: '' })
})

test('a card carries the key that opens the records, and without one they say why they stay shut', async () => {
  // The key comes with the summary of the pupil's own records. The card names the owner even when
  // the summary brings none.
  api.summary.mockResolvedValueOnce({ share_key: 'own' })
  const own = await openPage()
  expect(own.share().params).toMatchObject({ share_userid: 7, share_key: 'own' })
  api.summary.mockResolvedValueOnce({})
  expect((await openPage()).share().params).toMatchObject({ share_userid: 7 })

  await openPage({ share_userid: '8', share_key: 'received' })
  // A received key goes along with the request for the records, as its third argument.
  expect(api.records).toHaveBeenLastCalledWith(8, '2026-03-05', 'received')

  // A refusal by the server closes the whole page with the server's reason, and not just the one
  // day.
  api.records.mockRejectedValueOnce(new ApiError('分享已过期', 403))
  expect((await openPage({ share_userid: '8' })).state).toMatchObject({ current: null, failure: '分享已过期' })
})

test('from shared records the pupil gets to the own ones of the same day', async () => {
  const page = await openPage({ share_userid: '8', datetime: '2026-03-01' })
  // Drops the sharer but keeps the chosen day, which isn't today here.
  page.myRecords()
  expect(page.state).toMatchObject({ shared: false, current: { userid: 7 }, date: '2026-03-01' })
})
