/*
 * Looks for poems by theme, by search and by poet, and checks how a recitation changes the
 * progress of a textbook. The recitation isn't spoken: it is stored on the server while the poem
 * is open, and the list has to notice on return.
 */
import { expect, test } from './support/app'

test('a poem is found among those of its theme, heard, and found again by its poet', async ({ app, page }) => {
  await app.open('pkgStudy/pages/poetry/index', { as: '无班学生' })
  await expect(app.button(/古诗三百首/)).toContainText('0/300')
  await app.button(/^山水/).tap()

  // It stands on the last page, which nobody has scrolled to.
  await app.screen.getByPlaceholder('搜索诗名或作者...').fill('潼关')
  await app.screen.getByRole('button', { name: /^潼关/ }).tap()
  await expect(page).toHaveURL(/newDetail/)
  await expect(app.screen.getByRole('heading', { name: '潼关' }).first()).toBeVisible()

  // Opened without naming an account, so the search by poet goes on with the pupil of the first
  // half.
  await app.open('pkgStudy/pages/poetryAuthorList/index')
  await app.screen.getByRole('tab', { name: '清' }).tap()
  await app.button('谭嗣同').tap()
  await expect(app.button(/^潼关/)).toBeVisible()
})

test('a recited poem lights its star and moves the textbook\'s progress on the way back', async ({ app, page }) => {
  await app.open('pkgStudy/pages/poetryTextbookRecit/index?book_id=132948', { as: '无班学生' })
  await expect(app.screen.getByText('0/9')).toBeVisible()
  await app.button(/^登鹳雀楼/).tap()
  await expect(page).toHaveURL(/newDetail/)

  // The call needs a token of the same account that the page uses, or another pupil's progress
  // would move.
  const { token } = await app.server.signIn('无班学生')
  const record = { chapter_id: 500115, chapter_name: '登鹳雀楼', sentence_index: 0, isend: 1, scoreinfo: { SuggestedScore: 80 } }
  await app.server.call('/api/product/yw/recite/record/store', record, token)
  await page.goBack()
  // The list was last seen with 0/9, so it has to ask again when the pupil comes back.
  await expect(app.screen.getByText('1/9')).toBeVisible()
  await expect(app.button(/^登鹳雀楼/).getByLabel('背已点亮')).toBeVisible()
})
