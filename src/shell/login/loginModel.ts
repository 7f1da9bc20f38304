import { reactive } from 'vue'
import { onNetworkBack } from '@/platform/device'
import { showModal } from '@/platform/dialogs'
import { hasWork } from '@/platform/page'
import { pageStack } from '@/platform/pages'
import { webPages } from '@/core/config/settings'
import { createLoginService } from '@/core/login'
import type { LoginProvider } from '@/core/login/authorizer'
import { findSession, openLoginTarget } from '@/core/login/openTarget'
import { messageOf } from '@/core/messageOf'
import { clearPendingLogin } from '@/core/router/login'
import { appRouter, navigate } from '@/core/router/router'
import { auth, privacyGate } from '@/core/services'

const HINT_TIME = 480

const collaborators = {
  login: createLoginService,
  acceptAgreement: () => privacyGate.authorize(),
  findSession,
  openTarget: openLoginTarget,
  forgetTarget: clearPendingLogin,
  // Repeatable: a pupil who changes their mind quickly must not be left on this page.
  openScanPage: () => appRouter.navigate('redirectTo', { url: '/pages/appScanLogin/index' }, { repeatable: true }),
  /** Below the login lies what a pupil was doing when the session ended. */
  isWorkBelow: () => pageStack.value.some(hasWork),
  ask: showModal,
  openHome: () => appRouter.navigate('switchTab', { url: '/pages/index/index' }, { repeatable: true }),
}

/** Who only looked at the code has agreed already. It holds the session's revision of then: whoever comes after a login or logout hasn't. */
let agreedBeforeScan: number | undefined

export function createLoginPage(parts = collaborators) {
  const state = reactive({
    agreed: agreedBeforeScan === auth.revision,
    /** The agreement row asks for attention. */
    hint: false,
    /** The login that runs, or 'scan' while the page with the code is on its way. */
    busy: '' as LoginProvider | 'scan' | '',
    error: '',
  })
  agreedBeforeScan = undefined
  const service = parts.login()
  const gone = new AbortController()
  let alive = true
  let loggedIn = false
  let hintTimer: ReturnType<typeof setTimeout> | undefined

  function hideHint(): void {
    clearTimeout(hintTimer)
    state.hint = false
  }

  function ensureAgreement(): boolean {
    if (state.agreed) {
      parts.acceptAgreement()
      return true
    }
    state.error = ''
    if (!state.hint) {
      state.hint = true
      hintTimer = setTimeout(hideHint, HINT_TIME)
    }
    return false
  }

  async function goOn(): Promise<void> {
    loggedIn = true
    const { status } = await parts.openTarget()
    // Still here, whatever the reason: the page has to answer taps again.
    loggedIn = false
    if (status === 'failed') throw new Error('登录成功，页面打开失败，请返回首页重试')
  }

  const fail = (error: unknown) => {
    if (alive) state.error = messageOf(error, '登录未完成，请重试')
  }

  async function login(provider: LoginProvider): Promise<void> {
    if (state.busy || !ensureAgreement()) return
    state.busy = provider
    state.error = ''
    try {
      await service.login(provider)
      if (alive) await goOn()
    }
    catch (error) {
      fail(error)
    }
    finally {
      state.busy = ''
    }
  }

  async function scan(): Promise<void> {
    if (state.busy || !ensureAgreement()) return
    state.busy = 'scan'
    agreedBeforeScan = auth.revision
    const { status } = await parts.openScanPage()
    if (status === 'failed') agreedBeforeScan = undefined
    if (!alive) return
    state.busy = ''
    if (status === 'failed') state.error = '扫码页打开失败，请重试'
  }

  async function isWorkGivenUp(): Promise<boolean> {
    const { cancel } = await parts.ask({ content: '刚才的内容还没有做完，登录后可以接着做。', cancelText: '返回首页', confirmText: '继续登录', signal: gone.signal })
    return !!cancel && alive
  }

  async function back(): Promise<void> {
    if (loggedIn || (parts.isWorkBelow() && !await isWorkGivenUp())) return
    service.cancel()
    agreedBeforeScan = undefined
    parts.forgetTarget()
    void parts.openHome()
  }

  async function spareLogin(): Promise<void> {
    if (await parts.findSession() && alive && !state.busy && !loggedIn) await goOn().catch(fail)
  }

  void spareLogin()
  const stopListening = onNetworkBack(() => void spareLogin())

  return {
    state,
    login,
    scan,
    back,
    toggleAgreement() {
      state.agreed = !state.agreed
      hideHint()
    },
    dispose() {
      alive = false
      stopListening()
      gone.abort()
      hideHint()
      service.cancel()
      if (!loggedIn && state.busy !== 'scan') parts.forgetTarget()
    },
  }
}

export const openAgreement = () => openWebPage(webPages.agreement)
export const openPrivacyPolicy = () => openWebPage(webPages.privacy)

const openWebPage = (pageUrl: string) => navigate('navigateTo', { url: '/pkgCommon/pages/webview/index', params: { pageUrl } })
