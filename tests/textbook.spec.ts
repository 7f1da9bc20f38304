/*
 * Follows a pupil from the choice of a textbook to its lessons and their parts. Some tests let
 * requests fail or plan the server's answer before the page opens, and count the lesson calls to
 * see what was really asked for. Others reload or go back, to show what is remembered: the book,
 * the tab and the place in the lesson.
 */
import { expect, test } from './support/app'

const LESSON = '/api/product/yw/article/catalog/get'
const CHAPTER = 'pkgReading/pages/textbook/index?chapter_id'
const pupil = '班级学生'

test('a list of textbooks that fails can be loaded again, and the chosen book is studied', async ({ app, page }) => {
  await page.route('**/stagebook.json', route => route.abort())
  await app.open('', { as: '无班学生' })
  await app.button('切换教材').tap()
  await expect(page.getByText('教材列表加载失败，请检查网络后重试')).toBeVisible()
  // The message looks the same before and after the second failure, so the failed request is what
  // proves that the button tried again. The waiting starts together with the tap, so that the
  // event cannot slip by.
  await Promise.all([page.waitForEvent('requestfailed'), app.button('重新加载').tap()])
  await expect(page.getByText('教材列表加载失败，请检查网络后重试')).toBeVisible()

  await page.unroute('**/stagebook.json')
  await app.button('重新加载').tap()
  await page.getByRole('button', { name: '三年级上册', exact: true }).tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // After a reload the choice can no longer come from the page's memory.
  await page.reload()
  await app.button(/三年级上册.*切换教材/).tap()
  await expect(page.getByRole('button', { name: '三年级上册', pressed: true })).toBeVisible()
  await page.keyboard.press('Escape')
  await app.button('读课文').tap()
  await expect(app.button('选择教材 三年级上册')).toBeVisible()
})

test('a page\'s address names the textbook that was chosen there, but not the one with which it began', async ({ app, page }) => {
  await app.open('pkgSyncRead/pages/index/index?unit_index=1', { as: pupil })
  // Units count from 0 in the address: `unit_index=1` opens the second one. After another book is
  // chosen, a reload starts at the first unit.
  const openUnit = app.screen.locator('[aria-current="true"]')
  await expect(openUnit).toHaveText('第二单元')
  // The pattern ends with `$`, so a book added to the address at the start would fail here.
  expect(page.url()).toMatch(/\?unit_index=1$/)

  await app.button('一年级上册').tap()
  await page.getByRole('dialog').getByRole('button', { name: '三年级上册' }).tap()
  await expect(app.button('三年级上册')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.reload()
  await expect(app.button('三年级上册')).toBeVisible()
  await expect(openUnit).toHaveText('第一单元')
})

test('the tabs of a lesson follow the pupil, who finds it as it was left', async ({ app, page }) => {
  // While a page still glides to the tapped tab, a wheel turns in vain.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await app.open(`${CHAPTER}=700202`, { as: pupil })
  const [text, words] = [page.getByRole('tab', { name: '课文' }), page.getByRole('tab', { name: '生字词' })]
  await expect(text).toHaveAttribute('aria-selected', 'true')
  await words.tap()
  await expect(page.getByText('写字表')).toBeInViewport()
  // The wheel acts on whatever lies under the mouse, so the pointer has to be over the lesson
  // first.
  await page.mouse.move(200, 400)
  await page.mouse.wheel(0, -3000)
  await expect(text).toHaveAttribute('aria-selected', 'true')
  await page.mouse.wheel(0, 3000)
  await expect(words).toHaveAttribute('aria-selected', 'true')

  await app.button('去朗读').tap()
  await expect(app.button('开始朗读')).toBeVisible()
  // Without the copy on the device, a lesson that was asked for again would have to come from the server.
  await page.evaluate(() => localStorage.removeItem('voxbell:article/catalog:700202'))
  await page.goBack()
  await expect(page.getByText('词语表')).toBeInViewport()
  // A single call for the whole test: neither the way to the reading page nor the way back fetched
  // the lesson again, though its stored copy was gone.
  expect(await app.server.calls(LESSON)).toHaveLength(1)
})

test('of many parts, the one that is read keeps its tab in sight', async ({ app, page }) => {
  // Six parts with 200 characters each make the lesson long enough to scroll, and the row of tabs
  // too wide for the screen. Their ids are simply 0 to 5.
  const catalogs = ['课文', '阅读链接', '口语交际', '语文园地', '快乐读书吧', '写话练习'].map((name, id) => ({ type: 'articles', name, data: { id, title: name, full_text: ['春'.repeat(200)] } }))
  await app.server.control('plan', { path: LESSON, outcome: { kind: 'answer', code: 200, msg: '', data: { catalogs } } })
  await app.open(`${CHAPTER}=700209`, { as: pupil })
  const last = page.getByRole('tab', { name: '写话练习' })
  // The check that follows would pass for a tab that does not exist yet, so its presence is
  // established first.
  await expect(last).toBeAttached()
  await expect(last).not.toBeInViewport()
  await page.getByRole('button', { name: '内容有错误？告诉客服修正' }).last().scrollIntoViewIfNeeded()
  // `ratio: 1` asks for the whole tab, not just an edge of it.
  await expect(last).toBeInViewport({ ratio: 1 })
})

test('a lesson without a text shows its words', async ({ app, page }) => {
  const words = { type: 'new_words', name: '生字词', data: { level_one: [{ id: 1, py: 'yuè', value: '月' }] } }
  await app.server.control('plan', { path: LESSON, outcome: { kind: 'answer', code: 200, msg: '', data: { catalogs: [words] } } })
  await app.open(`${CHAPTER}=700208`, { as: pupil })
  await expect(page.getByRole('button', { name: 'yuè 月' })).toBeVisible()
  await expect(app.button('去朗读')).toBeHidden()
})

test('a link that names no lesson says so', async ({ app, page }) => {
  await app.open(`${CHAPTER}=abc`, { as: pupil })
  await expect(page.getByText('课文链接无效')).toBeVisible()
  // Looked at once the message is there, since this check does not retry: the page judged the link
  // without asking the server.
  expect(await app.server.calls(LESSON)).toEqual([])
})

test('each text of a unit\'s further reading is recited by itself', async ({ app, page }) => {
  await app.open('pkgReading/pages/article/index?id=900201', { as: pupil })
  await page.getByRole('tab', { name: '星星的被子' }).tap()
  // Each text has a button of this name, so the right one is found through a phrase of its own
  // text.
  await page.getByRole('article').filter({ hasText: '天黑了' }).getByRole('button', { name: '去背诵' }).tap()
  // The id is that of the single text, not the 900201 with which the page was opened.
  await expect(page).toHaveURL(/recite\/index\?id=500106&group=extra/)
  await expect(app.screen.getByRole('heading', { name: '星星的被子' })).toBeVisible()
})
