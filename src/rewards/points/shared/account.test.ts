/*
 * Checks the points account against mocked `info` and `ads` requests, reading the balance from the
 * account and from the store behind it. The pupil and the page's visibility are plain variables
 * which the account reads through functions, so a test can change them while a request is under
 * way. The cases cover normalized payloads, late answers, what a pupil can afford, and when a
 * price is taken off.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { exchangeOf, payOnce } from '@/core/api/payOnce'
import { pointsService } from '@/core/points'
import { usePointsStore } from '@/core/points/store'
import type { UserRecord } from '@/core/session/user'
import { createPointsAccount, type PointsAccount } from './account'
import { normalizePointsPayload } from './normalize'
import type { PointsInfo } from './records'

const info = vi.fn()
const ads = vi.fn()
let user: UserRecord | null
let isActive: boolean
let account: PointsAccount

const balance = (points: number, wish_goods?: PointsInfo['wish_goods']): PointsInfo => ({ info: { total_usable_point: points, total_un_gain_point: 30 }, wish_goods })

beforeEach(() => {
  setActivePinia(createPinia())
  user = { userid: 7 }
  isActive = true
  info.mockReset().mockResolvedValue(balance(120, { id: 3, name: '书', cover: '', type: 2, vip_point_num: 500 }))
  ads.mockReset().mockResolvedValue({ list: [{ nickname: '小满', avatar: '', goods: '铅笔' }] })
  account = createPointsAccount(() => user, () => isActive, { info, ads })
})

// Of the flags here only '1' becomes true; 'true' and 2 become false. Counters that can't be read
// as numbers, such as 'many' or {}, become 0, and so does null.
test('counters become numbers and flags booleans at any depth, and ids stay as they came', () => {
  expect(normalizePointsPayload([
    { id: '7', is_wish: 'true', is_exchange: '1', detail: { vip_point_num: null, type: '12', is_expired: 2 } },
    { un_receive_ids: ['4'], status: { usable_point: 'many', un_gain_point: {} }, record_id: '9' },
    'text',
  ])).toEqual([
    { id: '7', is_wish: false, is_exchange: true, detail: { vip_point_num: 0, type: 12, is_expired: false } },
    { un_receive_ids: ['4'], status: { usable_point: 0, un_gain_point: 0 }, record_id: '9' },
    'text',
  ])
})

test('the balance is there without waiting for who exchanged what, and the whole app knows it', async () => {
  let answer = (_: unknown) => {}
  ads.mockReturnValue(new Promise((resolve) => { answer = resolve }))
  await account.refresh()
  // The 30 is `total_un_gain_point`, the 500 the price of the goods wished for.
  expect([account.state.points, account.state.delay, account.cost, usePointsStore().points]).toEqual([120, 30, 500, 120])
  expect(account.ads).toEqual([])
  // `user` goes before `nickname`, and a missing avatar gets the default picture.
  answer({ list: [{ user: '知远', nickname: '别名', goods: '铅笔' }] })
  await vi.waitFor(() => expect(account.ads).toEqual([{ nickname: '知远', avatar: '/static/home/default_user_logo.png', goods: '铅笔' }]))
})

// The number is the balance expected at the end, never the 120 of the late answer. In the second
// row the account has noticed nothing newer itself; it is the points service that turns the older
// answer away.
test.each<[string, () => void, number]>([
  ['a claim', () => account.update(900), 900],
  ['a newer one', () => pointsService.ask()(20), 20],
  ['the page was left', () => { isActive = false }, 0],
  ['another pupil signed in', () => { user = { userid: 8 } }, 0],
  ['the account was emptied', () => account.reset(), 0],
])('an answer that comes after %s changes nothing', async (_, happen, expected) => {
  // Not awaited yet: the question has been counted and sent when `happen` runs, and its answer is
  // handled only afterwards.
  const asking = account.refresh()
  happen()
  await asking
  expect([account.state.points, usePointsStore().points]).toEqual([expected, expected])
})

test('what another page has spent is off the balance here, too', async () => {
  await account.refresh()
  // A second account with its own state but the same store, so its payment of 100 takes the first
  // one from 120 to 20.
  const goodsPage = createPointsAccount(() => user, () => true, { info })
  await goodsPage.refresh()
  goodsPage.beginPayment(priced(100))()
  expect(account.state.points).toBe(20)
})

const priced = (vip_point_num: number, id = 1) => ({ id, vip_point_num })

test('a balance that could not be loaded never says that a pupil is poor', async () => {
  info.mockRejectedValueOnce(new Error('offline'))
  await expect(account.refresh()).rejects.toThrow('offline')
  // `isKnown` is still false after the failure, so even 5000 passes and the server decides.
  expect(account.affords(priced(5000))).toBe(true)
  await account.refresh()
  expect([account.affords(priced(120)), account.affords(priced(121))]).toEqual([true, false])
})

test('goods that may have been paid already can be asked for again, however little is left', async () => {
  await account.refresh()
  // The rejection leaves the exchange of goods 3 by pupil 7 unanswered, and `affords` looks for
  // just that key. Goods 4 have no such try behind them and are judged by the balance of 120.
  await payOnce(exchangeOf(7, 3), () => Promise.reject(new TypeError('request:fail'))).catch(() => {})
  expect([account.affords(priced(500, 3)), account.affords(priced(500, 4))]).toEqual([true, false])
})

// Each row starts from 120 with a price of 100. 120 - 100 gives 20; 60 - 100 stops at 0; after an
// unanswered try 120 stays, since the points may have been taken already.
test.each<[string, () => unknown, number]>([
  ['at once', () => {}, 20],
  ['but never below nothing', () => account.update(60), 0],
  ['unless it may be off since an earlier try', () => payOnce(exchangeOf(7, 5), () => Promise.reject(new TypeError('request:fail'))).catch(() => {}), 120],
])('an exchange takes its price off %s', async (_, before, points) => {
  await account.refresh()
  await before()
  account.beginPayment(priced(100, 5))()
  expect([account.state.points, usePointsStore().points]).toEqual([points, points])
})

test('a price isn\'t taken off a balance that nobody knows, or that was asked for while the exchange was made', async () => {
  // Nothing was loaded yet. Taking the price off here would also mark the balance as known.
  account.beginPayment(priced(100, 6))()
  expect(account.state.isKnown).toBe(false)
  await account.refresh()
  // `beginPayment` remembers the count of questions. The `refresh` below raises it, so `pay`
  // leaves the 20 alone; taking the price off once more would end at 0.
  const pay = account.beginPayment(priced(100, 6))
  info.mockResolvedValue(balance(20))
  await account.refresh()
  pay()
  expect(account.state.points).toBe(20)
})
