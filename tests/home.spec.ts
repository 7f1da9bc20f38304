/*
 * Follows the textbook on the home page through the ways it can be set: configured for a guest,
 * picked by the pupil, named by a link's book_id, or kept across a reload. Most tests read the
 * result from the textbook button, whose name carries grade and term. Two tests at the end look at
 * layout instead: late answers must not shift the page, and an announced practice must be in view.
 */
import { expect, test } from './support/app'

test('a guest sees the textbook of the configured grade and term, and what signing in would show', async ({ app, page }) => {
  await app.open()
  await expect(app.screen.getByText('二年级上册')).toBeVisible()
  await expect(app.screen.getByText('登录查看学习进度')).toBeVisible()
  await expect(app.button('课本点读')).toHaveCount(0)
  await app.button(/背课文/).tap()
  await expect(page).toHaveURL(/appLogin/)
})

test('the answer for a textbook that was left comes too late', async ({ app, page }) => {
  // Holds the answer for the first textbook while the one for 三年级上册 gets through, so the two
  // arrive in reverse order.
  const answer = await app.holdBack('**/api/product/yw/chapters/get', 1)
  // Starts listening before the page opens and isn't awaited here; a listener added after open
  // could miss the first request.
  const asked = page.waitForRequest(/chapters\/get/)
  await app.open('', { as: '班级学生' })
  await app.button('切换教材').tap()
  await page.getByRole('button', { name: '三年级上册', exact: true }).tap()
  await expect(app.button(/三年级上册.*通用版/)).toBeVisible()
  answer()
  // Waits until the released answer has fully arrived. The button already reads 三年级上册, so without
  // this wait the last check would pass before the late answer had a chance to overwrite it.
  await (await (await asked).response())!.finished()
  await expect(app.button(/三年级上册.*通用版/)).toBeVisible()
})

test('a new pupil is asked for the textbook once', async ({ app, page }) => {
  await app.open('', { as: '两天新生' })
  await expect(page.getByRole('dialog').getByText('选择教材')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.reload()
  await expect(app.button(/通用版/)).toBeVisible()
  // A count of zero is met at once, so the dialog first gets a second in which it could still
  // come.
  await page.waitForTimeout(1000)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('on a new device a pupil is told where the textbook is changed, until one has been chosen anywhere', async ({ app, page }) => {
  await app.open('', { as: '无班学生' })
  await expect(app.button('点击切换课本')).toBeVisible()
  await app.button('读课文').tap()
  await app.button('选择教材 二年级上册').tap()
  await page.getByRole('button', { name: '三年级上册', exact: true }).tap()
  await expect(app.button('选择教材 三年级上册')).toBeVisible()
  // Back would only close the picker while that still slides away.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
  await expect(app.button(/三年级上册.*切换教材/)).toBeVisible()
  await expect(app.button('点击切换课本')).toHaveCount(0)
})

test('a friend\'s card names the textbook of a newcomer, but not of a pupil who has agreed with one', async ({ app, page }) => {
  await app.open('pages/index/index?book_id=160080', { as: '无班学生' })
  await expect(app.button(/四年级上册.*切换教材/)).toBeVisible()
  await app.button('点击切换课本').tap()
  await expect(page.getByRole('dialog').getByText('选择教材')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await app.button('知道了').tap()
  await expect(app.button('点击切换课本')).toHaveCount(0)

  // The first link moved the newcomer to 四年级上册 (160080). After 知道了 that textbook is settled, so
  // another book_id in a link no longer changes it.
  await app.goTo('pages/index/index?book_id=145366')
  await expect(app.button(/四年级上册.*切换教材/)).toBeVisible()
  // Reading a lesson from a 二年级上册 list must not move the home page's textbook either.
  await app.goTo('pkgReading/pages/list/index?book_id=132948&term=1&grade_id=2&textbook_study_type=read')
  await app.button(/静夜思/).tap()
  await expect(app.button('去朗读')).toBeVisible()
  await app.goTo()
  await expect(app.button(/四年级上册.*切换教材/)).toBeVisible()
  await expect(app.button('点击切换课本')).toHaveCount(0)
})

test('a textbook that was chosen after a friend\'s link stands there when the browser loads the page again', async ({ app, page }) => {
  await app.open('pages/index/index?book_id=119480', { as: '无班学生' })
  await app.button('点击切换课本').tap()
  await page.getByRole('button', { name: '三年级上册', exact: true }).tap()
  await expect(app.button(/三年级上册.*切换教材/)).toBeVisible()
  // The page was entered with book_id=119480, yet the later choice has to win over that link after
  // a reload.
  await page.reload()
  await expect(app.button(/三年级上册.*切换教材/)).toBeVisible()
  await app.button('读课文').tap()
  await app.button('选择教材 三年级上册').tap()
  await page.getByRole('button', { name: '四年级上册', exact: true }).tap()
  // In the list the choice goes into the address: 四年级上册 becomes book_id=160080, and the reload
  // below starts from it.
  await expect(page).toHaveURL(/book_id=160080/)
  await page.reload()
  await expect(app.button('选择教材 四年级上册')).toBeVisible()
})

test('nothing moves on the page when its answers come late', async ({ app, page }) => {
  // Set before the page opens, so that the resize itself can't move anything that is measured.
  await page.setViewportSize({ width: 820, height: 1180 })
  for (const path of ['teach/latest/homework', 'product/yw/chapters/get', 'product/yw/poem/challenge', 'product/advert/get']) await app.server.delay(`/api/${path}`, 800, 5)
  await app.open('', { as: '班级学生', stored: { 'book-history': { book_id: 119480, book_name: '一年级上册', stage_id: 1, grade_id: 1, term: 1 } } })
  // Each of these parts has to be on the page before measuring, since a part still missing could
  // shift the layout afterwards.
  for (const late of [app.button(/通用版/), app.button('参加挑战赛'), app.button('拼音儿歌'), page.getByAltText('成语对对碰').last()]) await expect(late).toBeVisible()
  const moved = await page.evaluate(async () => {
    const entries: PerformanceEntry[] = []
    // With buffered set, the observer also receives shifts from before it existed. They are
    // delivered asynchronously, hence the short wait before the entries are returned.
    new PerformanceObserver(list => entries.push(...list.getEntries())).observe({ type: 'layout-shift', buffered: true })
    await new Promise(resolve => setTimeout(resolve, 200))
    return entries
  })
  expect(moved).toEqual([])
})

test('the practice that the home page announces is in view in the class\'s list, below its level plans', async ({ app }) => {
  await app.open('', { as: '班级学生' })
  await app.button(/读读背背.*查看/).tap()
  await app.button('拒绝').tap()
  // Nothing here scrolls to the practice, so the page has to bring it into view itself.
  await expect(app.button(/读读背背.*未完成/)).toBeInViewport()
})
