/*
 * Follows a sign-out from the tap on the account's button through the question to the end of the
 * session, and checks what is counted and said along the way. Session, dialogs and outbox are the
 * real ones, while navigation, the database and the network are replaced. Dialogs and session are
 * module state shared by the cases, so a case signs in afresh and answers or dismisses its own
 * question.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { followIdentity } from '@/core/app/identity'
import { navigate } from '@/core/router/router'
import { auth, privacyGate } from '@/core/services'
import { dialogs, dismissDialog } from '@/platform/dialogs'
import { httpRequest } from '@/platform/http'
import { Draft, placeOfReadings } from '@/study/drafts/draft'
import { outbox } from '@/study/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import AppAccount from './AppAccount.vue'

// The rest of the router module stays real; only `navigate` is replaced.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())
// Each request fails like a lost connection. Homework therefore stays undelivered, and the reports
// of online time can still be read from the recorded calls.
vi.mock('@/platform/http', () => ({ httpRequest: vi.fn(() => Promise.reject({ errMsg: 'request:fail' })) }))

// Runs once for the whole file, before the first sign-in.
followIdentity()

const signIn = (userid: number) => auth.saveUser({ userid }, `token-${userid}`)
/**
 * A dialog is answered with the index of a button. Looking it up by its label keeps the test
 * independent of the order of the buttons.
 */
const confirm = () => dialogs.queue[0]!.answer(dialogs.queue[0]!.buttons.indexOf('确定'))

// The last column is the token expected afterwards. An empty one means signed out, which is also
// the one case that navigates.
test.each<[string, (view: ReturnType<typeof mount>) => void, string]>([
  ['signs out when confirmed', confirm, ''],
  ['keeps the session when dismissed', dismissDialog, 'token-7'],
  ['leaves alone who signed in meanwhile', () => (signIn(8), confirm()), 'token-8'],
  ['does nothing once its page is gone', view => (view.unmount(), confirm()), 'token-7'],
])('one question, however often it is tapped, which %s', async (_, happen, token) => {
  setActivePinia(createPinia())
  vi.mocked(navigate).mockReset()
  signIn(7)
  const view = mount(AppAccount, { props: { user: { userid: 7 } } })
  await view.get('button').trigger('click')
  await view.get('button').trigger('click')
  await flushPromises()
  expect(dialogs.queue).toHaveLength(1)
  // The question was asked for pupil 7. What happens now decides whether the answer still applies:
  // a new sign-in or an unmounted page makes the confirmation void.
  happen(view)
  await flushPromises()
  expect(auth.getToken()).toBe(token)
  expect(navigate).toHaveBeenCalledTimes(token ? 0 : 1)
})

test('the time online belongs to the pupil who was signed in, and to nobody else', async () => {
  setActivePinia(createPinia())
  // The clock stands still unless `pass` moves it. It runs from 0 to 60,000, 660,000, 690,000 and
  // 710,000 milliseconds in this test.
  const time = vi.spyOn(performance, 'now').mockReturnValue(0)
  const pass = (seconds: number) => time.mockReturnValue(performance.now() + seconds * 1000)
  const login = (userid: number) => (privacyGate.authorize(), signIn(userid))
  // Reduces the recorded requests to pairs of the token that was sent and the duration reported
  // with it.
  const counted = () => vi.mocked(httpRequest).mock.calls
    .filter(([{ url }]) => url.endsWith('/api/product/user/statistic'))
    .map(([{ header, data }]) => [header!.Authorization, (data as { online_duration: number }).online_duration])

  login(7)
  pass(60)
  await mount(AppAccount, { props: { user: { userid: 7 } } }).get('button').trigger('click')
  await flushPromises()
  confirm()
  await flushPromises()
  // Nobody is signed in during this hide and show and the 600 seconds after it, so that time must
  // turn up in no report.
  privacyGate.onHide()
  privacyGate.onShow({})
  pass(600)
  login(8)
  pass(30)
  // The server has ended the session.
  auth.clearToken('token-8')
  login(9)
  pass(20)
  privacyGate.onHide()
  // The minute of pupil 7 goes out under that pupil's own token although the sign-out ended the
  // session. The 30 seconds of pupil 8 are dropped with the cleared token, and are not added to
  // the 20 of pupil 9.
  expect(counted()).toEqual([['Bearer token-7', 60_000], ['Bearer token-9', 20_000]])
})

/**
 * Keeps a reading in the drafts of the given pupil. Without `latest` it counts as half read; with
 * a recording in it, it is work that waits to be handed in.
 */
const readText = (userid: number, latest?: object) => new Draft<{ latest?: object }>(`${placeOfReadings(userid)}12/`).keep('paper', { latest })

// Only finished work of pupil 7 changes the wording. The draft of pupil 6 lies under another place
// and must not cause a warning.
test.each<[string, string, () => unknown]>([
  ['nothing waits', '学习记录会保留', () => {}],
  ['a text is half read', '学习记录会保留', () => readText(7)],
  ['only a sister\'s text waits', '学习记录会保留', () => readText(6, { recording: {} })],
  ['a text was read without a network', '没有交上去', () => readText(7, { recording: {} })],
  ['homework is on its way', '没有交上去', () => void outbox.send(HAND_IN_HOMEWORK, {}, { page: { held() {}, isPageGone: () => true } })],
])('when %s, the question before the sign-out says "%s"', async (_, words, happen) => {
  setActivePinia(createPinia())
  signIn(7)
  await happen()
  await mount(AppAccount, { props: { user: { userid: 7 } } }).get('button').trigger('click')
  await flushPromises()
  expect(dialogs.queue[0]!.content).toContain(words)
  // The next case reads `queue[0]` again, so this question must be gone by then.
  dismissDialog()
})
