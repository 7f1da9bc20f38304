import { setTimeout as pause } from 'node:timers/promises'
import type { TestServer } from '../../backend/testing.ts'
import type { launchBrowser } from './browser.ts'
import { keptOnDevice, longestBlock, type Painted, paintedAt, prepare, setSpeed, tap, waitFor, watchPainting } from './phone.ts'

const LEVELS = 300
const FIELD = `document.querySelector('[placeholder="搜索诗名或作者..."]')`

type BareBrowser = Awaited<ReturnType<typeof launchBrowser>>
interface Opening { from: string, button: string, painted: Painted }

/** A phone with a signed-in pupil, in a browser without the test tool; the app isn't open yet. */
export async function openBarePhone(browser: BareBrowser, server: TestServer) {
  const phone = await browser.open()
  const open = (url: string) => phone.session.send('Page.navigate', { url: server.url + url })
  await open('/static/logo.png')
  await pause(500)
  await prepare(phone, server)
  return { phone, open }
}

/** How long it takes from a tap until what it opens is painted, once for each run. */
async function measureOpening(browser: BareBrowser, server: TestServer, runs: number, { from, button, painted }: Opening): Promise<number[]> {
  const { phone, open } = await openBarePhone(browser, server)
  await watchPainting(phone)
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    await setSpeed(phone, 'whole')
    await open('/static/logo.png')
    await pause(500)
    await open(`/#/${from}`)
    await waitFor(phone, `!!document.body?.textContent.includes(${JSON.stringify(button)})`)
    await keptOnDevice(phone)
    // The pupil looks for the button.
    await pause(1500)
    await setSpeed(phone, 'slow')
    const tapped = await tap(phone, button)
    times.push(await paintedAt(phone, painted) - tapped)
  }
  await phone.close()
  return times
}

/** The list of three hundred poems. */
export const measurePoemList = (browser: BareBrowser, server: TestServer, runs: number) =>
  measureOpening(browser, server, runs, { from: 'pkgStudy/pages/poetry/index?book_id=132948', button: '古诗三百首', painted: 'poems' })

/** The longest block while somebody looks for one of them. */
export async function measureSearching(browser: BareBrowser, server: TestServer): Promise<number> {
  const { phone, open } = await openBarePhone(browser, server)
  await open('/#/pkgStudy/pages/poetryThreeHundred/index?book_id=88')
  await waitFor(phone, `!!${FIELD}`)
  const longest = await longestBlock(phone, async () => {
    for (const word of ['春', '春夜', '', '李白', '月', '']) {
      await phone.session.send('Runtime.evaluate', { expression: `${FIELD}.value = '${word}', ${FIELD}.dispatchEvent(new InputEvent('input', { bubbles: true }))` })
      await pause(500)
    }
  })
  await phone.close()
  return longest
}

/** A game's map of three hundred levels, half of which are passed. */
export async function measureMap(browser: BareBrowser, server: TestServer, runs: number): Promise<number[]> {
  const answer = (call: string, list: object[]) =>
    server.control('plan', { path: `/api/product/yw/typo/level/${call}`, times: runs, outcome: { kind: 'answer', code: 200, msg: 'success', data: { list } } })
  await answer('list', Array.from({ length: LEVELS }, (_, index) => ({ id: index + 1 })))
  await answer('status', Array.from({ length: LEVELS / 2 }, (_, index) => ({ level_id: index + 1, stars: 2 })))
  return measureOpening(browser, server, runs, { from: 'pkgLiteracy/pages/gameHall/index?book_id=132948&grade_id=3&term=1', button: '消灭错别字', painted: 'levels' })
}
