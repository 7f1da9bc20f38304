/*
 * Runs the task center against mocked services, navigation and animation, with a clock that the
 * tests move by hand. `open` creates a center and shows it with a given daily list, and the tests
 * then go to tasks or claim rewards and check the list, the state and the calls. What the day's
 * limit put aside is kept in storage rather than in the center, so it outlasts one `open` and is
 * cleared before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { saveBookHistory } from '@/core/books/history'
import type { UserRecord } from '@/core/session/user'
import { dialogs } from '@/platform/dialogs'
import type { PointsTask } from '../shared/records'
import { createTaskCenter } from './taskCenter'

/**
 * The defaults describe an open task that counts as done by the visit alone, so each test
 * overrides just what it is about.
 */
const task = (slug: string, more: Partial<PointsTask> = {}): PointsTask =>
  ({ id: slug, slug, name: slug, vip_point_num: 50, task_status: 1, freq: 'daily', nav_type: 'navigate', nav_url: '/pkgLiteracy/pages/gameHall/index', is_immediate_complete: 1, ...more })
/**
 * The `record_id` is needed: `receive` returns early for a claimable task without one.
 */
const claimable = (slug: string, freq: string) => task(slug, { task_status: 3, record_id: 9, freq })

const api = { info: vi.fn(), ads: vi.fn(), tasks: vi.fn(), receive: vi.fn(), share: vi.fn() }
const points = { completeTask: vi.fn() }
const external = { openMiniProgram: vi.fn() }
const go = vi.fn()
const fly = vi.fn()
let user: UserRecord | null

const open = async (daily: PointsTask[]) => {
  api.tasks.mockResolvedValue({ daily_task_list: daily })
  const center = createTaskCenter({ fly, user: () => user, api, points, go, external })
  await center.show()
  return center
}

beforeEach(() => {
  // Months count from 0, so this is an evening in March. The memory of capped tasks goes by the
  // local day, which is why the clock is fixed.
  vi.useFakeTimers({ now: new Date(2025, 2, 7, 18) })
  localStorage.clear()
  setActivePinia(createPinia())
  dialogs.toast = null
  user = { userid: 7 }
  fly.mockReset()
  api.info.mockReset().mockResolvedValue({ info: { total_usable_point: 980, total_un_gain_point: 300 } })
  api.ads.mockReset().mockResolvedValue({})
  api.share.mockReset().mockResolvedValue({})
  api.receive.mockReset().mockResolvedValue({ gain_status: 0, gain_points: 50, total_usable_point: 1030, un_gain_point: 300 })
  points.completeTask.mockReset().mockResolvedValue({ is_popup: false, is_complete: true, record_id: 5 })
  external.openMiniProgram.mockReset().mockResolvedValue(undefined)
  go.mockReset().mockResolvedValue({ status: 'success', url: '' })
})
afterEach(() => vi.useRealTimers())

// The last column is the number of completions expected. The scored reading expects 0 although its
// other fields are those of a plain visit: its slug is among the activity tasks, for which no
// timer is set.
test.each([
  ['a visit', {}, 1],
  ['a visit that its page has to confirm', { is_immediate_complete: 0 }, 0],
  ['a share', { nav_type: 'share' }, 1],
  ['a mini program', { nav_type: 'miniapp', nav_appid: 'wx1' }, 1],
  ['a reading that is scored', { slug: 'yw_ai_reading_test' }, 0],
])('%s is completed after the pupil has left for it: %j', async (_, more, completions) => {
  const center = await open([task('visit', more)])
  await center.go(center.daily.value[0]!)
  // Hiding leaves the timer running, as the pupil is then on the task's own page. The 800 ms match
  // the delay before completion, and the async advance also lets the mocked answer arrive, which
  // turns the status to 3.
  center.hide()
  await vi.advanceTimersByTimeAsync(800)
  expect(points.completeTask).toHaveBeenCalledTimes(completions)
  expect(center.daily.value[0]!.task_status).toBe(completions ? 3 : 1)
})

test('a mini program that didn\'t open, and another pupil, complete nothing', async () => {
  const center = await open([task('app', { nav_type: 'miniapp' }), task('visit')])
  external.openMiniProgram.mockRejectedValue(new Error('missing'))
  await center.go(center.daily.value[0]!)
  await center.go(center.daily.value[1]!)
  // The mini program failed before a timer was set, but the visit has set one. Forgetting the
  // pupil clears it, so nothing fires within the 1000 ms.
  center.forget()
  await vi.advanceTimersByTimeAsync(1000)
  expect(points.completeTask).not.toHaveBeenCalled()
})

// The empty `nav_url` falls back to the home page. Without a textbook that page itself is opened;
// with one of grade 2 the morning reading opens at `classIndex` 1.
test('a task of the home page opens what belongs to the pupil\'s textbook', async () => {
  const center = await open([task('yw_morning_reading', { nav_type: 'switchTab', nav_url: '' })])
  await center.go(center.daily.value[0]!)
  saveBookHistory({ book_id: 4, grade_id: 2 } as Parameters<typeof saveBookHistory>[0])
  await center.go(center.daily.value[0]!)
  expect(go.mock.calls).toEqual([['switchTab', { url: '/pages/index/index' }], ['navigateTo', { url: '/pkgLiteracy/pages/mornRead/index', params: { classIndex: 1 } }]])
})

// What was put aside is the task's price less what was credited: 50 - 20 = 30. The 330 in the
// answer can't be used for that, since it includes 300 from earlier days.
test.each([
  ['in full, whatever waits from yesterday', { gain_points: 50, un_gain_point: 300 }, 50, 0],
  ['in part', { gain_points: 20, un_gain_point: 330 }, 20, 30],
])('a reward is credited %s', async (_, answer, receivePoint, extraPoint) => {
  api.receive.mockResolvedValue({ gain_status: 0, total_usable_point: 980 + receivePoint, ...answer })
  const center = await open([claimable('read', 'daily')])
  // A claim reloads the list and the balance. Questions that are never answered keep that reload
  // from overwriting what the claim itself has set.
  for (const question of [api.tasks, api.info]) question.mockReturnValue(new Promise(() => {}))
  await center.receive(center.daily.value[0]!)
  expect(center.state).toMatchObject({ received: true, receivePoint, extraPoint, busy: false })
  expect(fly).toHaveBeenCalledWith(980, receivePoint, undefined)
  expect([center.daily.value[0]!.task_status, center.account.state.points, center.account.state.delay]).toEqual([2, 980 + receivePoint, answer.un_gain_point])
})

test.each<[string, () => void, string | undefined]>([
  ['yesterday\'s reward', () => {}, undefined],
  ['a reward that was claimed elsewhere', () => api.receive.mockRejectedValue(new ApiError('这份奖励已经领取过了', 404)), '这份奖励已经领取过了'],
])('after claiming %s, the list says what is left for today', async (_, prepare, told) => {
  const center = await open([claimable('read', 'daily')])
  prepare()
  api.tasks.mockResolvedValue({ daily_task_list: [task('read')] })
  await center.receive(center.daily.value[0]!)
  // The reload is started but not awaited by `receive`, so the new list may come after it returns.
  await vi.waitFor(() => expect(center.daily.value[0]!.task_status).toBe(1))
  expect(dialogs.toast?.title).toBe(told)
})

test('a list that was asked for before a claim doesn\'t offer the reward again', async () => {
  const center = await open([claimable('read', 'daily')])
  center.hide()
  let answer = (_: unknown) => {}
  const done = { daily_task_list: [task('read', { task_status: 2 })] }
  // The first question stays open until `answer` is called; later ones get the list in which the
  // task is done.
  api.tasks.mockReturnValueOnce(new Promise((resolve) => { answer = resolve })).mockResolvedValue(done)
  const showing = center.show()
  await center.receive(center.daily.value[0]!)
  // The old list arrives last and still calls the reward claimable. The claim has dropped that
  // load, so the status stays 2.
  answer({ daily_task_list: [claimable('read', 'daily')] })
  await showing
  expect(center.daily.value.map(({ task_status }) => task_status)).toEqual([2])
})

test('what the day\'s limit put aside isn\'t offered again today, and a single task never', async () => {
  api.receive.mockResolvedValue({ gain_status: 1, gain_points: 0, total_usable_point: 980, un_gain_point: 350 })
  const tasks = [claimable('read', 'daily'), claimable('hello', 'once')]
  const center = await open(tasks)
  // Each claim replaces the center's list, but the loop goes on over the array it began with,
  // whose second task is still claimable.
  for (const wanted of center.daily.value) await center.receive(wanted)
  expect(center.state).toMatchObject({ receivePoint: 0, extraPoint: 50 })
  // Each call opens a new center, and the server still reports both as claimable, so a 2 can come
  // only from storage.
  const states = async () => (await open(tasks)).daily.value.map(({ task_status }) => task_status)
  expect(await states()).toEqual([2, 2])
  // On the next day the daily task is offered again, while the single one stays done.
  vi.setSystemTime(new Date(2025, 2, 8, 7))
  expect(await states()).toEqual([3, 2])
})
