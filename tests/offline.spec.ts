/*
 * Checks that the app keeps working without a network and across its own updates, with a real
 * service worker. The offline tests open something online, wait for the worker, close the page,
 * cut the network and go on in a new page with a new `App`. For updates, `startPublisher` serves a
 * copy of the built app and rewrites it into later versions, `newVersionArrives` waits until the
 * browser has one ready, and `startUntil` opens pages until one shows it. Closing the old page
 * matters, as a waiting worker takes over once no page uses the old one.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { BrowserContext, Page } from '@playwright/test'
import { startTestServer } from '../backend/testing.ts'
import { App, expect, test } from './support/app'
import { microphone, readFor } from './support/microphone'

// The worker setting stands behind the spread so that it wins over whatever `microphone` brings.
// Without a service worker nothing could answer while the context is offline.
test.use({ ...microphone, serviceWorkers: 'allow' })

const POEM = 'pkgReading/pages/newRead/index?id=500101&group=textbook'

/** How much work the app has written down on the device. */
const piecesOfWork = (page: Page) => page.evaluate(() => new Promise<number>((resolve) => {
  // Opened without a version number, the database is taken as the app left it. The store `work`
  // must exist by then, so call this after the app has set it up.
  const opening = indexedDB.open('voxbell')
  opening.onsuccess = () => {
    const counting = opening.result.transaction('work').objectStore('work').count()
    counting.onsuccess = () => resolve(counting.result)
    // Closing waits for the running count, so it may stand here. A connection left open could
    // block a later upgrade of the database.
    opening.result.close()
  }
}))

test('once opened, the app starts without a network, opens pages for the first time, and keeps a reading, also through a reload', async ({ app, context, page }) => {
  await app.order({ overall: 88 })
  await app.open(POEM, { as: '班级学生' })
  await expect(app.button('开始朗读')).toBeVisible()
  // Until a worker controls the page, requests go past it to the network, so this has to come
  // before the network is cut.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await page.close()

  await context.setOffline(true)
  // A new page in the same context starts from nothing but what is stored, which includes the
  // sign-in.
  const later = new App(await context.newPage(), app.server, context)
  // The address carries a query, so the worker must recognise the start page with it, too.
  await later.page.goto(`${app.server.url}/?fid=chenguang`)
  await expect(later.page.getByText('课文同步学')).toBeVisible()
  await later.goTo('pkgLiteracy/pages/gameHall/index')
  await expect(later.screen.getByText('生字消消乐')).toBeVisible()

  await later.goTo(POEM)
  await later.button('开始朗读').tap()
  await expect(later.page.getByText(readFor(2))).toBeVisible()
  await later.button(/读完了$/).tap()
  await expect(later.page.getByText('还没有得到分数')).toBeVisible()
  // The reading must be written down before the reload, or the reload could come first and lose
  // it.
  await expect.poll(() => piecesOfWork(later.page)).toBe(1)
  await later.page.reload()
  await expect(later.page.getByText('还没有得到分数')).toBeVisible()
  // Nobody taps here: once the network is back, the page has to send the reading and move on to
  // the score by itself.
  await context.setOffline(false)
  await expect(later.page).toHaveURL(/score\/index\?assessment_done=1/)
})

test('a poem that the morning asks for twice is read twice without a network, and both readings count', async ({ app, context, page }) => {
  const MORNING = 'pkgLiteracy/pages/mornRead/index?classIndex=1'
  const poemOn = ({ screen }: App) => screen.getByRole('article').filter({ hasText: '咏柳' })
  await app.order({ overall: 88 }, { overall: 88 })
  await app.open(MORNING, { as: '班级学生' })
  await expect(poemOn(app)).toContainText('朗读2次')
  await poemOn(app).getByRole('button').first().tap()
  await expect(app.button('开始朗读')).toBeVisible()
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await page.close()

  await context.setOffline(true)
  const later = new App(await context.newPage(), app.server, context)
  await later.goTo(MORNING)
  await poemOn(later).getByRole('button').first().tap()
  const read = async () => {
    await later.button('开始朗读').tap()
    await expect(later.page.getByText(readFor(4))).toBeVisible()
    await later.button('读完了').tap()
    await expect(later.page.getByText('还没有得到分数')).toBeVisible()
  }
  // Two readings of one poem with the same score of 88, both without a network. If the second
  // replaced the first among the waiting work, one tick would be missing at the end.
  await read()
  await later.button('重新朗读').tap()
  await read()
  await later.page.goBack()
  await expect(poemOn(later)).toBeVisible()
  await context.setOffline(false)
  await expect(poemOn(later).locator('.tick.done')).toHaveCount(2)
})

/** A server whose app can be replaced by another version while it is open. */
async function startPublisher() {
  // The versions are made in a temporary copy, so that the built app itself stays as it is for
  // other tests.
  const folder = mkdtempSync(join(tmpdir(), 'voxbell-versions-'))
  const dist = join(folder, 'dist')
  cpSync(fileURLToPath(new URL('../dist', import.meta.url)), dist, { recursive: true })
  // Port 0 lets the system pick a free port. The data folder is the same at each start, so
  // accounts outlive a new version.
  const start = (port = 0) => startTestServer({ dist, data: join(folder, 'data'), port })
  let server = await start()
  // Later starts reuse this port. Workers, caches and storage belong to an origin, and another
  // port would be another origin with none of them.
  const port = Number(new URL(server.url).port)
  // A pattern that isn't found leaves the file unchanged without an error, so the patterns below
  // must fit what the build writes.
  const edit = (file: string, from: RegExp, to: string) => writeFileSync(join(dist, file), readFileSync(join(dist, file), 'utf8').replace(from, to))

  // `server` is the first one, also after `publish`. Its address stays right because the port
  // does.
  return {
    server,
    async publish(version: string) {
      edit('index.html', /<title>.*<\/title>/, `<title>${version}</title>`)
      // Replaces just the text between the backticks: a revision `abc` of the page `/` becomes
      // `第二版`. The changed file is what makes the browser install a new worker, and the changed
      // revision makes that worker fetch the new page.
      edit('worker.js', /(?<=url:`\/`,revision:`)[^`]*/, version)
      // The old server must let go of the port before the next one can take it.
      await server.close()
      server = await start(port)
    },
    async close() {
      await server.close()
      rmSync(folder, { recursive: true })
    },
  }
}

/**
 * Pretends that the pupil leaves the app and comes back, which the update checks use as the moment
 * to look for a new version. The property is defined on the document itself and stays
 * configurable, so that the second round can replace the first. `state` is handed over as an
 * argument because the function runs in the page and can't see the loop.
 */
async function putAwayForAMoment(page: Page): Promise<void> {
  for (const state of ['hidden', 'visible']) {
    await page.evaluate((state) => {
      Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => state })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
  }
}

/**
 * Repeats the leaving and returning until a worker is waiting, that is, installed but not yet in
 * charge. A page without a registration counts as not yet.
 */
const newVersionArrives = (page: Page) => expect(async () => {
  await putAwayForAMoment(page)
  expect(await page.evaluate(async () => !!(await navigator.serviceWorker.getRegistration())?.waiting)).toBe(true)
}).toPass()

/** The browser needs a moment to see that no page is open any more. */
async function startUntil(context: BrowserContext, address: string, title: string): Promise<Page> {
  const page = await context.newPage()
  // Now and then Chromium forgets a window that is opened while the versions change: it stays blank, and the next one works.
  await page.goto(address, { timeout: 30_000 }).catch(() => {})
  if (await page.title() === title) return page
  // The page has to go before the next try, since it would itself keep the old version in use.
  await page.close()
  await new Promise(resolve => setTimeout(resolve, 500))
  return startUntil(context, address, title)
}

test('a newer version leaves the open app alone, and is there at the next start or when the pupil wants it', async ({ context, page }) => {
  const publisher = await startPublisher()
  await new App(page, publisher.server, context).open('', { as: '班级学生' })
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await publisher.publish('第二版')
  await newVersionArrives(page)
  // A reload doesn't let a waiting worker take over, so the old title must still stand.
  await page.reload()
  await expect(page).toHaveTitle('Voxbell')
  await page.close()

  const later = await startUntil(context, publisher.server.url, '第二版')
  await publisher.publish('第三版')
  const accept = later.getByRole('button', { name: '去更新' })
  // The new version may still be loading when the pupil first returns, so the offer is given
  // several chances.
  await expect(async () => {
    await putAwayForAMoment(later)
    await expect(accept).toBeVisible({ timeout: 5000 })
  }).toPass()
  await accept.tap()
  await expect(later).toHaveTitle('第三版')
  await publisher.close()
})

test('a lesson from the evening opens and sounds in the morning without a network, also after an update', async ({ context, page }) => {
  const publisher = await startPublisher()
  const evening = new App(page, publisher.server, context)
  await evening.open('', { as: '班级学生', stored: { 'book-history': { book_id: 132948, stage_id: 1, grade_id: 2, term: 1 } } })
  const hearLesson = async ({ screen }: App) => {
    await screen.getByText('听课文').tap()
    await screen.getByText('静夜思').tap()
    await screen.getByRole('button', { name: '听示范' }).tap()
    await expect(screen.getByText('00:18')).toBeVisible()
    const play = screen.getByRole('button', { name: '播放', exact: true })
    // The sound may have started by itself; then the button has another name and a tap would be
    // wrong.
    if (await play.isVisible()) await play.tap()
    // The clock must reach three seconds, which shows that the sound runs and hasn't merely been
    // found.
    await expect(screen.getByText('00:03')).toBeVisible()
  }
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await hearLesson(evening)
  await publisher.publish('第二版')
  await newVersionArrives(page)
  await page.close()

  await context.setOffline(true)
  // Sets the clock 11 hours ahead, 39,600,000 ms, before the next page opens. Whatever was kept
  // for a shorter time has run out by then.
  await context.clock.install({ time: Date.now() + 11 * 3_600_000 })
  // Offline, the second version must start from what was stored while the first was still open,
  // and the lesson heard in the evening must have outlived the change.
  await hearLesson(new App(await startUntil(context, publisher.server.url, '第二版'), publisher.server, context))
  await publisher.close()
})
