/*
 * Drives the page models of joining as the app would, by `load`, `show`, `hide` and input, with
 * fake timers and hand-made answers from the server. Both ways of leaving a page are replaced by
 * spies that write to `moves`, so a test reads there where the family was led, or that it was led
 * nowhere.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import * as router from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createClassJoin } from './classJoin'
import { createJoinAudit } from './joinAudit'
import { createStudentJoin } from './studentJoin'

const moves = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  moves.mockReset()
  // Splitting `/pkgHomework/pages/createStudent/index` at the slashes gives an empty string first,
  // so index 3 is `createStudent`.
  vi.spyOn(router, 'navigate').mockImplementation(async (type, { url, params }) => {
    moves(type, url.split('/')[3], params)
    return { status: 'success', url }
  })
  vi.spyOn(router, 'goBack').mockImplementation(async () => {
    moves('back')
    return { status: 'success', url: '' }
  })
})

// Seven digits offer nothing: `123456` is followed by a digit, and `234567` has one before it.
test.each([
  ['班级口令：481930，https://a.b', '481930'],
  ['订单 1234567', ''],
  ['12345', ''],
])('"%s" on the clipboard offers "%s"', async (text, offered) => {
  const page = createClassJoin({ teach: {} as never, clipboard: async () => text })
  await page.show()
  await page.longPress()
  expect(page.state.offered).toBe(offered)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(page.state.offered).toBe('')
})

test('the sixth digit asks for the class; an answer for other digits leads nowhere', async () => {
  const answers: ((found: object) => void)[] = []
  const teach = { queryClassroom: vi.fn(() => new Promise<never>(resolve => answers.push(resolve as never))), getStudents: vi.fn() }
  const page = createClassJoin({ teach })
  await page.show()
  // The hyphen is dropped, which leaves six digits and sends the first request.
  expect(page.input('4819-30')).toBe('481930')
  // Five digits send no request, but they already make the first one stale.
  page.input('70031')
  page.input('700316')
  // Both requests are answered, the one for `481930` first. Only the answer for the digits that
  // still stand there may navigate.
  answers.forEach(answer => answer({ class_id: 1 }))
  await vi.advanceTimersByTimeAsync(0)
  expect(moves.mock.calls).toEqual([['redirectTo', 'createStudent', { code: '700316' }]])
})

function studentPage(join: () => Promise<unknown>) {
  const teach = {
    queryClassroom: async () => ({ class_id: 3, code: '481930', name: '二（3）班' }),
    getStudents: async () => ({ list: [] }),
    joinClassroomWithReview: vi.fn(join),
    getClassStudentInfo: async () => ({ nickname: '小语', user: { id: 9, nickname: '妈妈', avatar: '' } }),
  }
  const markJoined = vi.fn()
  const page = createStudentJoin({ teach: teach as never, markJoined })
  page.load({ code: '481930' })
  return { page, markJoined }
}

test('a joining that is answered while the page is hidden is carried out at the next showing', async () => {
  let answer = (_: object) => {}
  const { page, markJoined } = studentPage(() => new Promise((resolve) => { answer = resolve }))
  await page.show()
  page.state.name = ' 小语 '
  void page.submit()
  page.hide()
  // The page is hidden, so no toast and no timer start; the way back is merely remembered. The
  // second that follows is longer than the 500 ms rest, so a timer started by mistake would show
  // up in `moves`.
  answer({ is_join_review: 0 })
  await vi.advanceTimersByTimeAsync(1000)
  expect(moves).not.toHaveBeenCalled()
  await page.show()
  expect([moves.mock.calls, markJoined.mock.calls.length]).toEqual([[['back']], 1])
})

test.each([
  [1002, [['redirectTo', 'classHomework', { class_id: 3, nickname: '小语' }]], false],
  [1001, [], true],
])('a refusal with code %i', async (code, expected, hasPopup) => {
  const { page } = studentPage(() => Promise.reject(new ApiError('不行', code)))
  await page.show()
  page.state.name = '小语'
  await page.submit()
  // Outlasts the 2000 ms for which the toast about an earlier joining is left to be read before
  // the class opens.
  await vi.advanceTimersByTimeAsync(2000)
  expect([moves.mock.calls, !!page.state.duplicate]).toEqual([expected, hasPopup])
})

const [AGAIN, CLOSED] = [0, -1]
test.each([
  ['approved', '481930', undefined, 'classHomework'],
  ['rejected', '481930', AGAIN, 'createStudent'],
  ['rejected', '', AGAIN, 'classJoin'],
  ['rejected', '481930', CLOSED, 'back'],
])('an application that was %s, with the code "%s" and the answer %s, leads on', async (status, code, answer, target) => {
  const page = createJoinAudit({ teach: { getJoinAuditRecord: async () => ({ detail: { id: 1, status, code } }) } })
  page.load({ record_id: '1' })
  await page.show()
  // The approved case has no answer because no question is put; the queue would be empty there.
  if (answer !== undefined) dialogs.queue[0]!.answer(answer)
  await vi.advanceTimersByTimeAsync(0)
  // A call is either `['redirectTo', page, params]` or `['back']`. Cutting to two entries and
  // taking the last gives the page name or `back`.
  expect(moves.mock.calls[0]!.slice(0, 2).at(-1)).toBe(target)
})

test('a refusal that a locked phone takes away leads nowhere, and is told again', async () => {
  const page = createJoinAudit({ teach: { getJoinAuditRecord: async () => ({ detail: { id: 1, status: 'rejected' } }) } })
  page.load({ record_id: '1' })
  await page.show()
  page.hide()
  // Hiding takes the question off the queue, so the one counted at the end comes from the second
  // showing.
  expect(dialogs.queue).toHaveLength(0)
  await page.show()
  expect([dialogs.queue.length, moves.mock.calls]).toEqual([1, []])
})
