/*
 * Drives the report model with a stubbed client, award writer and router, so the checks see the
 * model's own decisions. `open` loads a query, waits for the first showing and hands back the
 * spies with the model's state. The tests go on from there with taps, further showings and a
 * change of pupil. The router spy and the toast are shared between tests, so both are put back
 * before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createEliminationReport } from './eliminationReport'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

beforeEach(() => {
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  dialogs.toast = null
})

const word = (id: number, err_count = 0) => ({ id, value: `字${id}`, py: 'zì', complete_at: 1, err_count })

/**
 * The given query overrides the id, so `record_id: ''` opens a page that has no report to load.
 */
async function open(query: Record<string, string> = {}) {
  const record = {
    user_id: 5, catalog_id: 7, catalog_name: '风的礼物', duration: 75, stars: 2, word_count: 4, word_err_count: 2,
    word_detail: [word(1), word(2, 1), word(3), word(4, 2)],
  }
  const user = { current: { userid: 5 } }
  // The record has numeric ids while the analysis answers with text ids, so they match only when
  // compared as strings.
  const api = {
    record: vi.fn(async () => record),
    analysis: vi.fn(async (ids: readonly unknown[]) => ids.map(id => ({ id: String(id), value: `字${id}`, py: 'zì' }))),
    homework: vi.fn(async () => 75),
    group: vi.fn(async () => '88'),
  }
  // An award is always due here, so where none comes the model itself has held it back.
  const awards = { shouldShow: vi.fn(() => true), award: vi.fn(async () => ({ awardName: '识字大王', popupText: '', shareText: '来比一比', sealText: '', beatCount: 9 })), mark: vi.fn() }
  const report = createEliminationReport({ user: () => user.current, api, awards, shareInfo: async () => ({}), stop: vi.fn(), event: vi.fn() })
  report.load({ record_id: '501', ...query })
  await report.show()
  return { report, state: report.state, api, awards, user }
}

test('the first report of a day brings a diploma, whose card carries its picture', async () => {
  const { report, state, awards } = await open()
  // Two wrong words of four make 0.5, and 75 seconds over four words make 18.75.
  expect(awards.award).toHaveBeenCalledWith(2, { errorRate: 0.5, avgTime: 18.75, exerciseType: '生字练习' })
  expect([state.awardOpen, awards.mark.mock.calls, report.duration.value]).toEqual([true, [[5, 'word_xxl', 5]], '01:15'])
  Object.assign(state, { awardText: '来比一比', awardImage: 'blob:award' })
  expect(report.share({ from: 'button', target: { id: 'awardShareBtn' } as HTMLElement })).toMatchObject({ title: '来比一比', imageUrl: 'blob:award' })
  expect(report.share()).toMatchObject({ title: '一个记汉字的PK战场，我75秒消除了4个汉字！邀请你来挑战', params: { record_id: '501', is_share: 1 } })
  // Hiding closes the diploma but doesn't forget that it was given, so the next showing asks for
  // no second one.
  report.hide()
  await report.show()
  expect([state.awardOpen, awards.award.mock.calls.length]).toEqual([false, 1])
})

test('wrong characters are explained under their place in the table, loaded once', async () => {
  const { report, state, api } = await open({ is_share: '1' })
  expect(state.awardOpen).toBe(false)
  // An empty answer leaves no error words behind, so the next tap asks the server again.
  api.analysis.mockResolvedValueOnce([])
  await report.showErrors()
  expect([state.errorOpen, dialogs.toast?.title]).toEqual([false, '错字解析暂不可用'])
  await report.showErrors()
  report.tab(1)
  // The second tab is the second wrong word, which stands in row 4 of the table.
  expect(report.current.value?.errIndex).toBe(4)
  report.closeErrors()
  await report.showErrors()
  expect([state.errorTab, report.current.value?.errIndex]).toEqual([0, 2])
  // The server finds the lesson, and its readings, by all characters of the game.
  expect(api.analysis.mock.calls).toEqual([[[1, 2, 3, 4]], [[1, 2, 3, 4]]])
})

test('homework shows its accuracy and hands its words on', async () => {
  const { report, state, api, awards } = await open({ report_context: 'homework', hw_record_id: '9' })
  expect([state.homeworkScore, awards.award.mock.calls.length]).toEqual([75, 0])
  await report.challenge()
  // The showing had already fetched the group, and the challenge reuses it.
  expect(api.group).toHaveBeenCalledOnce()
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgLiteracy/pages/wordXxl/index', params: { from: 'xxl_challenge', word_group_id: '88' } })
  expect(report.share()).toMatchObject({ path: '/pkgHomework/pages/wordXxlHomeworkScore/index', params: { from: 'share', record_id: '501', group_id: '88' } })
})

test('a classmate\'s tap counts while the words are still on their way, and after they failed to come', async () => {
  // Without an id the first showing stops before it needs a group, which leaves the pending answer
  // below for the second one.
  const { report, state, api } = await open({ report_context: 'homework', from: 'share', record_id: '' })
  let fail = (_: Error) => {}
  api.group.mockReturnValueOnce(new Promise((_, reject) => { fail = reject }))
  report.load({ record_id: '501', report_context: 'homework', from: 'share' })
  const shown = report.show()
  // The tap has to come after the page's own request has begun, or it wouldn't be joining it.
  await vi.waitFor(() => expect(api.group).toHaveBeenCalled())
  const tapped = report.challenge()
  expect(state.challengeLoading).toBe(true)
  fail(new Error('断网'))
  await Promise.all([shown, tapped])
  // Both waited for one request, so its failure reaches both, and nobody is sent to the game. The
  // next tap starts a new request.
  expect([api.group.mock.calls.length, dialogs.toast?.title, vi.mocked(navigate).mock.calls.length]).toEqual([1, '断网', 0])
  await report.challenge()
  expect(vi.mocked(navigate).mock.lastCall![1].params).toEqual({ from: 'xxl_challenge', word_group_id: '88' })
})

test('playing again names a word group only where there was one', async () => {
  const { report } = await open()
  report.again()
  expect(vi.mocked(navigate).mock.lastCall![1].params).toEqual({ catalog_id: 7 })
})

test('a missing report can be asked for again, and belongs to who asked', async () => {
  const { report, state, api, user } = await open({ record_id: '' })
  expect(state.failure).toBe('报告不存在')
  report.load({ record_id: '501' })
  api.record.mockRejectedValueOnce(new Error('断网'))
  await report.show()
  expect([state.failure, state.loading]).toEqual(['断网', false])
  await report.show()
  expect([state.failure, report.own.value]).toEqual(['', true])
  user.current = { userid: 6 }
  report.hide()
  report.forget()
  await report.show()
  // The three requests are the failed one, its repetition and the one after `forget`. The record
  // still belongs to pupil 5, so pupil 6 doesn't own it.
  expect([report.own.value, api.record.mock.calls.length]).toEqual([false, 3])
})
