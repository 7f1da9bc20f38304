/*
 * Plays a whole battle of the spelling game with the page's clock in the test's hands. Time runs
 * freely until the tutorial shows, then stands still while a word is typed, and is moved on in
 * steps until the expected sight appears. On the way the phone is turned upright and the login is
 * revoked.
 */
import { expect, test } from './support/app'
import { passUntil, stopClock } from './support/clock'

test.use({ viewport: { width: 844, height: 390 } })

const PINYIN: Record<string, string> = { 思: 'si', 前: 'qian', 光: 'guang', 低: 'di', 故: 'gu', 床: 'chuang', 疑: 'yi', 霜: 'shuang', 举: 'ju', 望: 'wang' }

test('a pupil guards the school by spelling; the battle waits while the phone is upright, and ends in a report, also after another login', async ({ app, page }) => {
  // Comes before the page opens, because the later steps can steer just a clock that was there
  // from the start.
  await page.clock.install()
  await app.open('pkgGame/pages/chapterSelect/index?game=wordTowerDefense&book_id=132948', { as: '班级学生' })
  await app.button(/静夜思/).tap()
  await expect(app.screen.getByText('10 个生字')).toBeVisible()
  await app.button('开始游戏').tap()
  await expect(app.screen.getByText('跳过引导')).toBeVisible()
  // Else the first tower scores, too.
  await stopClock(page)

  const word = app.screen.locator('.word')
  const asked = (await word.innerText()).trim()
  // A letter can be needed twice, as in "guang", and several keys may show it, so the first one
  // still enabled is taken.
  for (const letter of PINYIN[asked]!) await app.screen.locator('.keyboard').getByRole('button', { name: letter, exact: true, disabled: false }).first().tap()
  // Ten points for each letter: "si" brings 20, "shuang" 60.
  await passUntil(app.screen.getByText(`得分 ${10 * PINYIN[asked]!.length}`))
  await expect(app.screen.getByText('跳过引导')).toBeHidden()

  await page.setViewportSize({ width: 390, height: 844 })
  await expect(app.screen.getByText('请横屏体验生字防守战')).toBeVisible()
  // A full minute passes upright. All six lives afterwards show that the battle stood still.
  await page.clock.runFor(60_000)
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(app.screen.getByText('生命 6/6')).toBeVisible()

  await app.server.revoke({ token: (await app.stored<string>('token'))! })
  await passUntil(page.getByRole('checkbox'), 5000)
  await page.clock.resume()
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('班级学生').tap()
  await passUntil(page.getByText('生字防守战成绩单'), 5000)
})
