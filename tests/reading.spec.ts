/*
 * Plays a pupil who reads a text aloud, from the tap that starts the recording to the report page,
 * and compares what the page shows with the calls that the test server has noted. Scores and
 * failures are mostly laid out through app.order and app.server before the reading to which they
 * belong. A reading has two halves: start taps the button, and read waits for the clock before it
 * taps the finishing one, so read needs a start before it. The notes of the server are a snapshot,
 * and are looked at once the page shows that the work is over.
 */
import { App, expect, lockPhone, pressUntil, test } from './support/app'
import { microphone, readFor, stopAtOnce } from './support/microphone'

test.use(microphone)

const STORE = '/api/product/yw/read/record/store'
const SUBMIT = '/api/teach/homework/submit/yw'
const POEM = 'pkgReading/pages/newRead/index?id=500101&group=textbook'
const LONG_TEXT = 'pkgReading/pages/newRead/index?id=500112&group=textbook'
/**
 * At level 2 these ten paragraphs of the long text make three sections, which the tests see as 2/3
 * and 3/3. The same list is expected again in the first stored record.
 */
const inThreeSections = { level_and_sections: { level: 2, read_sections: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10] } }

const pupil = '班级学生'
/** What has sounded first. */
declare const lesson: HTMLMediaElement
const stored = async (app: App) => (await app.server.calls(STORE)).map(call => call.params)

const start = (app: App) => app.button('开始朗读').tap()

/** Reads for at least so many seconds, then says that it is done. */
async function read(app: App, seconds = 2): Promise<void> {
  // Without this wait the tap could come too early, and the app would answer that the reading was
  // too fast and go on recording.
  await expect(app.page.getByText(readFor(seconds))).toBeVisible()
  await app.button(/读完了$/).tap()
}

/** How high the middle one of the bars stands that follow the voice. */
const voiceBar = async (app: App) => (await app.screen.getByRole('timer').locator('i').nth(2).boundingBox())!.height

test('a poem is read into the microphone, scored from its sound and kept', async ({ app, page }) => {
  await app.open(POEM, { as: pupil })
  await start(app)
  // Its box leads to another page.
  await expect(app.button('必背课文')).toBeDisabled()
  await expect(page.getByText(readFor(1))).toBeVisible()
  // Polled, as the bar rises and falls with the voice. More than 10 is clearly sound, for the test
  // with a silent microphone expects less than 5.
  await expect.poll(() => voiceBar(app)).toBeGreaterThan(10)
  await expect(page.getByText(readFor(3))).toBeVisible()
  // Scrolls the text, and doesn't end the recording.
  await page.keyboard.press('Space')
  // The clock has to get from three seconds to seven after the key was pressed, which it can't if
  // the key has ended the recording.
  await read(app, 7)
  await expect(page).toHaveURL(/pkgReading\/pages\/score\/index\?assessment_done=1&scoreid=\d+&level=1&from=newRead/)
  const [record] = await stored(app)
  expect(record).toMatchObject({ chapter_name: '静夜思', isend: 1, is_section: 0, is_fulltext: 1 })
  // No score was ordered here, so it comes from the sound itself, and only a lower bound can be
  // asked for.
  expect((record!.scoreinfo as { SuggestedScore: number }).SuggestedScore).toBeGreaterThan(60)
})

test('a poem of four lines is seen whole while it is read, also in wide and low windows and in larger letters', async ({ app, page }) => {
  await app.open(POEM, { as: pupil })
  await start(app)
  await expect(page.getByText(readFor(1))).toBeVisible()
  // Each character stands together with its pinyin, hence the joined texts. The title and the last
  // character are the two ends of the poem: when both are wholly in view, so is what lies between
  // them.
  const [title, first, last] = ['jìng静', 'chuáng床', 'xiāng乡'].map(text => app.screen.getByText(text, { exact: true }))
  for (const [letters, size] of [['标准', 32], ['大号', 39], ['超大', 46]] as const) {
    await app.button('字体大小').tap()
    await app.button(letters).tap()
    await app.button('关闭').tap()
    for (const [width, height] of [[1180, 820], [1280, 720], [1366, 607], [800, 600], [390, 844]] as const) {
      await page.setViewportSize({ width, height })
      await expect(title!).toBeInViewport({ ratio: 1 })
      await expect(last!).toBeInViewport({ ratio: 1 })
    }
    // Measured after the inner loop, so in its last window of 390 by 844, where the three settings
    // must give 32, 39 and 46 pixels. Smaller letters would also fit the poem into the windows,
    // and this rules them out there.
    await expect.poll(() => first!.evaluate(element => Math.round(parseFloat(getComputedStyle(element).fontSize)))).toBe(size)
  }
})

test('the line that is read aloud stays where the eyes are while a window gets lower, and its letters smaller', async ({ app, page }) => {
  await page.setViewportSize({ width: 1366, height: 900 })
  await app.open(LONG_TEXT, { as: pupil })
  await start(app)
  await expect(page.getByText(readFor(1))).toBeVisible()
  const line = app.screen.locator('.paragraph').nth(2)
  /** How far from the eyes it begins. */
  const distance = (scrolls = false) => line.evaluate((line, scrolls) => {
    // The eyes are taken to rest a third of the way down the visible area. With an area 600 high
    // that begins at 100, a line that begins at 340 is 40 too low: 340 - 100 - 200.
    const area = line.closest('.stage')!
    const distance = line.getBoundingClientRect().top - area.getBoundingClientRect().top - area.clientHeight / 3
    // Scrolling by the distance brings the line to the eyes, but the value returned is the one
    // from before. A poll therefore needs a second round to see it near 0.
    if (scrolls) area.scrollTop += distance
    return Math.abs(distance)
  }, scrolls)
  // Once more where the eyes didn't rest on it long enough.
  await expect(async () => {
    // Set anew at each attempt, because a failed one leaves the window at its lower height.
    await page.setViewportSize({ width: 1366, height: 900 })
    await expect.poll(() => distance(true), { timeout: 2000 }).toBeLessThan(5)
    await page.setViewportSize({ width: 1366, height: 750 })
    // Only measures and doesn't scroll, so it is the app that must have kept the line in its place
    // when the window lost 150 pixels.
    await expect.poll(() => distance(), { timeout: 2000 }).toBeLessThan(5)
  }).toPass()
})

test('a lesson that still sounds falls silent for who reads aloud', async ({ app, page }) => {
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    // Has to be a function with its own this, which is the element being played. Only the first
    // one is kept as lesson; later sounds play as usual and don't replace it.
    HTMLMediaElement.prototype.play = function () {
      if (!('lesson' in window)) Object.assign(window, { lesson: this })
      return play.call(this)
    }
  })
  await app.open('pkgReading/pages/newDetail/index?id=700202&book_id=132948&group=textbook', { as: pupil, stored: { player_loop: 1 } })
  await app.screen.getByRole('button', { name: /^朗读/ }).tap()
  await expect(app.button('开始朗读')).toBeVisible()
  // The button of a headset reaches it from any page.
  await page.evaluate(() => lesson.play())
  await start(app)
  await expect(page.getByText(readFor(1))).toBeVisible()
  // The call of play was awaited before the start, so the lesson was sounding until then, and what
  // has paused it is the beginning of the recording.
  expect(await page.evaluate(() => lesson.paused)).toBe(true)
})

test('the very first recording waits for its tools on a slow line, and names the network when they don\'t come', async ({ app, page, context }) => {
  // Must come before the page is opened, so that the page's timers already run on this clock and
  // can be moved forward below.
  await page.clock.install()
  const encoder = /mp3-.*\.wasm$/
  await context.route(encoder, route => route.abort())
  await app.open(POEM, { as: pupil })
  await start(app)
  await app.says('网络不可用，请检查网络后重试')
  const reason = app.screen.getByText('网络不可用，请检查网络后重试')
  await expect(reason).toBeVisible()

  // The wait begins before the tap and is awaited after it, or a quick request could slip by
  // unseen.
  const asked = page.waitForRequest(encoder)
  await context.unroute(encoder)
  const arrive = await app.holdBack(encoder)
  await start(app)
  await asked
  // The old message has to go as soon as the second attempt begins, while the encoder is still
  // held back.
  await expect(reason).toHaveCount(0)
  // Lets twelve seconds pass for the page without waiting for them. An attempt that gave up in
  // this time would never show the seconds for which read waits.
  await page.clock.runFor(12_000)
  arrive()
  await read(app)
  await expect(page).toHaveURL(/score\/index/)
})

test('three sections become one record, also when the connection breaks once', async ({ app, page }) => {
  // Four outcomes for three sections: 88 is for the first, the broken connection and then 72 for
  // the second, and 95 for the third.
  await app.order({ overall: 88 }, { drop: 'result' }, { overall: 72 }, { overall: 95 })
  await app.open(LONG_TEXT, { as: pupil, stored: inThreeSections })
  await start(app)
  await read(app)
  const fourStars = page.getByLabel('4 颗星')
  await expect(fourStars).toBeVisible()

  for (const place of ['2/3', '3/3']) {
    await app.button('朗读下一段').tap()
    await expect(page.getByText(place)).toBeVisible()
    await read(app)
    await expect(page.getByLabel(/颗星/)).toBeVisible()
  }
  await app.button('生成朗读报告').tap()
  await expect(page).toHaveURL(/score\/index\?assessment_done=1/)

  const sections = await stored(app)
  // Taken from the second call, since the first one is sent with an empty record_id and the later
  // ones carry the number of the record that it began.
  const { record_id } = sections[1]!
  expect(record_id).toBeGreaterThan(0)
  // The list must also have the same length, so the broken connection may not lead to a fourth
  // call. Only the last section sets isend to 1, which closes the record.
  expect(sections).toMatchObject([
    { sentence_index: 0, record_id: '', isend: '', level: 2, read_sections: inThreeSections.level_and_sections.read_sections },
    { sentence_index: 1, record_id, isend: '' },
    { sentence_index: 2, record_id, isend: 1 },
  ])
})

test('a half-read text goes on in the tab in which it was opened last, and back in the other one at a tap, with what was just being read', async ({ app, page, context }) => {
  await app.order({ overall: 88 }, { overall: 95 }, { overall: 72 })
  await app.open(LONG_TEXT, { as: pupil, stored: inThreeSections })
  await start(app)
  await read(app)
  await expect(page.getByLabel('4 颗星')).toBeVisible()

  // Shares the browser context, and with it what the app keeps in the browser, so this tab can go
  // on with the second section though the first was read elsewhere.
  const second = new App(await context.newPage(), app.server, context)
  await second.page.goto(page.url())
  await second.button('朗读下一段').tap()
  await read(second)
  await expect(second.page.getByLabel('5 颗星')).toBeVisible()

  await app.button('开始朗读').tap()
  await expect(page.getByText('2/3')).toBeVisible()
  // The five stars were earned in the other tab, so this one has caught up with the progress made
  // there.
  await expect(page.getByLabel('5 颗星')).toBeVisible()

  await app.button('朗读下一段').tap()
  await expect(page.getByText(readFor(2))).toBeVisible()
  // Takes the text over while the first tab is recording its third section. What was read until
  // then is still scored, and turns up in this tab as 3/3.
  await second.button('开始朗读').tap()
  await app.says('录音中断了，课文已在另一个窗口打开')
  await expect(second.page.getByText('3/3')).toBeVisible()
  await expect(second.page.getByText('分数只算刚才朗读到的部分')).toBeVisible()
  // Each section is stored once, also the one that was broken off in one tab and shown in the
  // other.
  expect((await stored(app)).map(({ sentence_index }) => sentence_index)).toEqual([0, 1, 2])
})

test('neither a bad line at the end of a reading nor one at its storing costs the reading', async ({ app, page }) => {
  await app.order({ drop: 'open' }, { drop: 'sound' }, { overall: 88 })
  await app.server.lose(STORE)
  await app.server.answer(STORE, 500, '', 3)
  await app.open(POEM, { as: pupil })
  await start(app)
  await read(app)
  await expect(page.getByText('还没有得到分数')).toBeVisible()
  await expect(page.getByText('成绩还没有存好')).toBeVisible()
  // The app tries again by itself, too, and may be quicker than the finger.
  await pressUntil(async () => /score\/index\?assessment_done=1/.test(page.url()), app.button('再存一次'))

  const { token, userid } = await app.server.signIn(pupil)
  // The Swedish locale writes a date as year, month and day with hyphens, and in local time,
  // whereas toISOString would give the day in UTC.
  const { data } = await app.server.call('/api/product/yw/user/action/record/query', { userid, date: new Date().toLocaleDateString('sv') }, token)
  // The records come grouped, so they are flattened before they are counted. However often storing
  // was tried, one reading may leave only one record.
  expect(data.list.flatMap(({ records }: { records: object[] }) => records)).toHaveLength(1)
})

test('a reading may begin and end in a dead spot, and is scored once the network is back', async ({ app, context, page }) => {
  await app.order({ overall: 88 })
  // What records is fetched when the page has nothing else to do.
  const recorder = Promise.all([/worklet/, /encoder/, /mp3.*wasm/].map(name => page.waitForEvent('requestfinished', request => name.test(request.url()))))
  await app.open(POEM, { as: pupil })
  await expect(app.button('开始朗读')).toBeVisible()
  // Nothing can be fetched once the network is gone. The three waits were set up before the page
  // was opened, so none of the requests could be missed.
  await recorder
  await context.setOffline(true)
  await start(app)
  await read(app)
  await expect(page.getByText('还没有得到分数')).toBeVisible()
  await context.setOffline(false)
  // Nobody taps anything after the network is back: scoring, storing and the way to the report
  // follow by themselves.
  await expect(page).toHaveURL(/score\/index\?assessment_done=1/)
})

test('a score that couldn\'t be stored before the app was closed follows at its next start', async ({ app, page }) => {
  await app.order({ overall: 80 })
  await app.server.answer(STORE, 500, '', 3)
  await app.open(POEM, { as: pupil })
  await start(app)
  await read(app)
  await expect(page.getByText('成绩还没有存好')).toBeVisible()
  await app.goTo()
  // Polled, because the storing happens unseen after the start. The failed calls stay in the list
  // with their code 500, so only the last one counts.
  await expect.poll(async () => (await app.server.calls(STORE)).at(-1)?.code).toBe(200)
})

function takeMicrophone(): void {
  // Runs inside the page, where heard is the stream that the test has put aside. A dispatched
  // event doesn't change the track's own muted flag, so the event alone has to be enough for the
  // app.
  (window as unknown as { heard: MediaStream }).heard.getTracks()[0]!.dispatchEvent(new Event('mute'))
}

function pullHeadset(): void {
  const [track] = (window as unknown as { heard: MediaStream }).heard.getTracks()
  // Stopping a track by script fires no ended event, so the event is dispatched by hand after it.
  track!.stop()
  track!.dispatchEvent(new Event('ended'))
}

for (const [event, happen] of [['the phone locks', lockPhone], ['a call takes the microphone', takeMicrophone], ['the headset is pulled out', pullHeadset]] as const) {
  test(`what was read before ${event} is scored and kept`, async ({ app, page }) => {
    await app.order({ overall: 80 })
    await app.open(POEM, { as: pupil })
    await page.evaluate(() => {
      const devices = navigator.mediaDevices
      // Bound to its object, as the browser refuses a getUserMedia that is called without it.
      const open = devices.getUserMedia.bind(devices)
      // Object.assign gives back the window, so the app receives the very stream that is kept as
      // heard, and the events dispatched on it reach the app's listeners.
      devices.getUserMedia = async wishes => Object.assign(window, { heard: await open(wishes) }).heard
    })
    await start(app)
    await expect(page.getByText(readFor(3))).toBeVisible()
    await page.evaluate(happen)
    await expect(page.getByText('录音中断了')).toBeVisible()
    expect(await stored(app)).toHaveLength(1)
    await expect(app.button('重新朗读')).toBeVisible()
    await app.button('生成朗读报告').tap()
    await expect(page).toHaveURL(/score\/index\?assessment_done=1/)
    expect(await app.server.calls('/api/product/yw/word/mistake/store')).toEqual([])
  })
}

test('whoever stops at once reads on, and the screen stays on meanwhile', async ({ app, page }) => {
  await app.open(POEM, { as: pupil })
  // A browser without a window holds no screen, so this one only notes what it was asked for.
  await page.evaluate(() => {
    navigator.wakeLock.request = async () => {
      const lock = { released: false, release: async () => { lock.released = true } }
      return Object.assign(window, { lock }).lock as unknown as WakeLockSentinel
    }
  })
  // Compared with false and not just negated: before the first request there is no lock, the value
  // is undefined, and the screen counts as not held.
  const isScreenHeld = () => page.evaluate(() => (window as unknown as { lock?: WakeLockSentinel }).lock?.released === false)
  expect(await isScreenHeld()).toBe(false)
  await start(app)
  await stopAtOnce(page, '读完了')
  await app.says('好像读得太快了呢，读完再点哦~')
  expect(await isScreenHeld()).toBe(true)
  await expect(page.getByText(readFor(3))).toBeVisible()
})

test('another text is not taken for this one', async ({ app }) => {
  // The microphone that earns the poem more than 60 points is used here for a different text, so
  // what is heard doesn't fit what is shown.
  await app.open('pkgReading/pages/newRead/index?id=500114&group=textbook', { as: pupil })
  await start(app)
  await read(app, 6)
  await app.says('没听清是不是这一篇，再读一遍吧')
  await expect(app.button('开始朗读')).toBeVisible()
  expect(await stored(app)).toEqual([])
})

test('why a text that was left has no score is said only when the next one has been read', async ({ app, page }) => {
  let answer = () => {}
  // The executor runs at once, so from here on answer is the function that resolves the promise,
  // no longer the empty one.
  const isDue = new Promise<void>((resolve) => { answer = resolve })
  await page.routeWebSocket(/./, (socket) => {
    // Holds back only what the server says. What the page sends still goes through, so the sound
    // arrives and just the verdict is late.
    socket.connectToServer().onMessage(async (message) => {
      await isDue
      socket.send(message)
    })
  })
  await app.open('pkgReading/pages/newRead/index?id=500114&group=textbook', { as: pupil })
  await start(app)
  await read(app, 6)
  // A new hash doesn't load the document again, so the reading that waits for its verdict stays
  // alive behind the next text.
  await page.evaluate((poem) => { location.hash = poem }, `#/${POEM}`)
  await expect(app.screen.getByText('静')).toBeVisible()
  await start(app)
  await expect(page.getByText(readFor(1))).toBeVisible()
  // The verdict on the first text arrives in the middle of the second recording, which must
  // nevertheless reach its five seconds before the dialog appears.
  answer()
  await read(app, 5)
  await expect(page.getByRole('dialog', { name: /没有得到分数/ })).toBeVisible()
})

test('silence is seen at once, and not kept', async ({ app, page }) => {
  await page.addInitScript(() => {
    // A destination to which nothing is connected gives a stream with a live track and no sound.
    navigator.mediaDevices.getUserMedia = async () => new AudioContext().createMediaStreamDestination().stream
  })
  await app.open(POEM, { as: pupil })
  await start(app)
  await expect(page.getByText(readFor(1))).toBeVisible()
  expect(await voiceBar(app)).toBeLessThan(5)
  await read(app)
  await app.says('声音过小，请大声朗读 (23104)')
  await expect(app.button('开始朗读')).toBeVisible()
  expect(await stored(app)).toEqual([])
})

test('without the microphone nothing begins, and the pupil learns how to allow it', async ({ app, page }) => {
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await app.open(POEM, { as: pupil })
  await app.button('开始朗读').tap()
  await expect(page.getByText('请到系统设置中允许Voxbell使用麦克风')).toBeVisible()
  await app.button('取消').tap()
  await app.says('拒绝授权，您将无法使用录音功能哟')
  await expect(app.button('开始朗读')).toBeVisible()
})

test('homework below the pass mark stays here, above it the class gets it once', async ({ app, page }) => {
  await app.order({ overall: 75 }, { overall: 85 })
  await app.open(`${POEM}&homework_id=8101&memberid=7001&submit_score=80`, { as: pupil })
  await start(app)
  await read(app)
  await expect(page.getByText('练习分数要达到80分，方可提交~')).toBeVisible()
  // Looked for within the dialog, and it only leads back to the text: the second reading needs its
  // own start.
  await page.getByRole('dialog').getByRole('button', { name: '重新朗读' }).tap()

  await start(app)
  await read(app)
  await app.button('提交练习').dblclick()
  await expect(page).toHaveURL(/score\/index\?.*homework_id=8101/)
  // One call in all: the 75 points were never handed in, and the second tap of the double one had
  // no effect.
  expect(await app.server.calls(SUBMIT)).toMatchObject([{ code: 200, params: { homework_id: '8101', score: 85, memberid: '7001', sections: [] } }])
})

test('homework whose reading can\'t be stored yet reaches the class after the child has left, and even closed the app', async ({ app, page }) => {
  await app.order({ overall: 85 })
  await app.open(`${POEM}&homework_id=8101&memberid=7001&submit_score=80`, { as: pupil })
  await start(app)
  // Stopped in the browser, so the reading doesn't get to the server at all until the route is
  // taken away.
  await page.route(`**${STORE}`, route => route.abort())
  await read(app)
  await expect(page.getByText('成绩还没有存好')).toBeVisible()
  await page.goto('about:blank')
  // The class must not hear of a reading that isn't stored yet.
  expect(await app.server.calls(SUBMIT)).toEqual([])

  await page.unroute(`**${STORE}`)
  // Opens the app without the address of the homework, so what is still owed has to come from what
  // the app kept.
  await app.open()
  await expect.poll(() => app.server.calls(SUBMIT)).toMatchObject([{ code: 200, params: { homework_id: '8101', score: 85, memberid: '7001', sections: [] } }])
})
