/*
 * Hands in free homework made of pictures, films, files and recordings, and compares it with the
 * sections that reached the server. Further tests disturb this on the way: the network goes away
 * before the upload, a reload cuts a recording off, or a second window opens the same task. Files
 * come in through the browser's own chooser, and recordings through the microphone set up for the
 * whole file.
 */
import { App, expect, test } from './support/app'
import { audioContexts, microphone } from './support/microphone'

test.use(microphone)

const file = (name: string, mimeType: string) => ({ name, mimeType, buffer: Buffer.from(`content of ${name}`) })
const picture = { name: 'moon.png', mimeType: 'image/png', buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64') }

test('a free task is looked at, answered with a picture, a film, files and a recording, and handed in once', async ({ app, page }) => {
  await app.open('pkgHomework/pages/classHomework/index', { as: '班级学生' })
  await app.button('拒绝').tap()
  await app.button(/生活里的语文/).tap()
  await app.screen.getByRole('button', { name: /介绍你周末/ }).first().tap()

  await app.button('播放静夜思范读.mp3').tap()
  await expect(app.button('暂停静夜思范读.mp3')).toBeVisible()
  // The film has to stop the sound. Once it is closed, the mp3's button offers 播放 again and no
  // longer 暂停.
  await app.button('播放咏鹅动画.mp4').tap()
  await app.button('关闭视频').tap()
  await expect(app.button('关闭视频')).toBeHidden()
  await expect(app.button('播放静夜思范读.mp3')).toBeVisible()
  await app.button('上传练习').tap()

  // Takes the way to the chooser as a function, because some entries need two taps. Listening
  // begins before it runs, or the chooser could open unnoticed.
  const choose = async (open: () => Promise<void>, ...files: ReturnType<typeof file>[]) => {
    const chooser = page.waitForEvent('filechooser')
    await open()
    await (await chooser).setFiles(files)
  }
  await choose(async () => {
    await app.button(/相册 \/ 拍照/).tap()
    await app.button('从相册选择').tap()
  }, picture)
  await expect(app.button('看第1张照片')).toBeVisible()
  // Chosen in one go, these two still belong to different sections: the mp3 goes to audio, the
  // docx to doc.
  await choose(() => app.button(/上传文件/).tap(), file('poem.mp3', 'audio/mpeg'), file('diary.docx', ''))
  await expect(app.screen.getByText('diary.docx')).toBeVisible()
  await choose(async () => {
    await app.button(/录制视频/).tap()
    await app.button('从相册选择').tap()
  }, file('clip.MOV', 'video/quicktime'))
  // The film loses its own name: clip.MOV is listed with eight digits and its ending in small
  // letters.
  await expect(app.screen.getByText(/^视频_\d{8}\.mov$/)).toBeVisible()

  await app.button(/录制语音/).tap()
  await app.button('开始录制').tap()
  await expect(page.getByRole('timer')).toHaveText(/00:(0[2-9]|[1-5]\d)/)
  await app.button('完成').tap()
  // With poem.mp3 already added, the recording's name carries a 2; in the tests below, where it is
  // the only sound, it has no number.
  await expect(app.button(/播放录音2_\d{8}\.mp3/)).toBeVisible()

  await app.button('立即上传').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await app.says('提交成功')
  await expect(page).toHaveURL(/classHomeworkDetail/)

  // A second call would end up in others, which has to stay empty.
  const [handedIn, ...others] = await app.server.calls('/api/teach/homework/submit/yw')
  const sections = handedIn!.params.sections as { type: string, files: { url: string }[] }[]
  expect(others).toEqual([])
  // The sections don't follow the order of adding, in which the film came before the recording.
  // Both sounds share one section, and moon.png arrives as a jpg.
  expect(sections.map(({ type, files }) => [type, ...files.map(({ url }) => url.split('.').at(-1))]))
    .toEqual([['image', 'jpg'], ['audio', 'mp3', 'mp3'], ['doc', 'docx'], ['video', 'mov']])
  // A school's tablet stays open for weeks, and each of them takes some megabytes.
  await expect.poll(() => audioContexts(page)).toBe(0)
})

test('a picture that is handed in without a network arrives when it is back, and the page before doesn\'t ask for it again', async ({ app, context, page }) => {
  await app.open('pkgHomework/pages/customizeDetail/index?homework_id=8141&memberid=7001', { as: '班级学生' })
  await app.button('上传练习').tap()
  await expect(app.button(/相册 \/ 拍照/)).toBeVisible()
  // The page is there, and so is all that it needs.
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  const chooser = page.waitForEvent('filechooser')
  await app.button(/相册 \/ 拍照/).tap()
  await app.button('从相册选择').tap()
  await (await chooser).setFiles(picture)
  await expect(app.screen.getByText('待上传')).toBeVisible()
  await app.button('立即上传').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(app.screen.getByText('练习还没有交上去')).toBeVisible()
  // The page is left while the picture still waits, and the one before must already treat the
  // homework as done.
  await page.goBack()
  await expect(app.button('看看我的练习')).toBeVisible()

  // From here on nothing is tapped: upload and submission have to happen by themselves once the
  // network is back.
  await context.setOffline(false)
  await expect(app.button('已提交，返回')).toBeVisible()
  const handedIn = await app.server.calls('/api/teach/homework/submit/yw')
  // An address that is valid only inside the browser, such as a blob, wouldn't begin with http and
  // would fail here.
  expect(handedIn.map(({ params }) => params.sections)).toEqual([[{ type: 'image', files: [{ name: expect.any(String), url: expect.stringMatching(/^http/) }] }]])
})

test('a film waits on its page for the network, and is handed in with what was added meanwhile', async ({ app, context, page }) => {
  await app.open('pkgHomework/pages/customizeUpload/index?homework_id=8117&memberid=7001&submit_format=0', { as: '班级学生' })
  await expect(app.button(/录制视频/)).toBeVisible()
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  // The film is added first and the picture second, yet image comes before video in what is handed
  // in.
  for (const [entry, chosen] of [[/录制视频/, file('clip.mp4', 'video/mp4')], [/相册 \/ 拍照/, picture]] as const) {
    const chooser = page.waitForEvent('filechooser')
    await app.button(entry).tap()
    await app.button('从相册选择').tap()
    await (await chooser).setFiles(chosen)
  }
  await expect(app.screen.getByText('待上传')).toHaveCount(2)
  await expect(app.button('立即上传')).toBeDisabled()
  // Still offline, so trying again has to fail with a message, and it must not cost the files that
  // wait.
  await app.button('再试一次').tap()
  await app.says('上传失败')

  await context.setOffline(false)
  // The button was disabled while files were waiting. The tap holds on until it is enabled, which
  // is when both have arrived.
  await app.button('立即上传').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await app.says('提交成功')
  const [handedIn] = await app.server.calls('/api/teach/homework/submit/yw')
  expect((handedIn!.params.sections as { type: string }[]).map(({ type }) => type)).toEqual(['image', 'video'])
})

test('a recording that a reload cuts off is there afterwards', async ({ app, page }) => {
  await app.open('pkgHomework/pages/customizeUpload/index?homework_id=8117&memberid=7001&submit_format=0', { as: '班级学生' })
  await app.button(/录制语音/).tap()
  await app.button('开始录制').tap()
  // At least six seconds have to be recorded before the reload, so that there is an earlier part
  // to keep.
  await expect(page.getByRole('timer')).toHaveText(/00:(0[6-9]|[1-5]\d)/)
  await page.reload()
  await app.says('录音已中断，已保留前面的内容')
  // Watching starts before the tap and is awaited after it, because a short recording may show its
  // pause button only for a moment.
  const isHeard = app.glimpse(() => document.querySelector('[aria-label^="暂停录音"]'))
  await app.button(/播放录音_\d{8}\.mp3/).tap()
  await isHeard
})

test('of two windows side by side the newer one has the recording, and the other gets it back when it is asked to', async ({ app, page, context }) => {
  const address = 'pkgHomework/pages/customizeUpload/index?homework_id=8117&memberid=7001&submit_format=0'
  await app.open(address, { as: '班级学生' })
  await app.button(/录制语音/).tap()
  await app.button('开始录制').tap()
  await expect(page.getByRole('timer')).toHaveText(/00:(0[6-9]|[1-5]\d)/)
  // Both pages belong to one context and so share its storage and sign-in; the second needs no
  // user of its own.
  const other = new App(await context.newPage(), app.server, context)
  await other.goTo(address)
  await expect(other.button(/播放录音_\d{8}\.mp3/)).toBeVisible()
  await expect(app.screen.getByText('这份练习已在另一个窗口打开')).toBeVisible()
  // Loading again turns the roles round: this window gets the recording back, and the other one
  // now offers to reload.
  await app.button('重新加载').tap()
  await expect(app.button(/播放录音_\d{8}\.mp3/)).toBeVisible()
  await expect(other.button('重新加载')).toBeVisible()
})
