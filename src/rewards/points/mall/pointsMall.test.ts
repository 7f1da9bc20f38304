/*
 * Checks the points mall as a whole against a fake server: paging and filtering of the goods,
 * exchanging decorations, and claiming pending points. Each test starts with a new mall, a balance
 * of 100, 30 points pending and a list of one frame and one gift. Answers that never come or come
 * late are used to show what the mall does without waiting for them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { ApiError } from '@/core/api/errors'
import type { UserRecord } from '@/core/session/user'
import { dialogs } from '@/platform/dialogs'
import type { PointsGoods } from '../shared/records'
import { createPointsMall, type PointsMall } from './pointsMall'

const row = (id: number, more: Partial<PointsGoods> = {}): PointsGoods => ({ id, name: `礼物${id}`, cover: '', type: 2, vip_point_num: 100, ...more })
/**
 * Ids run on from the first one: rows(20, 20) yields 20 to 39.
 */
const rows = (from: number, count: number) => Array.from({ length: count }, (_, index) => row(from + index))
const frame = row(401, { type: 4 })

const api = { info: vi.fn(), ads: vi.fn(), goods: vi.fn(), exchange: vi.fn(), receive: vi.fn() }
/**
 * One reactive object serves all tests, so it is changed in place and set back before each of
 * them.
 */
const entry = reactive({ status: 'ready' as 'loading' | 'ready', assocDistributor: null, channelSetting: null as { need_mirel_discount_entry: string } | null })
let user: UserRecord | null
let mall: PointsMall

beforeEach(() => {
  setActivePinia(createPinia())
  dialogs.toast = null
  user = { userid: 7 }
  Object.assign(entry, { status: 'ready', channelSetting: null })
  api.info.mockReset().mockResolvedValue({ info: { total_usable_point: 100, total_un_gain_point: 30 } })
  api.ads.mockReset().mockResolvedValue({})
  api.goods.mockReset().mockResolvedValue({ list: [frame, row(1)] })
  api.exchange.mockReset().mockResolvedValue(null)
  // The usual answer pays out all 30 pending points: 100 + 30 = 130.
  api.receive.mockReset().mockResolvedValue({ gain_status: 0, gain_points: 30, total_usable_point: 130, un_gain_point: 0 })
  mall = createPointsMall({ entry, user: () => user, api, dressed: async () => {} })
})

test('goods come by twenties, each once, until a page is not full', async () => {
  // The second page repeats id 20, so 40 rows make 39 goods. It is still full, hence end stays
  // false until the empty third page.
  api.goods.mockResolvedValueOnce({ list: rows(1, 20) }).mockResolvedValueOnce({ list: rows(20, 20) }).mockResolvedValueOnce({ list: [] })
  await mall.show()
  await mall.list()
  expect([mall.goods.value.length, mall.state.end]).toEqual([39, false])
  await mall.list()
  // Once the end is reached this call asks for nothing, and neither does showing the page again:
  // the count stays at 3.
  await mall.list()
  expect([mall.state.end, api.goods.mock.calls.length]).toEqual([true, 3])
  mall.hide()
  await mall.show()
  expect([mall.goods.value.length, api.goods.mock.calls.length]).toEqual([39, 3])
})

test('who comes for coupons waits until it is known whether there are any', async () => {
  entry.status = 'loading'
  // Type 1 is the tab of coupons. While entry is loading, showing the page must not ask for goods
  // yet.
  mall.load({ type: '1' })
  await mall.show()
  expect(api.goods).not.toHaveBeenCalled()
  Object.assign(entry, { status: 'ready', channelSetting: { need_mirel_discount_entry: '1' } })
  mall.entryKnown()
  expect(api.goods.mock.lastCall![0]).toMatchObject({ types: [1] })
})

test('the latest choice of a tab counts, whichever answer comes last', async () => {
  await mall.show()
  let answer = (_: unknown) => {}
  // The first choice gets an answer that the test holds back, the second one that comes at once.
  api.goods.mockReturnValueOnce(new Promise((resolve) => { answer = resolve })).mockResolvedValueOnce({ list: [frame] })
  mall.filter(2, 50_001)
  mall.filter(3)
  // The request made by show is skipped. The band 50_001 asks for 50_000 upwards, and choosing a
  // tab without a band returns to 0 and 0.
  expect(api.goods.mock.calls.slice(1).map(([query]) => [query.types, query.min_point, query.max_point])).toEqual([[[2], 50_000, 0], [[3, 4], 0, 0]])
  await vi.waitFor(() => expect(mall.goods.value).toEqual([frame]))
  // The answer to the abandoned choice arrives last and must not replace the frame.
  answer({ list: rows(1, 5) })
  await Promise.resolve()
  expect(mall.goods.value).toEqual([frame])
})

test('an exchange is told at once, and the balance follows behind', async () => {
  await mall.show()
  // The balance never arrives, so exchange would hang here if it waited for it.
  api.info.mockReturnValue(new Promise(() => {}))
  mall.decorate(frame)
  await mall.exchange()
  expect(mall.state).toMatchObject({ busy: false, exchangePopup: true, exchangeTitle: '兑换成功' })
  expect(mall.goods.value[0]!.is_exchange).toBe(true)
})

// Both cases skip the confirmation and go straight to the popup. The first costs 101 against a
// balance of 100; the second is affordable but already exchanged.
test.each([
  ['too dear', row(402, { type: 4, vip_point_num: 101 }), 'mirel不足，无法兑换', true],
  ['owned already', row(402, { type: 4, is_exchange: true }), '重复兑换', false],
])('what is %s isn\'t asked about', async (_, goods, exchangeTitle, toGet) => {
  await mall.show()
  mall.decorate(goods)
  expect(mall.state).toMatchObject({ confirm: false, exchangePopup: true, exchangeTitle, toGet })
})

test('without a balance the server decides, and the next showing asks for it again', async () => {
  // Only the first request for the balance fails; the one after the return gets the usual 100.
  api.info.mockRejectedValueOnce(new ApiError('设备时间不正确，请校准后重试', 403))
  await mall.show()
  expect(mall.state.failure).toBe('设备时间不正确，请校准后重试')
  // A price of 5000 would be refused with a known balance of 100. With the balance unknown, the
  // confirmation opens all the same.
  mall.decorate(row(402, { type: 4, vip_point_num: 5000 }))
  expect(mall.state.confirm).toBe(true)
  mall.hide()
  await mall.show()
  expect([mall.state.failure, mall.account.state.points]).toEqual(['', 100])
})

test('an exchange that ends behind the pupil\'s back is told on return', async () => {
  await mall.show()
  mall.decorate(frame)
  const exchanging = mall.exchange()
  mall.hide()
  await exchanging
  // The request is over, so busy is cleared, but the popup waits until the page is shown again.
  expect([mall.state.exchangePopup, mall.state.busy]).toEqual([false, false])
  await mall.show()
  expect([mall.state.exchangeTitle, mall.goods.value[0]!.is_exchange]).toEqual(['兑换成功', true])
})

test('after an exchange that failed, fresh goods and a fresh balance tell whether it was made', async () => {
  await mall.show()
  mall.decorate(frame)
  api.exchange.mockRejectedValueOnce(new ApiError('mirel不足', 400))
  // These answers are set after the first showing, so 40 points and the exchanged frame prove that
  // both were asked for again after the failure.
  api.info.mockResolvedValue({ info: { total_usable_point: 40 } })
  api.goods.mockResolvedValue({ list: [{ ...frame, is_exchange: true }] })
  await mall.exchange()
  expect(dialogs.toast?.title).toBe('mirel不足')
  await vi.waitFor(() => expect([mall.account.state.points, mall.goods.value]).toEqual([40, [{ ...frame, is_exchange: true }]]))
})

test('pending points are claimed, and at the day\'s limit stay where they are', async () => {
  await mall.show()
  // At the limit nothing is gained and the 30 stay pending, yet the popup opens with 0. The next
  // claim gets the usual answer and pays them out.
  api.receive.mockResolvedValueOnce({ gain_status: 1, gain_points: 0, total_usable_point: 100, un_gain_point: 30 })
  await mall.receive()
  expect([mall.state.received, mall.state.receivedPoint, mall.account.state.delay]).toEqual([true, 0, 30])
  await mall.receive()
  expect([mall.state.receivedPoint, mall.account.state.points, mall.account.state.delay]).toEqual([30, 130, 0])

  // Closed first, so that received being false at the end shows that the last answer opened no
  // popup.
  mall.closeReceived()
  // Nothing gained and nothing pending, with a status of 0, is told by a toast.
  api.receive.mockResolvedValueOnce({ gain_status: 0, gain_points: 0, total_usable_point: 130, un_gain_point: 0 })
  await mall.receive()
  expect([mall.state.received, dialogs.toast?.title]).toEqual([false, '这份奖励已经领取过了'])
})
