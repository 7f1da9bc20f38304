/*
 * Puts the app through lost networks, full storage, ended sessions and two pupils on one device,
 * and expects that nothing gets lost or reaches the wrong child. The tests bring about each
 * trouble from outside, through the browser's context, routes or the server, and then go on
 * tapping as a family would. The order matters in most of them: a page must have loaded before the
 * network goes, and a route must be lifted before the network returns, or another failure would be
 * tested than the one that is meant.
 */
import { App, expect, test } from './support/app'

// How a careless family uses the app: on a train, on a full phone, with two children on one device.

/** One pixel. */
const photo = { mimeType: 'image/png', buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64') }

/**
 * Looks for the button inside the main navigation only, since the same words may stand elsewhere
 * on the page.
 */
const tab = (app: App, name: string) => app.page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name })

test('a guest without a network is told, keeps the home page, and gets on once the network is back', async ({ app, page, context }) => {
  // Set before the app opens, so the code of the other pages can't be fetched ahead. Otherwise the
  // tap on the tab might succeed without a network.
  await page.route('**/app/*Page-*.js', route => route.abort())
  await app.open()
  await context.setOffline(true)
  await tab(app, '我的').tap()
  await app.says('网络不太好，请稍后再试')
  // The mark of the current tab must not move to a page that couldn't be loaded.
  await expect(tab(app, '语文')).toHaveAttribute('aria-current', 'page')

  await page.unroute('**/app/*Page-*.js')
  await context.setOffline(false)
  await tab(app, '我的').tap()
  await expect(app.button('微信登录')).toBeVisible()
})

test('on a full device a pupil can sign in', async ({ app, page }) => {
  await app.open('', { consent: true })
  await page.evaluate(() => {
    // Fills the storage to the last character. The inner loop ends only when `setItem` throws;
    // then the size is halved, from 1,048,576 characters down to 1. The size is part of the key,
    // so a smaller piece doesn't overwrite a larger one.
    for (let size = 1 << 20; size >= 1; size >>= 1) {
      try {
        for (let n = 0; ; n++) localStorage.setItem(`other-${size}-${n}`, 'x'.repeat(size))
      }
      catch { /* Now a smaller piece. */ }
    }
  })
  await tab(app, '我的').tap()
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await page.getByRole('button', { name: /班级学生/ }).tap()
  await expect(app.screen.getByText('班级学生').first()).toBeVisible()
})

test('two windows never mix their pupils: the brother gets none of his sister\'s pages, in neither of them', async ({ app, context }) => {
  await app.open('pkgHomework/pages/dictationUpload/index?homework_id=8117&memberid=7001', { as: '班级学生' })
  await expect(app.button(/拍照\/相册/)).toBeVisible()

  // A second page in the same context shares the storage with the first, as two windows of one
  // browser do.
  const other = new App(await context.newPage(), app.server, context)
  await other.goTo('pages/user/index')
  await other.button('退出登录').tap()
  await other.button('确定').tap()
  // Signing out in one window has to reach the other without a tap there.
  await expect(app.button('微信登录')).toBeVisible()
  await tab(other, '我的').tap()
  await other.page.getByRole('checkbox').tap()
  await other.button('微信登录').tap()
  await other.button('无班学生').tap()

  await expect(other.screen.getByRole('heading', { name: '我的' })).toBeVisible()
  // The first window still had the sister's homework open. It may now show the brother's page, but
  // nothing of hers.
  await tab(app, '我的').tap()
  await expect(app.screen.getByRole('heading', { name: '我的' })).toBeVisible()
  for (const { screen } of [app, other]) await expect(screen.getByText('无班学生').first()).toBeVisible()
})

test('a window that the browser had dropped opens none of the sister\'s pages for her brother, who has signed in elsewhere', async ({ app, page }) => {
  await app.open('pkgHomework/pages/dictationUpload/index?homework_id=8117&memberid=7001', { as: '班级学生' })
  await expect(app.button(/拍照\/相册/)).toBeVisible()
  // A page of the same origin that isn't the app: the storage can be written here while the app's
  // window has been left and can't hear of it.
  await page.goto(`${app.server.url}/web/help.html`)
  const brother = await app.server.signIn('无班学生')
  await page.evaluate((userInfo) => {
    // Writes what a sign-in elsewhere would leave behind: the user and the token under their
    // prefixed keys, each as JSON.
    for (const [key, value] of Object.entries({ userInfo, token: userInfo.token })) localStorage.setItem(`voxbell:${key}`, JSON.stringify(value))
  }, brother)
  // Back leads to the address of the sister's homework, and the app has to notice by itself that
  // the pupil is another one.
  await page.goBack()
  await expect(page).toHaveURL(/pages\/index\/index/)
  await expect(app.button('学习工具箱')).toContainText('无班学生')

  // His own page is there again.
  await app.goTo('pages/user/index')
  await expect(app.button('退出登录')).toBeVisible()
  await page.reload()
  await expect(app.button('退出登录')).toBeVisible()
})

test('whoever presses Back while photos are being made smaller is asked first, and keeps them', async ({ app, page }) => {
  // As long as a cheap phone needs for it.
  await page.addInitScript(() => {
    // Holds back what the page sends to its worker until the test calls `goOn`, so the photo stays
    // in work for as long as the test needs. Only the latest message can be released, which is
    // enough for a single photo.
    const { postMessage } = Worker.prototype
    Worker.prototype.postMessage = function (this: Worker, ...message: never) {
      Object.assign(window, { goOn: () => postMessage.apply(this, message) })
    }
  })
  await app.open('pkgHomework/pages/dictationUpload/index?homework_id=8117&memberid=7001', { as: '班级学生' })
  // The wait begins before the taps that open the chooser, and is awaited after them. Begun later,
  // it could miss the event.
  const chooser = page.waitForEvent('filechooser')
  await app.button(/拍照\/相册/).tap()
  await app.button('从相册选择').tap()
  await (await chooser).setFiles({ ...photo, name: 'sheet.png' })
  await expect(page.getByText('照片处理中...')).toBeVisible()
  await page.goBack()
  await app.button('继续学习').tap()
  // Lets the worker have its photo. It must still arrive in the page, because the pupil chose to
  // stay.
  await page.evaluate('goOn()')
  await expect(app.button('看第1张照片')).toBeVisible()
})

test('photos that a full device can\'t keep are there again after Back, and are handed in', async ({ app, context, page }) => {
  await app.open('pkgHomework/pages/customizeDetail/index?homework_id=8141&memberid=7001', { as: '班级学生' })
  await app.button('上传练习').tap()
  await expect(app.button(/相册 \/ 拍照/)).toBeVisible()
  // The page is there, and so is all that it needs.
  await page.waitForLoadState('networkidle')
  const browser = await context.newCDPSession(page)
  // Leaves the origin a quota of one byte, through the browser's own protocol. It comes after the
  // page has loaded, so that only the photo meets the full storage.
  await browser.send('Storage.overrideQuotaForOrigin', { origin: app.server.url, quotaSize: 1 })
  await context.setOffline(true)
  const chooser = page.waitForEvent('filechooser')
  await app.button(/相册 \/ 拍照/).tap()
  await app.button('从相册选择').tap()
  await (await chooser).setFiles({ ...photo, name: 'sheet.png' })
  await app.says('还没有传完，请先不要关闭应用')
  // Leaves the page without a reload: with neither storage nor network, only the running app can
  // still hold the photo.
  await page.goBack()
  await app.button('上传练习').tap()
  await expect(app.button('看第1张照片')).toBeVisible()
  await app.button('立即上传').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(app.screen.getByText('交上去以前请不要关闭应用')).toBeVisible()
  await context.setOffline(false)
  await app.says('提交成功')
})

test('photos wait for a network, also through a reload, and are handed in once though the session ends meanwhile', async ({ app, page, context }) => {
  await app.open('pkgHomework/pages/dictationUpload/index?homework_id=8117&memberid=7001', { as: '班级学生' })
  await expect(app.button(/拍照\/相册/)).toBeVisible()
  // Only the uploads fail here, while the rest of the network works, so the photos are accepted
  // but stay behind.
  await page.route('**/cos/', route => route.abort())
  const chooser = page.waitForEvent('filechooser')
  await app.button(/拍照\/相册/).tap()
  await app.button('从相册选择').tap()
  // Six photos where five have room: one is refused with a message and five go on.
  await (await chooser).setFiles([...[1, 2, 3, 4, 5, 6].map(i => ({ ...photo, name: `${i}.png` }))])
  await expect(page.getByText('有1张没有加入')).toBeVisible()
  await app.button('确定').tap()
  await app.says('部分照片上传失败')
  await page.reload()
  await expect(app.screen.getByText('待上传')).toHaveCount(5)
  // The block on uploads is lifted while the network is away. When it returns, the photos can go
  // at the first attempt, and nobody has to tap for it.
  await context.setOffline(true)
  await page.unroute('**/cos/')
  await context.setOffline(false)
  await expect(app.screen.getByText('待上传')).toHaveCount(0)

  // The session ends after the photos have arrived but before they are handed in, so the
  // submission has to survive a new sign-in.
  await app.server.revoke({ token: (await app.stored<string>('token'))! })
  await app.button('提交练习').tap()
  await app.button('确定').tap()
  await page.getByRole('checkbox').tap()
  await app.button('微信登录').tap()
  await page.getByRole('button', { name: /班级学生/ }).tap()
  await app.says('提交成功')
  // A call with the ended token may be on the list as well, so only the accepted ones count. The
  // result [5] says two things: one submission, and all five photos in it.
  const arrived = (await app.server.calls('/api/teach/homework/submit/yw')).filter(({ code }) => code === 200)
  expect(arrived.map(({ params }) => params.sections.length)).toEqual([5])
})
