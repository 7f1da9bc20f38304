/*
 * Leads from a lesson to its worksheets and saves the same PDF twice, checking its name and first
 * bytes as well as the calls made to the server.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from './support/app'

test('parents find worksheets by lesson, look at their pages and save the files', async ({ app, page }) => {
  await app.open('pkgDoc/pages/chapters/index?book_id=132948&type=1', { as: '班级学生' })
  await app.screen.getByRole('button', { name: '静夜思' }).tap()
  await app.screen.getByRole('tab', { name: '打包下载' }).tap()
  await app.screen.getByRole('button', { name: '《静夜思》全套练习' }).tap()
  await app.screen.getByRole('tab', { name: '课文填空' }).tap()
  await expect(app.screen.getByRole('img', { name: '第1页' })).toBeVisible()
  await app.screen.getByRole('button', { name: '免费下载打印' }).tap()

  const sheet = app.screen.getByRole('listitem').filter({ hasText: '生字描红.pdf' }).getByRole('button')
  // Waiting starts together with the tap, since a download that begins before anyone listens would
  // be missed.
  const save = async () => (await Promise.all([page.waitForEvent('download'), sheet.tap()]))[0]
  const file = await save()
  expect(file.suggestedFilename()).toBe('《静夜思》生字描红.pdf')
  expect((await readFile(await file.path())).toString('latin1', 0, 5)).toBe('%PDF-')
  await expect(sheet).toBeEnabled()
  await save()
  // The file was saved twice but asked for once, so the second save has to manage without another
  // call.
  expect(await app.server.calls('/api/rdx/document/download')).toHaveLength(1)
})
