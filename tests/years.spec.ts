/*
 * Puts the app through a wrong device clock, a newer version behind an open tab, and use by
 * keyboard alone. The clock is set back and put right around a reading made with the fake
 * microphone. The version test lets a file be missing until the page has started a second time,
 * and the last one follows the focus into a dialog and out again.
 */
import { expect, test } from './support/app'
import { microphone, readFor } from './support/microphone'

// What befalls an app that a family keeps for years.

test.use(microphone)

const DAY = 24 * 60 * 60 * 1000
const WRONG_CLOCK = '设备时间不正确，请校准后重试'

test('a clock that is a year back costs no reading: the pupil hears why there is no score, and gets it once the clock is right', async ({ app, page }) => {
  await app.order({ overall: 88 })
  await page.clock.setSystemTime(Date.now() - 365 * DAY)
  await app.open('', { as: '班级学生', stored: { 'book-history': { book_id: 132948, book_name: '二年级上册', stage_id: 1, grade_id: 2, term: 1 } } })
  await expect(app.screen.getByRole('alert')).toHaveText(WRONG_CLOCK)

  await page.clock.setSystemTime(Date.now())
  await app.goTo('pkgReading/pages/newRead/index?id=500101&group=textbook')
  await expect(app.button('开始朗读')).toBeVisible()
  // Set back once the page is ready, so the reading itself is made under the wrong date.
  await page.clock.setSystemTime(Date.now() - 365 * DAY)
  await app.button('开始朗读').tap()
  await expect(page.getByText(readFor(2))).toBeVisible()
  await app.button(/读完了$/).tap()
  await expect(app.screen.getByText(WRONG_CLOCK)).toBeVisible()

  await page.clock.setSystemTime(Date.now())
  // Nothing is read again: after the reload, the recording made before leads to its score.
  await page.reload()
  await expect(page).toHaveURL(/score\/index\?assessment_done=1/)
})

test('a tab that was open while a newer version came out goes on with that one', async ({ app, page }) => {
  let starts = 0
  page.on('request', request => void (request.isNavigationRequest() && starts++))
  // The first start counts 1 and gets a 404 for this file; from the second on, the request goes
  // through.
  await page.route('**/app/ListPage-*.js', route => starts > 1 ? route.continue() : route.fulfill({ status: 404 }))
  await app.open('', { as: '班级学生' })
  await app.button(/读课文/).tap()
  // The button stands on the home page, too.
  await expect.poll(() => starts).toBe(2)
  await expect(page).toHaveURL(/pages\/list\/index/)
  await expect(app.button('静夜思')).toBeVisible()
})

test('somebody with a keyboard stays inside a dialog, and goes on where it was opened', async ({ app, page }) => {
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生' })
  const dialog = page.getByRole('dialog', { name: '开启作业通知' })
  await expect(dialog).toBeFocused()
  // Twice forwards and three times back, so the focus passes the dialog's start as well as its
  // middle.
  for (const key of ['Tab', 'Tab', 'Shift+Tab', 'Shift+Tab', 'Shift+Tab']) {
    await page.keyboard.press(key)
    // Between the last and the first control stands the browser's own bar.
    expect(await page.evaluate(() => document.activeElement === document.body || !!document.activeElement!.closest('[role=dialog]'))).toBe(true)
  }
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()

  const homework = app.button(/老师的小故事/)
  await homework.focus()
  // One step back and one forward return the focus to the homework by keyboard, and Enter then
  // opens it. That button is where the focus must be again after Escape.
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(app.screen.getByText('完成全部练习后可提交')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(homework).toBeFocused()
})
