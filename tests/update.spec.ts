/*
 * Covers what a newer version means for a page that is open: an offer on the home page, and parts
 * that can no longer be fetched. The second kind is played once for each place in the table, with
 * the requests for that part answered by 404 until the page has loaded anew.
 */
import { expect, test } from './support/app'

test('a newer version is offered on the home page, and not again after "稍后再说"', async ({ app, page }) => {
  await app.server.control('release', { version_name: '9.9.9', version_code: 999 })
  await app.open('', { as: '无班学生' })
  await expect(page.getByText('新版本 9.9.9 已发布，是否更新？')).toBeVisible()
  await app.button('稍后再说').tap()
  await page.reload()
  await expect(page.getByText('课文同步学')).toBeVisible()
  // A count of zero holds at once, so a dialog that comes late needs time to show.
  await page.waitForTimeout(1000)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

for (const [place, address, button, part] of [
  ['the textbooks of the lessons', 'pkgReading/pages/list/index', /教材/, /TextbookPicker.*\.(js|css)/],
  ['the toolbox of the home page', 'pages/index/index', '学习工具箱', /ToolkitPanel.*\.(js|css)/],
] as const) {
  test(`what an open page lacks after an update comes with the newer version: the page begins anew for ${place}`, async ({ app, page }) => {
    let isOutdated = true
    await page.route(part, route => isOutdated ? route.fulfill({ status: 404 }) : route.continue())
    await app.open(address, { as: '班级学生' })
    await expect(app.button(button)).toBeVisible()
    // Waited for from before the tap, which is what sets off the reload.
    const renewed = page.waitForEvent('load')
    await app.button(button).tap()
    await renewed
    isOutdated = false
    await app.button(button).tap()
    await expect(page.getByRole('dialog')).toBeVisible()
  })
}
