/*
 * Measures the built app in Chromium against a test server and prints each figure beside its goal.
 * Every start gets a fresh context, in which a small script notes on the page's own clock when the
 * home page and the list were painted; the memory is measured afterwards in a context of its own.
 * Everything runs in sequence, so that no measurement slows another.
 */
import { gzipSync } from 'node:zlib'
import { type Browser, type BrowserContext, type CDPSession, chromium, type Page } from '@playwright/test'
import { startTestServer, type TestServer } from '../backend/testing.ts'

// Speed and memory of the built app on a slow phone: the processor is slowed four times, and of seven runs the middle one counts.

const RUNS = 7
const SLOWDOWN = 4
const SCREENS = Number(process.env.SCREENS ?? 30)
/**
 * A covered page stays in the document, so the selectors leave it out: they only match while the
 * page lies on top.
 */
const HOME = '[data-route="pages/index/index"]:not(.page-covered) button'
const LIST = '[data-route="pkgReading/pages/list/index"]:not(.page-covered)'

/**
 * Sorts the array in place; of the seven runs it takes index 3.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

// Runs in every document and notes when each element had first been painted. It stays this small because it is measured too.
const WATCH = `(() => {
  const wanted = new Map(Object.entries(${JSON.stringify({ home: HOME, list: LIST })}))
  const painted = window.painted = {}
  requestAnimationFrame(function look() {
    for (const [name, selector] of wanted) {
      if (!document.querySelector(selector)) continue
      wanted.delete(name)
      requestAnimationFrame(() => setTimeout(() => { painted[name] = performance.now() }))
    }
    if (wanted.size) requestAnimationFrame(look)
  })
})()`

async function openPhone(browser: Browser, server: TestServer): Promise<{ context: BrowserContext, page: Page, session: CDPSession }> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true })
  const user = await server.signIn()
  const page = await context.newPage()
  // Any file of the server will do: localStorage belongs to an origin, so the page has to be there
  // before the login is written, and the app must not have started yet.
  await page.goto(`${server.url}/static/logo.png`)
  await page.evaluate((user) => {
    localStorage.setItem('voxbell-device:terms-accepted', '1')
    for (const [key, value] of Object.entries({ token: user.token, userInfo: user, privacy_agreed: true })) localStorage.setItem(`voxbell:${key}`, JSON.stringify(value))
  }, user)
  const session = await context.newCDPSession(page)
  await session.send('Page.enable')
  // Only works for documents opened from now on, so the picture above isn't watched and the app
  // is.
  await session.send('Page.addScriptToEvaluateOnNewDocument', { source: WATCH })
  return { context, page, session }
}

/**
 * Asks every 100 ms, at most 200 times. The pauses don't spoil the result, because the value is
 * the time that the page itself noted.
 */
async function paintedAt(session: CDPSession, name: string): Promise<number> {
  for (let waited = 0; waited < 20_000; waited += 100) {
    await new Promise(resolve => setTimeout(resolve, 100))
    const { result } = await session.send('Runtime.evaluate', { expression: `painted.${name}` })
    if (result.value) return result.value
  }
  throw new Error(`The ${name} page was not painted in 20 seconds`)
}

async function measureStart(browser: Browser, server: TestServer) {
  const { context, page, session } = await openPhone(browser, server)
  let needed = 0
  page.on('response', async (response) => {
    // A body that can't be read any more counts as empty instead of ending the run. Each script is
    // packed by itself, and the sizes are added.
    if (response.request().resourceType() === 'script') needed += gzipSync(await response.body().catch(() => Buffer.alloc(0))).length
  })
  // Comes after the preparation, so that only the app's start is slowed.
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await page.goto(server.url, { waitUntil: 'commit' })
  const home = await paintedAt(session, 'home')
  // Kept now, because the listener goes on adding the scripts that are fetched later.
  const script = needed

  await page.waitForTimeout(1000)
  const { result } = await session.send('Runtime.evaluate', { expression: `[...document.querySelectorAll('button')].find(button => button.textContent.includes('读课文')).click(), performance.now()` })
  // Both times come from the clock of the same document, so the way between this process and the
  // browser doesn't count.
  const screen = await paintedAt(session, 'list') - result.value
  await context.close()
  return { home, needed: script, screen }
}

async function measureMemory(browser: Browser, server: TestServer) {
  const { context, page, session } = await openPhone(browser, server)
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
    // Leaves only what is still held, else the growth would depend on when the browser last
    // cleaned up.
    await session.send('HeapProfiler.collectGarbage')
    return (await session.send('Runtime.getHeapUsage')).usedSize
  }
  // These rounds load what is loaded once and then kept, so it is in the first figure already and
  // doesn't look like a leak.
  for (let n = 0; n < 3; n++) await openAndClose()
  const before = await heap()
  for (let n = 0; n < SCREENS; n++) await openAndClose()
  const growth = await heap() - before
  // The home page itself is one of them, so 0 means that every opened screen is gone.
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
