/*
 * Hunts typos in a text and follows the result to the map of levels. The first test makes two
 * mistakes, finds four typos and loses its login before the last ones, so the result has to
 * survive a new sign-in. The second starts with a finished level still waiting to be sent and
 * delays its arrival, to see that the map does not move under the pupil.
 */
import { STORE_TYPO_GAME } from '../src/study/outbox/paths'
import { expect, test } from './support/app'

test('a pupil hunts the typos of the first level, signs in again to have it stored, and may play the second', async ({ app, page }) => {
  await app.open('pkgLiteracy/pages/gameHall/index?book_id=132948&grade_id=3&term=1', { as: '无班学生' })
  await app.button(/^消灭错别字/).tap()
  await app.button('第2关，未解锁').tap()
  await app.says('请先通过上一关')
  await app.button('第1关，0颗星').tap()

  // The same character may stand in several squares; the first one is taken.
  const square = (character: string) => app.screen.locator('.grid').getByRole('button', { name: character, exact: true }).first()
  // The first tap waits for the end of the countdown, which covers the text. A comma costs no time.
  for (const right of ['，', '鲜', '花']) await square(right).tap()
  await app.button('提示').tap()
  await app.button('确认消耗').tap()
  await expect(app.screen.getByText('mirel不足')).toBeVisible()
  await app.button('放弃提示').tap()

  await square('密').tap()
  await app.backInPlace()
  await app.button('继续学习').tap()
  // The login ends while typos are still to be found, so the result meets the refusal when it is
  // to be stored.
  await app.server.revoke({ userid: 100002 })
  for (const typo of ['碟', '振', '益']) await square(typo).tap()
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('无班学生').tap()
  await expect(app.screen.getByText('识字小达人 SS')).toBeVisible()
  const [, minutes, seconds] = /(\d\d):(\d\d)/.exec(await app.screen.getByText(/本局用时仅/).innerText())!
  // "01:05" becomes 65 seconds. The pattern expects two digits on each side.
  expect(60 * Number(minutes) + Number(seconds)).toBeGreaterThan(20)
  // 鲜 and 花 were the two mistakes; the comma is not counted. The last call is taken, as earlier
  // ones may have been refused.
  expect((await app.server.calls(STORE_TYPO_GAME)).at(-1)!.params).toMatchObject({ error_count: 2 })
  await app.button(/益.*溢/).tap()
  await expect(app.screen.getByText(/“溢”是满得流出来/)).toBeVisible()

  await page.goBack()
  await expect(app.screen.getByText(/“溢”是满得流出来/)).toBeHidden()
  await page.goBack()
  await expect(app.button('第1关，2颗星')).toBeVisible()
  await app.button('第2关，0颗星').tap()
  await expect(app.screen.getByText(/找出 0\/\d个错别字/)).toBeVisible()
})

test('a pupil who looks around on the map stays there when an earlier level arrives', async ({ app }) => {
  // Signs in beforehand to learn the user id, which the waiting work has to carry.
  const { userid } = await app.server.signIn('无班学生')
  const level = { key: 'late', userid, path: STORE_TYPO_GAME, body: { level_id: 301, article_id: 301, duration: 60, found_indexes: [0, 1, 2, 3], error_count: 0 }, at: Date.now() }
  // Held back before the page opens, since the waiting work may be sent at once. Calling `arrive`
  // lets the request go on.
  const arrive = await app.holdBack(`**${STORE_TYPO_GAME}`)
  await app.open('pkgLiteracy/pages/typoLevelList/index?grade_id=3', { as: '无班学生', stored: { unsent_work: [level] } })
  await expect(app.button('第2关，未解锁')).toBeVisible()
  const map = app.screen.getByRole('main')
  await map.tap({ position: { x: 20, y: 300 } })
  await map.evaluate((area) => { area.scrollTop = 0 })
  arrive()
  // Attached is enough here: with the map scrolled to the top, the level may lie out of sight.
  await expect(app.button('第2关，0颗星')).toBeAttached()
  expect(await map.evaluate(area => area.scrollTop)).toBe(0)
})
