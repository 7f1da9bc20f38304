/*
 * Reads contest texts and works through the review plan of recitations in the browser. Where a
 * result matters, the test orders the score before the reading starts and later looks for it in
 * the report, on the page before or in the comparison of two players. The microphone is set up for
 * the whole file, and read() ends a reading that the test has already started.
 */
import { type App, expect, test } from './support/app'
import { microphone, readFor } from './support/microphone'

test.use(microphone)

const pupil = '班级学生'

async function read(app: App): Promise<void> {
  // The tap waits until the page shows what readFor(2) returns; a button that is already there
  // would otherwise be tapped at once.
  await expect(app.page.getByText(readFor(2))).toBeVisible()
  await app.button(/读完了$/).tap()
}

test('a contest reading becomes one entry, also where the day is another one, and its report tells which characters need practice', async ({ app, page }) => {
  const now = new Date()
  // The tablet's clock is half a day off.
  await page.clock.install({ time: now.setHours(now.getHours() + (now.getHours() < 12 ? -12 : 12)) })
  // The scores lie close around the borders between grades. The counts expected below fit 60 as
  // the one misread, 61 and 70 as the two fair ones, 71 and 85 as the two good ones, which leaves
  // 86 for a better grade.
  await app.order({ overall: 95, items: [60, 61, 70, 71, 85, 86] })
  await app.open('pkgActivity/pages/dailyReadScore/index?grade_id=2', { as: pupil })
  await expect(app.screen.getByText('未上榜')).toBeVisible()
  await app.button('参加挑战').tap()
  await app.button('开始朗读').tap()
  await read(app)
  // Two clicks in a row must still lead to a single store call, which is counted below.
  await app.button('提交报告').dblclick()
  await expect(app.screen.getByRole('heading', { name: '朗读剖析' })).toBeVisible()
  await expect(app.screen.getByText('95分')).toBeVisible()
  for (const count of ['1字错读漏读', '2字一般', '2字良好']) await expect(app.screen.getByRole('listitem').filter({ hasText: count })).toBeVisible()
  expect(await app.server.calls('/api/product/yw/poem/challenge/store')).toHaveLength(1)

  await page.goBack()
  await expect(app.button('开始朗读')).toBeVisible()
  await page.goBack()
  // Before the reading 未上榜 stood here, so the page must not come back with its old contents.
  await expect(app.screen.locator('.foot')).toContainText('95分')
  await expect(app.screen.getByText('未上榜')).toBeHidden()
})

test('whoever comes back to the text of yesterday\'s contest is led to today\'s', async ({ app }) => {
  await app.open('pkgActivity/pages/dailyReading/index?id=500103&group=extra&grade_id=2&day=2026-01-01', { as: pupil })
  await app.says('那天的挑战已经结束，来看看今天的吧')
  await expect(app.screen.getByText('今日朗读挑战')).toBeVisible()
  await expect(app.button('参加挑战')).toBeVisible()
})

test('a shared reading is answered by a friend, and both see who won', async ({ app }) => {
  // The shared record holds 95 points, as the players' line below shows, so 99 makes the friend
  // the winner.
  await app.order({ overall: 99 })
  const sharedByPupil = 'pkgLiteracy/pages/challengeLanding/index?targetRecordId=50010115'
  await app.open(sharedByPupil, { as: '无班学生' })
  await expect(app.screen.getByText('擂主')).toBeVisible()
  await app.button('开始挑战').tap()
  await app.button('开始朗读').tap()
  await read(app)
  await expect(app.screen.getByText('挑战成功')).toBeVisible()
  await expect(app.screen.locator('.players')).toContainText(/无班学生总分99.*班级学生总分95/)
  await app.button('再战一局').tap()
  await expect(app.screen.getByRole('heading', { name: '静夜思' })).toBeVisible()
})

test('a missed day of the review plan is made up for before the next text', async ({ app, page }) => {
  await app.order({ overall: 90 })
  await app.open('pkgLiteracy/pages/reviewClass/index?bookId=132948', { as: pupil })
  // 咏鹅 is refused at first because 静夜思 is still due. The same tap at the end of the test has to
  // open the recitation.
  await app.button(/背诵 咏鹅/).tap()
  await expect(page.getByText('您还有往期背诵计划没完成')).toBeVisible()
  await app.button('我知道了').tap()
  await app.button(/复习 静夜思.*开始背诵/).tap()
  await page.getByRole('button', { name: '开始背诵', exact: true }).tap()
  // Matches 110 to 117 or two digits, so a countdown that stands still at 118 or above fails.
  await expect(page.getByText(/倒计时 (11[0-7]|\d\d) 秒/)).toBeVisible()
  await app.button('背完了').tap()
  await expect(app.screen.getByText('完成背诵打卡')).toBeVisible()
  await page.goBack()
  await expect(app.screen.getByRole('button', { name: '开始背诵', exact: true })).toBeVisible()
  await page.goBack()
  await app.button(/背诵 咏鹅/).tap()
  await expect(page).toHaveURL(/recite\/index\?id=500103/)
})

test('whoever comes back from a recitation\'s report finds the review plan where it was', async ({ app, page }) => {
  await app.open('pkgLiteracy/pages/reviewClass/index?bookId=3002380', { as: pupil })
  const last = app.screen.getByRole('button', { name: /已完成/ }).nth(4)
  await last.tap()
  await expect(page).toHaveURL(/reciteScore/)
  // Listening starts before going back, or the answer could arrive unnoticed. The position is
  // checked only after the plans were fetched again, since drawing the list anew could move it.
  const again = page.waitForResponse('**/roda/plans')
  await page.goBack()
  await again
  await expect(last).toBeInViewport()
})
