/*
 * Drives the boot page through its consent question, its start and its failures with replaced
 * collaborators. The boot helper keeps one accepted flag that recordConsent sets and
 * waitForConsent reads, so a test can go through the change from unasked to accepted. Its defaults
 * lead to a successful start, and a test overrides just the step that it wants to differ.
 */
import { expect, test, vi } from 'vitest'
import { dialogs, showToast } from '@/platform/dialogs'
import { createBootPage } from './bootModel'

function boot(overrides = {}) {
  let accepted = false
  const parts = {
    // The model merely looks at whether something is returned and doesn't await it, so a promise
    // that stays open is enough to say that consent is missing.
    waitForConsent: () => accepted ? undefined : new Promise<void>(() => {}),
    recordConsent: () => { accepted = true },
    releaseConsent: vi.fn(),
    ensureBootstrap: vi.fn(async () => {}),
    isLoginOpen: () => false,
    ask: vi.fn(async () => 0),
    openPage: vi.fn(),
    openApp: vi.fn(async () => ({ status: 'success' as const, url: '' })),
    ...overrides,
  }
  return { parts, page: createBootPage(parts) }
}

test('acceptance leads on without a further tap, and is asked for once', async () => {
  const { parts, page } = boot()
  page.load()
  // load starts at once where consent exists; here it is missing, so the question has to wait for
  // ready.
  expect(parts.ask).not.toHaveBeenCalled()
  page.ready()
  await vi.waitFor(() => expect(parts.openApp).toHaveBeenCalledOnce())
  // Whether this start stops at the busy check or runs again, the question must not return, since
  // consent is recorded by now.
  await page.start()
  expect(parts.ask).toHaveBeenCalledOnce()
})

// In each pair the second number counts the opened documents: 2 and 3 are the buttons for the
// agreement and the privacy policy, 1 is the refusal and -1 matches no button. Just 0 would
// accept.
test.each([[1, 0], [-1, 0], [2, 1], [3, 1]])('the answer %i keeps the app waiting', async (answer, opened) => {
  const { parts, page } = boot({ ask: async () => answer })
  await page.start()
  expect(page.state).toEqual({ status: '请阅读并同意用户协议和隐私政策后继续', busy: false })
  expect(parts.openPage).toHaveBeenCalledTimes(opened)
  expect(parts.ensureBootstrap).not.toHaveBeenCalled()
})

test.each([
  ['the start\'s own message', { ensureBootstrap: () => Promise.reject(new Error('会话失败')) }, '会话失败'],
  ['a home tab that does not open', { openApp: async () => ({ status: 'failed', url: '' }) }, '首页打开失败，请重试'],
  ['a failure without a message', { ensureBootstrap: () => Promise.reject(undefined) }, '启动失败，请重试'],
])('shows %s', async (_, overrides, status) => {
  const { page } = boot(overrides)
  await page.start()
  expect(page.state.status).toBe(status)
})

test.each([
  ['has no network', new Error('request:fail Failed to fetch'), '首页打开失败，请重试'],
  ['lacks what the page needs', new TypeError('list.at is not a function'), '浏览器版本太旧，请更新浏览器后重新打开'],
])('an old browser that %s says so', async (_, cause, status) => {
  vi.stubGlobal('CSS', { supports: () => false })
  const { page } = boot({
    async openApp() {
      // This is the real toast, because the model hides it through the real hideToast, which isn't
      // among the parts. The last expectation checks that it is gone.
      showToast({ title: '网络不太好，请稍后再试' })
      return { status: 'failed', url: '', error: { errMsg: `switchTab:fail ${cause.message}`, cause } }
    },
  })
  await page.start()
  expect(page.state.status).toBe(status)
  expect(dialogs.toast).toBeNull()
  vi.unstubAllGlobals()
})

test('goes nowhere when the login page has opened or the page is gone', async () => {
  const login = boot({ isLoginOpen: () => true })
  await login.page.start()
  expect(login.parts.openApp).not.toHaveBeenCalled()
  const gone = boot()
  const start = gone.page.start()
  // start is still waiting for the answer here; it looks at alive after passConsent and stops
  // before the services.
  gone.page.dispose()
  await start
  expect(gone.parts.openApp).not.toHaveBeenCalled()
})
