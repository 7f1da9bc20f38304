/*
 * Plays a game in which characters are matched with their pinyin, up to the certificate and the
 * explanation of mistakes, and also leaves it halfway or lets storing fail. begin() puts together
 * a small game through the server, opens it on top of the list of lessons and returns once the
 * clock runs. After that pair() makes one match at a time, right or wrong.
 */
import type { Page } from '@playwright/test'
import { type App, expect, test } from './support/app'

const LESSON = 600111
const STORE = '/api/product/yw/game/xxl/create'
const pupil = '班级学生'

const card = (page: Page, face: string) => page.locator('.piece.display').getByText(face, { exact: true })

async function pair(page: Page, character: string, pinyin: string): Promise<void> {
  await card(page, character).tap()
  // With 风 and 封 in one game two cards read fēng, and a locator that fits both would be refused.
  // last() settles on one of them.
  await card(page, pinyin).last().tap()
  // The next pair may only be tapped when no card blinks or is marked as wrong any more.
  await expect(page.locator('.blink, .error')).toHaveCount(0)
}

/** Waits until the countdown of a new game is over: then its clock runs. */
const countdown = ({ screen }: App) => expect(screen.getByText(/计时:\s*\d\d:(0[1-9]|[1-5]\d)/)).toBeVisible()

/** Opens a game with a few characters of one lesson above the lessons' road, and waits until it can be played. */
async function begin(app: App, characters: string): Promise<void> {
  const { token } = await app.server.signIn(pupil)
  const yw = (path: string, params: object) => app.server.call(`/api/product/yw/${path}`, params, token)
  const { data } = await yw('words/get', { catalog_id: LESSON, word_ids: [] })
  // Keeps the words whose text occurs in the given string: 风封天 picks the ids of 风, 封 and 天.
  const ids = data.words.filter(({ value }: { value: string }) => characters.includes(value)).map(({ id }: { id: number }) => id)
  const group = (await yw('word/group/store', { ids })).data.id
  await app.open('pkgLiteracy/pages/wordXxlChapterList/index?book_id=132948', { as: pupil })
  await expect(app.button('静夜思')).toBeVisible()
  // Only the hash changes, so the app isn't loaded anew and the list stays in the history. The
  // tests rely on that when they go back out of the game.
  await app.page.evaluate(query => window.location.assign(`#/pkgLiteracy/pages/wordXxl/index?${query}`), `word_group_id=${group}`)
  await countdown(app)
}

test('a game with two characters that sound alike, and the explanation of a wrong pair', async ({ app, page }) => {
  await begin(app, '风封天')
  await pair(page, '天', 'fēng')
  await pair(page, '天', 'fēng')
  // The card taken here may be the one dealt for 封. It must count as right all the same, since
  // only 天 may show wrong choices afterwards.
  await pair(page, '风', 'fēng')
  await pair(page, '封', 'fēng')
  await pair(page, '天', 'tiān')

  await app.screen.getByRole('dialog', { name: '奖状' }).getByRole('button', { name: '关闭' }).tap()
  await expect(app.screen.getByRole('row', { name: /天/ })).toContainText('选错2次')
  await expect(app.screen.getByText(/选错/)).toHaveCount(1)
  expect(await app.server.calls('/api/product/yw/word/mistake/store')).toHaveLength(1)

  // The order of the rows isn't known beforehand, so the number is worked out from the table: 天 in
  // the third row has index 2 and must be announced as 第3字.
  const row = await app.screen.locator('tbody tr').evaluateAll(rows => rows.findIndex(row => row.textContent!.includes('天')) + 1)
  await app.button('错字解析').tap()
  await expect(app.screen.getByText(`第${row}字`)).toBeVisible()
  await app.button('读一读').tap()
  await expect(app.screen.getByText('发音评测')).toBeVisible()
  // Each step back closes just the uppermost layer, first the pronunciation, then the explanation;
  // only the third leaves the game.
  await app.backInPlace()
  await expect(app.screen.getByText('发音评测')).toBeHidden()
  await app.backInPlace()
  await expect(app.screen.getByText('错字详情')).toBeHidden()
  await page.goBack()
  await expect(app.button('静夜思')).toBeVisible()
})

test('who leaves a game is asked first, and one that couldn\'t be stored can be sent again', async ({ app, page }) => {
  await begin(app, '天')
  await app.backInPlace()
  await expect(page.getByText('学习贵在坚持，别轻易放弃，继续练习吧！')).toBeVisible()
  const clock = await app.screen.getByText(/计时/).textContent()
  // Longer than one second, so a clock that ran on behind the question would show another time.
  await page.waitForTimeout(1500)
  await expect(app.screen.getByText(/计时/)).toHaveText(clock!)
  await page.goBack()
  await expect(page.getByText(/学习贵在坚持/)).toBeHidden()

  await app.server.answer(STORE, 500, '服务器繁忙', 2)
  await pair(page, '天', 'tiān')
  await app.button('重试提交').tap()
  await expect(app.button('再玩一次')).toBeVisible()
  // Failed attempts are in the list of calls too, so only those with code 200 are counted: the
  // game must be stored exactly once.
  expect((await app.server.calls(STORE)).filter(({ code }) => code === 200)).toHaveLength(1)

  await app.screen.getByRole('dialog', { name: '奖状' }).getByRole('button', { name: '关闭' }).tap()
  await app.button('再玩一次').tap()
  await countdown(app)
  await app.button('返回').tap()
  await app.button('退出练习').tap()
  await expect(app.button('静夜思')).toBeVisible()
})
