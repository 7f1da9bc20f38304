import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { type BrowserContext, expect, type Locator, test as base, type Page } from '@playwright/test'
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
    await this.page.goto(`${this.server.url}/${address && `#/${address}`}`)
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

/** Where something stands once it has come to rest: a mouse or a finger is sent to a place, wherever that is by then. */
export async function restingBox(locator: Locator): Promise<{ x: number, y: number, width: number, height: number }> {
  await locator.scrollIntoViewIfNeeded()
  return (await locator.boundingBox())!
}

/**
 * Presses a button in a frame from another host until the frame answers. Chromium ignores presses there for half a second
 * after the frame has moved, and it moves while its page slides in.
 */
export const pressInFrame = (button: Locator, hasAnswered: () => Promise<boolean>) => expect(async () => {
  if (!await hasAnswered()) await button.click({ timeout: 1000 })
  expect(await hasAnswered()).toBe(true)
}).toPass()
