import { isReopened } from '@/platform/address'
import { hasWork } from '@/platform/page'
import { pageStack } from '@/platform/pages'
import { useAppStore } from '../appStore'
import { webPages } from '../config/settings'
import { auth, windowStore } from '../services'
import { useSessionStore } from '../session/stores'
import type { UserRecord } from '../session/user'
import { isPageGone } from './recover'
import { appRouter, goBack, navigate, type NavigationResult, type PageMove } from './router'
import { appendQuery, decodeQuery, resolveRoute } from './url'

interface LoginTarget {
  type: PageMove
  url: string
  /** Whose page it was, when a session ended on it: nobody else is led there. */
  userid?: UserRecord['userid']
  /** That page is still there, below the login. */
  isBelow?: boolean
}
interface PendingLogin extends LoginTarget { expires: number }

const KEY = 'app_pending_login'
/** Whose pages this window shows, also when the browser drops it for lack of memory and loads it again later. */
const OWNER = 'window_owner'
const LIFETIME = 30 * 60 * 1000
/** A login page that couldn't be fetched is asked for again after so long. */
const NEXT_TRY = 10_000
const HOME = '/pages/index/index'
const BOOT = '/pages/appBoot/index'
const LOGIN = '/pages/appLogin/index'
const SCAN_LOGIN = '/pages/appScanLogin/index'
const WEB_PAGE = '/pkgCommon/pages/webview/index'
const APP_PAGE = /^\/(?:pages|pkg\w*)\/[\w/-]+(?:\?|$)/

const PublicPages: ReadonlySet<string> = new Set([HOME, BOOT, LOGIN, SCAN_LOGIN])

let loginNavigationInFlight = false
let nextTry: ReturnType<typeof setTimeout> | undefined

export function isPublicPage(url: string): boolean {
  const at = url.indexOf('?')
  const path = at < 0 ? url : url.slice(0, at)
  if (PublicPages.has(path)) return true
  if (path !== WEB_PAGE || at < 0) return false
  // The web page shows the first of two addresses, so the first one has to be a public one.
  const piece = url.slice(at + 1).split('&').find(pair => pair.split('=')[0] === 'pageUrl')
  if (!piece) return false
  try {
    const address = decodeURIComponent(piece.slice(piece.indexOf('=') + 1))
    return [webPages.agreement, webPages.privacy, webPages.feedback].some(page => page === address)
  }
  catch {
    return false
  }
}

const mayOpen = (url: string): boolean => !!auth.getToken() || isPublicPage(url)

/** Address of the page on top, with its query; while the first page is still being fetched, that page's. */
function currentPageUrl(): string {
  const top = pageStack.value.at(-1)
  if (top) return resolveRoute(top.fullPath || '/' + top.route)
  const { path, query } = useAppStore().lastLaunchOptions ?? {}
  return path && !isPageGone(path) ? resolveRoute(appendQuery(path, decodeQuery(query))) : HOME
}

export const isLoginOpen = (): boolean => loginNavigationInFlight || pageStack.value.some(page => [LOGIN, SCAN_LOGIN].includes('/' + page.route))

const remember = (target: LoginTarget) => windowStore.setRaw(KEY, { ...target, expires: Date.now() + LIFETIME } satisfies PendingLogin)

/** Opens the login page and remembers where the pupil wanted to go. */
export function requireLogin(target?: LoginTarget): void {
  if (target && !isPublicPage(target.url)) remember(target)
  if (isLoginOpen()) return
  clearTimeout(nextTry)
  loginNavigationInFlight = true
  const isInPlace = !target?.isBelow && (target?.type === 'reLaunch' || target?.type === 'redirectTo')
  const type = isInPlace ? target.type : 'navigateTo'
  // Repeatable: a guest who goes back and taps again at once must not stay on a guarded page.
  void appRouter.navigate(type, { url: LOGIN }, { repeatable: true }).then(({ status }) => {
    loginNavigationInFlight = false
    if (status === 'failed') goOnWithoutLogin(target)
  })
}

/** Without a network the login may be out of reach. */
function goOnWithoutLogin(target?: LoginTarget): void {
  const url = currentPageUrl()
  if (url !== BOOT && isPublicPage(url)) return
  if (pageStack.value.some(hasWork)) {
    nextTry = setTimeout(() => {
      if (!mayOpen(currentPageUrl())) requireLogin(target)
    }, NEXT_TRY)
    return
  }
  // A guest must not be left on a page that stays empty, or that only leads on.
  void appRouter.navigate('switchTab', { url: HOME }, { repeatable: true })
}

const owner = () => windowStore.getRaw<UserRecord['userid']>(OWNER) ?? undefined

/** Where the window begins that was opened on `url`. If it showed another pupil's page before it was dropped, that isn't opened again. */
export function pageToBegin(url: string): string {
  const before = isReopened ? owner() : undefined
  const pupil = auth.storedUser
  windowStore.setRaw(OWNER, pupil?.userid ?? before)
  return pupil && before !== undefined && before !== pupil.userid && !isPublicPage(url) ? HOME : url
}

/**
 * Opens the login page because this page needs a session, and there is none or it has ended. It opens above a pupil's page, which may
 * hold work. A guest's page makes way, and begins anew for whoever signs in: it has chosen the textbook of a sister.
 */
export function requireNewSession(): void {
  const userid = auth.hasSignedOut ? undefined : auth.lastUserid ?? owner()
  requireLogin({ url: currentPageUrl(), type: 'redirectTo', userid, isBelow: userid !== undefined || pageStack.value.some(hasWork) })
}

/** Whoever comes next may go where they like. */
export function clearPendingLogin(): void {
  windowStore.remove(KEY)
  windowStore.remove(OWNER)
}

/** The page on which a session has ended is still there, below the login. */
function isStillOpen(url: string): boolean {
  const below = pageStack.value.at(-2)
  return !!below && resolveRoute(below.fullPath) === url
}

/** What was wanted before the login, unless it was another pupil's page. */
function takeTarget(pupil: UserRecord | null): LoginTarget | null {
  const stored = windowStore.getRaw<PendingLogin>(KEY)
  clearPendingLogin()
  windowStore.setRaw(OWNER, pupil?.userid)
  if (!stored || !APP_PAGE.test(stored.url)) return null
  // Whatever is being done on an open page waits for its pupil however long that takes.
  if (stored.expires <= Date.now() && !isStillOpen(stored.url)) return null
  return stored.userid === undefined || stored.userid === pupil?.userid ? stored : null
}

/** Another window has signed somebody in or out: where this one goes on. Nobody gets a page of another pupil. */
export function pageForSuccessor(): string {
  const url = currentPageUrl()
  const successor = auth.storedUser
  if (successor && [LOGIN, SCAN_LOGIN].includes(url.split('?')[0]!)) return takeTarget(successor)?.url ?? HOME
  if (isPublicPage(url)) return url
  const userid = useSessionStore().userInfo?.userid
  if (successor) return successor.userid === userid ? url : HOME
  remember({ url, type: 'redirectTo', userid })
  return LOGIN
}

/** After a login: opens the page that had been refused, or the home tab. */
export async function resumePendingRoute(): Promise<NavigationResult> {
  const target = takeTarget(useSessionStore().userInfo)
  if (target?.isBelow && isStillOpen(target.url)) return goBack()
  const type = target?.type === 'switchTab' || target?.type === 'reLaunch' ? target.type : 'redirectTo'
  const result = await navigate(type, { url: target?.url ?? HOME })
  return result.status === 'failed' ? navigate('reLaunch', { url: HOME }) : result
}

/** Whether the page on top may stay open; otherwise the login page opens for it. */
export function checkLoginForPage(): boolean {
  const url = currentPageUrl()
  if (mayOpen(url)) return true
  requireNewSession()
  return false
}

export function loginGuard(type: PageMove, url: string): NavigationResult | null {
  if (mayOpen(url)) return null
  requireLogin({ type, url })
  return { status: 'failed', url, error: new Error('请先登录') }
}
