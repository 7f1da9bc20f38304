/*
 * Checks `PointsService` against a mocked API and a fresh Pinia store for each test. The service
 * reads user, partner and clock through functions, so a test can change these variables while a
 * request is on its way. The first half follows the balance: shared loads, failures, and which of
 * several overlapping answers may reach the store. The second half follows completed tasks: merged
 * duplicates, the conditions for a popup, and refusals.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserRecord } from '../session/user'
import { PointsService } from './service'
import { usePointsStore } from './store'

const api = { getUserInfo: vi.fn(), completeTask: vi.fn() }
const xiaoming: UserRecord = { userid: 7 }
let user: UserRecord | null
let partner: boolean
let now: number
let service: PointsService

beforeEach(() => {
  setActivePinia(createPinia())
  user = xiaoming
  partner = false
  now = 1000
  api.getUserInfo.mockReset().mockResolvedValue({ info: { total_usable_point: '120' } })
  api.completeTask.mockReset().mockResolvedValue({ record_id: 5, can_gain_point: '20', un_gain_point: 20, gift_goods: { id: 1 } })
  service = new PointsService({ api, currentUser: () => user, isPartner: () => partner, now: () => now })
})

test('the balance is loaded once for everybody who asks, and again on request', async () => {
  // `refresh` finds a load for the same user already running and joins it. The later one finds
  // none, clears `loadedId` and asks again.
  await Promise.all([service.initialize(), service.refresh(), service.initialize()])
  await service.initialize()
  expect(api.getUserInfo).toHaveBeenCalledOnce()
  expect(service.getPoints()).toBe(120)
  await service.refresh()
  expect(api.getUserInfo).toHaveBeenCalledTimes(2)
})

test('who signs out and in again sees the balance, not 0', async () => {
  await service.initialize()
  // The service still remembers user 7 as loaded; it is the store's 'idle' status that makes
  // `initialize` ask again.
  usePointsStore().$reset()
  await service.initialize()
  expect(service.getPoints()).toBe(120)
})

test('a failed load is told and tried again by the next caller', async () => {
  api.getUserInfo.mockRejectedValueOnce(new Error('offline'))
  // This resolves although the request failed: `loadPoints` puts the error into the store and
  // leaves `loadedId` empty, so the next call doesn't return early.
  await service.initialize()
  expect(usePointsStore()).toMatchObject({ status: 'error', error: 'offline', isKnown: false })
  await service.initialize()
  expect(usePointsStore()).toMatchObject({ status: 'ready', error: '', points: 120 })
})

test('an answer for the previous user is dropped', async () => {
  let answer = (_: unknown) => {}
  api.getUserInfo.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  const old = service.initialize()
  // The running load carries id 7, so user 8 gets one of their own. When the 9999 arrives, the id
  // no longer matches and it is dropped before it reaches the store.
  user = { userid: 8 }
  await service.initialize()
  answer({ info: { total_usable_point: 9999 } })
  await old
  expect(service.getPoints()).toBe(120)
})

test('what an exchange has left is newer than an answer that was on its way', async () => {
  const asked = service.initialize()
  // `initialize` has already drawn number 1, and this update draws and takes number 2. Answer 1 is
  // then below the last one taken and is ignored.
  service.updatePoints(20)
  await asked
  expect(usePointsStore()).toMatchObject({ status: 'ready', points: 20 })
})

test('of several answers the one to the latest question counts, whichever comes last', () => {
  // The questions are numbered 1 to 3. Taking 2 shuts out 1; `updatePoints` draws 4 and so shuts
  // out 3, even though 3 comes last.
  const [first, second, third] = [service.ask(), service.ask(), service.ask()]
  second(20)
  first(120)
  expect(service.getPoints()).toBe(20)
  service.updatePoints(50)
  third(20)
  expect(service.getPoints()).toBe(50)
})

test('after an exchange the balance is asked for anew, though an answer is on its way', async () => {
  let answer = (_: unknown) => {}
  api.getUserInfo.mockReturnValueOnce(new Promise((resolve) => { answer = resolve })).mockResolvedValueOnce({ info: { total_usable_point: 20 } })
  const old = service.initialize()
  // Forgets the running load instead of joining it. The user is the same, so it is the lower
  // question number that stops the late 120.
  await service.askAnew()
  answer({ info: { total_usable_point: 120 } })
  await old
  expect(service.getPoints()).toBe(20)
})

test('equal completions within half a second are one', async () => {
  const first = service.completeTask({ taskSlug: 'yw_listen_book' })
  // The first completion at 1000 is kept until 1500, so 1200 gets the very same result. Another
  // `isShowPopup` makes another key and a second call. At 1600 the first has expired, and a third
  // call goes out.
  now += 200
  expect(await service.completeTask({ taskSlug: 'yw_listen_book' })).toBe(await first)
  await service.completeTask({ taskSlug: 'yw_listen_book', isShowPopup: false })
  expect(api.completeTask).toHaveBeenCalledTimes(2)
  now += 400
  await service.completeTask({ taskSlug: 'yw_listen_book' })
  expect(api.completeTask).toHaveBeenCalledTimes(3)
})

// The limit is met when what can be gained is at least what was earned: 20 against 20 passes, 5
// against 10 doesn't. A gift is shown only along with the popup.
test.each([
  ['within the daily limit', {}, { is_popup: true, show_goods: true }],
  ['above the daily limit', { can_gain_point: 5, un_gain_point: 10 }, { is_popup: false, show_goods: false }],
  ['without a gift', { gift_goods: null }, { is_popup: true, show_goods: false }],
])('the reward popup %s', async (_, answer, expected) => {
  api.completeTask.mockResolvedValue({ record_id: 5, can_gain_point: 20, un_gain_point: 20, gift_goods: {}, ...answer })
  expect(await service.completeTask({ taskSlug: 'teach_yw_read', isShowGoods: true })).toMatchObject({ is_complete: true, record_id: 5, ...expected })
})

test('a partner\'s member completes tasks without a popup', async () => {
  partner = true
  expect(await service.completeTask({ taskSlug: 'teach_yw_read' })).toMatchObject({ is_complete: true, is_popup: false })
})

// The guest is turned away before any call, the rejection is caught in `completeTask`, and the
// changed user is noticed by comparing ids after the answer.
test.each<[string, () => void]>([
  ['a guest', () => { user = null }],
  ['a refused task', () => api.completeTask.mockRejectedValue(new Error('已完成'))],
  ['a change of user', () => api.completeTask.mockImplementation(async () => {
    user = { userid: 8 }
    // An empty answer still counts as an answer, so the refusal here comes from the change of user
    // alone.
    return {}
  })],
])('%s gets no reward and no error', async (_, prepare) => {
  prepare()
  expect(await service.completeTask({ taskSlug: 'teach_yw_read' })).toEqual({ is_popup: false, is_complete: false })
})
