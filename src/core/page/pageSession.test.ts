/*
 * Checks when PageSession still lets a late answer, a delayed callback or a question count. Each
 * test gets a new session on fake timers that is hidden until `show` is called, and the session
 * reads the user through a closure, so that a test can change who is signed in halfway.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { PageSession } from './pageSession'

let user: { userid: number } | null
let session: PageSession

beforeEach(() => {
  vi.useFakeTimers()
  user = { userid: 7 }
  session = new PageSession(() => user)
})

/**
 * Hiding raises the revision, so view tokens from before stay invalid although the page is visible
 * again.
 */
const returnLater = () => {
  session.hide()
  session.show()
}

test.each<[string, () => void, view: boolean, operation: boolean]>([
  ['nothing', () => {}, true, true],
  ['a pause', returnLater, false, true],
  ['a reset', () => session.reset(), false, false],
  ['another user', () => { user = { userid: 8 } }, false, false],
  ['a sign-out', () => { user = null }, false, false],
  ['the end of the page', () => {
    session.dispose()
    // Showing a disposed page must not bring it back to life.
    session.show()
  }, false, false],
])('after %s a late answer still counts only where it should', (_, happen, view, operation) => {
  // Tokens may be taken before the first showing: `show` leaves the revision alone, so the view
  // token becomes valid with it.
  const viewToken = session.capture()
  const operationToken = session.captureOperation()
  session.show()
  happen()
  expect([session.valid(viewToken), session.validOperation(operationToken)]).toEqual([view, operation])
})

test('while the page is hidden only operations go on', () => {
  expect([session.valid(session.capture()), session.validOperation(session.captureOperation())]).toEqual([false, true])
})

test('of several requests the latest one counts, whatever comes first', () => {
  session.show()
  const begin = session.latest()
  // Each call of `latest` keeps a count of its own, so the requests begun below don't outdate this
  // one.
  const other = session.latest()()
  const [first, second] = [begin(), begin()]
  expect([first(), second(), other()]).toEqual([false, true, true])
  returnLater()
  // `second` is still the latest request, but its view token belongs to the earlier showing. A new
  // request captures the present one.
  expect([second(), begin()()]).toEqual([false, true])
})

test('delayed work runs in the same showing only', () => {
  const callback = vi.fn()
  session.show()
  session.later(callback, 500)
  // Cancelled at once, so only the first of the two callbacks runs.
  session.cancel(session.later(callback, 500))
  vi.advanceTimersByTime(500)
  expect(callback).toHaveBeenCalledOnce()
  session.later(callback, 500)
  returnLater()
  vi.advanceTimersByTime(1000)
  expect(callback).toHaveBeenCalledOnce()
})

test('a question ends with the showing in which it was asked, and what was loading stops', async () => {
  const end = vi.fn()
  session.show()
  // Ended by hand, so `end` has run once and hiding won't run it again. The one registered next
  // waits for the hiding, which makes two calls.
  session.during(end)()
  session.during(end)
  const asked = session.ask({ title: '确定吗？' })
  expect([dialogs.queue.length, end.mock.calls.length]).toEqual([1, 1])
  // Hiding aborts the question's signal, which takes it out of the queue and answers it with
  // false.
  returnLater()
  expect([await asked, dialogs.queue.length, end.mock.calls.length]).toEqual([false, 0, 2])

  const again = session.ask({ title: '确定吗？' })
  dialogs.queue[0]!.answer(1)
  expect(await again).toBe(true)
})
