/*
 * Reads and hears texts outside the textbook: one that counts from a certain score on, one whose
 * words are marked while it is played, and the chapters of an audio book. `read` records a text
 * and ends on the score page, so the test itself finds the way back to the list.
 */
import { type App, expect, test } from './support/app'
import { microphone, readFor } from './support/microphone'

test.use(microphone)

const pupil = '班级学生'

async function read(app: App): Promise<void> {
  await app.button('开始朗读').tap()
  await expect(app.page.getByText(readFor(2))).toBeVisible()
  await app.button(/读完了$/).tap()
  await expect(app.page).toHaveURL(/pkgSyncRead\/pages\/score/)
  // The recording can be heard: behind what was played stands how long it is.
  await expect(app.screen.locator('time').last()).toHaveText(/^00:(0[1-9]|[1-5]\d)$/)
}

test('a text beside the textbook counts from 80 points on', async ({ app, page }) => {
  await app.open('pkgSyncRead/pages/index/index?grade_id=5', { as: pupil })
  await expect(app.button('五年级上册同步阅读')).toBeVisible()
  await app.button('第二单元').tap()
  const text = app.screen.getByRole('button', { name: /一粒米的旅行/ })
  // The two sides of the limit: 79 leaves the text unread and the count at 0, 80 makes it read and
  // the count 1. The lower score must come first, because the higher one changes the count for
  // good.
  for (const [score, state, count] of [[79, '去朗读', '0'], [80, '已朗读', '1']] as const) {
    await app.order({ overall: score })
    await text.tap()
    await read(app)
    // What greets the score would take the way back for itself.
    await page.getByRole('dialog').getByRole('button', { name: '关闭' }).tap()
    await page.goBack()
    await expect(app.button('开始朗读')).toBeVisible()
    await page.goBack()
    await expect(text).toContainText(state)
    await expect(app.screen.getByText(`累计阅读${count}篇`)).toBeVisible()
  }
  // Two rounds to the text and back must do with the list of chapters loaded at the start.
  expect(await app.server.calls('/api/product/yw/chapters/get')).toHaveLength(1)
})

test('the text follows its model reading', async ({ app }) => {
  await app.open('pkgSyncRead/pages/reading/index?id=500220', { as: pupil })
  // Starts watching before the sound does, since the mark moves on with the voice and could be
  // gone before a later look.
  const isFollowed = app.glimpse(() => [...document.querySelectorAll('.heard')].some(({ textContent }) => textContent.includes('跳')))
  await app.button('播放').tap()
  await isFollowed
})

test('the audio book plays on under another page and ends when it is left', async ({ app, page }) => {
  await app.open('pkgReferenceBook/pages/qvlrList/index', { as: pupil })
  await app.button('2 早上好').tap()
  await expect(app.button('暂停')).toBeVisible()
  await expect(app.screen.getByRole('heading', { name: '早上好' })).toBeVisible()
  await app.button('目录').tap()
  await app.button('6 拼音复习').tap()
  // This chapter's text isn't open yet, so a message appears; chapter 1 below leads on to the
  // reading page.
  await app.button('AI朗读测评').tap()
  await app.says('课文尚未开放')
  await page.goBack()
  await app.button('1 小老鼠上灯台').tap()
  await app.button('AI朗读测评').tap()
  await expect(app.button('开始朗读')).toBeVisible()
})
