/*
 * Checks the mistake book, whose list loads further as one scrolls: ticking everything, removing
 * entries, and starting a dictation with one that is left. The numbers hang together: the account
 * begins with 120 mistakes, and three removals leave 117.
 */
import { expect, test } from './support/app'

const BOOK = 'pkgLiteracy/pages/mistakeBook/index'

test('removed mistakes hide none of the others, and the rest is practised', async ({ app, page }) => {
  await app.open(BOOK, { as: '班级学生' })
  const entries = app.screen.getByRole('listitem')
  const end = app.screen.getByText('已加载完毕~')
  /** Scrolls on until there is no more. */
  const toTheEnd = () => expect(async () => {
    // New entries make another one the last, so it is looked up afresh in each round until the end
    // mark shows.
    await entries.last().scrollIntoViewIfNeeded({ timeout: 5000 })
    await expect(end).toBeVisible({ timeout: 100 })
  }).toPass()

  const all = app.screen.getByRole('checkbox', { name: '全选' })
  await expect(entries.first()).toBeVisible()
  // Ticked before the rest has loaded, so entries that arrive later must come ticked as well.
  await all.tap()
  await toTheEnd()
  await expect(all).toBeChecked()
  await expect(app.screen.getByRole('listitem').getByRole('checkbox', { checked: true })).toHaveCount(120)

  await page.reload()
  for (let left = 3; left > 0; left--) {
    await app.screen.getByRole('button', { name: /^移除/ }).first().tap()
    await app.button('确定').tap()
    await expect(page.getByText('正在移除错字', { exact: true })).toBeHidden()
  }
  await toTheEnd()
  // 120 less 3. If loading further didn't allow for the removed entries, it would skip some and
  // end lower.
  await expect(entries).toHaveCount(117)

  await entries.first().getByRole('checkbox').tap()
  await app.screen.getByRole('button', { name: '生字听写' }).tap()
  await expect(page).toHaveURL(/dictationOnline\/index\?word_group_id=\d+/)
  await expect(app.button('准备好了，开始听写')).toBeVisible()
})
