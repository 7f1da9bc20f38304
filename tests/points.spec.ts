/*
 * Earns points and spends them, and checks that neither happens twice. In both tests the balance
 * at the end is the proof, since a label such as `已完成` or `已拥有` would look the same after a double
 * booking.
 */
import { expect, test } from './support/app'

test('a visit to the game hall brings points, once', async ({ app, page }) => {
  await app.open('pkgRewards/pages/mirelTasks/index', { as: '班级学生' })
  // Found by the name of the task, which stays while the button in the row changes, so the same
  // locator serves to the end.
  const visit = app.screen.getByRole('row', { name: /逛一逛游戏大厅/ })
  const completed = page.waitForResponse(/task\/complete/)
  await visit.getByRole('button').tap()
  await expect(app.screen.getByText('消灭错别字')).toBeVisible()
  // Going back earlier could show the row before the visit has been counted, without anything to
  // claim.
  await completed
  await page.goBack()
  await visit.getByRole('button', { name: '领取' }).tap()
  await expect(app.screen.getByRole('dialog').filter({ hasText: '已领取' })).toContainText('60')
  await app.button('知道了').tap()
  await expect(visit).toContainText('已完成')
  await page.reload()
  await expect(visit).toContainText('已完成')
  // The 60 claimed here on top of 60 from before. Claimed twice, it would be 180.
  await expect(app.button(/^mirel\s*120$/)).toBeVisible()
})

test('a frame whose exchange was paid but not answered is paid once, and worn', async ({ app, page }) => {
  // On a slow line the frames come last, when the page has long begun.
  await app.server.delay('/api/product/user/assoc/distributor', 300)
  await app.server.delay('/api/product/user/point/goods/list', 900, 2)
  await app.open('pkgStudy/pages/avatar/index', { as: '班级学生' })
  await app.button(/^嫩芽/).tap()
  await app.screen.getByRole('button', { name: '兑换', exact: true }).tap()
  // The server has taken the points, but the app never hears of it.
  await page.route('**/point/exchange/goods', async (route) => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await app.button('确认兑换').tap()
  await app.says('网络不太好，请稍后再试')
  // The server has already booked the first try, so it must recognise this one as the same
  // exchange and still report success.
  await app.button('确认兑换').tap()
  await expect(app.screen.getByText('兑换成功')).toBeVisible()
  await app.button('知道了').tap()
  await expect(app.button(/^嫩芽/)).toContainText('已拥有')
  await expect(app.button(/^mirel\s*20$/)).toBeVisible()
  await app.goTo('pages/user/index')
  await expect(app.screen.locator('img[src*="frame-sprout"]')).toBeVisible()
  await app.goTo('pkgRewards/pages/mirelMall/index')
  await expect(app.screen.getByText('班级学生 成功兑换 头像框：嫩芽')).toBeVisible()
})
