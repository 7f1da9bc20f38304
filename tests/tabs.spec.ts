/*
 * Walks through the tabs of the home page and the ways out of them: to English learning, to the
 * toolbox and its tools, and back again. Both helpers find a tab by its name within the main
 * navigation, and the open one is recognised by `aria-current`. Some tests start from the home
 * page as a pupil without adverts, others enter the toolbox directly by its address.
 */
import { type App, expect, pressUntil, test } from './support/app'

// Gets no adverts, which would lie over the tabs.
const pupil = '渠道会员'

const tab = (app: App, name: string) => app.page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name })
const isOpen = (app: App, name: string) => expect(tab(app, name)).toHaveAttribute('aria-current', 'page')

test('without the messaging app the English tab says so and ends on 语文, every time', async ({ app, page }) => {
  // Runs in each document before its own scripts, so the app finds the entry at its first look.
  // The protocol is checked because an `about:` page may refuse access to `localStorage`, and the
  // script would throw there.
  await page.addInitScript(() => {
    if (location.protocol !== 'about:') localStorage.setItem('voxbell-device:messaging', '{"installed":false}')
  })
  await app.open('', { as: pupil })
  // The second visit comes so soon that the way home could pass for a double tap.
  for (let visit = 0; visit < 2; visit++) {
    await tab(app, '英语').tap()
    await expect(page.getByText('请先安装微信后再打开小程序')).toBeVisible()
    await page.getByRole('dialog').getByRole('button', { name: '知道了' }).tap()
    await isOpen(app, '语文')
  }
})

test('who comes back from learning English finds the home page', async ({ app, page }) => {
  await app.open('', { as: pupil })
  await tab(app, '英语').tap()
  await expect(page.getByText('这里还没有这个小程序')).toBeVisible()
  await app.button('返回 Voxbell').tap()
  await isOpen(app, '语文')
  await expect(app.screen.getByText('课文同步学')).toBeVisible()
})

test('the toolbox offers its tools, and practising sums needs no other app', async ({ app, page }) => {
  await app.open('', { as: pupil })
  await tab(app, '全科').tap()
  await expect(app.button(/英语同步学/)).toBeVisible()
  await expect(app.screen.getByText('Voxbell 语文')).toHaveCount(0)
  await app.screen.getByText('乘法口诀').tap()
  // Clicked, because the taps that tests make miss their target in frames from another host (Chromium 150, on any page).
  const sums = page.frameLocator('iframe')
  const question = sums.locator('#question')
  await pressUntil(() => question.isVisible(), sums.getByRole('button', { name: '加法' }))
  const [first, second] = (await question.textContent())!.split(' + ').map(Number)
  // The page itself notes how it was judged: half a second later the next sum stands there.
  const judged = sums.locator('#sum').evaluate(sum => new Promise(resolve =>
    new MutationObserver(() => resolve(sum.className)).observe(sum, { attributeFilter: ['class'] })))
  // A sum such as "7 + 8" gives 7 and 8, so the keys are "1", "5" and then "好". The observer was
  // started before these clicks and is awaited after them, or the short-lived class could be
  // missed.
  for (const key of [...String(first! + second!), '好']) await sums.getByRole('button', { name: key, exact: true }).click()
  expect(await judged).toBe('right')
})

test('a stroke opens its own page, and coming back keeps the place in the list', async ({ app, page }) => {
  await app.open('', { as: pupil })
  await tab(app, '全科').tap()
  await app.button('撇').tap()
  await expect(page.getByText('pages/stroke/index?name=left')).toBeVisible()
  await app.button('返回 Voxbell').tap()
  // The check below passes at the first moment the button is in view. The pause gives a late
  // scroll time to happen, which would otherwise go unnoticed.
  await page.waitForTimeout(1000)
  await expect(app.button('撇')).toBeInViewport()
})

test('a shared card leads to the toolbox, and from there to this app', async ({ app }) => {
  await app.open('pages/olvo/index?from_share=1&puid=union-100005', { as: '班级学生' })
  await app.button(/Voxbell 语文/).tap()
  await isOpen(app, '语文')
})

test('tools that could not be fetched come with the next try', async ({ app }) => {
  // Set before the page opens, because the tools are asked for while it loads.
  await app.server.answer('/api/product/olvo/query/v2', 500)
  await app.open('pages/olvo/index', { as: '班级学生' })
  await app.button('重新加载').tap()
  await expect(app.button(/英语同步学/)).toBeVisible()
})
