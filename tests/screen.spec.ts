/*
 * Checks that the screen stays on from the tap that starts a reading until the pupil leaves it.
 * Scripts added before the page loads replace the wake lock or take it away, and keep on the
 * window what the app asked for, where the tests read it. Both tests end with leaveWhileRecording
 * and then expect that nothing holds the screen any longer.
 */
import { type App, expect, pressUntil, test } from './support/app'
import { microphone } from './support/microphone'

test.use(microphone)

const POEM = 'pkgReading/pages/newRead/index?id=500101&group=textbook'

/** What was read for ten seconds, which a busy machine may need until here, is only left after a question. */
async function leaveWhileRecording(app: App): Promise<void> {
  await expect(app.page.getByText('录音中')).toBeVisible()
  await app.button('返回').tap()
  await pressUntil(async () => /pages\/index\/index/.test(app.page.url()), app.button('退出练习'))
}

test('the screen is held while the microphone is asked for, and after a refusal from the next tap on', async ({ app, page }) => {
  await page.addInitScript(() => {
    const locks: { released: boolean }[] = []
    let refusals = 1
    // A browser without a window holds no screen, so this one only notes what it was asked for.
    navigator.wakeLock.request = async () => {
      // Counts down with each request: the first finds 1 and is refused, the second finds 0 and
      // gets its lock.
      if (refusals-- > 0) throw new DOMException('', 'NotAllowedError')
      const lock = { released: false, release: async () => { lock.released = true } }
      locks.push(lock)
      return lock as unknown as WakeLockSentinel
    }
    const { mediaDevices } = navigator
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    const answered = new Promise<void>((allow) => { Object.assign(window, { locks, allow }) })
    // The request for the microphone stays open until the test calls allow, so the page remains in
    // its preparing state for as long as the test needs.
    mediaDevices.getUserMedia = wishes => answered.then(() => open(wishes))
  })
  const held = () => page.evaluate(() => (window as unknown as { locks: { released: boolean }[] }).locks.filter(lock => !lock.released).length)

  await app.open(POEM, { as: '班级学生' })
  await app.button('开始朗读').tap()
  await expect(page.getByText('准备中...')).toBeVisible()
  expect(await held()).toBe(0)
  // A tap on the page, not on a button, is enough for the app to ask for the lock a second time.
  await page.touchscreen.tap(100, 300)
  await expect.poll(held).toBe(1)

  await page.evaluate(() => (window as unknown as { allow(): void }).allow())
  await leaveWhileRecording(app)
  await expect.poll(held).toBe(0)
})

const devices = {
  'an old browser': () => void Reflect.deleteProperty(Navigator.prototype, 'wakeLock'),
  'an app on the home screen of an iPhone before iOS 18.4': () => {
    Object.defineProperty(navigator, 'standalone', { value: true })
    Reflect.deleteProperty(window, 'cookieStore')
  },
}
for (const [device, become] of Object.entries(devices)) {
  test(`in ${device} a silent film holds the screen`, async ({ app, page }) => {
    await page.addInitScript(become)
    await page.addInitScript(() => {
      const play = HTMLVideoElement.prototype.play
      HTMLVideoElement.prototype.play = function () {
        // Keeps the element on the window and plays it in one go, as Object.assign returns the
        // window.
        return play.call(Object.assign(window, { film: this }).film)
      }
    })
    const film = () => page.evaluate(() => {
      const { film } = window as unknown as { film?: HTMLVideoElement }
      // Gives undefined as long as no film was played. A film counts as playing only when its time
      // has moved, not when it has merely been started.
      return film && { plays: !film.paused && film.currentTime > 0, muted: film.muted, loop: film.loop }
    })
    await app.open(POEM, { as: '班级学生' })
    expect(await film()).toBeUndefined()
    await app.button('开始朗读').tap()
    await expect.poll(film).toEqual({ plays: true, muted: true, loop: false })

    // So a call ends it, or a film that reaches its end.
    await page.evaluate(() => (window as unknown as { film: HTMLVideoElement }).film.pause())
    // The app has to start the film again by itself after the pause.
    await expect.poll(film).toMatchObject({ plays: true })
    await leaveWhileRecording(app)
    await expect.poll(film).toMatchObject({ plays: false })
  })
}
