import { reactive } from 'vue'
import { ensureBootstrap } from '@/core/app/bootstrap'
import { useAppStore } from '@/core/appStore'
import { webPages } from '@/core/config/settings'
import { recordConsent, releaseConsent, waitForConsent } from '@/core/consent/consent'
import { messageOf } from '@/core/messageOf'
import { isLoginOpen } from '@/core/router/login'
import { isPageGone, recoverMissingPage } from '@/core/router/recover'
import { appRouter, type NavigationResult } from '@/core/router/router'
import { decodeQuery } from '@/core/router/url'
import { openInBrowser } from '@/platform/device'
import { hideToast, showChoice, showToast } from '@/platform/dialogs'
import { isTooOldFor, TOO_OLD } from '@/platform/oldBrowser'

const QUESTION = {
  title: '服务协议与隐私政策',
  content: '欢迎使用Voxbell。请阅读《用户协议》和《隐私政策》，了解我们如何处理和保护个人信息。使用登录、录音等功能时，将按需申请相关权限。未成年人请在监护人的陪同下阅读。',
  buttons: ['同意并继续', '不同意', '用户协议', '隐私政策'],
}
const NOT_ACCEPTED = '请阅读并同意用户协议和隐私政策后继续'

const collaborators = {
  waitForConsent, recordConsent, releaseConsent, ensureBootstrap, isLoginOpen,
  ask: showChoice,
  openPage(address: string) {
    if (!openInBrowser(address)) showToast({ title: '无法打开，请检查网络后重试' })
  },
  openApp,
}

/** Opens the page that the pupil asked for when starting the app: usually the home tab. */
async function openApp(): Promise<NavigationResult> {
  const { path = '', query } = useAppStore().lastLaunchOptions ?? {}
  // A friend's card names a textbook and whoever sent it, also for the home page.
  if (!path || path === 'pages/index/index') return appRouter.navigate('switchTab', { url: '/pages/index/index', params: decodeQuery(query) })
  return openWanted(path, query)
}

async function openWanted(path: string, query: Record<string, string> = {}): Promise<NavigationResult> {
  if (isPageGone(path)) return recoverMissingPage({ path, query })
  const result = await appRouter.navigate('reLaunch', { url: '/' + path, params: decodeQuery(query) })
  // Without a login the login page opened instead, and leads on to the wanted page.
  if (result.status !== 'failed' || isLoginOpen()) return { ...result, status: 'success' }
  return recoverMissingPage({ path, query })
}

/** The first screen of a cold start: asks for the consent, starts the services, opens the app. */
export function createBootPage(parts = collaborators) {
  const state = reactive({ status: '', busy: false })
  let alive = true

  async function passConsent(): Promise<void> {
    if (!parts.waitForConsent()) return
    const answer = await parts.ask(QUESTION)
    if (answer === 2) parts.openPage(webPages.agreement)
    if (answer === 3) parts.openPage(webPages.privacy)
    if (answer !== 0) throw new Error(NOT_ACCEPTED)
    parts.recordConsent()
    parts.releaseConsent()
  }

  async function start(): Promise<void> {
    if (state.busy) return
    state.busy = true
    state.status = ''
    try {
      await passConsent()
      if (!alive) return
      await parts.ensureBootstrap()
      // A session that has ended opens the login page, which must stay.
      if (!alive || parts.isLoginOpen()) return
      const { status, error } = await parts.openApp()
      if (status === 'failed') {
        // This page says it itself, and the toast would lie over its button.
        hideToast()
        // What the page stack says of it isn't for a pupil.
        throw new Error(isTooOldFor((error as Error | undefined)?.cause) ? TOO_OLD : '首页打开失败，请重试')
      }
    }
    catch (error) {
      if (alive) state.status = messageOf(error, '启动失败，请重试')
    }
    finally {
      if (alive) state.busy = false
    }
  }

  return {
    state,
    start,
    load: () => { if (!parts.waitForConsent()) void start() },
    ready: () => { if (parts.waitForConsent()) void start() },
    dispose: () => { alive = false },
  }
}
