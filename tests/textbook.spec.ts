import { expect, test } from './support/app'

test('a list of textbooks that fails can be loaded again, and the chosen book is studied', async ({ app, page }) => {
  await page.route('**/stagebook.json', route => route.abort())
  await app.open('', { as: '无班学生' })
  await app.button('切换教材').tap()
  await expect(page.getByText('教材列表加载失败，请检查网络后重试')).toBeVisible()
  await app.button('重新加载').tap()
  await expect(page.getByText('教材列表加载失败，请检查网络后重试')).toBeVisible()

  await page.unroute('**/stagebook.json')
  await app.button('重新加载').tap()
  await page.getByRole('button', { name: '三年级上册', exact: true }).tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.reload()
  await app.button(/三年级上册.*切换教材/).tap()
  await expect(page.getByRole('button', { name: '三年级上册', pressed: true })).toBeVisible()
  await page.keyboard.press('Escape')
  await app.button('读课文').tap()
  await expect(app.screen.getByText('三年级上册')).toBeVisible()
})
