/*
 * Goes through the ways to sign in: choosing an account, creating one, confirming from a second
 * device, a partner's form, and being recognised without any form. Most tests start as a guest,
 * use authorize for the usual path, and then check which page and whose data appear. Several cut
 * off a script, an answer or the whole network in between, because a login interrupted there must
 * neither lose its destination nor bring back somebody who left.
 */
import { type App, expect, test } from './support/app'

const LOGIN = '/api/product/login'

async function authorize(app: App, choice: string): Promise<void> {
  // The tap toggles the box, so this is for a login page where it isn't ticked yet. Tests that try
  // again tap 微信登录 directly.
  await app.page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await app.button(choice).tap()
}

test('a guest who wants their own page signs in and lands there; the code counts once', async ({ app, page }) => {
  await app.open()
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).tap()
  // The box isn't ticked yet, so this tap must not leave for the page where accounts are chosen.
  await app.button('微信登录').tap()
  await expect(page.getByText('消息应用')).toHaveCount(0)
  await authorize(app, '无班学生')
  await expect(page).toHaveURL(/pages\/user\/index/)
  await expect(app.screen.getByText('无班学生')).toBeVisible()
  await page.reload()
  await expect(app.screen.getByText('无班学生')).toBeVisible()

  const [login] = await app.server.calls(LOGIN)
  // Sends the code of the login that has just succeeded a second time, and the server has to
  // refuse it.
  expect((await app.server.call(LOGIN, { code: login!.params.code })).code).toBe(400)
})

test('somebody new writes a name that nobody has, and joins a class under it', async ({ app, page }) => {
  await app.open('pages/appLogin/index')
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  const name = page.getByPlaceholder('你的昵称')
  // The space makes no difference: 无班 学生 is held to be the existing 无班学生. The list then offers
  // this match and hides the others.
  await name.fill('无班 学生')
  await app.button('新建账号').tap()
  await expect(page.getByText('名单里已经有“无班学生”了。是你就选它，不是就换一个昵称。')).toBeVisible()
  await expect(app.button('无班学生')).toBeVisible()
  await expect(app.button('班级学生')).toBeHidden()
  await name.fill('小雨')
  await app.button('新建账号').tap()
  await expect(page).toHaveURL(/pages\/index\/index/)

  // The new account has to work on the server too, so it is used to join a class and reach its
  // homework.
  await app.goTo('pkgHomework/pages/classJoin/index')
  await page.locator('.code').tap()
  await page.keyboard.type('481930')
  await page.getByPlaceholder('请输入学生真实姓名').fill('小雨')
  await app.button('确定').tap()
  await app.says('加入成功')
  await expect(app.button(/开口读一读/)).toBeVisible()
})

const bookOf = (book_id: number, grade_id: number) => ({ book_id, stage_id: 1, grade_id, term: 1 })
/** A sister has left hers on the screen. */
const textbooks = { 'book-history': bookOf(119480, 1), 'book-history:100001': bookOf(160080, 4) }

for (const way of ['读课文', '同步阅读', '期末复习']) {
  test(`who signs in for ${way} gets it for their own textbook, not for a sister's`, async ({ app }) => {
    // Before the login, the key without an id gives 一年级上册. The key ending in 100001 belongs to
    // 班级学生 and gives 四年级上册, which must take over after signing in.
    await app.open('', { stored: textbooks })
    await app.button(way).tap()
    await authorize(app, '班级学生')
    await expect(app.screen.getByRole('button', { name: '四年级上册' })).toBeVisible()
  })
}

test('so does who signs in for a friend\'s card', async ({ app }) => {
  await app.open('pkgStudy/pages/finalReviewPlans/index', { stored: textbooks })
  await authorize(app, '班级学生')
  await expect(app.screen.getByRole('button', { name: '四年级上册' })).toBeVisible()
})

test('nor is a card lost whose page didn\'t come at first', async ({ app, page }) => {
  let isLost = true
  // The handler reads isLost at each request, so changing the variable later lets the script
  // through without removing the route.
  await page.route(/\/FinalReviewPlanPage-.*\.js/, route => isLost ? route.abort() : route.continue())
  await app.open('pkgStudy/pages/finalReviewPlans/index')
  // The login page is reached although the script of the wanted page has failed, so the
  // destination has to survive both the failure and the login.
  await expect(page).toHaveURL(/appLogin/)
  isLost = false
  await app.button('重新加载').tap()
  await authorize(app, '班级学生')
  await expect(page).toHaveURL(/finalReviewPlans/)
})

test('another device confirms the code that this one shows', async ({ app, page, browser }) => {
  await app.open('pages/appLogin/index')
  await page.getByRole('checkbox').tap()
  await app.button('扫码登录').tap()
  await expect(page.getByAltText('登录二维码')).toBeVisible()
  // Expires the code on the server, which spares the test the real waiting time.
  await app.server.control('expire-scans')
  await expect(page.getByText('二维码已过期，请刷新')).toBeVisible()
  await app.button('刷新二维码').tap()
  await expect(page.getByText('请使用微信扫码，并在微信中确认登录')).toBeVisible()

  // A context of its own shares neither cookies nor storage with the first page, so it stands for
  // a second device.
  const other = await browser.newContext()
  const phone = await other.newPage()
  await phone.goto(`${app.server.url}/phone/scan`)
  await phone.getByPlaceholder('你的昵称').fill('内部 用户')
  await phone.getByRole('button', { name: '新建账号' }).click()
  await expect(phone.getByText('是你就选它')).toBeVisible()
  await phone.getByRole('button', { name: '内部用户' }).click()
  await expect(phone.getByText('已确认登录')).toBeVisible()
  await expect(page).toHaveURL(/pages\/index\/index/)
  // The first page must take the account chosen on the other device, though nothing was entered
  // here.
  expect(await app.stored('userInfo')).toMatchObject({ nickname: '内部用户' })
  await other.close()
})

test('who comes back without an account can try again', async ({ app, page }) => {
  await app.open('pages/appLogin/index')
  await authorize(app, '拒绝')
  await expect(page.getByText('你没有同意授权，登录未完成')).toBeVisible()
  // The box stays ticked after a refusal; tapping it again would clear it.
  await app.button('微信登录').tap()
  await app.button('返回 Voxbell').tap()
  await expect(page.getByText('微信登录已取消，请重试')).toBeVisible()
  await app.button('微信登录').tap()
  await app.button('班级学生').tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('quick steps between the ways to sign in never end on a dead page', async ({ app, page }) => {
  await app.open('pages/appLogin/index')
  await page.getByRole('checkbox').tap()
  // Repeated, so that steps left in the history would pile up. The single 返回 afterwards must still
  // get home.
  for (let round = 0; round < 3; round++) {
    await app.button('扫码登录').tap()
    await app.button('返回其他登录方式').tap()
  }
  await app.button('返回').tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('a partner\'s customer passes once a week', async ({ app, page }) => {
  const address = 'pkgSub/pages/pmwqLogin/index'
  await app.open(address, { as: '渠道会员' })
  await page.getByPlaceholder('请输入账号').fill('10000000001')
  await page.getByPlaceholder('请输入密码').fill('lvye246')
  await app.screen.getByRole('button', { name: '登录' }).tap()
  await app.says('账号或密码错误~')
  // The spaces around the password must not count.
  await page.getByPlaceholder('请输入密码').fill(' hechuan7 ')
  await app.screen.getByRole('button', { name: '登录' }).tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
  // The second visit fills in nothing and is sent on at once, because the pass from the first one
  // still holds.
  await app.goTo(address)
  await expect(page).toHaveURL(/pages\/index\/index/)
})

test('a browser that has thrown away what the app stored knows the pupil all the same, but nobody who signed out', async ({ app, page, context }) => {
  const forgetEverything = async () => {
    // Clears localStorage and nothing else. Cookies survive it, and the consent has to be given
    // again because its record is gone.
    await page.evaluate(() => localStorage.clear())
    await app.goTo('pages/user/index')
    await app.button('同意并继续').tap()
  }
  await app.open('pages/appLogin/index')
  await authorize(app, '无班学生')
  await expect(page).toHaveURL(/pages\/index\/index/)
  // The first answer is lost, and so the app begins with a guest. Nobody has to sign in for that.
  let isLost = true
  await page.route('**/api/product/user/info/get', route => isLost ? route.abort() : route.continue())
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await app.button('同意并继续').tap()
  await expect(app.button('登录 / 注册')).toBeVisible()
  isLost = false
  // Asks for the account once more now that answers come through, and the pupil appears without
  // choosing an account.
  await app.button('登录 / 注册').tap()
  await expect(app.screen.getByText('无班学生')).toBeVisible()
  await app.goTo('pages/appLogin/index')
  await expect(page).toHaveURL(/pages\/index\/index/)
  await forgetEverything()
  await expect(app.screen.getByRole('heading', { name: '我的' })).toBeVisible()
  await expect(app.screen.getByText('无班学生')).toBeVisible()
  // The consent given again inside forgetEverything has been stored anew.
  expect(await app.stored('privacy_agreed')).toBe(true)

  // Signing out happens while the server can't be reached. It must still hold once the network is
  // back and the local storage, with any note of it, has been cleared.
  await context.setOffline(true)
  await app.button('退出登录').tap()
  await app.button('确定').tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
  await context.setOffline(false)
  await forgetEverything()
  await expect(app.button('微信登录')).toBeVisible()
})
