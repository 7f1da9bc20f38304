import { watch } from 'vue'
import { leaveApp, readAddress, showAddress, watchBack } from './address'
import { emitApp, type EntryOptions } from './appEvents'
import { readySoundWithTaps } from './audio/output'
import { dismissDialog, showModal } from './dialogs'
import { painted } from './idle'
import { watchPictures } from './missingPictures'
import { isTooOldFor, TOO_OLD } from './oldBrowser'
import { isKnownRoute } from './pageRoutes'
import { isMoving, pageStack, reLaunch, setPagesForeground, stepBack, topPage } from './pages'
import { keepClearOfNotch } from './notch'
import { closePictures } from './pictureViewer'
import { splitAddress } from './query'
import { dragNothingAway, pullStrips } from './taps'

const ENTRY_PAGE = 'pages/appBoot/index'

let launchOptions: EntryOptions | null = null
let enterOptions: EntryOptions | null = null
let takeBackPress: () => boolean = () => false
let away = false
let otherApp: { pressBack(): void } | null = null
/** A step back waits for its turn, perhaps behind a page that is still on its way. */
let isSteppingBack = false

/** Options of the latest way into the app. */
export const getEnterOptions = () => enterOptions

/** The app's own answer to a back press; true means that it took the press. */
export function setBackPressHandler(handler: () => boolean): void {
  takeBackPress = handler
}

/** Back button of the browser, Escape and the phone's back key all end here. False: nobody took it and nothing lies below. */
function pressBack(): boolean {
  if (otherApp) {
    otherApp.pressBack()
    return true
  }
  if (dismissDialog() || closePictures() || takeBackPress()) return true
  // Who presses again until something happens means this one step.
  if (isSteppingBack) return true
  const isAlone = pageStack.value.length < 2 && !isMoving()
  if (isAlone && topPage()?.options.isQuit) return false
  const complete = () => { isSteppingBack = false }
  isSteppingBack = true
  if (isAlone) reLaunch({ url: '/pages/index/index', complete })
  else stepBack({ complete })
  return true
}

function showTopPage(): void {
  const { fullPath = '/', options } = topPage() ?? {}
  // The entry page leads on to what the address names, also if the browser loads the app again meanwhile.
  showAddress(options?.isEntry ? readAddress() : fullPath, pageStack.value.length)
}

/**
 * Starts the app on the address it was opened with.
 * `chooseEntry` may send the pupil elsewhere first, for example to the page that asks for consent.
 */
export function startApp(chooseEntry: (options: EntryOptions) => string): void {
  const { route, query } = splitAddress(readAddress())
  launchOptions = enterOptions = { path: route || ENTRY_PAGE, scene: 1001, query }

  watchBack(() => {
    // By then the page that the press has closed is gone.
    if (pressBack()) void painted().then(showTopPage)
    else leaveApp()
  })
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.isComposing && !event.repeat) pressBack()
  })
  // That takes a cheap phone 4 ms, for which the new page needn't wait.
  watch(pageStack, () => void painted().then(showTopPage))
  watch(pageStack, removeSplash, { once: true, flush: 'post' })
  readySoundWithTaps()
  dragNothingAway()
  pullStrips()
  keepClearOfNotch()
  watchFaults()
  watchVisibility()
  watchPictures()

  emitApp('launch', launchOptions)
  away = document.visibilityState !== 'visible'
  setPagesForeground(!away)
  if (!away) emitApp('show')

  const entry = chooseEntry(launchOptions)
  const wanted = splitAddress(entry)
  if (isKnownRoute(wanted.route)) openEntry(entry)
  else emitApp('pageNotFound', { path: wanted.route, query: wanted.query })
}

const removeSplash = () => document.querySelector('#splash')?.remove()

/** Whoever came for a certain page, from a link to homework for example, isn't led elsewhere because one file was lost. */
export function openEntry(url: string): void {
  reLaunch({
    url,
    async fail({ cause }) {
      removeSplash()
      const { confirm } = await showModal({ content: isTooOldFor(cause) ? TOO_OLD : '网络不太好，页面没有打开', cancelText: '回首页', confirmText: '重新加载' })
      // To a guest the login has opened meanwhile, and leads on to the page.
      if (confirm && topPage()) return
      openEntry(confirm ? url : '/pages/index/index')
    },
  })
}

function watchFaults(): void {
  addEventListener('error', (event) => {
    // No fault: something has changed its size twice within a frame, and hears of it in the next one.
    if (!event.message?.startsWith('ResizeObserver loop')) emitApp('error', event.error ?? event.message)
  })
  addEventListener('unhandledrejection', event => emitApp('unhandledRejection', { reason: event.reason }))
}

/** A page hears of the background before the app does, and of the return after it. */
function watchVisibility(): void {
  document.addEventListener('visibilitychange', () => {
    if (otherApp) return
    if (document.visibilityState === 'visible') comeForeground()
    else goBackground()
  })
}

function goBackground(): void {
  if (away) return
  away = true
  setPagesForeground(false)
  emitApp('hide')
}

function comeForeground(): void {
  if (!away) return
  away = false
  emitApp('show')
  setPagesForeground(true)
}

/** A call or another app took something away that the page needs: as far as the page knows, the app was gone for a moment. */
export function interruptApp(): void {
  if (away) return
  goBackground()
  setTimeout(() => {
    if (document.visibilityState === 'visible' && !otherApp) comeForeground()
  })
}

/** Another app comes in front: ours counts as hidden, and back presses are the other's, until the returned function is called. */
export function showOtherApp(other: { pressBack(): void }): () => void {
  otherApp = other
  goBackground()
  return () => {
    otherApp = null
    comeForeground()
  }
}
