import { gzipSync } from 'node:zlib'
import { type Browser, type BrowserContext, chromium, type Page } from '@playwright/test'
import { startTestServer, type TestServer } from '../backend/testing.ts'

// Speed and memory of the built app on a slow phone: the processor is slowed four times, and of seven runs the middle one counts.

const RUNS = 7
const SLOWDOWN = 4
const SCREENS = Number(process.env.SCREENS ?? 30)
const HOME = '[data-route="pages/index/index"]:not(.page-covered) button'
const LIST = '[data-route="pkgReading/pages/list/index"]:not(.page-covered)'

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/** The moment at which the element had been painted. As text, because the compiler's helpers don't exist in the page. */
const paintedAt = (page: Page, selector: string) => page.evaluate<number>(`new Promise((resolve, reject) => {
  setTimeout(() => reject(new Error('Nothing was painted in 20 seconds')), 20000)
  requestAnimationFrame(function look() {
    if (!document.querySelector(${JSON.stringify(selector)})) return requestAnimationFrame(look)
    requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
  })
})`)

async function openPhone(browser: Browser, server: TestServer): Promise<{ context: BrowserContext, page: Page }> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true })
  const user = await server.signIn()
  await context.addInitScript((user) => {
    localStorage.setItem('voxbell-device:terms-accepted', '1')
    for (const [key, value] of Object.entries({ token: user.token, userInfo: user, privacy_agreed: true })) localStorage.setItem(`voxbell:${key}`, JSON.stringify(value))
  }, user)
  const page = await context.newPage()
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return { context, page }
}

async function measureStart(browser: Browser, server: TestServer) {
  const { context, page } = await openPhone(browser, server)
  let script = 0
  page.on('response', async (response) => {
    if (response.request().resourceType() === 'script') script += gzipSync(await response.body().catch(() => Buffer.alloc(0))).length
  })
  await page.goto(server.url, { waitUntil: 'commit' })
  const home = await paintedAt(page, HOME)
  const needed = script

  await page.waitForTimeout(500)
  const before = await page.evaluate(() => performance.now())
  await page.evaluate(() => [...document.querySelectorAll('button')].find(button => button.textContent?.includes('读课文'))!.click())
  const screen = await paintedAt(page, LIST) - before
  await context.close()
  return { home, needed, screen }
}

async function measureMemory(browser: Browser, server: TestServer) {
  const { context, page } = await openPhone(browser, server)
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await page.goto(server.url)
  await page.waitForSelector(HOME)

  const openAndClose = async () => {
    await page.evaluate(() => [...document.querySelectorAll('button')].find(button => button.textContent?.includes('读课文'))!.click())
    await page.waitForSelector(LIST)
    await page.goBack()
    await page.waitForSelector(HOME)
    // The router swallows an equal move for a moment.
    await page.waitForTimeout(1250)
  }
  const heap = async () => {
    await session.send('HeapProfiler.collectGarbage')
    return (await session.send('Runtime.getHeapUsage')).usedSize
  }
  for (let n = 0; n < 3; n++) await openAndClose()
  const before = await heap()
  for (let n = 0; n < SCREENS; n++) await openAndClose()
  const growth = await heap() - before
  const pages = await page.locator('.page').count() - 1
  await context.close()
  return { growth, pages }
}

const server = await startTestServer({ dist: process.env.DIST ?? new URL('../dist', import.meta.url).pathname })
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH, args: ['--disable-background-networking'] })
const starts = []
for (let n = 0; n < RUNS; n++) starts.push(await measureStart(browser, server))
const memory = await measureMemory(browser, server)
await browser.close()
await server.close()

console.table({
  'start to a usable home tab': { measured: `${Math.round(median(starts.map(run => run.home)))} ms`, goal: '500 ms' },
  'JavaScript for it (gzip)': { measured: `${Math.round(median(starts.map(run => run.needed)) / 1024)} KB`, goal: '120 KB' },
  'opening a screen until painted': { measured: `${Math.round(median(starts.map(run => run.screen)))} ms`, goal: '80 ms' },
  [`pages left after ${SCREENS} screens`]: { measured: String(memory.pages), goal: '0' },
  [`heap growth after ${SCREENS} screens`]: { measured: `${(memory.growth / 1024 / 1024).toFixed(2)} MB`, goal: '2 MB' },
})
