/*
 * Hands homework in through the real outbox, file transfer and drafts, with only the request, the
 * upload, the database and the clock replaced. Calling start loads these modules anew, while
 * localStorage and the database in memory stay: two starts in one test are the same device after a
 * restart, or two windows side by side. The tests then let calls fail, move the clock or change
 * the pupil, and compare the number and content of the calls with the standing that pages see.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { latestHomeworkKey } from '../classes/latestHomework'
import { homeworkPlace } from '../drafts/draft'
import { databaseInMemory } from '../drafts/testing'
import type { HomeworkFile } from './homeworkFiles'
import { HAND_IN_HOMEWORK } from './paths'

/**
 * Vitest moves vi.mock above the imports, so the object that its factory returns has to exist by
 * then. The database itself is put in before each test.
 */
const device = vi.hoisted(() => ({}) as { database: ReturnType<typeof databaseInMemory>['database'] })
vi.mock('@/platform/database', () => device)

const PLACE = homeworkPlace(7, '8117', '7001')
const offline = { errMsg: 'request:fail' }
/**
 * The address ends in the key: by that sendLost finds the draft's entry for a lost address.
 */
const upload = vi.fn(async (key: string, _path: string) => ({ url: `https://cos/${key}` }))
const request = vi.fn(async (_path: string, _body: { homework_id?: string }): Promise<unknown> => ({ data: { record_id: 1 } }))
/**
 * The async variant also lets promises settle between timers; otherwise a retry that awaits
 * something would not get on.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
/**
 * The first image is the id of a file and is replaced by its address when the homework is sent.
 * The second is an address already and has to stay as it is.
 */
const body = { homework_id: '8117', memberid: '7001', sections: [{ image: 'photo/a' }, { image: 'https://cos/b' }] }
const page = { held: vi.fn<(retry: () => void) => void>(), isPageGone: () => false }

/** The app on this device, as after another start. */
async function start(userid = 7) {
  // Without this a second start would get the same modules, with the files at hand and the outbox
  // of the first still in memory.
  vi.resetModules()
  const [stores, services, uploads, files, drafts, { homeworkHandIn }, { outbox }, { ApiError }] = await Promise.all([
    import('@/core/session/stores'), import('@/core/services'), import('@/core/upload'), import('@/platform/files'), import('../drafts/draft'),
    import('./homeworkHandIn'), import('.'), import('@/core/api/errors'),
  ])
  const signIn = (userid: number) => {
    services.auth.logout()
    services.auth.lastUserid = userid
    stores.useSessionStore().userInfo = { userid } as never
    stores.useMembershipStore().syncUser({ userid })
  }
  setActivePinia(createPinia())
  signIn(userid)
  vi.spyOn(services.api, 'request').mockImplementation(request as never)
  vi.spyOn(uploads.storageUploader, 'upload').mockImplementation(upload)
  const photo = (): HomeworkFile => ({ url: '', key: 'private/a.png', tempPath: files.keepFile(new Blob(['a'])) })
  // ApiError comes from this start's modules: handIn checks with instanceof, and the class of
  // another start would not match.
  return { ...homeworkHandIn, outbox, ApiError, storage: services.storage, signIn, photo, Draft: drafts.Draft, refusal: new ApiError('COS 上传失败: HTTP 413', 413), lost: (...lost: string[]) => new ApiError('', 410, { data: { lost } }) }
}

// In seconds this is 1_800_000_000, the date that the first test expects in the body, although the
// homework arrives an hour later.
beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  localStorage.clear()
  device.database = databaseInMemory().database
  upload.mockClear()
  request.mockReset()
})
afterEach(() => { vi.useRealTimers() })

test('what was handed in with a photo that had not been sent arrives after another start, dated by the tap', async () => {
  const first = await start()
  const photo = first.photo()
  await new first.Draft(PLACE).keep('photo/a', photo)
  upload.mockRejectedValue(offline)
  void first.submit(body, page, new Map([['photo/a', photo]]))
  await pass(1000)
  expect([request.mock.calls, first.standing('8117', '7001'), page.held]).toEqual([[], 'sent', expect.toSatisfy(() => page.held.mock.calls.length > 0)])

  await pass(60 * 60 * 1000)
  // The rejection has to be taken back here: beforeEach clears only the calls of this mock, so
  // later tests would inherit it.
  upload.mockReset().mockImplementation(async key => ({ url: `https://cos/${key}` }))
  const later = await start()
  expect(later.standing('8117', '7001')).toBe('sent')
  later.storage.setCache(latestHomeworkKey(7), { is_student: true, homework: { title: '听写' } }, 600_000)
  await later.rejoin('8117', '7001', page)
  // The home page would go on announcing it.
  expect(later.storage.getCache(latestHomeworkKey(7))).toBeNull()
  const sections = [{ image: 'https://cos/private/a.png' }, { image: 'https://cos/b' }]
  // Files is gone from the body, and the id has become an address. One call is all there may be,
  // so the file was sent before the request was made.
  expect(request.mock.calls).toEqual([[expect.anything(), { ...body, sections, counts_from: 1_800_000_000, made_at: 1_800_000_000, repeat_key: expect.any(String) }]])
  expect([later.standing('8117', '7001'), later.standing('8117', '7002'), await device.database.keys('')]).toEqual(['arrived', 'open', []])
  later.reopen('8117', '7001')
  expect(later.standing('8117', '7001')).toBe('open')
})

test('a device that keeps the photos, but not that they were handed in, needs the app to stay open', async () => {
  const { submit, isOnlyHere } = await start()
  request.mockRejectedValue(offline)
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => { throw new Error('QuotaExceededError') })
  void submit(body, page)
  await pass(1000)
  expect(isOnlyHere('8117', '7001')).toBe(true)
  full.mockRestore()
  request.mockReset().mockResolvedValue({ data: { record_id: 1 } })
  await pass(10_000)
  expect(isOnlyHere('8117', '7001')).toBe(false)
})

// Both windows have their own memory but share localStorage. If the first wrote down only what it
// knows itself, 8118 would be missing after the next start.
test('what another window hands in while the device is too full for this one is still there afterwards', async () => {
  const [one, other] = [await start(), await start()]
  request.mockRejectedValue(offline)
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => { throw new Error('QuotaExceededError') })
  void one.submit(body, page)
  // No await lies between, so setItem fails only for what the first submit does before it returns.
  full.mockRestore()
  void other.submit({ ...body, homework_id: '8118' }, page)
  void one.submit({ ...body, homework_id: '8119' }, page)
  await pass(1000)
  const later = await start()
  expect(['8117', '8118', '8119'].map(id => later.standing(id, '7001'))).toEqual(['sent', 'sent', 'sent'])
})

test('what has arrived isn\'t handed in again by a device that is too full to cross it out, unless its page asks for that', async () => {
  const { submit, standing, reopen, outbox, ApiError } = await start()
  const arrival = submit(body, page)
  // 8117 was submitted while there was still room. From here on nothing can be written, so its
  // arrival can't be noted in localStorage.
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => { throw new Error('QuotaExceededError') })
  request.mockResolvedValueOnce({ data: { record_id: 1 } }).mockRejectedValue(offline)
  void submit({ ...body, homework_id: '8118' }, page)
  await arrival
  reopen('8117', '7001')
  request.mockClear()
  outbox.wake()
  await pass(0)
  // Only calls for 8117 count, since 8118 is still waiting and may be tried again.
  expect([request.mock.calls.filter(([, { homework_id }]) => homework_id === '8117'), standing('8117', '7001')]).toEqual([[], 'open'])

  const again = () => outbox.send(HAND_IN_HOMEWORK, body, { page, key: 'a reading' })
  request.mockRejectedValueOnce(new ApiError('录音不完整', 400))
  await expect(again()).rejects.toThrow('录音不完整')
  void again()
  // Read without an await after the call: send has to count the work as expected before it
  // returns, or a page could offer it anew.
  expect(standing('8117', '7001')).toBe('sent')
  full.mockRestore()
})

test('a sister who signs in in another window gets nothing of what this one still has to send', async () => {
  const { submit, rejoin, storage } = await start()
  const signInElsewhere = (token: string) => {
    localStorage.setItem('voxbell:token', JSON.stringify(token))
    storage.forget()
  }
  signInElsewhere('hers')
  void submit(body, page)
  await pass(60_000)
  // While auth.isSuperseded holds, the outbox's userid is undefined, so a minute passes without a
  // call.
  expect(request).not.toHaveBeenCalled()
  signInElsewhere('')
  await rejoin('8117', '7001', page)
  expect(request).toHaveBeenCalledOnce()
})

test('a brother who signs in while photos are sent sends and hands in nothing for his sister', async () => {
  const { submit, rejoin, signIn, photo } = await start()
  // The pupil changes during the first upload, while the second photo waits in line. At its turn
  // it finds another auth.revision and fails, so sendFiles rejects and no request is made.
  upload.mockImplementationOnce(async (key) => {
    signIn(8)
    return { url: `https://cos/${key}` }
  })
  void submit(body, page, new Map([['photo/a', photo()], ['photo/b', { ...photo(), key: 'private/b.png' }]]))
  await pass(60_000)
  expect([request.mock.calls.length, upload.mock.calls.length]).toEqual([0, 1])
  signIn(7)
  await rejoin('8117', '7001', page)
  // The first photo has its address from before, so only the second is uploaded: 1 + 1 = 2.
  expect([request.mock.calls.length, upload.mock.calls.length]).toEqual([1, 2])
})

test('what the storage has lost is sent once more, also after another start, and a film that has left the device has to be removed', async () => {
  const PHOTO = 'https://cos/private/a.png'
  const first = await start()
  await new first.Draft<HomeworkFile>(PLACE).keep('photo/a', { ...first.photo(), url: PHOTO })
  request.mockRejectedValueOnce(first.lost(PHOTO))
  upload.mockRejectedValueOnce(offline)
  void first.submit(body, page)
  await pass(100)
  expect([request.mock.calls.length, upload.mock.calls.length]).toEqual([1, 1])

  const later = await start()
  request.mockRejectedValueOnce(later.lost(PHOTO))
  await later.rejoin('8117', '7001', page)
  // The later start asks, hears again that the photo is lost, uploads it and asks once more: 1 + 2
  // = 3 requests, 1 + 1 = 2 uploads.
  expect([request.mock.calls.length, upload.mock.calls.length, later.standing('8117', '7001')]).toEqual([3, 2, 'arrived'])

  const film = 'https://cos/private/film.mp4'
  const draft = new later.Draft<HomeworkFile>(PLACE)
  // Without a tempPath there is nothing to send again, so sendLost marks the film as refused in
  // the draft and throws before any upload.
  await draft.keep('media/1', { source: 'video', key: 'private/film.mp4', url: film })
  request.mockRejectedValueOnce(later.lost(film))
  await expect(later.submit(body, page)).rejects.toThrow('有文件传不上去，请删掉它再提交')
  expect(await draft.pieces()).toMatchObject([{ url: '', isRefused: true }])
})

test('a file that the storage never takes ends the wait, and says so itself', async () => {
  const { submit, standing, photo, refusal } = await start()
  const tooLarge = photo()
  upload.mockImplementationOnce(() => new Promise((_, reject) => setTimeout(reject, 1000, refusal)))
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it.
  const ended = expect(submit(body, page, new Map([['photo/a', tooLarge]]))).rejects.toThrow('有文件传不上去，请删掉它再提交')
  await pass(2000)
  await ended
  expect([request.mock.calls.length, standing('8117', '7001'), tooLarge.isRefused]).toEqual([0, 'open', true])
})

test('what the class has from another device is asked for no more, and its photo stays here', async () => {
  const { submit, standing, photo, ApiError, Draft } = await start()
  await new Draft(PLACE).keep('photo/a', photo())
  request.mockRejectedValueOnce(new ApiError('班级已经收到这份练习，不用再交了', 409))
  await expect(submit(body, page)).rejects.toThrow('不用再交了')
  // A 409 goes through close, which marks the homework as handed in, but not through taken, which
  // would drop the draft: its one photo is still there.
  expect([standing('8117', '7001'), (await new Draft(PLACE).pieces()).length]).toEqual(['arrived', 1])
})
