/*
 * Drives the home page as one pupil whose entry for banner 301 starts as null, and checks when the
 * advert may appear. The first test lets it come, closes it and returns to the page twice. The
 * second taps the textbook button first and keeps the picker from loading, so the two dialogs
 * compete for the same moment.
 */
import { expect, test } from './support/app'

test('a pupil closes the welcome advert, finds the poems below the textbook, and meets the advert no more that day', async ({ app, page }) => {
  const advert = page.getByAltText('每天一起读')
  await app.open('', { as: '班级学生', stored: { 'banner:frequency:301': null } })
  await expect(advert).toBeVisible()
  const picture = await advert.evaluate(({ src }: HTMLImageElement) => src)
  await page.getByRole('dialog', { name: '活动' }).getByRole('button', { name: '关闭活动' }).tap()
  // It has come by itself, where a finger may have been on its way to a lesson: taps of the first second don't count.
  expect(await page.evaluate(name => performance.now() - (performance.getEntriesByName(name)[0] as PerformanceResourceTiming).responseEnd, picture)).toBeGreaterThan(1000)
  await expect(advert).toBeHidden()

  await app.button('李白').tap()
  await expect(page).toHaveURL(/poetryAuthor\/index\?author_id=1225/)
  await page.goBack()
  await expect(app.button('开始今日朗读')).toBeVisible()
  // A reload drops what the running app remembers, so the advert can stay away only through
  // something that outlives the page.
  await page.reload()
  await expect(app.button('参加挑战赛')).toBeVisible()
  await expect(advert).toBeHidden()
})

test('no advert comes between a tap on the textbook and the choice that it opens, however slow the line is', async ({ app, page }) => {
  // Has to stand before the page opens, or the picker's script could slip through.
  const letThrough = await app.holdBack(/\/TextbookPicker-.*\.js/)
  await app.open('', { as: '班级学生', stored: { 'banner:frequency:301': null } })
  await app.button(/切换教材/).tap()
  await expect(app.screen.getByText('李白')).toBeAttached()
  // By now the advert would have come.
  await page.waitForTimeout(1000)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  letThrough()
  await expect(page.getByRole('dialog').getByText('选择教材')).toBeVisible()
})
