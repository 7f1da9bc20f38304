/*
 * Plays the arcade games through their real pages, with taps and with a mouse, and looks at what
 * happens around the playing: the settings, a stroke from outside, an ended session and a result
 * passed on by a friend. Each test opens its own page and shares nothing with the others. Where a
 * test needs something from the server, such as a revoked token or a friend's report, it arranges
 * that by a direct call.
 */
import { expect, pressUntil, restingBox, test } from './support/app'

test('what opens over an arcade game can be used while the game stands still', async ({ app, page }) => {
  await app.open('pkgLiteracy/pages/gameHall/index', { as: '班级学生' })
  for (const game of ['whackMole', 'balloonBattle', 'wordNinja']) {
    await app.goTo(`pkgGame/pages/${game}/index?article_id=500101&from=${game}_chapterSelect`)
    await expect(app.button(/开始(游戏|挑战)/)).toBeEnabled()
    // Opened before the game has been started, and closed by its own button, which has to take the
    // tap although the game's page lies beneath.
    await app.button('设置').tap()
    await app.button('完成').tap()
    await expect(page.getByRole('dialog', { name: '设置' })).toBeHidden()
  }
})

test('a mouse cuts words with a stroke that begins beside the field', async ({ app, page }) => {
  await page.setViewportSize({ width: 1366, height: 650 })
  await app.open('pkgGame/pages/wordNinja/index?article_id=500101&from=wordNinja_chapterSelect', { as: '班级学生' })
  await app.button('开始挑战').tap()
  const guide = page.getByText('滑动斩中与上方拼音匹配的词语')
  await expect(guide).toBeVisible()
  const { x, y, width, height } = await restingBox(page.locator('.ninja-surface'))
  // The button goes down 100 pixels left of the field and comes up 50 pixels before its right
  // edge, so the field never gets the press itself, only the movement across it.
  await page.mouse.move(x - 100, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width - 50, y + height / 2, { steps: 10 })
  await page.mouse.up()
  await expect(guide).toBeHidden()
})

test('a game whose session ended while it was played is stored once its pupil has signed in again', async ({ app, page }) => {
  await app.open('pkgGame/pages/balloonBattle/index?article_id=500101&from=balloonBattle_chapterSelect', { as: '班级学生', stored: { TWK_BALLOON_PLAY_COUNT: 3 } })
  await app.button('开始挑战').tap()
  // The token is taken back after the start, so the page still believes in its session until it
  // has to store the result.
  await app.server.revoke({ token: (await app.stored<string>('token'))! })
  // Whoever taps whatever stands first comes to the end soon.
  const agreement = page.getByRole('checkbox')
  await pressUntil(() => agreement.isVisible(), page.locator('.p-bullets button').first())
  await agreement.tap()
  await app.button('微信登录').tap()
  await app.button('班级学生').tap()
  await expect(page.getByText('气球大作战成绩单')).toBeVisible()
})

test('a friend\'s result leads a newcomer, whose device knows no textbook, to the game itself', async ({ app }) => {
  const { token } = await app.server.signIn('班级学生')
  const played = { game_type: 'whack_a_mole', book_id: 132948, duration: 30, stars: 3, list: [{ id: 1, error_count: 0 }], repeat_key: 'friend' }
  // The friend's report is made directly on the server, since only its id is needed for the
  // address that the newcomer opens.
  const { data } = await app.server.call('/api/product/yw/game/report/create', played, token)
  await app.open(`pkgGame/pages/whackMoleLanding/index?id=${data.id}`, { as: '无班学生' })
  await app.button('我要挑战').tap()
  await app.button('打地鼠').tap()
  await app.screen.locator('[id^=catalog_]').first().tap()
  await expect(app.button('开始游戏')).toBeEnabled()
})
