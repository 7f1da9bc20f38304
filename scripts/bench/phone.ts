import { setTimeout as pause } from 'node:timers/promises'
import { type Browser, type BrowserContext, type CDPSession, type Page } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'

const SLOWDOWN = 4

/** Pages whose painting is noted, with what has to stand on them. */
const PAINTED = {
  home: '[data-route="pages/index/index"]:not(.page-covered) button',
  account: '[data-route="pages/user/index"]:not(.page-covered) button',
  list: '[data-route="pkgReading/pages/list/index"]:not(.page-covered)',
  poems: '[data-route="pkgStudy/pages/poetryThreeHundred/index"] li',
  levels: '[data-route="pkgLiteracy/pages/typoLevelList/index"] .level',
  result: '[data-route="pkgReading/pages/newRead/index"] [aria-label$=" 颗星"]',
}
export type Painted = keyof typeof PAINTED
export const selectorOf = (name: Painted) => PAINTED[name]

// Runs in every document and notes when each element had first been painted, which the browser does right after the callbacks
// of the next frame. It looks only when something was added: asking for every frame would cost a slow phone 4 ms each.
const WATCH = `(() => {
  const wanted = new Map(Object.entries(${JSON.stringify(PAINTED)}))
  const painted = window.painted = {}
  new MutationObserver(() => {
    for (const [name, selector] of wanted) {
      if (!document.querySelector(selector)) continue
      wanted.delete(name)
      requestAnimationFrame(() => setTimeout(() => { painted[name] = performance.now() }))
    }
  }).observe(document, { childList: true, subtree: true })
})()`

export type Session = Pick<CDPSession, 'send'>
interface Watched { session: Session }
export interface Phone { context: BrowserContext, page: Page, session: CDPSession }

/** Signs a pupil in on a page of the app's address, before the app is opened there. */
export async function prepare({ session }: Watched, server: TestServer): Promise<void> {
  const user = await server.signIn()
  const entries = Object.entries({ 'voxbell-device:terms-accepted': 1, 'voxbell:token': user.token, 'voxbell:userInfo': user, 'voxbell:privacy_agreed': true })
  const expression = entries.map(([key, value]) => `localStorage.setItem(${JSON.stringify(key)}, ${JSON.stringify(JSON.stringify(value))})`).join()
  await session.send('Runtime.evaluate', { expression })
}

export const watchPainting = ({ session }: Watched) => session.send('Page.addScriptToEvaluateOnNewDocument', { source: WATCH })

/** A phone on which a pupil is signed in; the app isn't open yet. `notes`: somebody will ask when pages were painted. */
export async function openPhone(browser: Browser, server: TestServer, notes = true): Promise<Phone> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true, permissions: ['microphone'] })
  const page = await context.newPage()
  await page.goto(`${server.url}/static/logo.png`)
  const session = await context.newCDPSession(page)
  await session.send('Page.enable')
  await prepare({ session }, server)
  if (notes) await watchPainting({ session })
  return { context, page, session }
}

export const setSpeed = ({ session }: Watched, speed: 'whole' | 'slow') => session.send('Emulation.setCPUThrottlingRate', { rate: speed === 'slow' ? SLOWDOWN : 1 })
export const slowDown = (phone: Watched) => setSpeed(phone, 'slow')

/** Taps a button by its text, without the test tool's own checks, and tells when. */
export async function tap({ session }: Watched, text: string): Promise<number> {
  const expression = `[...document.querySelectorAll('.page:not(.page-covered) button, nav button')].find(button => button.textContent.includes(${JSON.stringify(text)})).click(), performance.now()`
  return (await session.send('Runtime.evaluate', { expression })).result.value
}

/** Closes the advert that greets pupils on the home page, as each of them does before going on. */
export async function closeAdvert({ session }: Watched): Promise<void> {
  await session.send('Runtime.evaluate', { expression: `document.querySelector('.overlay-panel [aria-label="关闭活动"]')?.click()` })
}

/** Waits until an expression is true on the page, and tells its value. */
export async function waitFor<Value>({ session }: Watched, expression: string, seconds = 20): Promise<Value> {
  for (let waited = 0; waited < seconds * 1000; waited += 100) {
    await pause(100)
    const { result } = await session.send('Runtime.evaluate', { expression, returnByValue: true })
    if (result.value) return result.value
  }
  throw new Error(`"${expression}" did not come true in ${seconds} seconds`)
}

/**
 * Waits until the app is kept on the device. That happens on the first day only, takes a few seconds, and would be measured with
 * every page that is opened meanwhile.
 */
export const keptOnDevice = (phone: Watched) => waitFor(phone, '!!navigator.serviceWorker.controller', 60)

export const paintedAt = (phone: Watched, name: Painted) => waitFor<number>(phone, `painted.${name}`)

/** The longest task of the main thread on the slowed phone while something goes on; 0 if none took 50 ms. */
export async function longestBlock(phone: Watched, run: () => Promise<unknown>): Promise<number> {
  const evaluate = (expression: string) => phone.session.send('Runtime.evaluate', { expression })
  await pause(3000)
  await slowDown(phone)
  await evaluate(`window.tasks = []; new PerformanceObserver(list => tasks.push(...list.getEntries().map(({ duration }) => duration))).observe({ type: 'longtask' })`)
  await run()
  return (await evaluate('Math.max(0, ...tasks)')).result.value
}

/** For which part of the time the main thread of the slowed phone is busy while something goes on. */
export async function busyShare(phone: Phone, run: () => Promise<unknown>): Promise<number> {
  const { page, session } = phone
  // The thread's own time: others on the machine don't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () => (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  await page.waitForTimeout(3000)
  await slowDown(phone)
  const [before, begun] = [await busy(), performance.now()]
  await run()
  return (await busy() - before) / (performance.now() - begun) * 1000
}

const SWIPES = 12
const STEPS = 8

interface Point { x: number, y: number }

/** A finger goes straight over the screen. */
export async function swipe({ session }: Watched, from: Point, to: Point): Promise<void> {
  const touch = (type: string, ...touchPoints: Point[]) => session.send('Input.dispatchTouchEvent', { type, touchPoints } as never)
  await touch('touchStart', from)
  for (let step = 1; step <= STEPS; step++) await touch('touchMove', { x: from.x + (to.x - from.x) * step / STEPS, y: from.y + (to.y - from.y) * step / STEPS })
  await touch('touchEnd')
}

/** A finger goes down a long list. */
export async function swipeDown(phone: Phone): Promise<void> {
  const depth = () => phone.page.evaluate<number>('Math.max(...[...document.querySelectorAll("main, main *")].map(({ scrollTop }) => scrollTop))')
  const before = await depth()
  for (let n = 0; n < SWIPES; n++) {
    await swipe(phone, { x: 190, y: 600 }, { x: 190, y: 150 })
    await pause(300)
  }
  if (await depth() <= before) throw new Error('The list stood still under the finger')
}
