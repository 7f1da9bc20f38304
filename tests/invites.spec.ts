/*
 * Covers the invitation pages where the network or the order of steps may cost somebody something:
 * a lottery draw, an inviter's credit, a contact picture. Answers are held, lost or blocked on the
 * way, and the tests then compare what the page shows with what the server has recorded.
 */
import { expect, test } from './support/app'

const DRAW = '/api/product/invite/activity/draw'

test('the lottery names the prize that the server has drawn, and a lost answer costs no second draw', async ({ app, page }) => {
  const answer = await app.holdBack(`**${DRAW}`)
  await app.open('pkgActivity/pages/shareInvite/index', { as: '班级学生' })
  const { screen, server } = app
  // Found by its accessible name, which must go on beginning with 抽奖 even while the button's text
  // says 正在开奖….
  const draw = screen.getByRole('button', { name: /^抽奖/ })
  const panel = page.getByRole('dialog')
  await server.control('lottery-prize', { userid: 100001, code: 'writing-year' })

  await expect(draw).toContainText('剩4次机会')
  await draw.tap()
  await expect(draw).toContainText('正在开奖…')
  answer()
  await expect(panel).toContainText('恭喜中奖')
  await expect(panel).toContainText('练字年卡')
  await panel.getByRole('button', { name: '关闭' }).tap()
  await expect(draw).toContainText('剩3次机会')
  await expect(screen.getByText('恭喜 班级学生刚刚抽中了 练字年卡')).toBeVisible()

  // The browser makes up for a lost answer itself; this one it hears of as lost.
  await page.route(`**${DRAW}`, async (route) => {
    // The server carries out the draw, and the page then sees a failed request.
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await draw.tap()
  await app.says('网络不太好，请稍后再试')
  // The lost draw has been counted: 4 chances became 3, now 2. The next tap fetches that same
  // prize and leaves 2, which is why two prizes are listed below, not three.
  await expect(draw).toContainText('剩2次机会')
  await draw.tap()
  await expect(panel).toContainText('练字年卡')
  await panel.getByRole('button', { name: '关闭' }).tap()
  await expect(draw).toContainText('剩2次机会')

  await screen.getByRole('button', { name: '我的奖品' }).tap()
  await expect(panel.getByText('练字年卡')).toHaveCount(2)
  await panel.getByRole('button', { name: '重新领取' }).first().tap()
  await expect(panel.getByText('已激活')).toBeVisible()
})

test('a friend who only looks at the card, and signs in at a later start, counts for the inviter', async ({ app, page }) => {
  await app.open('pages/olvo/index?puid=union-100002&invite_activity=6')
  await expect(page).toHaveURL(/appLogin/)
  // The link has to be stored before the test moves on, because the later start carries no puid in
  // its address.
  await expect.poll(() => app.stored('guest_link')).not.toBeNull()
  await app.goTo()
  await app.button('登录 / 注册').tap()
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button('两天新生').tap()
  await expect.poll(() => app.server.control('invitations')).toMatchObject([{ inviter: 100002, userid: 100003, activity: '6' }])
})

test('a picture that can\'t be fetched leaves its words, and comes once the network is back', async ({ app, context, page }) => {
  const code = page.getByAltText('客服微信的二维码')
  // The width is 0 until a picture has loaded, so polling goes on. Decoding makes the words
  // readable when the source is an inline picture.
  const shown = () => code.evaluate((picture: HTMLImageElement) => picture.naturalWidth && decodeURIComponent(picture.src))
  await page.route('**/qrcode/**', route => route.abort())
  await app.open('pkgStudy/pages/materialActivity/index', { as: '班级学生' })
  await expect.poll(shown).toContain('>客服微信的二维码</text>')

  await page.unroute('**/qrcode/**')
  // Lifting the block tells the page nothing; going offline and back makes the browser announce
  // the network.
  for (const isOffline of [true, false]) await context.setOffline(isOffline)
  await expect.poll(shown).toContain('/qrcode/activity_read_book.png')
})
