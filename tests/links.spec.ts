/*
 * Opens the app through addresses from outside: embedded web pages, scanned codes, cards with old
 * paths and links to things that don't exist. The checks ask where the pupil ends up, what has
 * been loaded or reported before consent or login, and whether the way back still leads somewhere.
 * Scanned codes are made on the server first by scene, whose address then goes to app.open.
 * Failures of the network are kept apart from things that are gone, since they offer different
 * buttons.
 */
import { type App, expect, test } from './support/app'

/**
 * Encoding keeps an address with its own ? or & inside the one pageUrl parameter.
 */
const webPage = (address: string) => `pkgCommon/pages/webview/index?pageUrl=${encodeURIComponent(address)}`

/** An id for a page of the app, as a scanned code carries it. */
async function scene(app: App, path: string, query = ''): Promise<string> {
  // The code is made under a separate login on the server, so the browser under test stays a guest
  // or whichever pupil the test names.
  const { token } = await app.server.signIn('内部用户')
  const { data } = await app.server.call('/api/product/gen/miniapp/url/scheme', { path, query }, token)
  return `pages/redirect/index?scene=${data.id}`
}

test('an address that acts is never opened', async ({ app, page }) => {
  await app.open(webPage('javascript:document.title="taken"'), { as: '班级学生' })
  await expect(page.getByText('网页地址无效，请返回')).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(0)
  // If the address had run, the title would now be "taken".
  await expect(page).toHaveTitle(/Voxbell/)
})

test('a web page that fails can be loaded again', async ({ app, page }) => {
  await page.route('**/web/help.html', route => route.abort())
  await app.open(webPage(`${app.server.url}/web/help.html`), { as: '班级学生' })
  await expect(page.getByText('网页加载失败')).toBeVisible()
  // The block must be gone before the button is tapped, or the second attempt would fail like the
  // first.
  await page.unroute('**/web/help.html')
  await app.button('重新加载').tap()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: '帮助' })).toBeVisible()
})

test('a guest loads nothing of a web page that wants a login', async ({ app, page }) => {
  // Collects each request to the outside host from the first moment, so even one sent just before
  // the move to the login page would show.
  const loaded: string[] = []
  await page.route('https://outside.example/**', (route) => {
    loaded.push(route.request().url())
    // Answered by the test itself, so nothing depends on a real host.
    return route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<h1>外面</h1>' })
  })
  await app.open(webPage('https://outside.example/'))
  await expect(page).toHaveURL(/appLogin/)
  // Checked while the login page is open and before signing in, because the page is meant to load
  // afterwards.
  expect(loaded).toEqual([])
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('无班学生').tap()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: '外面' })).toBeVisible()
})

test('a guest reads the privacy policy, writes to us from there and finds the login page again', async ({ app, page }) => {
  await app.open('pages/appLogin/index')
  await app.button('《隐私政策》').tap()
  await expect(page.locator('iframe')).toBeVisible()
  // Just opened, a page answers no tap, and the frame inside it doesn't know.
  await expect(app.screen.locator('.tap-shield')).toBeHidden()
  const web = page.frameLocator('iframe')
  await web.getByRole('link', { name: '写给我们' }).click()
  await web.getByLabel('想说的话').fill('请删除我的录音')
  await web.getByRole('button', { name: '提交' }).click()
  await expect(web.getByText('收到了，谢谢你！')).toBeVisible()
  // Asks the server, since the thanks on the page alone wouldn't prove that the message arrived.
  expect(await app.server.control('messages')).toMatchObject([{ text: '请删除我的录音' }])
  await app.button('返回').tap()
  await expect(app.screen.getByText('微信登录')).toBeVisible()
  await expect(page).toHaveURL(/appLogin/)
})

test('a scanned code opens its page after the consent, and names the sharer, on a bad line too', async ({ app, page }) => {
  // The first reports get no answer, so the invitation at the end can appear only if the app sends
  // it again.
  await app.server.drop('/api/product/invite/report', 3)
  const address = await scene(app, 'pages/list/index', 'book_id=132948&puid=union-100005')
  await app.open(address, { consent: false, as: '班级学生' })
  await expect(page.getByRole('dialog')).toBeVisible()
  // Until the pupil agrees, the code must not even be looked up.
  expect(await app.server.calls('/api/product/scheme/url/item')).toEqual([])
  await app.button('同意并继续').tap()
  // The code was made for pages/list/index and arrives at the same page under pkgReading. The
  // closing $ makes sure that the query is passed on with nothing added.
  await expect(page).toHaveURL(/#\/pkgReading\/pages\/list\/index\?book_id=132948&puid=union-100005$/)
  await expect.poll(() => app.server.control('invitations')).toMatchObject([{ inviter: 100005, userid: 100001 }])
})

test('a scanned code waits for the login of a guest, and the way back leads home', async ({ app, page }) => {
  await app.open(await scene(app, 'pages/list/index', 'book_id=132948&puid=union-100005'))
  await expect(page).toHaveURL(/appLogin/)
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('无班学生').tap()
  await expect(page).toHaveURL(/pkgReading\/pages\/list\/index\?book_id=132948/)
  await expect(page.getByText('链接已失效')).toHaveCount(0)
  await expect.poll(() => app.server.control('invitations')).toMatchObject([{ inviter: 100005, userid: 100002 }])
  // The pupil came straight from a code, so there is no earlier page of the app; the button has to
  // lead home rather than to the login or the redirect page.
  await app.button('返回').tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('a code that stands for nothing leads home', async ({ app, page }) => {
  await app.open('pages/redirect/index?scene=unknown', { as: '班级学生' })
  await app.says('链接已失效')
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('a card of an earlier version leads to today\'s page with its query', async ({ app, page }) => {
  // The value is 100%25 静夜思, which travels as 100%2525%20 and so on. Decoded and encoded once, it
  // looks the same again; decoded twice, it would arrive as 100%25%20 and the pattern below would
  // fail.
  await app.open(`pages/inside-page/index?id=reading-together&from=${encodeURIComponent('100%25 静夜思')}`, { as: '班级学生' })
  await expect(page).toHaveURL(/#\/pkgCommon\/pages\/inside-page\/index\?id=reading-together&from=100%2525%20%E9%9D%99%E5%A4%9C%E6%80%9D$/)
  await expect(page.getByRole('heading', { name: '怎样陪孩子读课文' })).toBeVisible()
  await app.goTo('pages/list/index?book_id=132948&textbook_study_type=read')
  await expect(page).toHaveURL(/#\/pkgReading\/pages\/list\/index\?book_id=132948&textbook_study_type=read$/)
})

test('a guest who signs in for such a card comes back to the home page', async ({ app, page }) => {
  await app.open('pages/list/index?book_id=132948')
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('无班学生').tap()
  await expect(app.button('选择教材 二年级上册')).toBeVisible()
  // Neither the old address nor the login page may be left behind the list as a step to go back
  // to.
  await app.button('返回').tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
})

/** Pages of every kind, with something in their address that nobody knows. */
const deadLinks = [
  'pkgCommon/pages/inside-page/index?id=9',
  'pkgReading/pages/list/index?book_id=9',
  'pkgReading/pages/newDetail/index?id=9',
  'pkgStudy/pages/extraList/index?book_id=9',
  'pkgStudy/pages/learningRecords/index?share_userid=9',
  'pkgLiteracy/pages/wordChapterList/index?book_id=9',
  'pkgLiteracy/pages/dictationOffline/index?catalog_id=9',
  'pkgLiteracy/pages/wordXxlScore/index?record_id=9',
  'pkgLiteracy/pages/challengeReport/index?pkId=9',
  'pkgHomework/pages/joinClassAudit/index?record_id=9',
  'pkgHomework/pages/weeklyReport/index?id=9',
  'pkgDoc/pages/docDownload/index?id=9',
  'pkgGame/pages/chaiziGame/index?word_id=9',
]

test('a link to what is gone leads back, and one that only met a bad network can be tried again', async ({ app, page }) => {
  await app.open('pages/index/index', { as: '班级学生' })
  // The locator is looked up anew at each use, so it serves all the pages below. Its text tells
  // the two cases apart: 返回 for what is gone, 重新加载 for a failed request.
  const way = page.locator('.state.error').getByRole('button')
  for (const address of deadLinks) {
    await app.goTo(address)
    // The address goes along as the message, so a failure names the link that caused it.
    await expect(way, address).toHaveText('返回')
  }
  await way.tap()
  await expect(page).toHaveURL(/pages\/index\/index/)

  // The page asked for here exists, and just its request fails, which must not be taken for a dead
  // link.
  await page.route('**/inside/page/get', route => route.abort())
  await app.goTo('pkgCommon/pages/inside-page/index?id=reading-together')
  await expect(way).toHaveText('重新加载')
  await page.unroute('**/inside/page/get')
  await way.tap()
  await expect(page.getByRole('heading', { name: '怎样陪孩子读课文' })).toBeVisible()
})
