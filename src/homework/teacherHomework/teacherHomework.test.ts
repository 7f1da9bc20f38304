/*
 * Runs the model of a teacher's homework list against a faked teach service, and the pure helpers
 * for grouping and trial routes by themselves. `open` builds the model from a list of pages; a
 * test then calls `show`, which loads page 1, before it asks for more or practises a task. The
 * store, the signed-in user, the `navigate` mock and the toast are shared by the module, so they
 * are set anew before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { useMembershipStore } from '@/core/session/stores'
import { dialogs } from '@/platform/dialogs'
import type { TeacherHomework } from '@/study/classes/teachRecords'
import { createTeacherHomeworkModel } from './teacherHomework'
import { groupTeacherHomework, teacherTrialRoute } from './trials'

// The router keeps its other exports; `navigate` alone is replaced, so calls can be counted
// without a page being opened.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })) }))

beforeEach(() => {
  setActivePinia(createPinia())
  useMembershipStore().syncUser({ userid: 7 })
  vi.mocked(navigate).mockClear()
  dialogs.toast = null
})

/**
 * By default all tasks share notice and publishing time and so fall into one group; `more` changes
 * single fields.
 */
const task = (id: number | undefined, more: object = {}) => ({ id, notice: '周末练习', title: `任务${id}`, behavior: 'read', publish_at: '2026-07-01 08:00', end_at: '2026-07-01 20:05', chapter_id: 500101, ...more }) as TeacherHomework
const tasks = (first: number, count: number) => Array.from({ length: count }, (_, i) => task(first + i))

function open(pages: TeacherHomework[][], following = true) {
  const kept = new Map<string, unknown>()
  // Pages count from 1, and one past the end is empty. The member id comes as the number 90, while
  // the model keeps it as text.
  const fetch = vi.fn(async ({ page }: { page: number }) => ({ list: pages[page - 1] ?? [], ty_memberid: 90 }))
  const parts = {
    teach: { getBridgeHomeworkPage: fetch, getBridgeHomeworkList: fetch },
    isPartner: () => false,
    storage: { getCache: (key: string) => kept.get(key) ?? null, setMark: (key: string, value: unknown) => void kept.set(key, value) },
    isFollowing: async () => following,
    showFollowAccount: vi.fn(),
  }
  return { fetch, model: createTeacherHomeworkModel(parts as never) }
}

test('pages join without copies, and a short one ends the list', async () => {
  // Page 1 has ten rows and counts as full; page 2 has three and ends the list, so the second
  // `more` sends nothing. Task 9 comes twice and is replaced in its place, while both tasks
  // without an id stay.
  const { model, fetch } = open([[...tasks(1, 9), task(undefined)], [task(9, { title: '新的' }), task(undefined), task(10)]])
  await model.show()
  await model.more()
  await model.more()
  expect(fetch).toHaveBeenCalledTimes(2)
  expect(model.state.items.map(({ id }) => id)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, undefined, undefined, 10])
  expect(model.state.items[8]!.title).toBe('新的')
})

test('a page that failed is asked for again and leaves the others in place', async () => {
  const { model, fetch } = open([tasks(1, 10), tasks(11, 3)])
  await model.show()
  // Just the next request fails. The page number hasn't moved on, so `loadAgain` asks for page 2
  // again: 10 + 3 = 13.
  fetch.mockRejectedValueOnce(new Error('断网'))
  await model.more()
  expect([model.state.failure, model.state.items.length]).toEqual(['断网', 10])
  await model.loadAgain()
  expect([model.state.failure, model.state.items.length]).toEqual(['', 13])
})

test('what was published together stands under one title; days are told apart', () => {
  // Task 3 joins task 1 although task 2, of another day, stands between them.
  const groups = groupTeacherHomework([task(1), task(2, { publish_at: '2026-07-02 08:00' }), task(3)])
  expect(groups.map(({ notice, jobs }) => [notice, ...jobs.map(({ key, endAt }) => `${key} ${endAt}`)])).toEqual([
    ['周末练习', '1 07-01（周三）20:05', '3 07-01（周三）20:05'],
    ['周末练习', '2 07-01（周三）20:05'],
  ])
})

test.each([
  ['recite', { homework_id: 1, ty_memberid: '90', from_teacher: '1', id: 500101, group: 'textbook' }],
  ['new-word-xxl', { homework_id: 1, ty_memberid: '90', from_teacher: '1' }],
  ['yw-custom', { homework_id: 1, memberid: '90', from_teacher: '1' }],
])('a teacher tries a task of the kind %s', (behavior, params) => {
  expect(teacherTrialRoute(task(1, { behavior }), '90')?.params).toEqual(params)
})

test.each([
  [task(1, { time_status: '已截止' }), '班级练习已截止'],
  [task(1, { behavior: 'maths' }), '暂不支持此练习类型'],
  [task(undefined), '练习参数缺失'],
])('what can\'t be tried says why', async (record, told) => {
  // `practice` looks for the very same object in the list, so the record has to be served as a
  // page first.
  const { model } = open([[record]])
  await model.show()
  await model.practice(record)
  expect([dialogs.toast?.title, vi.mocked(navigate).mock.calls.length]).toEqual([told, 0])
})

test('whoever doesn\'t follow the account is asked once a day', async () => {
  const { model } = open([[]], false)
  await model.show()
  expect(model.state.subscribeOpen).toBe(true)
  // Hiding closes the question. The model then remembers that it has its answer and doesn't ask at
  // the second `show`.
  model.hide()
  await model.show()
  expect(model.state.subscribeOpen).toBe(false)
})
