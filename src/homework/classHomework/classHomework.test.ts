/*
 * Tests the class homework list and the detail page of its tasks as models, mostly without
 * mounting them. `openList` opens a list whose request for the children stays pending until
 * `answer` is called, so a test can act in between. Navigation is a spy and the database is in
 * memory, but storage is the shared one. What a test leaves there can therefore reach the next,
 * unless it is removed.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { type PageModel, usePage } from '@/core/page/usePage'
import { storage } from '@/core/services'
import { useMembershipStore, useSessionStore } from '@/core/session/stores'
import { pageKey } from '@/platform/usePage'
import { Draft, homeworkPlace } from '@/study/drafts/draft'
import { handedIn } from '@/study/outbox/handedIn'
import { UNSENT_WORK } from '@/study/outbox/outbox'
import { noteDate } from '@/study/drafts/homeworkDates'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import { createHomeworkDetail } from '../classHomeworkDetail/homeworkDetail'
import { createClassHomework } from './classHomework'

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs the spy. The status
 * must not be "failed", or the list would take it that it hasn't led the family on.
 */
const navigate = vi.hoisted(() => vi.fn(async () => ({ status: 'success', url: '' })))
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

const room = { id: 61, class_id: 6001, name: '二（3）班' }
const club = { id: 62, class_id: 6002, name: '朗读社' }
/**
 * `memberid` is `id` + 10, so a mix-up of the two shows: child 1 is member 11.
 */
const child = (id: number, nickname: string, ...classrooms: object[]) => ({ id, memberid: id + 10, nickname, classrooms })
const students = [child(1, '小语', room), child(2, '小文', room)]

beforeEach(() => {
  setActivePinia(createPinia())
  // The child looked at last would otherwise decide which one opens in the next test.
  storage.remove('homework_child')
  navigate.mockClear()
})

function openList(query: Record<string, string>) {
  const answers: ((list: object[]) => void)[] = []
  const teach = {
    getStudents: vi.fn(() => new Promise<{ list: object[] }>(resolve => answers.push(list => resolve({ list })))),
    getHomeworkPage: vi.fn(async (_: object) => ({ list: [], has_more: false })),
    getLevelPlans: vi.fn(async () => ({ list: [] })),
  }
  const page = createClassHomework({ teach, storage, isPartner: () => true, groups: { save: vi.fn() } } as never)
  page.load(query)
  // Not awaited: `show` can't end before `answer` has given the children.
  void page.show()
  const answer = async (list: object[] = students) => {
    // `splice(0)` empties the queue, so each pending request is answered once, even if several
    // have gathered. With none pending, this only waits for the loading to end.
    answers.splice(0).forEach(give => give(list))
    await vi.waitFor(() => expect(page.state.loading).toBe(false))
  }
  return { page, teach, answer }
}

test('of siblings the one opens that the link names, else the one that was looked at last', async () => {
  const opened = async (query = {}) => {
    const { page, answer } = openList({ class_id: '6001', ...query })
    await answer()
    return page
  }
  const child = async (query?: object) => (await opened(query)).selected.value?.nickname
  expect(await child()).toBe('小语')
  // Each call opens a new list. The first finds 小文 by the link and remembers the child, which
  // decides the other two, even where the link names no class.
  expect([await child({ nickname: '小文' }), await child(), await child({ class_id: '' })]).toEqual(['小文', '小文', '小文'])
  // Where both siblings are named, the remembered 小文 wins. 小武 isn't in the class, so the second
  // link leaves 小语 alone, who is remembered in turn.
  expect([await child({ nickname: '小语、小文' }), await child({ nickname: '小语、小武' })]).toEqual(['小文', '小语']);
  (await opened()).choose(0)
  expect(await child()).toBe('小语')
})

test('another child can be chosen while the list is renewed, and stays', async () => {
  const { page, teach, answer } = openList({})
  await answer()
  page.hide()
  void page.show()
  // `hide` has made the list forget that it knows the classes, so this choice goes through
  // `refresh` and not straight to the tasks.
  page.choose(1)
  await answer()
  expect(page.selected.value?.nickname).toBe('小文')
  // The tasks too must be those of the chosen child, not only the name above them.
  expect(teach.getHomeworkPage.mock.lastCall![0]).toMatchObject({ student_id: 2 })
})

test('an open list goes on with who has just joined, else with its own child, whatever became of the classes before', async () => {
  const { page, answer } = openList({ class_id: '6001', nickname: '小语' })
  const shownAfter = async (...list: object[]) => {
    // Each step is a new showing of the same list, so the child shown before is the starting point
    // for the next.
    page.hide()
    void page.show()
    await answer(list)
    return [page.selected.value?.nickname, page.selected.value?.classId]
  }
  await answer([child(1, '小语', room, club)])
  // `show` reads this mark and removes it, so only the first step below looks for a newcomer.
  storage.setRaw('is_show_invite_pop', 1)
  expect(await shownAfter(child(1, '小语', room, club), child(2, '小文', room))).toEqual(['小文', 6001])
  expect(await shownAfter(child(1, '小语', club), child(2, '小文', room))).toEqual(['小文', 6001])
  // 小文's row in class 6001 is gone, so the list falls back on the same child's row in 6002.
  expect(await shownAfter(child(1, '小语', club), child(2, '小文', club))).toEqual(['小文', 6002])
  // Now the child is gone as well. The old tab 1 is limited to the last row, 0, which is 小语's.
  expect(await shownAfter(child(1, '小语', club))).toEqual(['小语', 6002])
})

test('a family that waits for the teacher is led to its application once, above the list, and stays there when it comes back', async () => {
  const pending = { id: 9, class_id: 6004, status: 'pending' }
  const openedBy = async (query: Record<string, string>) => {
    navigate.mockClear()
    // The child sits in no class, so there are no rows and the list leads on: to an application
    // that fits the link, else to joining a class.
    const page = createClassHomework({ teach: { getStudents: async () => ({ list: [child(1, '小语')], apply_records: [pending] }) }, storage, isPartner: () => true } as never)
    page.load(query)
    // The second visit must not navigate again, so one call is expected for both.
    for (let visit = 0; visit < 2; visit++) {
      await page.show()
      page.hide()
    }
    // Element 3 of "/pkgHomework/pages/joinClassAudit/index" is the page's name, as the leading
    // slash makes element 0 empty.
    return (navigate.mock.calls as unknown[][]).map(([type, options]) => [type, (options as { url: string }).url.split('/')[3]])
  }
  expect(await openedBy({})).toEqual([['navigateTo', 'joinClassAudit']])
  // A card invites to another class.
  expect(await openedBy({ class_id: '6001' })).toEqual([['navigateTo', 'classJoin']])
})

const task = (id: number, publish_at = '2026-07-01 08:00') => ({ id, notice: '读一读', publish_at, end_at: '', is_done: 1 })

test('a practice whose tasks go on in the next piece waits for that; if it doesn\'t come, what there is is shown', async () => {
  const { page, teach, answer } = openList({})
  const counts = () => [...page.state.groups.values()].map(({ jobs }) => jobs.length)
  // Queues one answer for each page of tasks. That is early enough before `answer`, because tasks
  // are asked for only once the children are known.
  const piece = (has_more: boolean, ...list: object[]) => teach.getHomeworkPage.mockResolvedValueOnce({ list, has_more } as never)
  piece(true, task(1, '2026-07-02 08:00'), task(2), task(3))
  piece(true, task(4), task(5, '2026-06-30 08:00'))
  teach.getHomeworkPage.mockRejectedValueOnce(new Error('offline'))
  await answer()
  // Tasks 2 and 3 are of the last day in the piece and more is to come, so they are held back.
  expect(counts()).toEqual([1])
  await page.more()
  // Task 4 completes that day with 2 and 3. Now task 5 waits, being the last day of its piece.
  expect(counts()).toEqual([1, 3])
  await page.more()
  // The third piece fails, so task 5 is shown as it is, beside the failure.
  expect([counts(), page.state.failure]).toEqual([[1, 3, 1], 'offline'])
})

test('plans and tasks come together, and each without the other if that fails', async () => {
  const { page, teach, answer } = openList({})
  let arrive = (_: object) => {}
  teach.getLevelPlans.mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }) as never)
  teach.getHomeworkPage.mockResolvedValue({ list: [task(1)], has_more: false } as never)
  const answered = answer()
  await vi.waitFor(() => expect(teach.getHomeworkPage).toHaveBeenCalled())
  // Gives the tasks' answer time to be processed; without it, 0 cards would prove nothing about
  // waiting for the plans.
  await new Promise(resolve => setTimeout(resolve))
  expect(page.cards.value).toBe(0)
  arrive({ list: [{ id: 1 }] })
  await answered
  expect(page.cards.value).toBe(2)

  teach.getLevelPlans.mockRejectedValueOnce(new Error('offline'))
  // The rest of the second practice is still to be asked for.
  teach.getHomeworkPage.mockResolvedValue({ list: [task(1, '2026-07-02 08:00'), task(2)], has_more: true } as never)
  // The classes are known in this showing, so only tasks and plans are asked for, and the next
  // `answer` has just the loading to wait for.
  page.choose(1)
  await answer()
  // Task 1 is shown although the plans failed. Task 2 stays back: waiting tasks are released only
  // if the tasks themselves fail or there is no card at all.
  expect([page.cards.value, page.state.failure]).toEqual([1, 'offline'])
})

test('a tap on a task waits until it is known whether it has just been done', async () => {
  const task = { id: 8101, behavior: 'read', chapter_id: 5, is_done: 0 }
  let answer = (_: object) => {}
  const queryHomeworks = vi.fn(async () => ({ list: [task] }) as object)
  const page = createHomeworkDetail({ teach: { queryHomeworks }, groups: { load: () => ({ homeworkIds: [8101], studentMemberId: 11 }) } } as never)
  page.load()
  await page.show()
  page.hide()
  // Holds the second answer back, so that the tap falls between the request and its result.
  queryHomeworks.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  const renewed = page.show()
  page.open(page.state.items[0]!)
  expect([page.state.opening, navigate.mock.calls.length]).toEqual([true, 0])
  answer({ list: [{ ...task, is_done: 1, done_record: { id: 1, record_id: 77, score: 90 } }] })
  await renewed
  // The tap leads to the score with `record_id` 77, which only the renewed answer contains.
  expect([page.state.opening, navigate.mock.lastCall]).toMatchObject([false, ['navigateTo', { url: '/pkgReading/pages/score/index', params: { scoreid: 77 } }]])
})

/**
 * Both stores need the same userid: 7 is also part of the places under which the tests below keep
 * their work.
 */
const signInBoth = () => {
  useMembershipStore().syncUser({ userid: 7 })
  useSessionStore().userInfo = { userid: 7 }
}

test('both lists tell the server from when on a child\'s homework counts, also of what an earlier version has left', async () => {
  signInBoth()
  // Only `Date` is faked; timers go on running, which `vi.waitFor` in `answer` depends on.
  vi.useFakeTimers({ now: 1_800_000_000_000, toFake: ['Date'] })
  const left = (homework: number, member: number, kind: string) => new Draft<{ at?: number }>(homeworkPlace(7, homework, member) + kind)
  // Two drafts of homework 8117 lie a minute apart, and the earlier one counts. 8118 belongs to
  // member 12, so it must be missing from what is sent for member 11.
  await left(8117, 11, 'voice/').keep('0000', {})
  await left(8118, 12, 'media/').keep('1', {})
  vi.advanceTimersByTime(60_000)
  await left(8117, 11, 'photo/').keep('1', {})
  // The `at` in the content goes before the time of keeping.
  await left(8119, 11, 'begun/').keep('1', { at: 1_700_000_000_000 })
  await left(8120, 11, 'words/').keep('1', {})
  noteDate(homeworkPlace(7, 8121, 11))
  // In seconds, though the clock gives milliseconds: 60,000 ms after the start make 1,800,000,060.
  // 8120 has only "words" and gets no date.
  const counts_from = { 8117: 1_800_000_000, 8119: 1_700_000_000, 8121: 1_800_000_060 }
  const { teach, answer } = openList({})
  await answer()
  expect(teach.getHomeworkPage).toHaveBeenCalledWith(expect.objectContaining({ counts_from }))
  const queryHomeworks = vi.fn(async () => ({ list: [{}] }))
  const page = createHomeworkDetail({ teach: { queryHomeworks }, groups: { load: () => ({ homeworkIds: [8117], studentMemberId: 11 }) } } as never)
  page.load()
  await page.show()
  // The detail page shows 8117 alone, yet sends the dates of all three.
  expect(queryHomeworks).toHaveBeenCalledWith(expect.objectContaining({ counts_from }))
  vi.useRealTimers()
})

test('work on its way has no deadline any more', async () => {
  signInBoth()
  // The class had it once, and was given it back.
  handedIn.add(homeworkPlace(7, 8117, 11))
  // The ids are text here and numbers in the tasks; the two must still be matched.
  storage.setRaw(UNSENT_WORK, [{ key: 'a', userid: 7, path: HAND_IN_HOMEWORK, body: { homework_id: '8117', memberid: '11' }, at: Date.now() }])
  const homeworkIds = [8117, 8118]
  const tasks = homeworkIds.map(id => ({ id, behavior: 'yw-word-paper', time_status_id: 2 }))
  const page = createHomeworkDetail({ teach: { queryHomeworks: async () => ({ list: tasks }) }, groups: { load: () => ({ homeworkIds, studentMemberId: 11 }) } } as never)
  page.load()
  await page.show()
  page.state.items.forEach(page.open)
  // Both tasks have the same `time_status_id`, and both are tapped. Only 8117, whose work is still
  // in the outbox, opens.
  expect(navigate.mock.calls).toMatchObject([['navigateTo', { url: '/pkgHomework/pages/dictationPaper/index', params: { homework_id: 8117 } }]])
  storage.remove(UNSENT_WORK)
})

test('whoever signs in again finds the same child and the opened tasks, another family neither', async () => {
  const signIn = (userid?: number) => useMembershipStore().syncUser(userid ? { userid } : null)
  // Mounts an empty component around a model, because it is `usePage` that tells the model of a
  // change of user. The provided `pageKey` stands for the platform's page.
  const coverPage = (model: PageModel) =>
    mount({ setup: () => void usePage(() => model), render: () => null }, { global: { provide: { [pageKey as symbol]: { id: 1, query: {}, listeners: {} } } } })
  signIn(7)
  const { page: list, answer } = openList({})
  await answer()
  list.choose(1)
  const tasks = createHomeworkDetail({ groups: { load: () => ({ studentMemberId: 12 }) } } as never)
  tasks.load()
  const pages = [list, tasks].map(coverPage)
  // Signing out alone must not empty the pages; whether they are kept is decided by who comes
  // next.
  signIn()
  signIn(7)
  expect([list.selected.value?.nickname, tasks.state.group?.studentMemberId, tasks.state.failure]).toEqual(['小文', 12, ''])
  signIn(8)
  // For user 8 both must be gone, or one family would see another's child and tasks.
  expect([list.selected.value, tasks.state.group]).toEqual([undefined, null])
  pages.forEach(page => page.unmount())
})
