/*
 * Follows study plans from the pupil's side: choosing a textbook, doing a task that must stay
 * done, being sent home from a plan that is over, and saving a table as a picture. The first test
 * loses messages to the server on purpose, to see that the finished task doesn't depend on the
 * first one arriving.
 */
import { expect, pressUntil, test } from './support/app'

test('a new pupil prepares for the final exam, and what was done stays done', async ({ app, page }) => {
  await app.open('', { as: '两天新生', stored: { player_speed: '2.0' } })
  // New pupils are first asked for their textbook.
  await expect(page.getByRole('dialog').getByText('选择教材')).toBeVisible()
  await page.keyboard.press('Escape')
  await app.button('期末复习').tap()

  // The plan has only the newer edition of the home page's textbook.
  await app.button(/部编版语文.*二年级上册/).tap()
  const picker = page.getByRole('dialog')
  await expect(picker.getByRole('button', { name: /年级.册/ })).toHaveCount(12)
  await expect(picker.getByText('【新】')).toHaveCount(0)
  await expect(picker.getByRole('tab')).toHaveCount(0)
  await picker.getByRole('button', { name: '二年级上册', pressed: true }).tap()

  const task = app.screen.getByRole('article').filter({ hasText: '听课文' }).getByRole('button')
  await expect(task).toHaveText('去学习')
  // One button with two names, depending on whether the sound runs; the pattern finds it in both
  // states.
  const player = app.button(/^(播放|暂停)$/)
  // The news comes later than the pupil.
  await app.server.drop('/api/product/yw/pre/study/done', 3)
  await task.tap()
  await expect(player).toBeVisible()
  if (await app.button('播放').isVisible()) await app.button('播放').tap()
  // Go back once the app has tried to report the task, or the pupil would leave before it counts
  // as done.
  await expect.poll(async () => (await app.server.calls('/api/product/yw/pre/study/done')).length).toBeGreaterThan(0)
  await app.screen.getByRole('button', { name: '返回' }).tap()
  await expect(task).toHaveText('已完成')

  await page.reload()
  // After the reload the page has nothing in memory, so the task must have been kept elsewhere.
  await expect(task).toHaveText('已完成')
  // A finished task can still be opened.
  await task.tap()
  await expect(player).toBeVisible()
})

test('a plan that is over leads home, and the holiday cards offer their table', async ({ app, page }) => {
  await app.open('pkgStudy/pages/summerVacationPlan/index', { as: '无班学生' })
  await expect(page.getByText('活动已结束，即将跳转首页')).toBeVisible()
  // The page moves on without a tap; the button afterwards just clears the notice.
  await expect.poll(() => page.url()).toContain('pages/index/index')
  await app.button('确定').tap()

  await app.goTo('pkgStudy/pages/vacationPlans/index')
  await app.button('下载暑期21天计划表').tap()
  const saved: string[] = []
  // Listens before the first press, because a download that has already begun isn't reported
  // again.
  page.on('download', file => saved.push(file.suggestedFilename()))
  // The button stands in a frame that may not react yet, so it is pressed until a file comes.
  // Several presses can bring several files, which is why the first one is looked at.
  await pressUntil(async () => saved.length > 0, page.frameLocator('iframe').getByText('下载计划表'))
  expect(saved[0]).toBe('暑期21天计划表.png')
})
