/*
 * Covers the report in two layers: the pure conversion of a record into what is shown, and the
 * page model with its loading, sheet and ways out. The router is mocked and the service replaced
 * by a stub, so the tests can read where the page would lead.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { buildTypoReport, createTypoReport } from './typoReport'
import type { TypoRecord } from '../answers'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

beforeEach(() => {
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  dialogs.toast = null
})

const article = { typo_chars: [...'甲乙丙丁戊'].map((typo, index) => ({ index, typo, correct: '对', analysis: '' })) }
const faces = (items: { wrong: string }[]) => items.map(({ wrong }) => wrong).join('')

// The first row is a win without found_indexes, and still all five typos count as found. In the
// last one the result is the string '1', which is no win, although three stars bring their praise.
test.each([
  [{ result: 1, stars: 2, exceed: 85.26, duration: 245 }, { isWin: true, encourage: '只差一点点就完美了，非常棒！', beatPercent: '85.3', timeUsed: '04:05' }, '甲乙丙丁戊', ''],
  [{ result: 0, stars: 0, found_indexes: [0, 3] }, { isWin: false, evaluation: '再接再厉', beatPercent: '0.0', timeUsed: '00:00' }, '甲丁', '乙丙戊'],
  [{ result: '1', stars: 3 }, { isWin: false, evaluation: '字词终结者 SSS' }, '', '甲乙丙丁戊'],
])('the report of %j', (record, shown, found, missed) => {
  const report = buildTypoReport({ ...record, article } as TypoRecord)
  expect(report).toMatchObject(shown)
  expect([faces(report.found), faces(report.missed)]).toEqual([found, missed])
})

async function open(record: TypoRecord, query: Record<string, string> = { record_id: '501' }) {
  // The record is spread last, so a test could replace the article as well.
  const api = { get: vi.fn(async () => ({ article, ...record })) }
  const page = createTypoReport({ user: () => ({ userid: 5 }), api })
  page.load(query)
  await page.show()
  return { page, state: page.state, api }
}

// The next level needs both a win and a known successor: a win without one leads to level 3 again,
// and so does a loss that names level 4.
test.each([[{ result: 1, level_id: 3, next_level: { id: 4 } }, 4], [{ result: 1, level_id: 3 }, 3], [{ result: 0, level_id: 3, next_level: { id: 4 } }, 3]])('after %j comes level %i', async (record, level_id) => {
  await (await open(record)).page.next()
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgLiteracy/pages/typoGame/index', params: { level_id } })
})

test('the sheet explains one typo after the other', async () => {
  const { page, state } = await open({ result: 0 })
  page.open([])
  expect(state.modal).toBe(false)
  // No found_indexes came, so all five are missed and index 1 is 乙. The choice of 9 lies outside
  // the list and leaves it there.
  page.open(state.data!.missed, 1)
  page.select(9)
  expect(page.current.value?.wrong).toBe('乙')
})

test('a report that didn\'t come can be asked for again, one without an id leads back', async () => {
  const { page, state, api } = await open({ result: 1 })
  // show fetches only while there is no data, so it has to be emptied before another request can
  // happen.
  state.data = null
  // A rejection without an error object brings up the page's general text.
  api.get.mockRejectedValueOnce(undefined)
  await page.show()
  expect([state.failure, dialogs.toast?.title]).toEqual(['加载失败', '加载失败'])
  await page.show()
  expect(state.data).not.toBeNull()

  // The clock must be faked before the page opens, or the delayed way back would run on the real
  // timer and the 1500 ms below would not reach it.
  vi.useFakeTimers()
  await open({}, {})
  expect(dialogs.toast?.title).toBe('参数缺失')
  vi.advanceTimersByTime(1500)
  expect(goBack).toHaveBeenCalledOnce()
})
