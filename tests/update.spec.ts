import { expect, test } from './support/app'

test('a newer version is offered on the home page, and not again after "稍后再说"', async ({ app, page }) => {
  await app.server.control('release', { version_name: '9.9.9', version_code: 999 })
  await app.open('', { as: '无班学生' })
  await expect(page.getByText('新版本 9.9.9 已发布，是否更新？')).toBeVisible()
  await app.button('稍后再说').tap()
  await page.reload()
  await expect(page.getByText('课文同步学')).toBeVisible()
  await page.waitForTimeout(1000)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('what an open page lacks after an update comes with the newer version: the page begins anew', async ({ app, page }) => {
  await app.open('pkgReading/pages/list/index', { as: '班级学生' })
  const choice = app.button(/教材/)
  await expect(choice).toBeVisible()
  await page.route(/TextbookPicker.*\.(js|css)/, route => route.fulfill({ status: 404 }), { times: 2 })
  const renewed = page.waitForEvent('load')
  await choice.tap()
  await renewed
  await choice.tap()
  await expect(page.getByRole('dialog')).toBeVisible()
})
