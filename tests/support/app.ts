import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { type BrowserContext, expect, type Locator, test as base, type Page } from '@playwright/test'
import type { SpeechOrder } from '../../backend/speech/order.ts'
import { startTestServer, type TestServer } from '../../backend/testing.ts'

export { expect } from '@playwright/test'

/** The advert that welcomes pupils was shown a moment ago, or it would lie over the home page. */
const WELCOMED = { 'banner:frequency:301': { value: 1, expireTime: Date.now() + 24 * 60 * 60 * 1000 } }

const dist = fileURLToPath(new URL('../../dist', import.meta.url))

interface Start {
  /** Name of the account that is signed in. */
  as?: string
  /** Whether the agreement was accepted earlier. */
  consent?: boolean
  /** Further values of the app's storage. */
  stored?: Record<string, unknown>
}

/** Notes what toasts say, and the remarks of a game. They are gone after a second and a half, and a busy machine may look later. */
function noteToasts(): void {
  const said: string[] = []
  const known = new WeakSet<Element>()
  Object.assign(window, { said })
  new MutationObserver(() => {
    for (const toast of document.querySelectorAll('.toast, .remark')) {
      if (!known.has(toast)) said.push(toast.textContent)
      known.add(toast)
    }
  }).observe(document, { childList: true, subtree: true })
}

export class App {
  constructor(public page: Page, public server: TestServer, private context: BrowserContext) {}

  /** Opens the app on a page, as from a link; the plain address without one. */
  async open(address = '', { as, consent = true, stored = {} }: Start = {}): Promise<void> {
    const values = { ...WELCOMED, ...stored }
    if (as) {
      const user = await this.server.signIn(as)
      Object.assign(values, { token: user.token, userInfo: user, privacy_agreed: true })
    }
    await this.context.addInitScript(({ consent, values }) => {
      // Only the first start is prepared: what the app writes afterwards must survive a reload.
      if (sessionStorage.getItem('prepared') || location.protocol === 'about:') return
      sessionStorage.setItem('prepared', '1')
      if (consent) localStorage.setItem('voxbell-device:terms-accepted', '1')
      for (const [key, value] of Object.entries(values)) localStorage.setItem(`voxbell:${key}`, JSON.stringify(value))
    }, { consent, values })
    await this.context.addInitScript(noteToasts)
    await this.goTo(address)
  }

  /** Starts anew on a page. On the way from one page of the app to another, the browser would show the old one for a while. */
  async goTo(address = ''): Promise<void> {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.server.url}/${address && `#/${address}`}`)
  }

  /** Waits for a toast with these words. It counts once. */
  says(words: string): Promise<void> {
    return expect(async () => {
      const said = await this.page.evaluate((words) => {
        const { said } = window as unknown as { said: string[] }
        const place = said.findIndex(toast => toast.includes(words))
        return place < 0 ? said : said.splice(0, place + 1)
      }, words)
      expect(said.at(-1)).toContain(words)
    }).toPass()
  }

  /** Waits for what stands there for some seconds only: the page itself looks out for it, in every frame. To be called before it comes. */
  glimpse(isThere: () => unknown): Promise<unknown> {
    return this.page.waitForFunction(isThere)
  }

  /**
   * Presses Back where the app answers without leaving an entry of the browser's history: it steps forward again, and another
   * press would be lost until then.
   */
  async backInPlace(): Promise<void> {
    const place = () => this.page.evaluate(() => history.state as unknown)
    const before = await place()
    await this.page.goBack()
    await expect.poll(place).toBe(before)
  }

  /**
   * Holds back what a page that is opened now asks for under an address, every time or so many times, until the returned function lets
   * it through. The app never loses patience with it, however long a busy machine takes.
   */
  async holdBack(address: string | RegExp, times?: number): Promise<() => void> {
    await this.context.addInitScript(() => {
      const wait = window.setTimeout
      Object.assign(window, { setTimeout: (task: () => void, ms = 0) => ms < 10_000 ? wait(task, ms) : 0 })
    })
    let letThrough = () => {}
    const isDue = new Promise<void>((resolve) => { letThrough = resolve })
    await this.context.route(address, route => isDue.then(() => route.continue()), { times })
    return letThrough
  }

  /** How the next readings end, one after the other. Else the microphone's scores depend on what was heard just then. */
  order(...orders: SpeechOrder[]): Promise<unknown> {
    return this.server.control('readings', { orders })
  }

  /** A value of the app's storage. */
  stored<T = unknown>(key: string): Promise<T | null> {
    return this.page.evaluate(key => JSON.parse(localStorage.getItem(`voxbell:${key}`) ?? 'null'), key)
  }

  /** The page on top. */
  get screen() {
    return this.page.locator('.page:not(.page-covered)')
  }

  button(name: string | RegExp) {
    return this.page.getByRole('button', { name }).first()
  }
}

export const test = base.extend<{ app: App }, { server: TestServer }>({
  server: [async ({}, use) => { // eslint-disable-line no-empty-pattern
    if (!existsSync(dist)) throw new Error('The journeys need the built app: run "npm run build" first.')
    const server = await startTestServer({ dist })
    await use(server)
    await server.close()
  }, { scope: 'worker' }],
  app: async ({ page, context, server }, use) => {
    await server.control('reset')
    await use(new App(page, server, context))
  },
})

/** For the page itself: the phone is locked, and looked at again. */
export function lockPhone(): void {
  for (const state of ['hidden', 'visible']) {
    Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => state })
    document.dispatchEvent(new Event('visibilitychange'))
  }
}

/** Where something stands once it has come to rest: a mouse or a finger is sent to a place, wherever that is by then. */
export async function restingBox(locator: Locator): Promise<{ x: number, y: number, width: number, height: number }> {
  await locator.scrollIntoViewIfNeeded()
  await untilTapsCount(locator.page())
  return (await locator.boundingBox())!
}

/** Waits until a tap at a place counts: a shield lies for a moment over whatever has just come up, or gone. */
export const untilTapsCount = (page: Page) => expect(page.locator('.tap-shield:visible')).toHaveCount(0)

/** A double tap at a place. In the page itself: on a busy machine two taps from here would come too far apart. */
export const tapTwice = (page: Page, x: number, y: number) => page.evaluate(async ([x, y]) => {
  const tap = () => (document.elementFromPoint(x!, y!) as HTMLElement).click()
  tap()
  await new Promise(resolve => setTimeout(resolve))
  tap()
}, [x, y])

/**
 * Presses a button until it has an answer, for presses that may come too early, or when the button is about to go.
 * Chromium ignores those in a frame from another host for half a second after the frame has moved, and it moves while its page slides in.
 */
export const pressUntil = (hasAnswered: () => Promise<boolean>, button: Locator) => expect(async () => {
  if (!await hasAnswered() && await button.isVisible()) await button.click({ timeout: 5000 })
  expect(await hasAnswered()).toBe(true)
}).toPass({ intervals: [250] })
