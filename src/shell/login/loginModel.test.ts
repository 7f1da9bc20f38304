/*
 * Covers the login page from the agreement to the opened target, including its ways out: back, the
 * scan page and disposal. The page helper wires a fake login service and collaborators that
 * succeed, and finds no earlier session, so a model does nothing by itself until a test acts on
 * it. Creating a model already looks for a session, which is why some tests replace findSession
 * before that. One value outlives the models: the remembered agreement, which the last test
 * follows from one page to the next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { auth } from '@/core/services'
import { createLoginPage } from './loginModel'

function page(overrides = {}) {
  const service = { login: vi.fn(async () => ({ userid: 1 })), cancel: vi.fn() }
  const moved = (status: string) => vi.fn(async () => ({ status, url: '' }))
  const parts = {
    login: () => service,
    acceptAgreement: vi.fn(),
    openTarget: moved('success'),
    forgetTarget: vi.fn(),
    openScanPage: moved('success'),
    openHome: moved('success'),
    findSession: vi.fn(async () => false),
    // With nothing unfinished below, back goes home without asking.
    isWorkBelow: () => false,
    ask: vi.fn(),
    ...overrides,
  }
  return { service, parts, model: createLoginPage(parts as never) }
}

test('without the agreement nothing starts, and the row asks for attention for a moment', async () => {
  vi.useFakeTimers()
  const { service, parts, model } = page()
  model.state.error = '旧的消息'
  await model.login('weixin')
  expect(model.state).toMatchObject({ hint: true, error: '' })
  // The hint lasts 480 ms from the first attempt. The scan at 400 ms finds it showing and must not
  // start the time anew, so 80 ms more, 400 + 80 = 480, end it.
  await vi.advanceTimersByTimeAsync(400)
  await model.scan()
  await vi.advanceTimersByTimeAsync(80)
  expect(model.state.hint).toBe(false)
  expect(service.login).not.toHaveBeenCalled()
  expect(parts.acceptAgreement).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('the consent is on record before the login starts', async () => {
  const { service, parts, model } = page()
  model.toggleAgreement()
  await model.login('weixin')
  // Vitest numbers calls across all mocks, so the two numbers can be compared. Both are needed:
  // ensureAgreement records the consent and then lets login reach the service.
  expect(parts.acceptAgreement.mock.invocationCallOrder[0]).toBeLessThan(service.login.mock.invocationCallOrder[0]!)
  expect(parts.openTarget).toHaveBeenCalledOnce()
})

test.each([
  ['an error', new Error('登录已取消'), '登录已取消'],
  ['a platform failure', { errMsg: '没有网络' }, '没有网络'],
  ['a failure without a message', undefined, '登录未完成，请重试'],
  ['a lost connection', { errMsg: 'request:fail timeout' }, '网络不太好，请稍后再试'],
])('%s becomes one line, and the page stays usable', async (_, error, message) => {
  // The service fails once; login turns the error into text, and its finally empties busy so that
  // the buttons answer again.
  const { service, model } = page()
  service.login.mockRejectedValueOnce(error)
  model.toggleAgreement()
  await model.login('weixin')
  expect(model.state).toMatchObject({ busy: '', error: message })
})

test('back is ignored only while the target opens', async () => {
  let arrive = (_: unknown) => {}
  const openTarget = () => new Promise((resolve) => { arrive = resolve })
  const { parts, model } = page({ openTarget })
  model.toggleAgreement()
  const login = model.login('weixin')
  // One turn of the event loop takes login past the service and into goOn, where loggedIn is set
  // and openTarget waits for arrive.
  await new Promise(resolve => setTimeout(resolve))
  model.back()
  expect(parts.openHome).not.toHaveBeenCalled()
  // The page may be left standing by a move that equals the one before.
  arrive({ status: 'deduplicated' })
  await login
  // A status other than 'failed' raises no error, and goOn has set loggedIn back to false, so back
  // works again. Without work below it reaches openHome before any await, so the expectation can
  // follow directly.
  model.back()
  expect(parts.openHome).toHaveBeenCalledOnce()
})

test('who is signed in after all is led on without a login, but not out of one that has begun', async () => {
  // The lookup at creation gets false, later ones get true.
  const { parts } = page({ findSession: vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true) })
  await new Promise(resolve => setTimeout(resolve))
  expect(parts.openTarget).not.toHaveBeenCalled()
  // The answer was lost for want of a network.
  dispatchEvent(new Event('online'))
  // Coming online repeats the lookup, which now finds a session and opens the target without a
  // login.
  await vi.waitFor(() => expect(parts.openTarget).toHaveBeenCalledOnce())

  let find = (_: boolean) => {}
  // The lookup begins with the model and stays open until find is called, which leaves time for a
  // login to start first.
  const busy = page({ findSession: () => new Promise((resolve) => { find = resolve }) })
  busy.service.login.mockReturnValue(new Promise(() => {}))
  busy.model.toggleAgreement()
  void busy.model.login('weixin')
  // The session is found too late: busy already names the provider, so spareLogin leaves the
  // target to the login.
  find(true)
  await new Promise(resolve => setTimeout(resolve))
  expect(busy.parts.openTarget).not.toHaveBeenCalled()
})

test('who goes back over unfinished work is asked before it is closed', async () => {
  // The first answer is a dialog closed by neither button. The model looks at cancel, the button
  // that leads home, so this counts as staying; the second answer presses it.
  const ask = vi.fn().mockResolvedValueOnce({ confirm: false, cancel: false }).mockResolvedValue({ confirm: false, cancel: true })
  const { parts, model } = page({ isWorkBelow: () => true, ask })
  await model.back()
  expect(parts.openHome).not.toHaveBeenCalled()
  await model.back()
  expect(parts.openHome).toHaveBeenCalledOnce()
})

test('the wanted page is forgotten by leaving, but not on the way to the code', async () => {
  const left = page()
  left.model.dispose()
  expect(left.service.cancel).toHaveBeenCalled()
  expect(left.parts.forgetTarget).toHaveBeenCalledOnce()

  // The first move stays open, so busy remains 'scan', and the second scan has to stop at the busy
  // check. If it got through, its 'deduplicated' answer would empty busy, and dispose would then
  // forget the target.
  const scanning = page({ openScanPage: vi.fn().mockResolvedValue({ status: 'deduplicated' }).mockReturnValueOnce(new Promise(() => {})) })
  scanning.model.toggleAgreement()
  void scanning.model.scan()
  await scanning.model.scan()
  scanning.model.dispose()
  expect(scanning.parts.forgetTarget).not.toHaveBeenCalled()
})

test.each([
  ['who looked at the code and comes back', {}, () => {}, true],
  ['who signs in after somebody else has used the code', {}, () => auth.signOut(), false],
  ['who signs in after the code couldn\'t be opened', { openScanPage: async () => ({ status: 'failed' }) }, () => {}, false],
])('whether the agreement is ticked for %s', async (_, overrides, happens, isTicked) => {
  setActivePinia(createPinia())
  const { model } = page(overrides)
  model.state.agreed = true
  // scan remembers the session's revision as it leaves for the code, and drops it again when the
  // page fails to open.
  await model.scan()
  model.dispose()
  // Signing out changes the revision, so the remembered one no longer matches and the box starts
  // unticked.
  happens()
  // A new model compares the remembered revision with the current one and clears it in the same
  // go, so no row of this table passes its agreement on to the next.
  expect(page().model.state.agreed).toBe(isTicked)
})
