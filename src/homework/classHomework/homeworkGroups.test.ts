/*
 * Checks how tasks are gathered by notice and publishing day, and how the status of a group or a
 * summer plan follows from its flags. No status depends on the clock: whether something has ended
 * is read from time_status_id.
 */
import { expect, test } from 'vitest'
import type { HomeworkItem } from '@/study/classes/teachRecords'
import { groupHomeworkByNotice, toLevelPlanCard } from './homeworkGroups'

const item = (id: number, fields: Partial<HomeworkItem> = {}): HomeworkItem =>
  ({ id, title: '', behavior: 'read', behavior_cn: '', notice: '读一读', publish_at: '2026-07-01 08:05', end_at: '2026-07-03 20:00', ...fields })

test('tasks of one notice and day stand together, also when they come with different pages', () => {
  const first = groupHomeworkByNotice([item(1), item(2, { publish_at: '2026-07-02 08:00' })])
  // The empty end_at is passed over, so the group keeps the deadline of task 1, while the count of
  // done tasks rises to 1.
  const all = groupHomeworkByNotice([item(3, { is_done: 1, end_at: '' })], first)
  expect([...all.values()].map(({ jobs, completedJobs, formattedEndAt }) => [jobs.length, completedJobs, formattedEndAt])).toEqual([
    [2, 1, '07-03（五）20:00'], [1, 0, '07-03（五）20:00'],
  ])
})

// Task 1 is done, so task 2 alone decides: it has ended, and only is_late_submit 1 keeps the group
// open.
test.each([[0, '已截止'], [1, '未完成']])('an open task past its deadline that may come late: %i', (is_late_submit, status) => {
  const [group] = groupHomeworkByNotice([item(1, { is_done: 1 }), item(2, { time_status_id: 2, is_late_submit })]).values()
  expect(group!.status).toBe(status)
})

test('a group is open as long as one of its tasks is', () => {
  const [group] = groupHomeworkByNotice([item(1, { time_status_id: 2 }), item(2)]).values()
  expect(group!.status).toBe('未完成')
})

test('a plan without open levels is done, whatever its flag says', () => {
  // 5 of 5 levels leave none open, which outweighs is_done 0. With 2 completed, 3 stay open and
  // time_status_id decides.
  const plan = { id: 1, practice_days: 5, completed_levels: 5, is_done: 0, publish_at: '', end_at: '2020-01-01 00:00', time_status_id: 2 }
  expect([toLevelPlanCard(plan).status, toLevelPlanCard({ ...plan, completed_levels: 2 }).status]).toEqual(['已完成', '已截止'])
  // The server knows the time, also abroad.
  expect(toLevelPlanCard({ ...plan, completed_levels: 2, time_status_id: 1 }).status).toBe('未完成')
})
