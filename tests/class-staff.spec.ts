/*
 * Two independent browser tests of the homework and family pages. The first follows a teacher into
 * a trial reading and then checks the text that lands on the clipboard. The second changes a
 * family through the page and reads the result back from the server as another user.
 */
import { expect, test } from './support/app'

const page = (name: string) => `pkgHomework/pages/${name}/index`

test('a teacher tries a task that was published, and takes the homework to the class\'s chat', async ({ app, context }) => {
  // The clipboard is read back at the end of the test, which the browser may refuse without these
  // permissions.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.open(page('classHomeworkTeacher'), { as: '班级老师' })
  await app.button('关闭').tap()
  await app.button(/朗读《静夜思》/).tap()
  await expect(app.page).toHaveURL(/newRead\/index\?homework_id=\d+&ty_memberid=\d+&from_teacher=1&id=500101/)
  await expect(app.button('开始朗读')).toBeVisible()

  await app.open(`${page('homeworkCreateSuccess')}?class_ids=6001,6002`)
  const room = app.screen.locator('article', { hasText: '二年级（3）班' })
  await room.getByRole('button', { name: '复制群链接' }).tap()
  await app.says('复制成功')
  expect(await app.page.evaluate(() => navigator.clipboard.readText())).toMatch(/^班级口令：318206,http\S+ 请同学们完成.+班级练习/)
})

test('a family lets a relative look after the child, too', async ({ app }) => {
  const relative = await app.server.signIn('无班学生')
  // Asks the server anew on each call, with the relative's token and not that of the pupil on the
  // page, so the two calls show the list before and after the tap.
  const children = async () => (await app.server.call('/api/teach/students/get', {}, relative.token)).data.list.map(({ nickname }: { nickname: string }) => nickname)
  expect(await children()).not.toContain('小语')
  await app.open(`${page('joinFamily')}?apply_id=9601`, { as: '班级学生' })
  await app.button('是孩子家长，允许加入').tap()
  await app.says('操作成功')
  await expect(app.button('不是孩子家长，禁止加入')).toBeDisabled()
  expect(await children()).toContain('小语')
})
