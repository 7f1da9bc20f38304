/*
 * Drives the reward of one task with a mocked api and a fresh store: each test opens a task with
 * its waiting ids, taps `receive` and reads the state, the toast or the calls made. Together they
 * pin the order of claims, the split between completing a task and claiming it, a claim that
 * overtakes a load, and the refusals that complete nothing.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserRecord } from '@/core/session/user'
import { dialogs } from '@/platform/dialogs'
import { createTaskReward } from './taskReward'

const user: UserRecord = { userid: 7 }
const api = { taskItem: vi.fn(), complete: vi.fn(), receive: vi.fn() }

/**
 * The waiting ids decide the status: with [4, 5] `done_status` is 3, with [] it is 1. The page is
 * shown before it is returned, because `receive` ignores taps until an item has loaded.
 */
const open = async (slug: string, un_receive_ids: number[], more = {}) => {
  api.taskItem.mockResolvedValue({ detail: { slug, times: 2, vip_point_num: 60, ...more }, status: { usable_point: 10, un_receive_ids, done_status: un_receive_ids.length ? 3 : 1, done_times: 0 } })
  const page = createTaskReward({ user: () => user, api })
  page.load({ slug })
  await page.show()
  return page
}

beforeEach(() => {
  setActivePinia(createPinia())
  dialogs.toast = null
  api.complete.mockReset().mockResolvedValue({ record_id: 9 })
  api.receive.mockReset().mockResolvedValue({ gain_status: 0, total_usable_point: 70 })
})

test('waiting rewards are claimed one after the other, the oldest first', async () => {
  const page = await open('visit', [4, 5])
  await page.receive()
  expect([page.isUsedUp.value, page.state.points, dialogs.toast?.title]).toEqual([false, 70, '领取成功'])
  await page.receive()
  // Nothing is left for this tap: the status is done by now, so it returns before any call.
  await page.receive()
  expect(page.isUsedUp.value).toBe(true)
  expect(api.receive.mock.calls.map(([, id]) => id)).toEqual([4, 5])
  expect(api.complete).not.toHaveBeenCalled()
})

test('what was completed but not claimed is only claimed the next time', async () => {
  const page = await open('visit', [])
  api.receive.mockResolvedValueOnce({ gain_status: 1 })
  // The reload after the failed claim has to fail as well, or its answer without waiting ids would
  // replace the id 9 that `complete` has kept.
  api.taskItem.mockRejectedValueOnce(new TypeError('offline'))
  await page.receive()
  expect(dialogs.toast?.title).toBe('今日mirel领取额度已达上限')
  await page.receive()
  expect([api.complete.mock.calls.length, page.isUsedUp.value]).toEqual([1, true])
})

test('a reward is claimed at once while the page is asked for again, and the older answer changes nothing', async () => {
  const page = await open('visit', [4])
  const before = page.item.value
  let answer = (_: unknown) => {}
  api.taskItem.mockReturnValue(new Promise((resolve) => { answer = resolve }))
  page.hide()
  const showing = page.show()
  await page.receive()
  answer(before)
  await showing
  expect([page.isUsedUp.value, page.state.points, page.state.loading]).toEqual([true, 70, false])
})

test.each([
  ['yw_ai_reading_test', {}, '请先完成测评'],
  ['visit', { is_expired: true }, '活动已过期'],
])('%s %j can\'t be had here', async (slug, more, reason) => {
  const page = await open(slug, [], more)
  await page.receive()
  expect([dialogs.toast?.title, api.complete.mock.calls.length]).toEqual([reason, 0])
})
