/*
 * Drives the model behind the homework upload page through picking photos, sending them, handing
 * in and coming back, with mocks in place of the picker, the storage upload, `submit` and
 * `rejoin`. A test gets its model from `open`, which loads one fixed homework and puts it into
 * view. The model reads `user` and `standing` through functions, so a test can change either
 * midway. Time is faked: retries and delays move on only when `pass` advances the clock, and
 * `pass(0)` lets work that is already due run through. Drafts outlast a disposed model within a
 * test, which is how several tests play leaving the page and returning.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { ApiError } from '@/core/api/errors'
import { useAppStore } from '@/core/appStore'
import { goBack } from '@/core/router/router'
import { storageUploader } from '@/core/upload'
import { database } from '@/platform/database'
import { dialogs } from '@/platform/dialogs'
import { keepFile } from '@/platform/files'
import { Draft, homeworkPlace } from '@/study/drafts/draft'
import { dateOf } from '@/study/drafts/homeworkDates'
import { sendFiles } from '@/study/outbox/homeworkFiles'
import type { HomeworkStanding } from '@/study/outbox/homeworkHandIn'
import { createHomeworkUploadModel, markOf, pictureOf } from './homeworkUpload'
import { photoDraft } from './photoDraft'

// Only `goBack` is replaced; the other exports of the router stay real.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), goBack: vi.fn() }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())
vi.mock('@/platform/claim', async () => (await import('@/study/drafts/testing')).createClaims()(() => true))

/**
 * Months count from zero, so this is 1 July 2026, half an hour before midnight UTC. A time zone
 * further east already has 2 July then, while the upload path expected below carries 20260701.
 */
const NOW = Date.UTC(2026, 6, 1, 23, 30)
const DAY = 24 * 60 * 60 * 1000
const never = () => new Promise<never>(() => {})
/**
 * The async variant also runs promise callbacks between timers, so a retry that is scheduled only
 * after a failed upload still fires within the same call.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const said = () => dialogs.toast?.title
const choose = vi.fn()
const upload = vi.fn()
const submit = vi.fn()
const rejoin = vi.fn()
const standing = ref<HomeworkStanding>('open')
let user: { userid: number } | null
/**
 * Collects the models so that `afterEach` can dispose them, also when a test ended early on a
 * failed expectation.
 */
const opened: ReturnType<typeof createHomeworkUploadModel>[] = []

/**
 * Sets the state that can be asked for and fires the event that reports it. The event goes out
 * even if the state was the same before, so calling this twice with true counts as two returns of
 * the network.
 */
function setNetwork(isThere: boolean) {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isThere)
  window.dispatchEvent(new Event(isThere ? 'online' : 'offline'))
}

async function open(images = 0) {
  const model = createHomeworkUploadModel({ user: () => user, runtime: { choose, preview: vi.fn() }, submit, rejoin, standing: () => standing.value })
  opened.push(model)
  model.load({ homework_id: '8117', memberid: '7001', duration: '92.7' })
  model.show()
  // It opens once it is known what was left there.
  await pass(0)
  // These photos already have a `url`, so they count as sent and cause no upload. They are put in
  // after loading and are not written to the draft.
  if (images) model.photos.items = Array.from({ length: images }, (_, i) => ({ url: `old-${i}`, key: `${i}` }))
  return { model, state: model.state }
}

beforeEach(async () => {
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: NOW })
  await database.remove('')
  localStorage.clear()
  dialogs.toast = null
  user = { userid: 7 }
  standing.value = 'open'
  choose.mockReset().mockResolvedValue(['blob:a', 'blob:b', 'blob:c'])
  // The mocks are shared by the whole file. `mockReset` also drops leftover `Once` answers, which
  // would otherwise be served to the next test.
  upload.mockReset().mockImplementation(async (key: string) => ({ url: `https://cos/${key}` }))
  vi.spyOn(storageUploader, 'upload').mockImplementation(upload)
  rejoin.mockReset()
  submit.mockReset().mockResolvedValue({ record_id: 1 })
  vi.mocked(goBack).mockReset().mockResolvedValue({ status: 'success', url: '' })
})
afterEach(async () => {
  opened.splice(0).forEach(model => model.dispose())
  // Also ends what was handed in.
  setNetwork(false)
  // Has to run before the real timers return, since `pass` can only advance a faked clock.
  await pass(0)
  vi.useRealTimers()
})

test('photos are handed in once, and the group shows again', async () => {
  const { model, state } = await open()
  await model.choose()
  const key = (index: number) => `private/vxbl/7/homework/20260701/${NOW + index}_${index}.png`
  expect(upload.mock.calls.map(([key]) => key)).toEqual([key(0), key(1), key(2)])

  await pass(60_000)
  model.open()
  // Both calls start before either has finished, as with a double tap, and still only one `submit`
  // may go out.
  await Promise.all([model.confirm(), model.confirm()])
  expect(submit).toHaveBeenCalledOnce()
  // The duration was loaded as the text '92.7' and goes out as the whole number 92.
  expect(submit.mock.calls[0]![0]).toEqual({
    homework_id: '8117', memberid: '7001', duration: 92,
    sections: [0, 1, 2].map(index => ({ image: `https://cos/${key(index)}`, is_read: 0 })),
  })
  expect([said(), model.disabled.value]).toEqual(['提交成功', true])
  // Going back waits for the page to be in view: 5 seconds in hiding don't trigger it, but 1.5
  // seconds after `show` it has happened, once, by two steps.
  model.hide()
  await pass(5000)
  expect(goBack).not.toHaveBeenCalled()
  model.show()
  await pass(1500)
  expect(goBack).toHaveBeenCalledExactlyOnceWith(2)
  expect(state.submitted).toBe(true)
})

test('no more than fit in are taken', async () => {
  const { model, state } = await open(4)
  await model.choose()
  // With 4 of 5 places taken the picker is asked for 1 photo. It returns 3 all the same, so the
  // model itself has to cut the surplus to end at 5. The next call doesn't reach the picker at
  // all.
  expect([choose.mock.calls.map(([count]) => count), state.images.length]).toEqual([[1], 5])
  await model.choose()
  expect([choose.mock.calls.length, said()]).toEqual([1, '最多上传5张照片'])
})

test('the camera hides the page: photos arrive all the same, and those that do not follow without a word when it is back', async () => {
  // Three answers for the three photos: one success, two failures. Later calls fall back to the
  // default from `beforeEach` and succeed, which is what the retry after `show` meets.
  upload.mockResolvedValueOnce({ url: 'one' }).mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('offline'))
  const { model, state } = await open()
  const chosen = model.choose()
  model.hide()
  await chosen
  const sent = () => state.images.map(({ url }) => url)
  expect(sent()).toEqual(['one', '', ''])
  model.show()
  await pass(0)
  expect([sent(), said()]).toEqual([['one', expect.stringMatching(/^https/), expect.stringMatching(/^https/)], undefined])
  // No line is needed to look at them.
  expect(state.images.map(pictureOf)).toEqual(['blob:a', 'blob:b', 'blob:c'])
})

test('what fails says so once, and is tried again by itself: after pauses that grow, also while nobody looks, and when the network is back', async () => {
  choose.mockResolvedValue(['blob:a'])
  upload.mockRejectedValue(new Error('offline'))
  const { model, state } = await open()
  await pass(0)
  await model.choose()
  expect(said()).toBe('部分照片上传失败，请重试')
  dialogs.toast = null
  // An iPhone that locks itself sends nothing.
  expect(model.needsScreen.value).toBe(true)
  const attempts: number[] = []
  // The pauses are 30, 60 and 120 seconds. After 29 seconds there is still 1 attempt, one second
  // later 2; 59 more change nothing, the 60th brings the 3rd; 119 more leave it at 3. The page is
  // hidden from the first round on, so the later attempts happen out of view.
  for (const seconds of [29, 1, 59, 1, 119]) {
    await pass(1000 * seconds)
    attempts.push(upload.mock.calls.length)
    model.hide()
  }
  expect([attempts, model.needsScreen.value]).toEqual([[1, 2, 2, 3, 3], true])
  // The 120th second brings the 4th attempt. With that one failed and the page still hidden, the
  // screen need no longer stay on.
  await pass(1000)
  expect([upload.mock.calls.length, model.needsScreen.value]).toEqual([4, false])
  // A network that comes and goes is nobody who looks.
  setNetwork(true)
  await pass(0)
  expect([upload.mock.calls.length, model.needsScreen.value]).toEqual([5, false])
  model.show()
  await pass(0)
  expect([upload.mock.calls.length, model.needsScreen.value]).toEqual([6, true])
  // Takes the count from 6 to 8 within 30 seconds: one attempt follows the event at once, the
  // other comes after a pause that starts again at 30 seconds. Neither shows a toast, unlike
  // `sendRest(true)` below.
  setNetwork(true)
  await pass(30_000)
  expect([upload.mock.calls.length, said()]).toEqual([8, undefined])
  model.sendRest(true)
  await pass(0)
  expect(said()).toBe('部分照片上传失败，请重试')
  // An objection held by the app store takes the place of the general message about failed photos.
  useAppStore().objection = '设备时间不正确，请校准后重试'
  model.sendRest(true)
  await pass(0)
  expect(said()).toBe('设备时间不正确，请校准后重试')
  upload.mockReset().mockResolvedValue({ url: 'there' })
  await pass(30_000)
  expect(state.images[0]!.url).toBe('there')
})

test('the homework counts from its first sheet, though that was sent later, was exchanged, and an earlier version gave it no date', async () => {
  const place = homeworkPlace(7, '8117', '7001')
  // Written straight into the draft, without the model and therefore without a date for the
  // homework, under the same user, homework and member that `open` loads.
  await photoDraft(place).keep('a', { url: '', key: 'a', tempPath: keepFile(new Blob(['sheet'])) })
  await pass(DAY)
  const { model, state } = await open()
  await pass(0)
  expect(state.images[0]!.url).toMatch(/^https/)
  model.remove(0)
  model.dispose()
  const later = await open()
  await pass(0)
  await later.model.choose()
  later.model.open()
  await later.model.confirm()
  // The three photos were picked a day after `NOW`, yet the date is still that of the first sheet,
  // in seconds. It outlives both the removal of that sheet and the closing of the page.
  expect([dateOf(place), submit.mock.lastCall![0]]).toMatchObject([NOW / 1000, { sections: [{}, {}, {}] }])
})

test('on a slow device the page opens once it is known what was left there, and soon where the database never answers', async () => {
  await photoDraft(homeworkPlace(7, '8117', '7001')).keep('a', { url: 'earlier', key: 'a' })
  // Taken before the spy is set. Calling `database.all` inside the replacement would call the
  // replacement again, without end.
  const { all } = database
  const reading = vi.spyOn(database, 'all').mockImplementation(start => new Promise(resolve => setTimeout(() => resolve(all(start)), 3000)))
  const { model } = await open()
  // The reading takes 3 seconds and `open` waits for none of them, so this tap comes too early and
  // must not bring up the picker. Otherwise new photos could be added before the earlier one is
  // known.
  await model.choose()
  expect([model.state.images, choose.mock.calls]).toEqual([[], []])
  await pass(9000)
  void model.choose()
  await pass(9000)
  model.open()
  await model.confirm()
  expect(submit.mock.lastCall![0]).toMatchObject({ sections: [{ image: 'earlier' }, {}, {}, {}] })
  reading.mockImplementation(never)
  const { model: other } = await open()
  await pass(10_000)
  void other.choose()
  await pass(0)
  expect(other.disabled.value).toBe(false)
  // No hook in these tests restores this spy, so without this line later tests would wait for a
  // database that never answers.
  reading.mockRestore()
})

test('photos that could not be sent are handed in all the same, and the page stays closed until they have arrived', async () => {
  upload.mockResolvedValueOnce({ url: 'one' }).mockRejectedValue(new Error('offline'))
  // `held` reports that the homework waits for the network. The promise stays open, so the page
  // remains in that state until the test ends.
  submit.mockImplementation((_, { held }) => {
    held(() => {})
    return new Promise(() => {})
  })
  const { model, state } = await open()
  await model.choose()
  model.open()
  // The tap counts, though the network is just back.
  window.dispatchEvent(new Event('online'))
  void model.confirm()
  // `submit` has already been called here without any waiting: `confirm` reaches it in the same
  // turn. Its third argument is a map from a placeholder to the photo, and the placeholder stands
  // in the body where the address will go.
  const [body, , files] = submit.mock.lastCall!
  expect([...files.values()]).toEqual(state.images.slice(1))
  expect(body.sections.map(({ image }: { image: string }) => image)).toEqual(['one', ...files.keys()])
  upload.mockClear()
  window.dispatchEvent(new Event('online'))
  model.remove(1)
  // Once the homework is held, the page leaves the photos alone: the network event starts no
  // upload from here, and `remove` has no effect.
  expect([upload.mock.calls.length, state.images.length, state.held]).toEqual([0, 3, true])
})

test('a homework that the class has from another window or device is done here, too', async () => {
  const WAS_THERE = '班级已经收到这份练习，不用再交了'
  const { state } = await open(1)
  standing.value = 'arrived'
  await pass(0)
  expect([said(), state.submitted]).toEqual([WAS_THERE, true])

  standing.value = 'open'
  const other = await open(1)
  // The class has the homework by the time this attempt is refused. The standing then outweighs
  // the error, so the child reads that it has arrived and not 'refused'.
  submit.mockImplementation(async () => {
    standing.value = 'arrived'
    throw new Error('refused')
  })
  other.model.open()
  await other.model.confirm()
  expect([said(), other.state.submitted]).toEqual([WAS_THERE, true])
  await pass(1500)
  expect(goBack).toHaveBeenCalled()
})

test('a lost network ends what can only fail by now, and its return brings the photos on at once', async () => {
  choose.mockResolvedValue(['blob:a'])
  // The first upload hangs, so only the loss of the network can end it. The second call gets the
  // default answer.
  upload.mockReturnValueOnce(never())
  const { model, state } = await open()
  void model.choose()
  await pass(0)
  expect(markOf(state.images[0]!, false)).toBe('上传中')
  setNetwork(false)
  await pass(0)
  expect(markOf(state.images[0]!, false)).toBe('待上传')
  setNetwork(true)
  await pass(0)
  expect([upload.mock.calls.length, state.images[0]!.url]).toEqual([2, expect.stringMatching(/^https/)])
})

test('one photo after the other is sent, until it is removed or the pupil leaves', async () => {
  const signals: AbortSignal[] = []
  upload.mockImplementation((_, __, { signal }) => {
    signals.push(signal)
    return new Promise(resolve => setTimeout(resolve, 50_000, { url: `stored ${signals.length}` }))
  })
  choose.mockResolvedValue(['1', '2', '3', '4', '5'])
  const { model, state } = await open()
  void model.choose()
  await pass(0)
  expect([signals.length, model.transfers.value.total]).toEqual([1, 5])
  // One on its way, and one that waits for its turn.
  for (const index of [4, 0]) model.remove(index)
  await pass(0)
  expect([signals.map(({ aborted }) => aborted), model.transfers.value.total, said()]).toEqual([[true, false], 3, undefined])
  // At 50 seconds each, two photos are done after 100 seconds and the third is on its way at 110.
  // Leaving aborts just that one, the fourth signal; the finished ones stay as they were.
  await pass(110_000)
  expect(state.images.map(({ url }) => !!url)).toEqual([true, true, false])
  model.dispose()
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, false, false, true])
})

test('photos on a slow line are handed in as soon as they stand there, and go on their way', async () => {
  const signals: AbortSignal[] = []
  upload.mockImplementation((_, __, { signal }) => {
    signals.push(signal)
    return never()
  })
  submit.mockReturnValue(never())
  const { model, state } = await open()
  void model.choose()
  await pass(0)
  model.open()
  void model.confirm()
  await pass(0)
  expect([...submit.mock.lastCall![2].values()]).toEqual(state.images)
  // Leaving aborts an upload in the test before this one, but not here: the photos belong to the
  // homework that was handed in, so the running upload must survive the page.
  model.dispose()
  expect([signals.map(({ aborted }) => aborted), said()]).toEqual([[false], undefined])
})

// A cancelled choice is told apart by its `errMsg` and passes in silence, while other failures get
// a message. Either way `choosing` has to be reset, or the picker would stay blocked.
test.each([
  [{ errMsg: 'chooseFile:fail cancel' }, undefined],
  [new Error('no camera'), '照片选择失败，请重试'],
])('a picker that ends with %o', async (failure, message) => {
  choose.mockRejectedValue(failure)
  const { model, state } = await open()
  await model.choose()
  expect([said(), state.choosing]).toEqual([message, false])
})

test('what the server refuses can be handed in again; what can not reach it is kept', async () => {
  submit.mockRejectedValueOnce(new Error('练习已截止'))
  const { model, state } = await open(1)
  await pass(0)
  model.open()
  await model.confirm()
  expect([said(), state.submitted, model.disabled.value]).toEqual(['练习已截止', false, false])

  let arrive = () => {}
  // Looks up `arrive` when it is called. Passing `arrive` itself would hand over the empty
  // function from before `submit` was called, and the promise would never resolve.
  const retry = vi.fn(() => arrive())
  submit.mockImplementation((_, { held }) => new Promise<void>((resolve) => {
    arrive = resolve
    held(retry)
  }))
  model.open()
  const handedIn = model.confirm()
  expect([state.held, state.saving]).toEqual([true, true])
  // Ignored while the homework is held, which is why one photo is still there at the end.
  // `sendNow` then calls the `retry` that was passed to `held`, and that lets `confirm` finish.
  model.remove(0)
  model.sendNow()
  await handedIn
  expect([state.submitted, state.held, state.images.length]).toEqual([true, false, 1])
})

test('a homework that is on its way already is not handed in twice by whoever opens it again', async () => {
  let arrive = () => {}
  rejoin.mockImplementation((_, __, { held }) => {
    held(() => {})
    return new Promise<void>((resolve) => { arrive = resolve })
  })
  const { model, state } = await open(1)
  expect([state.held, model.disabled.value]).toEqual([true, true])
  arrive()
  await pass(0)
  expect([said(), state.submitted, state.held]).toEqual(['提交成功', true, false])
})

test('whoever opens a homework that is on its way sees how each photo fares, without fetching it back', async () => {
  const place = homeworkPlace(7, '8117', '7001')
  for (const key of ['a', 'b']) await photoDraft(place).keep(key, { url: '', key, tempPath: keepFile(new Blob([key])) })
  vi.spyOn(storageUploader, 'upload').mockImplementation(async (key) => {
    await new Promise(resolve => setTimeout(resolve, 1000))
    if (key === 'b') throw new ApiError('COS 上传失败: HTTP 413', 413)
    return { url: `https://cos/${key}` }
  })
  // The real `sendFiles` runs here, so its results for 'a' and 'b' have to find their way to the
  // photos on the page. 'a' gets its address, 'b' is marked as refused after the 413, and both go
  // on showing the local picture.
  rejoin.mockImplementation(() => sendFiles(place, { 'photo/a': 'a', 'photo/b': 'b' }))
  const { state } = await open()
  await pass(2000)
  expect([said(), ...state.images.map(photo => [photo.url, photo.isRefused, pictureOf(photo)])])
    .toEqual(['有文件传不上去，请删掉它再提交', ['https://cos/a', false, expect.stringMatching(/^blob/)], ['', true, expect.stringMatching(/^blob/)]])
})

test('another pupil finds an empty page, whoever signs in again finds their photos', async () => {
  const { model, state } = await open(2)
  let arrive = (_: string[]) => {}
  choose.mockReturnValue(new Promise((resolve) => { arrive = resolve }))
  const chosen = model.choose()
  user = null
  expect(model.outlivesSession).toBe(true)
  user = { userid: 8 }
  model.forget()
  // The picker answers only after `forget` and under another user. Its photo must be dropped,
  // neither shown nor uploaded, or it would end up with the wrong child.
  arrive(['blob:a'])
  await chosen
  expect([state.images, state.choosing, upload.mock.calls.length]).toEqual([[], false, 0])
})

test('what was chosen is there when the same child comes back to its homework, and goes on its way', async () => {
  choose.mockResolvedValue(['a', 'b', 'c'].map(text => keepFile(new Blob([text]))))
  upload.mockResolvedValueOnce({ url: 'one' }).mockRejectedValue(new Error('offline'))
  const first = await open()
  await first.model.choose()
  first.model.remove(1)
  first.model.dispose()

  user = { userid: 8 }
  const sister = await open()
  await pass(0)
  expect(sister.state.images).toEqual([])

  user = { userid: 7 }
  // Clears the earlier failures and the call count. The single upload expected below is the third
  // photo: the first kept its address in the draft, and the second was removed.
  upload.mockReset().mockResolvedValue({ url: 'three' })
  const { state, model } = await open()
  await pass(0)
  expect(state.images.map(({ url }) => url)).toEqual(['one', 'three'])
  expect(upload).toHaveBeenCalledOnce()
  model.dispose()
  // After two stretches of 31 days, with the drafts read after each, the same child finds an empty
  // page.
  for (let month = 0; month < 2; month++) {
    await pass(31 * 24 * 60 * 60 * 1000)
    // What looks old for the first time may only have met a wrong clock.
    await new Draft('7/').pieces()
  }
  const late = await open()
  await pass(0)
  expect(late.state.images).toEqual([])
})

test('photos that were added in two tabs are all handed in from the one in view, and one tab at a time sends them', async () => {
  const tabs = [await open(), await open()] as const
  const [first, second] = tabs
  const lookAt = async ({ model }: typeof first) => {
    tabs.forEach(tab => tab.model.hide())
    model.show()
    await pass(1000)
  }
  const add = ({ model }: typeof first) => {
    choose.mockResolvedValue([keepFile(new Blob(['photo']))])
    return model.choose()
  }
  await lookAt(first)
  await add(first)
  let signal = {} as AbortSignal
  // The second photo hangs in the first tab as upload number 2. When the other tab comes into
  // view, that upload is aborted and sent again from there as number 3.
  upload.mockImplementationOnce((_, __, options) => {
    signal = options.signal
    return new Promise(() => {})
  })
  void add(first)
  await pass(1000)
  await lookAt(second)
  expect([signal.aborted, upload.mock.calls.length]).toEqual([true, 3])
  await add(second)
  const keys = second.state.images.map(({ key }) => key)
  await lookAt(first)
  // The photo added in the second tab was upload number 4. Back in the first tab all three photos
  // are listed, and the count stays at 4 because nothing is left to send.
  expect([first.state.images.map(({ key }) => key), upload.mock.calls.length]).toEqual([keys, 4])

  first.model.open()
  await first.model.confirm()
  expect(submit.mock.lastCall![0].sections).toEqual(keys.map(key => ({ image: `https://cos/${key}`, is_read: 0 })))
  expect(keys).toHaveLength(3)
})

test('of two windows side by side only the newer one has the homework, until the pupil comes back to the other', async () => {
  const { model, state } = await open()
  await model.choose()
  await open()
  // The first window lets go of its photos as soon as the second opens. They are not lost: hiding
  // and showing it again brings back all three and clears the message.
  expect([state.images, state.failure]).toEqual([[], '这份练习已在另一个窗口打开'])
  model.hide()
  model.show()
  await pass(0)
  expect([state.images.length, state.failure]).toEqual([3, ''])
})

test('what a full device can\'t keep is there again after the page was left, and the child hears what that takes', async () => {
  vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
  choose.mockImplementation(async () => [keepFile(new Blob(['photo']))])
  const { model } = await open()
  await model.choose()
  // Not being able to keep a photo is no reason for a warning as long as it was uploaded. Only the
  // next one, neither kept nor sent, makes closing the app a risk.
  expect(said()).toBeUndefined()
  upload.mockRejectedValue(new Error('offline'))
  await model.choose()
  expect(said()).toBe('还没有传完，请先不要关闭应用')
  const keys = model.state.images.map(({ key }) => key)
  model.dispose()
  const { state } = await open()
  await pass(0)
  // `put` fails throughout, so the photos can't have come back from anything it stored. Both
  // return under their old keys with a picture, the second still without an address.
  expect(state.images.map(photo => [photo.key, !!photo.url, !!pictureOf(photo)])).toEqual([[keys[0], true, true], [keys[1], false, true]])
})
