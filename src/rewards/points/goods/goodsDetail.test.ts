/*
 * Checks the page of a single article in the points mall against a fake server and fake timers.
 * open loads goods 5 with a price of 100, which the starting balance of 100 just covers, and each
 * test overrides what it needs. The cases follow an exchange from the countdown through success,
 * refusal and absence, and then the wish.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { pointsService } from '@/core/points'
import { usePointsStore } from '@/core/points/store'
import type { UserRecord } from '@/core/session/user'
import { dialogs } from '@/platform/dialogs'
import { createGoodsDetail } from './goodsDetail'

const user: UserRecord = { userid: 7 }
const api = { info: vi.fn(), ads: vi.fn(), detail: vi.fn(), exchange: vi.fn(), wish: vi.fn() }
const openWeb = vi.fn()

const open = async (goods: object) => {
  api.detail.mockResolvedValue({ id: 5, name: '书券', cover: '', type: 2, vip_point_num: 100, ...goods })
  const page = createGoodsDetail({ channel: () => '晨光书店', user: () => user, api, openWeb })
  page.load({ goods_id: '5' })
  await page.show()
  return page
}

beforeEach(() => {
  // The countdown runs on setInterval, so seconds pass only when a test advances them.
  vi.useFakeTimers()
  setActivePinia(createPinia())
  dialogs.toast = null
  openWeb.mockReset()
  // The reset also drops rejections and calls left by an earlier test. detail needs none, as open
  // sets it anew.
  api.info.mockReset().mockResolvedValue({ info: { total_usable_point: 100 } })
  api.ads.mockReset().mockResolvedValue({})
  api.exchange.mockReset().mockResolvedValue(null)
  api.wish.mockReset().mockResolvedValue(null)
})
afterEach(() => vi.useRealTimers())

test('a coupon can be confirmed after ten seconds, each time anew', async () => {
  const page = await open({ type: 1 })
  page.confirm()
  // Nine of the ten seconds leave 1, and exchange returns without asking the server.
  vi.advanceTimersByTime(9000)
  await page.exchange()
  expect([page.state.seconds, api.exchange.mock.calls.length]).toEqual([1, 0])
  page.close()
  page.confirm()
  // Closing stops the old countdown, so a new confirmation begins at 10 and not at the 1 that was
  // left.
  expect(page.state.seconds).toBe(10)
  vi.advanceTimersByTime(10_000)
  api.info.mockResolvedValue({ info: { total_usable_point: 0 } })
  await page.exchange()
  await vi.waitFor(() => expect([page.account.state.points, openWeb.mock.calls.length]).toEqual([0, 1]))
})

test('too few points are told, and after a refusal the balance is asked for anew', async () => {
  // 101 against a balance of 100: one point short is enough to keep the dialog closed.
  const dear = await open({ vip_point_num: 101 })
  dear.confirm()
  expect([dear.state.modal, dialogs.toast?.title]).toEqual(['', 'mirel不足，无法兑换'])

  api.exchange.mockRejectedValue(new ApiError('已经换完了', 400))
  const page = await open({})
  page.confirm()
  // Changed after the page was shown, so a balance of 30 can only come from a request made after
  // the refusal.
  api.info.mockResolvedValue({ info: { total_usable_point: 30 } })
  await page.exchange()
  await vi.waitFor(() => expect(page.account.state.points).toBe(30))
  expect([dialogs.toast?.title, page.state.busy, openWeb.mock.calls.length]).toEqual(['已经换完了', false, 0])
})

test('whoever was away while an exchange succeeded hears of it on return, once', async () => {
  // The executor puts the real resolve here, which lets the test answer after the page is hidden.
  let answer = () => {}
  api.exchange.mockReturnValue(new Promise<void>((resolve) => { answer = resolve }))
  const page = await open({})
  page.confirm()
  const exchange = page.exchange()
  page.hide()
  const refresh = vi.spyOn(pointsService, 'refresh').mockResolvedValue()
  answer()
  await exchange
  expect([dialogs.toast, openWeb.mock.calls.length]).toEqual([null, 0])
  // The page in view by now shows the balance.
  expect(refresh).toHaveBeenCalledOnce()
  await page.show()
  expect(dialogs.toast?.title).toBe('兑换成功')
  dialogs.toast = null
  // A second return finds nothing left to tell.
  page.hide()
  await page.show()
  expect(dialogs.toast).toBe(null)
})

test('the price is off the balance at once, also while the article about the exchange opens', async () => {
  const page = await open({ vip_point_num: 30 })
  page.confirm()
  // This request never ends, so the 70 must come from taking 30 off 100 on the spot and not from
  // the server.
  api.info.mockReturnValue(new Promise(() => {}))
  // Opening the article hides the page, which cancels the account's requests. The price has to be
  // taken off before that.
  openWeb.mockImplementation(page.hide)
  await page.exchange()
  expect([page.account.state.points, usePointsStore().points]).toEqual([70, 70])
})

test('what is free is no wish, and what is wished for is wished for once', async () => {
  const free = await open({ vip_point_num: 0 })
  free.wish()
  expect(free.state.modal).toBe('')
  const page = await open({})
  page.wish()
  // The failure leaves the dialog open, so the next setWish can try again without another call of
  // wish.
  api.wish.mockRejectedValueOnce(new TypeError('offline'))
  await page.setWish()
  expect([page.state.modal, dialogs.toast?.title]).toEqual(['wish', '设置失败，请重试'])
  await page.setWish()
  // The goods are marked as wished for by now, so this call opens no dialog.
  page.wish()
  expect([page.state.modal, page.detail.value!.is_wish]).toEqual(['', true])
})
