/*
 * Plays lesson texts with real media elements and checks what sounds, what is in view and what
 * gets counted. The listen helper wraps the browser's play before the app starts, opens a text and
 * waits until it is playing; heard then reads from the collected players which texts sound at that
 * moment. Screen changes are imitated with turnScreen, and listening records are read from the
 * calls that reached the server. Stored speed and loop settings keep a text going long enough for
 * the steps of a test.
 */
import type { Page } from '@playwright/test'
import { type App, expect, test } from './support/app'

const POEM = 'pkgReading/pages/newDetail/index?id=700202&book_id=132948&group=textbook'
/**
 * Differs from the first address in the id alone, so book and group stay the same.
 */
const OTHER_POEM = POEM.replace('700202', '700207')
const pupil = '班级学生'
/** On a busy machine a text could be over before the test has come to its next step. */
const slow = { player_speed: '0.5' }
/**
 * For tests that need the sound to go on through many steps at normal speed. The test that wants
 * the next lesson stores 2 instead.
 */
const repeated = { player_loop: 1 }

const counted = async (app: App, path: string) => (await app.server.calls(path)).map(({ params }) => params)
const records = (app: App) => counted(app, '/api/product/yw/learning/store')
const seek = (page: Page, percent: number) => page.getByLabel('播放进度').fill(String(percent))

/** Everything in the browser that has ever played. */
declare const players: Set<HTMLMediaElement>

/** Names of the texts that can be heard now. */
const heard = (page: Page) => page.evaluate(() => [...players].filter(player => !player.paused).map(player => player.currentSrc.split('/').at(-2)))

/** A phone lets nothing sound before the first tap; whether this browser does depends on what the test has asked it already. */
async function listen(app: App, stored: Record<string, unknown>, address = POEM): Promise<void> {
  // An init script runs before the page's own scripts, and again in each new document, so no
  // player can start unnoticed and a reload begins with an empty set.
  await app.page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    Object.assign(window, { players: new Set() })
    // Collecting inside play also catches players that were never put into the document, which no
    // selector would find. It must be a plain function, because this is the element being played.
    HTMLMediaElement.prototype.play = function () {
      players.add(this)
      return play.call(this)
    }
  })
  await app.open(address, { as: pupil, stored })
  await expect(app.page.getByLabel('播放进度')).toBeEnabled()
  // Asked once, without waiting: if the browser let the text start by itself, there is no such
  // button and a tap would wait in vain.
  if (await app.button(/^播放$/).isVisible()) await app.button(/^播放$/).tap()
  await expect(app.button('暂停')).toBeVisible()
}

/** The phone goes into the pocket, or comes out of it. */
const turnScreen = (page: Page, state: 'hidden' | 'visible') => page.evaluate((state) => {
  // Configurable, so that the phone can come out of the pocket again after it went in.
  Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
  document.dispatchEvent(new Event('visibilitychange'))
}, state)

test('a text counts once it was heard to the end, not when its end was looked up', async ({ app, page }) => {
  await listen(app, slow, `${POEM}&entrance=textbook`)
  // From 95 percent the text soon ends by itself, which brings the play button back. Most of it
  // was skipped, so no record may have been sent.
  await seek(page, 95)
  await expect(app.button('播放')).toBeVisible()
  expect(await records(app)).toEqual([])

  await app.button('语速').tap()
  await app.button('2.0').tap()
  await expect(page.locator('#py-0-0')).not.toHaveClass(/read/)
  // Starts watching before the tap and is awaited after it. At double speed the mark on the first
  // line may be gone before a check begun later would look.
  const isMarked = app.glimpse(() => document.querySelector('#py-0-0.read'))
  await app.button('播放').tap()
  await isMarked
  await expect.poll(() => records(app)).toMatchObject([{ action: 'listen', book_id: 132948, title: '静夜思' }])
  await expect.poll(() => counted(app, '/api/product/user/point/task/complete')).toMatchObject([{ task_slug: 'yw_listen_book' }])
  // The same path also receives other counters, so the calls are narrowed to those with
  // listen_count before comparing. Exactly one must remain.
  await expect.poll(async () => (await counted(app, '/api/product/user/statistic')).filter(counters => 'listen_count' in counters)).toMatchObject([{ listen_count: 1 }])
})

test('the next lesson begins while the phone is in the pocket', async ({ app, page }) => {
  await listen(app, { ...slow, player_loop: 2 })
  await turnScreen(page, 'hidden')
  await seek(page, 95)
  // The media session is what the system's own controls show, so it tells which lesson is on while
  // the page is hidden.
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe('月亮跟我走')

  await turnScreen(page, 'visible')
  await expect(page.getByRole('heading', { name: '月亮跟我走' }).first()).toBeVisible()
  await expect(app.button('暂停')).toBeVisible()
  // The exact list matters: the old lesson must have stopped, not just been joined by the new one.
  expect(await heard(page)).toEqual(['yue-liang-gen-wo-zou'])
})

test('a lesson that can\'t be opened leaves the old one playing, and may be chosen again: it begins at its first line', async ({ app, page }) => {
  await listen(app, repeated)
  const choose = async () => {
    await app.button('列表').tap()
    await app.button('月亮跟我走').tap()
  }
  // The failure covers one request, so the second choice of the same lesson gets through.
  await app.server.answer('/api/product/yw/article/catalog/get', 500, '这一课暂时打不开')
  await choose()
  await app.says('这一课暂时打不开')
  await expect(app.button('暂停')).toBeVisible()
  await expect.poll(() => heard(page)).toEqual(['jing-ye-si'])

  // Who moves a text in a pause isn't led back to what is being read.
  await app.button('暂停').tap()
  // The wheel acts where the pointer is, so it first has to rest on the text.
  await page.getByText('疑').first().hover()
  await page.mouse.wheel(0, 260)
  await choose()
  await expect(page.getByRole('heading', { name: '月亮跟我走' }).first()).toBeVisible()
  await expect(app.button('暂停')).toBeVisible()
  // The old text was left scrolled down by 260 pixels. A new lesson that kept this position would
  // hide part of its first line.
  await expect(page.locator('#py-0-0')).toBeInViewport({ ratio: 1 })
})

test('the phone is turned in a pause, and the line that was heard last is still in view', async ({ app, page }) => {
  await app.open(POEM.replace('700202', '500104'), { as: pupil, stored: { ...slow, read_fontsize_type: 3 } })
  await expect(page.getByLabel('播放进度')).toBeEnabled()
  // Moving the slider starts the text, which is why the pause button is awaited without a tap on
  // play.
  await seek(page, 70)
  await expect(app.button('暂停')).toBeVisible()
  await app.button('暂停').tap()
  // Lines already heard keep the class read, so the last of them is where the pause fell. The
  // locator is resolved again after the turn.
  const heardLast = page.locator('.paragraph .read').last()
  await expect(heardLast).toBeInViewport()
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(heardLast).toBeInViewport({ ratio: 1 })
})

test('a film stays in view while the text sounds, until the text is wanted again', async ({ app, page }) => {
  await listen(app, repeated, OTHER_POEM)
  const film = app.button('播放课文视频')
  await page.getByRole('tab', { name: '原文' }).tap()
  await expect(film).not.toBeInViewport()
  await seek(page, 30)
  await page.getByRole('tab', { name: '视频' }).tap()
  // Waits until the reading has reached a later line, the moment at which following the text would
  // have scrolled the film away.
  await expect(page.locator('#py-1-2')).toHaveClass(/read/)
  await expect(film).toBeInViewport({ ratio: 1 })

  // Pause and play count as wanting the text again, so the page may follow the reading and leave
  // the film.
  await app.button('暂停').tap()
  await app.button(/^播放$/).tap()
  await expect(film).not.toBeInViewport()
})

test('the player covers neither a film nor the last line of a poem in wide and low windows', async ({ app, page }) => {
  await app.open(OTHER_POEM, { as: pupil, stored: slow })
  for (const [width, height] of [[1024, 768], [1366, 650]] as const) {
    await page.setViewportSize({ width, height })
    await expect(app.button('播放课文视频')).toBeInViewport({ ratio: 1 })
  }
  await page.getByRole('tab', { name: '原文' }).tap()
  await expect(page.locator('.paragraph').last()).toBeInViewport({ ratio: 1 })
})

test('a text that is opened above another one silences it', async ({ app, page }) => {
  // A made-up advert that leads to the other poem. It gives the test a way to open a second text
  // above the first without closing the pages between.
  const advert = { id: 1, name: '听咏鹅', image_url: '/assets/vxbl/adverts/plan.png', width: 150, height: 158, nav_type: 'navigate', nav_path: `/${OTHER_POEM}` }
  await page.route('**/api/product/advert/get', route => route.fulfill({ json: { code: 200, msg: '', data: [advert] } }))
  await listen(app, repeated)
  // These steps lead to another pupil's page while the first text stays open underneath.
  for (const step of [/^朗读/, '朗读排行']) await app.screen.getByRole('button', { name: step }).tap()
  await app.screen.getByText('星星').tap()
  const other = app.screen.getByRole('complementary').getByAltText('听咏鹅')
  await expect(app.screen.getByRole('button', { name: '展开活动' })).toBeVisible()
  // The button of a headset reaches the first text from any page.
  await page.evaluate(() => [...players][0]!.play())
  await expect.poll(() => heard(page)).toContain('jing-ye-si')

  await app.screen.getByRole('button', { name: '展开活动' }).tap()
  await other.tap()
  await expect(app.button('暂停')).toBeVisible()
  // Before the tap 静夜思 was sounding again; now the list must hold the new text and nothing else.
  await expect.poll(() => heard(page)).toEqual(['yong-e'])
})
