import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { type PageModel, usePage } from '@/core/page/usePage'
import { storage } from '@/core/services'
import { useMembershipStore } from '@/core/session/stores'
import { pageKey } from '@/platform/usePage'
import { createHomeworkDetail } from '../classHomeworkDetail/homeworkDetail'
import { createClassHomework } from './classHomework'

const navigate = vi.hoisted(() => vi.fn(async () => ({ status: 'success', url: '' })))
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate }))

const room = { id: 61, class_id: 6001, name: '二（3）班' }
const students = [{ id: 1, memberid: 11, nickname: '小语', classrooms: [room] }, { id: 2, memberid: 12, nickname: '小文', classrooms: [room] }]

beforeEach(() => {
  setActivePinia(createPinia())
  storage.remove('homework_child')
  navigate.mockClear()
})

function openList(query: Record<string, string>) {
  const answers: (() => void)[] = []
  const teach = {
    getStudents: vi.fn(() => new Promise<{ list: typeof students }>(resolve => answers.push(() => resolve({ list: students })))),
    getHomeworkPage: vi.fn(async (_: object) => ({ list: [], has_more: false })),
    getLevelPlans: vi.fn(async () => ({ list: [] })),
  }
  const page = createClassHomework({ teach, storage, isPartner: () => true, groups: { save: vi.fn() } } as never)
  page.load(query)
  void page.show()
  const answer = async () => {
    answers.splice(0).forEach(give => give())
    await vi.waitFor(() => expect(page.state.loading).toBe(false))
  }
  return { page, teach, answer }
}

test('of siblings in one class the one opens that the link names, else the one that was looked at last', async () => {
  const opened = async (query = {}) => {
    const { page, answer } = openList({ class_id: '6001', ...query })
    await answer()
    return page
  }
  const child = async (query?: object) => (await opened(query)).selected.value?.nickname
  expect(await child()).toBe('小语')
  expect([await child({ nickname: '小文' }), await child()]).toEqual(['小文', '小文']);
  (await opened()).choose(0)
  expect(await child()).toBe('小语')
})

test('another child can be chosen while the list is renewed, and stays', async () => {
  const { page, teach, answer } = openList({})
  await answer()
  page.hide()
  void page.show()
  page.choose(1)
  await answer()
  expect(page.selected.value?.nickname).toBe('小文')
  expect(teach.getHomeworkPage.mock.lastCall![0]).toMatchObject({ student_id: 2 })
})

test('a tap on a task waits until it is known whether it has just been done', async () => {
  const task = { id: 8101, behavior: 'read', chapter_id: 5, is_done: 0 }
  let answer = (_: object) => {}
  const queryHomeworks = vi.fn(async () => ({ list: [task] }) as object)
  const page = createHomeworkDetail({ teach: { queryHomeworks }, groups: { load: () => ({ homeworkIds: [8101], studentMemberId: 11 }) } } as never)
  page.load()
  await page.show()
  page.hide()
  queryHomeworks.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  const renewed = page.show()
  page.open(page.state.items[0]!)
  expect([page.state.opening, navigate.mock.calls.length]).toEqual([true, 0])
  answer({ list: [{ ...task, is_done: 1, done_record: { id: 1, record_id: 77, score: 90 } }] })
  await renewed
  expect([page.state.opening, navigate.mock.lastCall]).toMatchObject([false, ['navigateTo', { url: '/pkgReading/pages/score/index', params: { scoreid: 77 } }]])
})

test('whoever signs in again finds the same child and the opened tasks, another family neither', async () => {
  const signIn = (userid?: number) => useMembershipStore().syncUser(userid ? { userid } : null)
  const coverPage = (model: PageModel) =>
    mount({ setup: () => void usePage(() => model), render: () => null }, { global: { provide: { [pageKey as symbol]: { id: 1, query: {}, listeners: {} } } } })
  signIn(7)
  const { page: list, answer } = openList({})
  await answer()
  list.choose(1)
  const tasks = createHomeworkDetail({ groups: { load: () => ({ studentMemberId: 12 }) } } as never)
  tasks.load()
  const pages = [list, tasks].map(coverPage)
  signIn()
  signIn(7)
  expect([list.selected.value?.nickname, tasks.state.group?.studentMemberId, tasks.state.failure]).toEqual(['小文', 12, ''])
  signIn(8)
  expect([list.selected.value, tasks.state.group]).toEqual([undefined, null])
  pages.forEach(page => page.unmount())
})
