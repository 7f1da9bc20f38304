/*
 * Takes a page into a chat and back out of it, and does the same with the adverts of the chapter
 * list. The share tests compare the card's query with the address the page was opened with, or
 * leave the share half-way and try again. The advert tests either put an advert into the server's
 * answer or look at which calls reached the server. The `app` fixture resets the server before
 * each test, so no earlier call counts.
 */
import { type App, expect, test } from './support/app'

const CHAPTERS = 'pkgReading/pages/list/index?book_id=132948&term=1&grade_id=2&textbook_study_type=read'

/** Query of the card that lies in the chat. */
async function cardQuery(app: App): Promise<Record<string, string>> {
  const path = await app.page.locator('[data-path]').getAttribute('data-path')
  // The query becomes a plain object, so `toEqual` in the test also fails on a parameter too many.
  return Object.fromEntries(new URLSearchParams(path!.split('?')[1]))
}

test('a shared card names its own sharer and the way they came in, and opens the page for others', async ({ app, page }) => {
  await app.open('pages/olvo/index?puid=union-100005&outm=autumn', { as: '班级学生' })
  await app.button('分享到班级').tap()
  await expect(page.getByText('发送给学习伙伴').first()).toBeVisible()
  // The page was opened with puid union-100005, and the card carries union-100001: the sharer
  // takes the place of whoever sent the link, while outm=autumn is passed on.
  expect(await cardQuery(app)).toEqual({ from_share: '1', puid: 'union-100001', outm: 'autumn' })
  await expect(page.locator('[data-path] img')).toHaveJSProperty('naturalWidth', 320)
  await app.button('发送').tap()
  await page.locator('button[data-path]').tap()
  await expect(page).toHaveURL(/pages\/olvo\/index\?from_share=1&puid=union-100001&outm=autumn/)
  await expect(app.screen.getByText('学霸工具箱').first()).toBeVisible()
})

test('who cancels a share or comes back without an answer can share again', async ({ app, page }) => {
  await app.open('pages/olvo/index', { as: '班级学生' })
  for (const way of ['取消', '返回 Voxbell', '取消']) {
    await app.button('分享到班级').tap()
    await app.button(way).tap()
    await expect(page.getByText('消息应用')).toHaveCount(0)
  }
  await expect(page.locator('.toast')).toHaveCount(0)
})

test('adverts lead out of the app and back, and the floating one can be closed', async ({ app, page }) => {
  const advert = { id: 1, name: '小课堂', image_url: '/assets/vxbl/adverts/lessons.png', width: 690, height: 172, nav_type: 'miniapp', nav_path: '/pages/index/index', nav_appid: 'wxvoxbell000000005' }
  // Only this one code gets the made-up advert; requests with another code go on to the test
  // server.
  await page.route('**/api/product/advert/get', route => route.request().postDataJSON().code === 'AD_CN_BOOK_LIST'
    ? route.fulfill({ json: { code: 200, msg: '', data: [advert] } })
    : route.fallback())
  await app.open(CHAPTERS, { as: '班级学生' })
  await expect(app.screen.getByAltText('小课堂')).toBeVisible()
  await expect(app.screen.getByRole('img', { name: 'mirel' })).toBeVisible()
  // It looks round the edge, because the whole list can be tapped.
  await app.button('展开活动').tap()
  await app.button('关闭活动').tap()
  await expect(app.screen.getByAltText('邀请同学')).toHaveCount(0)
  await app.screen.getByAltText('小课堂').tap()
  await expect(page.getByText('这里还没有这个小程序')).toBeVisible()
  await app.button('返回 Voxbell').tap()
  await expect(page.getByText('这里还没有这个小程序')).toBeHidden()
  await expect(app.screen.getByAltText('小课堂')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a partner\'s member sees no points box and no adverts', async ({ app, page }) => {
  await app.open(CHAPTERS, { as: '渠道会员' })
  await expect(app.screen.getByText('静夜思')).toBeVisible()
  // While calls are under way a missing element proves nothing, so the counts of zero are taken
  // only when the network has gone quiet.
  await page.waitForLoadState('networkidle')
  await expect(app.screen.getByRole('img', { name: 'mirel' })).toHaveCount(0)
  await expect(app.screen.getByLabel('活动')).toHaveCount(0)
  expect(await app.server.calls('/api/product/advert/get')).toEqual([])
})
