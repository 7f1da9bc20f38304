/*
 * Checks how the app starts and how its pages sit in the browser's history: the consent, links
 * that must outlast consent or login, double taps, Back, and a session call that is lost, slow or
 * refused. `App.open` fills the storage only before the first load in a tab, so what is there
 * after a reload was kept by the app itself. Faults of the server or the network are set up before
 * `open`, because the start has to meet them. Where something must not happen, a test waits a
 * while before it looks, since a check made at once would pass too early.
 */
import { fileURLToPath } from 'node:url'
import { startTestServer } from '../backend/testing.ts'
import { App, expect, restingBox, tapTwice, test, untilTapsCount } from './support/app'

const INFO = '/api/product/user/info/get'

test('the first start asks for consent, and nothing leaves the device before it', async ({ app, page }) => {
  const requests: string[] = []
  // Listens before the first load, so that the earliest requests are noted too. Only the path is
  // kept, which leaves host and query out of the comparison.
  page.on('request', request => requests.push(new URL(request.url()).pathname))
  await app.open('', { consent: false })
  await app.button('不同意').tap()
  await expect(page.getByText('请阅读并同意用户协议和隐私政策后继续')).toBeVisible()
  // The app's own files may load before the consent; paths with these three beginnings may not be
  // asked for, not even after the refusal.
  expect(requests.filter(path => /^\/(?:api|tracklog|qz-config)/.test(path))).toEqual([])

  await app.button('重新进入').tap()
  await app.button('同意并继续').tap()
  await expect(page.getByText('课文同步学')).toBeVisible()
  // `open` stored no acceptance here, so after the reload the home page can come without a dialog
  // only if the app has kept the consent itself.
  await page.reload()
  await expect(page.getByText('课文同步学')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a tablet opens the app itself, not a drawn phone', async ({ app, page }) => {
  await page.setViewportSize({ width: 820, height: 1180 })
  await page.goto(`${app.server.url}/phone`)
  // The locator does not look into frames, so an app shown inside a frame of the page would not be
  // found.
  await expect(app.button('同意并继续')).toBeVisible()
})

test('a friend\'s card still names the textbook after the first start has asked for consent, also if the browser has loaded the page again meanwhile', async ({ app, page }) => {
  await app.open('pages/index/index?book_id=160080', { consent: false })
  await expect(app.button('同意并继续')).toBeVisible()
  // The reload comes before the consent: what the app held in memory alone is lost, and the book
  // must still be known afterwards.
  await page.reload()
  await app.button('同意并继续').tap()
  await expect(app.button(/四年级上册.*切换教材/)).toBeVisible()
})

test('the second tap of a double tap answers nothing that the first one brought up', async ({ app, page }) => {
  await app.open('', { consent: false })
  await app.button('不同意').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The place is measured once for both taps. The first one takes this button away, and a second
  // tap through the locator would wait for it instead of landing on what has come up there.
  const { x, y, width, height } = await restingBox(app.button('重新进入'))
  await untilTapsCount(page)
  // Sent together: on a busy machine the second would else come too late for a double tap.
  await Promise.all([1, 2].map(() => page.touchscreen.tap(x + width / 2, y + height / 2)))
  // Had the second tap hit a button of the dialog, the dialog would be gone and this one could not
  // be found.
  await app.button('同意并继续').tap()
  await expect(page.getByText('课文同步学')).toBeVisible()
})

test('nor does it answer anything behind what the first one has closed', async ({ app, page }) => {
  await app.open('pkgReading/pages/list/index?book_id=132948', { as: '班级学生' })
  // Measured while nothing covers the text. Later the first tap at this place closes the rules,
  // and the second meets the text that lay behind them.
  const { x, y, height } = await restingBox(app.screen.getByRole('button', { name: '静夜思' }))
  await app.button('星星规则与重置').tap()
  await untilTapsCount(page)
  // The card with the rules leaves a strip of the text free.
  await tapTwice(page, x + 5, y + height / 2)
  await untilTapsCount(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // On a small phone the advert, too, can be drawn over a text.
  await page.setViewportSize({ width: 360, height: 640 })
  await app.screen.getByRole('button', { name: '展开活动' }).tap()
  const cross = await restingBox(app.screen.getByRole('button', { name: '关闭活动' }))
  await untilTapsCount(page)
  await tapTwice(page, cross.x + 5, cross.y + 5)
  // By now a text would have opened.
  await page.waitForTimeout(1000)
  await expect(app.screen).toHaveAttribute('data-route', 'pkgReading/pages/list/index')
})

test('a double tap on a unit opens none of its lessons, which move up where the earlier unit closes', async ({ app, page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await app.open('pkgLiteracy/pages/wordChapterList/index?book_id=132948', { as: '班级学生' })
  const unit = app.screen.getByRole('button', { name: '第三单元' })
  const { x, y, height } = await restingBox(unit)
  await untilTapsCount(page)
  await tapTwice(page, x + 50, y + height / 2)
  // By now a lesson would have opened.
  await page.waitForTimeout(1000)
  // Still open means two things: no lesson took the second tap, and the unit did not fold up
  // again, as a toggle pressed twice would.
  await expect(unit).toHaveAttribute('aria-expanded', 'true')
})

test('who taps the arrow of a friend\'s link twice is on the home page, and nothing lies over it', async ({ app, page }) => {
  await app.open('pkgReading/pages/list/index?book_id=132948', { as: '班级学生' })
  const { x, y, width, height } = await restingBox(app.screen.getByRole('button', { name: '返回' }))
  // Both taps run inside the page, so that the second comes as soon as the home page is in the
  // document. Sent from the test, it could arrive too late to meet that moment.
  await page.evaluate(async ([x, y]) => {
    // Takes whatever lies uppermost at that moment and climbs from an icon to its button. Where
    // there is no button, nothing is pressed.
    const tap = () => document.elementFromPoint(x!, y!)!.closest('button')?.click()
    tap()
    // The timer gives the browser a turn between two looks. A loop without it would block the
    // page, and the home page could never appear.
    while (!document.querySelector('[data-route="pages/index/index"]')) await new Promise(resolve => setTimeout(resolve))
    tap()
  }, [x + width - 4, y + height / 2])
  await expect(page.getByText('课文同步学')).toBeVisible()
  // By now the toolbox would have opened.
  await page.waitForTimeout(1000)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('Back leads out of the app, also after a reload and a typed address', async ({ app, page }) => {
  await page.goto('about:blank')
  await app.open('', { as: '班级学生' })
  await expect(page.getByText('课文同步学')).toBeVisible()
  await page.reload()
  await expect(page.getByText('课文同步学')).toBeVisible()
  // Only the part behind the # changes, so the browser loads nothing anew and the running app has
  // to notice the address by itself.
  await page.evaluate(() => { location.hash = '#/pkgReading/pages/list/index?book_id=132948' })
  await expect(app.screen).toHaveAttribute('data-route', 'pkgReading/pages/list/index')
  await app.backInPlace()
  await expect(app.screen).toHaveAttribute('data-route', 'pages/index/index')
  await page.goBack()
  // `App.goTo` passes through about:blank before it loads the app, so arriving there means that no
  // entry of the app was left in between.
  await expect(page).toHaveURL('about:blank')
})

test('Back closes page after page and then leaves, however the pupil moved about before', async ({ app, page }) => {
  await page.goto('about:blank')
  await app.open('', { as: '班级学生' })
  for (let visits = 0; visits < 2; visits++) {
    await app.button(/读课文/).tap()
    await expect(app.screen).toHaveAttribute('data-route', 'pkgReading/pages/list/index')
    await app.screen.getByText('静夜思').tap()
    await expect(app.screen).toHaveAttribute('data-route', 'pkgReading/pages/textbook/index')
    await page.goBack()
    await expect(app.screen).toHaveAttribute('data-route', 'pkgReading/pages/list/index')
    // The first round goes home by the app's own arrow, the second by the browser's Back. If
    // either left an entry behind, the single `goBack` after the loop would still end inside the
    // app.
    if (visits === 0) await app.screen.getByRole('button', { name: '返回' }).tap()
    else await page.goBack()
    await expect(app.screen).toHaveAttribute('data-route', 'pages/index/index')
  }
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

test('the page of a link opens after the consent', async ({ app, page }) => {
  await app.open('pkgReading/pages/list/index?book_id=132948', { consent: false, as: '班级学生' })
  await app.button('同意并继续').tap()
  await expect(page).toHaveURL(/#\/pkgReading\/pages\/list\/index\?book_id=132948$/)
})

test('tabs switch, and a guest is led to the login', async ({ app, page }) => {
  await app.open()
  await expect(page.getByText('登录查看学习进度')).toBeVisible()
  for (const tab of ['英语', '全科', '我的']) {
    await page.getByRole('navigation').getByRole('button', { name: tab }).tap()
    await expect(page).toHaveURL(/appLogin/)
    // Back must reach the home page, not the tab that sent the guest to the login, or the next
    // round would have no tabs to start from.
    await page.goBack()
    await expect(page).toHaveURL(/pages\/index\/index/)
  }
})

test('an address of an earlier version leads to today\'s page, also after a bad line has kept that back', async ({ app, page }) => {
  let isLost = true
  // The handler reads `isLost` at each request, so changing the variable later lets the same
  // script through without a new route.
  await page.route(/\/NewWordPage-.*\.js/, route => isLost ? route.abort() : route.continue())
  await app.open('subpackageB/pages/newWord/index?id=3', { as: '班级学生' })
  await expect(page.getByText('网络不太好，页面没有打开')).toBeVisible()
  isLost = false
  await app.button('重新加载').tap()
  // The path is replaced by today's, while id=3 is carried over.
  await expect(page).toHaveURL(/#\/pkgLiteracy\/pages\/newWord\/index\?id=3$/)
})

for (const consent of [true, false]) {
  // The consent is part of the title because Playwright refuses two tests of the same name in one
  // file.
  test(`a guest with an address that is gone lands on the home tab, ${consent ? 'with' : 'after'} the consent`, async ({ app, page }) => {
    await app.open('pages/gone/index', { consent })
    if (!consent) await app.button('同意并继续').tap()
    await expect(page.getByText('课文同步学')).toBeVisible()
    // `toHaveURL` is content with the first match, so a redirect that comes a little later would
    // be missed without this pause.
    await page.waitForTimeout(500)
    await expect(page).toHaveURL(/pages\/index\/index/)
  })
}

test('a double tap opens one page', async ({ app, page }) => {
  await app.open('', { as: '班级学生' })
  await app.button(/读课文/).dblclick()
  await expect(page).toHaveURL(/pkgReading\/pages\/list/)
  // One Back has to be enough: had the list been opened twice, it would show again here.
  await page.goBack()
  await expect(page).toHaveURL(/pages\/index\/index/)
  await expect(app.button(/读课文/)).toBeVisible()
})

test('a connection lost at the start keeps the pupil signed in', async ({ app, page }) => {
  await app.server.drop(INFO, 3)
  await app.open('pages/user/index', { as: '班级学生' })
  await expect(app.screen.getByText('班级学生')).toBeVisible()
  // A guest is sent from this tab to the login, so staying on it shows that the pupil still counts
  // as signed in.
  await expect(page).toHaveURL(/pages\/user/)
})

test('the pupil studies while a slow server still thinks about the session', async ({ app, page }) => {
  // The call gets no answer: all that opens does so without it.
  await app.holdBack(`**${INFO}`)
  await app.open('', { as: '班级学生' })
  await expect(page.getByText('二年级上册')).toBeVisible()
  await app.button(/读课文/).tap()
  await expect(page.getByRole('heading', { name: '第七单元' })).toBeAttached()
  for (const lesson of ['静夜思', '月亮跟我走']) {
    await app.screen.getByRole('button', { name: lesson }).tap()
    await expect(page).toHaveURL(/textbook\/index/)
    await page.goBack()
  }
})

test('an ended session leads to the login page, which stays', async ({ app, page }) => {
  await app.server.answer(INFO, 601, '登录已失效')
  await app.open('', { as: '班级学生' })
  await expect(page).toHaveURL(/appLogin/)
  // Leaves time for anything still running from the start to lead away from the login page.
  await page.waitForTimeout(1500)
  await expect(page).toHaveURL(/appLogin/)
  // `stored` gives null for a missing entry, so the refused token must have been removed.
  expect(await app.stored('token')).toBeNull()
})

test('expired entries are swept after the start, live ones stay', async ({ app }) => {
  // Times are in milliseconds: 1 lies at the very beginning of 1970, while now plus 1e9 is more
  // than eleven days ahead.
  const entry = (expireTime: number) => ({ value: 1, expireTime })
  const old = Object.fromEntries([1, 2, 3, 4, 5, 6].map(n => [`old${n}`, entry(1)]))
  await app.open('', { stored: { ...old, live: entry(Date.now() + 1e9), plain: 'text' } })
  // The sweep comes some time after the start, hence the polling. The other two entries are read
  // only once it is done; before that, their survival would say nothing.
  await expect.poll(() => Promise.all(Object.keys(old).map(key => app.stored(key)))).toEqual(Array(6).fill(null))
  expect(await app.stored('live')).toMatchObject({ value: 1 })
  expect(await app.stored('plain')).toBe('text')
})

test('a server with another signing key is refused, and the app says so', async ({ page, context }) => {
  const dist = fileURLToPath(new URL('../dist', import.meta.url))
  // The key is fixed when a server starts, so this test needs one of its own beside the worker's
  // shared one. It therefore leaves out the `app` fixture and ties an `App` to this server by
  // hand.
  const server = await startTestServer({ dist, signSecret: 'F'.repeat(32) })
  const app = new App(page, server, context)
  await app.open('pkgReading/pages/list/index?book_id=3002381', { as: '班级学生' })
  await expect(page.getByText('请求签名错误，请更新应用后重试').first()).toBeVisible()
  await server.close()
})

test('whoever starts on a page with an ended session lands there after the login', async ({ app, page }) => {
  await app.server.answer(INFO, 601, '登录已失效')
  await app.open('pkgReading/pages/list/index?book_id=132948', { as: '班级学生' })
  await expect(page).toHaveURL(/appLogin/)
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('班级学生').tap()
  // The whole address must come back after the login, with the book in its query.
  await expect(page).toHaveURL(/pkgReading\/pages\/list\/index\?book_id=132948/)
})
