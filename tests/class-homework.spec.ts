/*
 * Follows a family through the homework of its classes: joining, reading for a score, handing in,
 * renaming a child and photographing a dictation. Most tests work on the page as a pupil would and
 * then ask the server which calls arrived, because a message on the screen alone doesn't prove
 * that something was sent once or not at all. Scores are ordered before the reading that they
 * belong to. What another child or family has done beforehand is arranged by direct calls with a
 * token from `signIn`, before the page that depends on it opens.
 */
import type { SpeechOrder } from '../backend/speech/order.ts'
import { expect, pressUntil, restingBox, tapTwice, test, untilTapsCount } from './support/app'
import { microphone, readFor } from './support/microphone'

test.use(microphone)

/** One pixel. */
const photo = { mimeType: 'image/png', buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64') }
const SUBMIT = '/api/teach/homework/submit/yw'

test('a teacher\'s own text is read below the mark and again above it, handed in once, and reported', async ({ app, page }) => {
  // One score on each side of the mark of 80, in the order in which the text is read.
  await app.order({ overall: 79 }, { overall: 81 })
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生' })
  await app.button('拒绝').tap()
  await app.button(/老师的小故事/).tap()
  await expect(app.screen.getByText('完成全部练习后可提交')).toBeVisible()
  await app.screen.getByRole('button', { name: /菜园/ }).first().tap()

  // Ends the recording only when the expected text is on the screen, so a slow machine doesn't
  // hand over an empty one. It serves both rounds; what differs is the ordered score.
  const read = async () => {
    await app.button('开始朗读').tap()
    await expect(page.getByText(readFor(2))).toBeVisible()
    await app.button('读完了').tap()
  }
  await read()
  await expect(page.getByText('练习分数要达到80分，方可提交~')).toBeVisible()
  // The score of 79 must not have reached the class, not even before the dialog was answered.
  expect(await app.server.calls(SUBMIT)).toEqual([])
  await page.getByRole('dialog').getByRole('button', { name: '重新朗读' }).tap()

  await read()
  await app.button('提交练习').tap()
  await expect(page).toHaveURL(/customHomeworkScore/)
  await expect(app.screen.getByText('81', { exact: true })).toBeVisible()
  // The count includes the first round, so it also proves that the low score was never sent later.
  expect(await app.server.calls(SUBMIT)).toHaveLength(1)
})

test('a text that was read well in time may be read once more, and handed in, days after its deadline', async ({ app, page }) => {
  const { userid } = await app.server.signIn('班级学生')
  // Four days ago in milliseconds, as `Date.now()` counts: 4 × 24 × 60 × 60 × 1000 = 345,600,000
  // before now.
  const inTime = Date.now() - 4 * 24 * 60 * 60 * 1000
  await app.order({ overall: 90 })
  // Puts the date of the earlier reading on the device, under a key made of the user, the homework
  // and the child. If one of these differed from what the page looks up, the homework would count
  // as late.
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生', stored: { homework_dates: { [`${userid}/homework/8171/7001/`]: inTime } } })
  await app.button('拒绝').tap()
  // The list goes on as one scrolls.
  await app.button(/补交也可以/).scrollIntoViewIfNeeded()
  await app.button(/过时不候/).tap()
  await app.screen.getByRole('button', { name: /风的礼物/ }).first().tap()
  await app.button('开始朗读').tap()
  await expect(page.getByText(readFor(2))).toBeVisible()
  await app.button('读完了').tap()
  await app.button('提交练习').tap()
  await expect(page).toHaveURL(/pages\/score/)
  // The server gets the stored time in whole seconds, so the milliseconds are divided by 1000 and
  // cut off. Matching against a list of one also demands that there was a single call.
  expect(await app.server.calls(SUBMIT)).toMatchObject([{ params: { homework_id: '8171', counts_from: Math.floor(inTime / 1000) } }])
})

test('what was just read for the class is on its way, and the home page announces it again only once its score is too low', async ({ app, context, page }) => {
  // Withholds the score for up to nine assessments, which leaves room for repeated attempts while
  // the pages are left one after the other.
  await app.order(...Array<SpeechOrder>(9).fill({ withhold: true }))
  await app.open('', { as: '班级学生' })
  await app.button(/读读背背.*查看/).tap()
  await app.button('拒绝').tap()
  await app.button(/读读背背.*未完成/).tap()
  await app.screen.getByRole('button', { name: /朗读《静夜思》/ }).first().tap()
  await app.button('开始朗读').tap()
  await expect(page.getByText(readFor(4))).toBeVisible()
  await app.button('读完了').tap()
  await page.goBack()
  // Without a score the item is neither done nor open: it has to say that it is being submitted.
  await expect(app.button(/朗读《静夜思》.*正在提交/)).toBeVisible()
  await page.goBack()
  // On the way back through the pages nothing may ask for the practice again as long as its score
  // is still to come.
  await expect(app.screen.getByText('完成全部练习后可提交')).toHaveCount(0)
  await page.goBack()
  await expect(app.button(/我的班级练习.*查看/)).toBeVisible()

  await app.order({ overall: 60 })
  // Going offline and back makes the browser tell the page that there is a network again, which is
  // the occasion for another attempt. This time the score of 60 comes, and the pupil is told
  // wherever they are.
  await context.setOffline(true)
  await context.setOffline(false)
  await expect(page.getByText('《静夜思》：分数未达标')).toBeVisible()
  await app.button('确定').tap()
  // The low score turns the practice into an open one again, so the home page announces it once
  // more.
  await expect(app.button(/读读背背.*查看/)).toBeVisible()
})

test('homework that was read well without a network is not read again before its score, and reaches the class though the page was left', async ({ app, context, page }) => {
  await app.order({ overall: 96 })
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生' })
  await app.button('拒绝').tap()
  await app.button(/读读背背.*未完成/).tap()
  await app.screen.getByRole('button', { name: /朗读《静夜思》/ }).first().tap()
  await expect(app.button('开始朗读')).toBeVisible()
  // Only after the start button is there, so that the page itself has loaded and just the
  // assessment lacks a network.
  await context.setOffline(true)
  await app.button('开始朗读').tap()
  await expect(page.getByText(readFor(4))).toBeVisible()
  await app.button('读完了').tap()
  await expect(page.getByText('别担心，录音还在')).toBeVisible()
  await expect(app.button('再试一次')).toBeVisible()
  // The recording is kept and may well be good enough, so the page offers to send it again but not
  // to replace it.
  await expect(app.button('重新朗读')).toHaveCount(0)
  await page.goBack()
  await context.setOffline(false)
  // Nothing on the screen shows the sending once the page was left, so the server is asked until
  // the score has arrived. A second submission would make the list [96, 96] and fail.
  await expect.poll(async () => (await app.server.calls(SUBMIT)).map(({ params }) => params.score)).toEqual([96])
})

test('a family joins a class with the code from its clipboard', async ({ app, page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write', 'microphone'])
  await app.open('pkgHomework/pages/classJoin/index', { as: '无班学生' })
  // The code stands between other words and a link, as in a message that was passed on, so the
  // page has to pick 481930 out of it.
  await page.evaluate(() => navigator.clipboard.writeText('班级口令：481930，https://a.b'))
  // A mouse doesn't wait until the new page takes taps.
  await expect(page.locator('.code')).toBeVisible()
  await expect(app.screen.locator('.tap-shield')).toBeHidden()
  // Holds the button down for 800 milliseconds, a long press, which brings up the choice to paste.
  await page.locator('.code').click({ delay: 800 })
  await app.button('粘贴').tap()
  await page.getByPlaceholder('请输入学生真实姓名').fill('小新')
  await app.button('确定').tap()
  await app.says('加入成功')
})

test('a double tap on a child\'s name fills it in, and leaves it to the family to send it', async ({ app, page }) => {
  await app.open('pkgHomework/pages/createStudent/index?code=481930', { as: '班级学生' })
  const { x, y, height } = await restingBox(app.screen.getByRole('button', { name: '学生2' }))
  await untilTapsCount(page)
  // Both taps fall near the lower left corner of the name. The first one opens the form, so the
  // second may land on whatever lies there by then, and that must not send anything.
  await tapTwice(page, x + 5, y + height - 5)
  await expect(page.getByPlaceholder('请输入学生真实姓名')).toHaveValue('小声')
  // Waits before looking at the calls, since an empty list right after the taps could merely mean
  // that a request hadn't started yet.
  await untilTapsCount(page)
  expect(await app.server.calls('/api/teach/classroom/join/apply')).toEqual([])
})

test('a practice that another family of the class has passed on says before it begins that it can\'t be handed in, whatever its kind', async ({ app, page }) => {
  const { token } = await app.server.signIn('无班学生')
  // Brings this family into the class first, so that the practices are refused because of whose
  // they are and not for want of a class.
  await app.server.call('/api/teach/classroom/query', { code: '318206' }, token)
  await app.server.call('/api/teach/classroom/join/apply', { class_id: 6001, nickname: '小美' }, token)
  await app.open('', { as: '无班学生' })
  const practices = [
    'pkgReading/pages/newRead/index?id=500101&group=textbook&homework_id=8101',
    'pkgReading/pages/recite/index?id=500104&group=textbook&homework_id=8102',
    'pkgHomework/pages/customRecite/index?homework_id=8133',
    'pkgHomework/pages/wordWinterRead/index?homework_id=8111',
    'pkgGame/pages/wordNinja/index?homework_id=8116',
    'pkgLiteracy/pages/wordXxl/index?homework_id=8112',
  ]
  for (const practice of practices) {
    // The child 7001 belongs to the other family. The addresses above all carry a query already,
    // so more can be added with an ampersand.
    await app.goTo(`${practice}&memberid=7001&entrance=homework`)
    await expect(app.screen.getByText('没有找到这份作业')).toBeVisible()
  }
  // The pages were opened directly, and yet the button has to lead somewhere: to the home page.
  await app.screen.locator('.missing').getByRole('button', { name: '返回' }).tap()
  await expect(page).toHaveURL(/pages\/index\/index/)
  // This one goes back by itself.
  await app.goTo('pkgHomework/pages/dictationPaper/index?homework_id=8117&memberid=7001')
  await app.says('没有找到这份作业')
})

test('a child gets another name in all its classes, and leaves one of them', async ({ app, page }) => {
  await app.open('pkgHomework/pages/classSetting/index', { as: '班级学生' })
  // A locator is looked up anew each time it is used, so the same helper finds the old name before
  // the change and the new one after it.
  const child = (name: string) => app.screen.locator('.name', { hasText: name })
  await expect(child('小语')).toHaveCount(2)
  await child('小语').first().tap()
  // Eleven characters, one more than allowed. The refusal has to come from the page, without a
  // request.
  await page.getByPlaceholder('请输入').fill('一二三四五六七八九十一')
  await app.button('确定').tap()
  await app.says('姓名长度不能超过10个字符')
  expect(await app.server.calls('/api/teach/student/rename')).toEqual([])
  // The form is still open after the refusal, so the name can be corrected without starting again.
  await page.getByPlaceholder('请输入').fill('小雨')
  await app.button('确定').tap()
  // Only the first entry was tapped, but the child is in two classes, and both show the new name.
  await expect(child('小雨')).toHaveCount(2)

  await app.button('退出班级').tap()
  await app.button('确定').tap()
  await expect(app.screen.locator('article', { hasText: '小雨' }).filter({ hasText: '班级名称无' })).toBeVisible()
  await page.reload()
  // After the reload the class that was left is gone, and of the two entries one remains.
  await expect(child('小雨')).toHaveCount(1)
})

test('a child with a long name sees all of the class that it has chosen', async ({ app }) => {
  const { token } = await app.server.signIn('班级学生')
  // Ten characters are the longest name allowed, so the tabs are as wide as a name can make them.
  await app.server.call('/api/teach/student/rename', { memberid: 7001, nickname: '一二三四五六七八九十' }, token)
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生' })
  await app.button('拒绝').tap()
  const second = app.screen.getByRole('tab', { name: /晨光朗读社/ })
  await second.tap()
  await expect(app.screen.getByText('每周一首诗')).toBeVisible()
  // By default a single visible pixel would do. The ratio demands practically the whole tab, with
  // a little room for rounding.
  await expect(second).toBeInViewport({ ratio: 0.99 })
})

test('the tasks of a sibling are there again after a reload, and say whose they are', async ({ app, page }) => {
  const { token } = await app.server.signIn('班级学生')
  await app.server.call('/api/teach/classroom/query', { code: '318206' }, token)
  // The second child joins with the same account and the same class, so only the name tells the
  // two apart.
  await app.server.call('/api/teach/classroom/join/apply', { class_id: 6001, nickname: '小文' }, token)
  await app.open('pkgHomework/pages/classHomework/index?class_id=6001&nickname=小语', { as: '班级学生' })
  await app.button('拒绝').tap()
  const sibling = app.screen.getByRole('tab', { name: /小文/ })
  await sibling.tap()
  // The encoded part is 小文. The page was opened for 小语, so the address must change with the tab,
  // or the reload would bring back the first child.
  await expect(page).toHaveURL(/nickname=%E5%B0%8F%E6%96%87/)
  await page.reload()
  await expect(sibling).toHaveAttribute('aria-selected', 'true')
  await app.button(/读读背背/).tap()
  await expect(app.screen.getByText('小文的练习')).toBeVisible()
})

test('a dictation on paper is handed in with no more than five photos, and the group shows it done', async ({ app, page }) => {
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生' })
  await app.button('拒绝').tap()
  await app.button(/补交也可以/).tap()
  await app.button(/听写《/).tap()
  await app.button('准备好了').tap()
  // After a while the next word comes by itself, and so does the end.
  const photograph = app.button('听写完成，拍摄上传练习')
  // Taps on until the button for the photos appears. The pattern covers the whole name, so it
  // can't hit that button, whose name also contains 完成.
  await pressUntil(() => photograph.isVisible(), app.button(/^(下一个|完成)$/))
  // Only in the evening somebody has time for the photos.
  await page.goBack()
  await app.button(/听写《/).tap()
  await app.button('已经写好了，去拍照').tap()
  await photograph.tap()

  // Each call names its files from 0.png on, so the second choice repeats names of the first. They
  // must still count as new photos.
  const choose = async (count: number) => {
    const chooser = page.waitForEvent('filechooser')
    await app.button(/拍照\/相册/).tap()
    await app.button('从相册选择').tap()
    await (await chooser).setFiles(Array.from({ length: count }, (_, i) => ({ ...photo, name: `${i}.png` })))
  }
  const photos = app.screen.getByRole('button', { name: /看第\d张照片/ })
  await choose(4)
  // From here the number goes 4, then 3 after one is deleted, then 5 with two more, which is the
  // limit.
  await expect(photos).toHaveCount(4)
  // A double tap takes only one away, and opens only one at its full size.
  await app.button('删除第1张照片').dblclick()
  await expect(photos).toHaveCount(3)
  await photos.first().dblclick()
  await expect(page.getByText('1 / 3')).toBeVisible()
  await app.backInPlace()
  await expect(page.getByText('1 / 3')).toBeHidden()
  await choose(2)
  await expect(photos).toHaveCount(5)
  // With five photos there is no way to add a sixth: the button is gone instead of refusing.
  await expect(app.button(/拍照\/相册/)).toBeHidden()
  await app.button('提交练习').tap()
  await app.button('确定').tap()
  await app.says('提交成功')
  await expect(page).toHaveURL(/classHomeworkDetail/)
  // Each photo is a section of its own in the submission, so five sections show that none was
  // dropped on the way.
  expect((await app.server.calls(SUBMIT))[0]!.params.sections).toHaveLength(5)
})
