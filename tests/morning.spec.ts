/*
 * Reads texts aloud from two lists, the morning reading and the tongue twisters, and checks what a
 * score changes there. Both tests go through `read`, which orders the score, records, looks at the
 * report and returns to the list it started from. The tests then compare the same row before and
 * after.
 */
import type { SpeechOrder } from '../backend/speech/order.ts'
import { type App, expect, test } from './support/app'
import { microphone, readFor } from './support/microphone'

test.use(microphone)

const pupil = '班级学生'

/** Reads the text that is open, as well as ordered, looks at its report and comes back to where the text was opened. */
async function read(app: App, order: SpeechOrder): Promise<void> {
  // The score has to be ordered before the recording is handed in, since the report is expected to
  // show just this number.
  await app.order(order)
  await app.button('开始朗读').tap()
  await expect(app.page.getByText(readFor(4))).toBeVisible()
  await app.button('读完了').tap()
  await expect(app.screen.getByText(`${order.overall}分`).first()).toBeVisible()
  // The dialog is closed first, so that the step back leaves the report and is not spent on the
  // dialog.
  await app.page.getByRole('dialog').getByRole('button', { name: '关闭' }).tap()
  await app.page.goBack()
  await expect(app.button('开始朗读')).toBeVisible()
  // The second step back: the first led from the report to the text, this one leads from the text
  // to the list.
  await app.page.goBack()
}

test('a reading ticks a text of the morning off once it is good enough', async ({ app, page }) => {
  await app.open('pkgLiteracy/pages/mornRead/index?classIndex=1', { as: pupil })
  const poem = app.screen.getByRole('article').filter({ hasText: '静夜思' })
  const readings = app.screen.locator('header li').filter({ hasText: '累计晨读' })
  await expect(poem.locator('.done')).toHaveCount(1)
  await expect(readings).toHaveText(/^6篇/)

  // Both readings get 85. With the mark at 90 that is too little, so the poem keeps its 1 tick and
  // the count stays at 6; with the mark at 80 it is enough, which gives 2 ticks and 7.
  for (const [mark, ticks, count] of [['90', 1, /^6篇/], ['80', 2, /^7篇/]] as const) {
    await app.button(/朗读评分达到/).tap()
    await app.button(`${mark}分`).tap()
    await poem.getByRole('button', { name: '静夜思' }).tap()
    await read(app, { overall: 85 })
    await expect(poem.locator('.done')).toHaveCount(ticks)
    await expect(readings).toHaveText(count)
  }
  // A fresh load shows that the tick was kept and didn't just stand on the open page.
  await page.reload()
  await expect(poem.getByText('打卡成功')).toBeVisible()
  await expect(readings).toHaveText(/^7篇/)
})

test('a tongue twister that was read for the first time stands in the list and on its board', async ({ app }) => {
  await app.open('pkgLiteracy/pages/rapRank/index', { as: pupil })
  await expect(app.screen.getByRole('tab', { name: '新年专区' })).toHaveAttribute('aria-selected', 'true')
  const row = app.screen.getByRole('article').filter({ hasText: '包饺子' })
  await expect(row).toContainText('共5人参与挑战')
  await row.getByRole('button', { name: '去挑战' }).tap()
  await read(app, { overall: 88 })
  // The pupil wasn't among the 5 before, so this first reading makes 6. The list must show it on
  // return, without a reload.
  await expect(row).toContainText('共6人参与挑战')
  await expect(row).toContainText('我的最高得分88分')
  await row.getByRole('button', { name: /参与挑战/ }).tap()
  await app.screen.getByRole('tab', { name: '青铜榜' }).tap()
  await expect(app.screen.getByText(pupil).first()).toBeVisible()
})
