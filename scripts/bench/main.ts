/*
 * Measures the built app stage by stage and prints one table that sets each value beside its goal.
 * The starts and the lists run in a browser launched without the test tool, which is closed before
 * the memory is measured in the Playwright browser. Both talk to one test server that serves dist,
 * so it has to outlive them. Stages follow one another, so that they don't compete for the
 * processor. The goals are only printed: a missed one doesn't change the exit code.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import { type Browser, chromium } from '@playwright/test'
import { startTestServer, type TestServer } from '../../backend/testing.ts'
import { launchBrowser } from './browser.ts'
import { measureFollowing, measureScrolling } from './following.ts'
import { measureMap, measurePoemList, measureSearching, openBarePhone } from './openings.ts'
import { closeAdvert, keptOnDevice, openPhone, type Painted, paintedAt, selectorOf, slowDown, tap, watchPainting } from './phone.ts'
import { measurePlaying } from './playing.ts'
import { measurePoets } from './poems.ts'
import { measureReading } from './reading.ts'
import { measureSchoolYear } from './schoolYear.ts'
import { measureTextbook } from './textbook.ts'
import { measureClass } from './wholeClass.ts'

// Speed and memory of the built app on a slow phone. Of seven starts the middle one counts.

const RUNS = 7
const SCREENS = 30
const READING_SECONDS = 60
/**
 * measureFollowing looks for blocks during these 30 s and then takes the busy share over another
 * three tenths of them, 9 s.
 */
const FOLLOWING_SECONDS = 30
const PLAYING_SECONDS = 10
/**
 * For the whole run, not for each stage.
 */
const LONGEST_MINUTES = 10

/**
 * Sorts the array it is given in place, so pass one whose order no longer matters. Seven values
 * give index 3, the fourth smallest; an even count gives the upper of the two in the middle.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/**
 * Each run has a browser context of its own, so a start finds nothing kept from the run before.
 * The watch must be installed before the app is opened, because it is added only to documents that
 * load later.
 */
async function measureStart(browser: Awaited<ReturnType<typeof launchBrowser>>, server: TestServer) {
  const { phone, open } = await openBarePhone(browser, server)
  const { session } = phone
  await watchPainting(phone)
  await slowDown(phone)

  await open('/')
  // The page's clock starts with its navigation, so this is already the length of the start and
  // nothing is subtracted.
  const home = await paintedAt(phone, 'home')
  // Only scripts requested before the home page was painted belong to the start; what the app
  // fetches afterwards is left out. The names come back as one string joined by commas, because
  // evaluate returns a plain string by value.
  const fetched = `performance.getEntriesByType('resource').filter(({ name, startTime }) => name.endsWith('.js') && startTime < ${home}).map(({ name }) => name).join()`
  const scripts: string[] = (await session.send('Runtime.evaluate', { expression: fetched })).result.value.split(',')

  await keptOnDevice(phone)
  await closeAdvert(phone)
  // Tap and painting are read from the clock of the same document: a tap at 9000 and a painting at
  // 9070 make 70 ms. The watch notes only the first painting of a name, so each name can be timed
  // once per document.
  const openBy = async (button: string, name: Painted) => {
    await pause(1500)
    const tapped = await tap(phone, button)
    return await paintedAt(phone, name) - tapped
  }
  const account = await openBy('我的', 'account')
  // This tap only leads to the button for the list and isn't timed.
  await tap(phone, '语文')
  const list = await openBy('读课文', 'list')
  await phone.close()
  return { home, scripts, account, list }
}

/**
 * Fetches the scripts again from the server, which must still be running, and packs each file by
 * itself. The sum is therefore in gzipped bytes, whatever encoding the server used.
 */
async function packedSize(addresses: string[]): Promise<number> {
  const files = await Promise.all(addresses.map(async address => Buffer.from(await (await fetch(address)).arrayBuffer())))
  return files.reduce((size, file) => size + gzipSync(file).length, 0)
}

async function measureMemory(browser: Browser, server: TestServer) {
  const phone = await openPhone(browser, server)
  const { page, session } = phone
  // Without a handle to the element, which would keep its page alive.
  const shown = (name: Painted) => page.locator(selectorOf(name)).first().waitFor({ state: 'attached' })
  await page.goto(server.url)
  await shown('home')

  // One round ends where it began: the selector for home matches only while that page isn't
  // covered, so waiting for it also proves that the list was left.
  const openAndClose = async () => {
    await tap(phone, '读课文')
    await shown('list')
    await page.evaluate(`document.querySelector('.page:not(.page-covered) [aria-label="返回"]').click()`)
    await shown('home')
    // The router swallows an equal move for a moment.
    await page.waitForTimeout(1250)
  }
  // Garbage is collected first, so that the number holds what is still reachable and not what
  // merely awaits collection.
  const heap = async () => {
    await session.send('HeapProfiler.collectGarbage')
    return (await session.send('Runtime.getHeapUsage')).usedSize
  }
  // The first rounds load code and fill caches that stay for good; they come before the first
  // reading so as not to count as growth.
  for (let n = 0; n < 3; n++) await openAndClose()
  const before = await heap()
  for (let n = 0; n < SCREENS; n++) await openAndClose()
  const growth = await heap() - before
  // The home page itself stays, so one is taken off: 0 means that no opened screen was left
  // behind.
  const pages = await page.locator('.page').count() - 1
  await phone.context.close()
  return { growth, pages }
}

/**
 * Read only by the timer below, to say where the run got stuck; set it anew before each stage.
 */
let step = 'a school year'
// Because of unref the timer doesn't keep a finished run alive.
setTimeout(() => {
  console.error(`Nothing came of measuring ${step} in ${LONGEST_MINUTES} minutes: the browser doesn't answer any more, or the machine is far too busy.`)
  process.exit(1)
}, LONGEST_MINUTES * 60_000).unref()

const schoolYear = await measureSchoolYear()
step = 'the starts'
const server = await startTestServer({ dist: fileURLToPath(new URL('../../dist', import.meta.url)) })
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH, args: ['--disable-background-networking'] })
const bareBrowser = await launchBrowser()
const starts = []
for (let n = 0; n < RUNS; n++) starts.push(await measureStart(bareBrowser, server))
const script = await packedSize(starts[0]!.scripts)
step = 'the lists'
/**
 * The functions for the lists return one time per run, while searching gives a single longest
 * block.
 */
const poemList = median(await measurePoemList(bareBrowser, server, RUNS))
const searching = await measureSearching(bareBrowser, server)
const map = median(await measureMap(bareBrowser, server, RUNS))
await bareBrowser.close()
console.log('The starts are measured; memory, the programmes and a reading take three minutes more.')
step = 'the memory'
const memory = await measureMemory(browser, server)
step = 'the programmes'
const following = await measureFollowing(browser, server, FOLLOWING_SECONDS)
const scrolling = await measureScrolling(browser, server)
step = 'the games'
const ninja = await measurePlaying(browser, server, 'wordNinja', PLAYING_SECONDS)
const balloons = await measurePlaying(browser, server, 'balloonBattle', PLAYING_SECONDS)
step = 'the poems'
const poets = await measurePoets(browser, server)
step = 'a textbook'
const textbook = await measureTextbook(browser, server)
await browser.close()
// The Playwright browser is closed by now; this stage and the next are given only the server.
step = 'a reading'
const reading = await measureReading(server, READING_SECONDS)
step = 'a class that reads'
const wholeClass = await measureClass(server)
await server.close()

const ms = (value: number) => `${Math.round(value)} ms`
const percent = (share: number) => `${Math.round(100 * share)} %`
/**
 * longestBlock gives 0 when no task reached 50 ms, the least that the browser reports as a long
 * task. So 0 becomes "under 50 ms" and 63.4 becomes "63 ms".
 */
const block = (longest: number) => longest ? ms(longest) : 'under 50 ms'
// Each median of the starts is taken by itself, so the three may stem from different runs. Heap
// growth arrives in bytes: 1572864 is shown as 1.50 MB. An empty goal marks a value that is only
// reported.
console.table({
  'start to a usable home tab': { measured: ms(median(starts.map(run => run.home))), goal: '500 ms' },
  'JavaScript for it (gzip)': { measured: `${Math.round(script / 1024)} KB`, goal: '120 KB' },
  'opening a simple screen until painted': { measured: ms(median(starts.map(run => run.account))), goal: '80 ms' },
  'opening the chapter list until painted': { measured: ms(median(starts.map(run => run.list))), goal: '80 ms' },
  [`pages left after ${SCREENS} screens`]: { measured: String(memory.pages), goal: '0' },
  [`heap growth after ${SCREENS} screens`]: { measured: `${(memory.growth / 1024 / 1024).toFixed(2)} MB`, goal: '2 MB' },
  'longest block while a text follows its model reading': { measured: block(following.longest), goal: '50 ms' },
  'part of the time a phone is busy meanwhile': { measured: percent(following.busy), goal: '20 %' },
  'part of the time a phone is busy while the ninja is played': { measured: percent(ninja), goal: '15 %' },
  'and while balloons fly': { measured: percent(balloons), goal: '20 %' },
  'longest block while scrolling a ranking': { measured: block(scrolling), goal: '50 ms' },
  'opening three hundred poems until painted': { measured: ms(poemList), goal: '80 ms' },
  'longest block while searching them': { measured: block(searching), goal: '50 ms' },
  'longest block while scrolling two hundred poets': { measured: block(poets), goal: '50 ms' },
  'opening a map of three hundred levels until painted': { measured: ms(map), goal: '300 ms' },
  'opening a textbook until its page is painted': { measured: ms(textbook.opening), goal: '' },
  'longest block while turning its pages': { measured: block(textbook.swiping), goal: '50 ms' },
  'page pictures at the same time': { measured: String(textbook.pictures), goal: '3' },
  'heap growth after 20 pages': { measured: `${(textbook.growth / 1024 / 1024).toFixed(2)} MB`, goal: '1 MB' },
  'a call after the year of a school, in the middle': { measured: ms(schoolYear.middle), goal: '' },
  'the slowest call then': { measured: ms(schoolYear.worst), goal: '20 ms' },
  'and compared with its first day at worst': { measured: `${schoolYear.growth.toFixed(1)} times`, goal: '2 times' },
  'longest block while recording': { measured: block(reading.longestBlock), goal: '50 ms' },
  [`added to the score of ${READING_SECONDS} s`]: { measured: ms(reading.added), goal: '150 ms' },
  'the last score of a class of 40, against one pupil alone': { measured: `${wholeClass.toFixed(1)} times`, goal: '10 times' },
})
