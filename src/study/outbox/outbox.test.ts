/*
 * Runs an Outbox against a fake server, a map that stands for the device's storage and a clock
 * moved by hand. Most tests take the same path: work is sent, the server hangs, fails or refuses,
 * and then the calls made, the list left on the device and what the pupil was told are compared. A
 * restart is a second Outbox over the same map, while the first one stays alive with its calls
 * open. The order of steps matters, since an answer prepared on the request mock belongs to
 * whichever call comes next.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ApiError, LoginRequiredError } from '@/core/api/errors'
import { COMPLETE_TASK } from '@/core/points/api'
import { type FollowingCall, Outbox, UNSENT_WORK, type WaitingPage } from './outbox'
import { COUNT_STUDY, HAND_IN_HOMEWORK, HAND_IN_LEVEL_TASK, STORE_ELIMINATION, STORE_GAME, STORE_LISTENING } from './paths'

// The pauses between attempts run from half a second to five minutes, so time passes here only
// when a test advances it.
beforeEach(() => void vi.useFakeTimers())

/**
 * No ApiError, so the outbox has no message of the server's to pass on and simply tries again.
 */
const offline = { errMsg: 'request:fail' }

/**
 * By default the page is still open and ignores failed attempts. With `isGone` a refusal has to
 * reach the pupil through `refused` instead.
 */
const pageWith = (held: WaitingPage['held'] = () => {}, isGone = false) => ({ page: { held, isPageGone: () => isGone } })

function setup() {
  const kept = new Map<string, unknown>()
  // Tests change the id to sign somebody else in, or nobody. `lastUserid` stays 7 throughout, so
  // work done while signed out still belongs to pupil 7.
  const pupil = { id: 7 as number | undefined }
  const request = vi.fn(async (_path: string, _body: object): Promise<unknown> => ({ code: 200, msg: '', data: { record_id: 3 } }))
  // Values are cloned on the way in and out, as a real device would do it: a parcel changed in
  // memory must not change the stored list until `keep` writes it. `isOnlyHere` is false, so the
  // outbox may forget ended keys after each writing.
  const storage = { getShared: (key: string) => structuredClone(kept.get(key) ?? null), setRaw: (key: string, value: unknown) => void kept.set(key, structuredClone(value)), remove: (key: string) => void kept.delete(key), isOnlyHere: () => false }
  /** Another start of the app on the same device. */
  const arrived = vi.fn(async () => {})
  const refused = vi.fn()
  const delayed = vi.fn()
  const start = () => new Outbox({ api: { request } as never, storage: storage as never, userid: () => pupil.id, lastUserid: () => 7, arrived, refused, delayed })
  return { arrived, refused, delayed, kept, pupil, request, start, outbox: start(), pass: (ms: number) => vi.advanceTimersByTimeAsync(ms) }
}

// The first quick failure is kept quiet and made up for after 500 ms. The second reaches the page
// through `held`, but gives no reason, as nobody asked for that attempt. The third was tapped for,
// so its failure is answered with a message; the fourth arrives.
test('the same call is repeated with the same key until it has arrived, at a tap at once, which is answered also when it was in vain', async () => {
  const { outbox, request, kept, delayed, pass } = setup()
  for (let times = 0; times < 3; times++) request.mockRejectedValueOnce(offline)
  const held = vi.fn<(retry: () => void) => void>()
  const answer = outbox.send(STORE_GAME, { score: 80 }, pageWith(held))
  await pass(0)
  expect(held).not.toHaveBeenCalled()
  await pass(500)
  expect(held).toHaveBeenCalledOnce()
  expect(kept.get(UNSENT_WORK)).toMatchObject([{ path: STORE_GAME, body: { score: 80 }, userid: 7 }])
  expect(delayed).not.toHaveBeenCalled()
  held.mock.lastCall![0]()
  await pass(0)
  expect(delayed).toHaveBeenCalledExactlyOnceWith('网络不太好，请稍后再试')
  held.mock.lastCall![0]()
  expect(await answer).toEqual({ record_id: 3 })
  // Key and date are fixed when the work is packed, so every repetition has the same body although
  // time has passed.
  expect(new Set(request.mock.calls.map(([, body]) => JSON.stringify(body))).size).toBe(1)
  expect(request).toHaveBeenCalledTimes(4)
  expect(kept.size).toBe(0)
})

test.each([['its page', false], ['the pupil who has left it', true]])('what the server refuses is told to %s, and not sent again', async (_, isGone) => {
  const { outbox, request, kept, refused } = setup()
  request.mockRejectedValue(new ApiError('记录与课文不符，请重新开始', 400))
  await expect(outbox.send(STORE_GAME, {}, pageWith(undefined, isGone))).rejects.toThrow('记录与课文不符')
  expect([request.mock.calls.length, kept.size, refused.mock.calls]).toEqual([1, 0, isGone ? [['记录与课文不符，请重新开始', STORE_GAME]] : []])
})

// Attempts fall at 0, 500 and 3500 ms. The first failure is too quick to mention, the second
// passes on the server's own message, and the third call is taken.
test.each([[403, '设备时间不正确，请校准后重试'], [404, '请求的内容不存在'], [426, '请更新应用后重试'], [429, '请求太频繁']])('a server that answers %i has not looked at the work: it follows, and the pupil hears why it waits', async (code, message) => {
  const { outbox, request, delayed, pass } = setup()
  request.mockRejectedValueOnce(new ApiError(message, code)).mockRejectedValueOnce(new ApiError(message, code))
  const answer = outbox.send(STORE_GAME, {}, pageWith())
  await pass(60_000)
  expect(await answer).toEqual({ record_id: 3 })
  expect(delayed).toHaveBeenCalledExactlyOnceWith(message)
})

test('a text that is refused after another start is named to its pupil', async () => {
  const { outbox, request, kept, start, pass, refused } = setup()
  // Both calls hang, as if the app had ended during them. The list is already written when `send`
  // and `leave` return, so the next start finds both.
  request.mockReturnValueOnce(new Promise(() => {})).mockReturnValueOnce(new Promise(() => {}))
  void outbox.send(HAND_IN_HOMEWORK, {}, { ...pageWith(), title: '静夜思' })
  void outbox.leave(COUNT_STUDY, {})
  request.mockRejectedValue(new ApiError('练习已截止', 403, { final: true }))
  start().wake()
  // The count is one of many and is crossed out with a delay of 30 seconds; without this wait it
  // would still be on the device.
  await pass(30_000)
  expect(refused).toHaveBeenCalledExactlyOnceWith('《静夜思》：练习已截止', HAND_IN_HOMEWORK)
  expect(kept.size).toBe(0)
})

test('work from an earlier start, which its owner brings again, is refused once; what the pupil tries afterwards is sent', async () => {
  const { outbox, request, start, pass, refused } = setup()
  // The fixed key lets the later call find the earlier work. Without it each call would be packed
  // under a new key and sent separately.
  const send = (from: Outbox) => from.send(HAND_IN_HOMEWORK, {}, { ...pageWith(undefined, true), key: 'a text' })
  request.mockReturnValueOnce(new Promise(() => {}))
  void send(outbox)
  request.mockRejectedValue(new ApiError('分数未达标', 503))
  const later = start()
  later.wake()
  await pass(0)
  // This joins the outcome that `wake` has stored, so no request is made. Reading the outcome also
  // removes it, which is why the same call below goes to the server as a third request.
  await expect(send(later)).rejects.toThrow('分数未达标')
  expect([request.mock.calls.length, refused.mock.calls.length]).toEqual([2, 1])
  await expect(send(later)).rejects.toThrow('分数未达标')
  expect(request).toHaveBeenCalledTimes(3)
})

test('of what no page waits for, only a refusal that matters to somebody is told', async () => {
  const { outbox, request, refused } = setup()
  request.mockRejectedValue(new ApiError('练习已截止', 400))
  await expect(outbox.leave(COUNT_STUDY, {})).rejects.toThrow()
  await expect(outbox.leave(HAND_IN_LEVEL_TASK, {}, { isForSomebody: true })).rejects.toThrow()
  expect(refused.mock.calls).toEqual([['练习已截止', HAND_IN_LEVEL_TASK]])
})

// The sister's own parcel makes the outbox write the list anew. `keep` has to carry over entries
// that aren't under way here, or pupil 7's game would be lost at that moment.
test('after the end of the app the work follows, but only in its own pupil\'s session, and a sister\'s work leaves it on the device', async () => {
  const { outbox, request, kept, pupil, start, pass, arrived } = setup()
  request.mockReturnValueOnce(new Promise(() => {}))
  const at = Date.now()
  void outbox.send(STORE_GAME, { score: 80 }, { errand: { task: 'word-read:9' } })

  pupil.id = 8
  const later = start()
  later.wake()
  await pass(60_000)
  expect(request).toHaveBeenCalledOnce()
  await later.send(STORE_GAME, { score: 60 })
  pupil.id = 7
  later.wake()
  // The second wake finds the parcel under way already and must not send it again.
  later.wake()
  await pass(0)
  expect(request).toHaveBeenCalledTimes(3)
  expect(request.mock.lastCall).toEqual(request.mock.calls[0])
  expect(arrived).toHaveBeenCalledExactlyOnceWith({ task: 'word-read:9' }, { record_id: 3 }, { at, userid: 7 })
  expect(kept.size).toBe(0)
})

// A record with an errand stays on the list until the promise of `arrived` resolves. Its hand-ins
// are taken off it when they set out, so the repeated record brings back the errand but not the
// homework.
test('an errand that couldn\'t be run before the app ended is run after the next start, but nothing is handed in again', async () => {
  const { outbox, request, kept, start, pass, arrived } = setup()
  arrived.mockReturnValueOnce(new Promise(() => {}))
  await outbox.send(STORE_GAME, {}, { errand: { task: 'word-read:9' }, handIns: [{ path: HAND_IN_HOMEWORK, body: {}, fromRecord: {} }] })
  await pass(0)
  outbox.keep()
  start().wake()
  await pass(0)
  expect(arrived.mock.calls).toEqual(Array(2).fill([{ task: 'word-read:9' }, { record_id: 3 }, expect.anything()]))
  expect(request.mock.calls.map(([path]) => path)).toEqual([STORE_GAME, HAND_IN_HOMEWORK, STORE_GAME])
  expect(kept.size).toBe(0)
})

// Both spans are longer than the 30 days by which stored work is checked, and still the call must
// go out with its first key and date.
test.each([['in holidays without a network', 33], ['while the clock was a year off', 365]])('work that waits %s arrives, with its date', async (_, days) => {
  const { outbox, request, start, pass } = setup()
  request.mockReturnValue(new Promise(() => {}))
  void outbox.send(STORE_GAME, { score: 80 })
  // Moves only the date; no timer runs because of it.
  vi.setSystemTime(Date.now() + days * 24 * 60 * 60 * 1000)
  start().wake()
  start().wake()
  await pass(0)
  expect(request).toHaveBeenCalledTimes(3)
  expect(request.mock.lastCall).toEqual(request.mock.calls[0])
})

describe('after hours of listening without a network', () => {
  const MINUTE = 60_000

  /** What a night leaves on the device, newest first, and a server that takes its time. */
  async function afterNight() {
    const app = setup()
    const began = Date.now()
    for (let minute = 0; minute < 60; minute++) {
      // The clock runs backwards, so that minute 60 is stored first and minute 1 last.
      vi.setSystemTime(began + (60 - minute) * MINUTE)
      app.request.mockReturnValueOnce(new Promise(() => {}))
      void app.outbox.leave(STORE_LISTENING, { minute: 60 - minute })
    }
    app.request.mockClear()
    const answers: (() => void)[] = []
    app.request.mockImplementation(() => new Promise(resolve => answers.push(() => resolve({ data: {} }))))
    const answer = async () => {
      // Takes out only the calls open now. Those that set out in consequence wait for the next
      // round, which shows how many run side by side.
      answers.splice(0).forEach(give => give())
      await app.pass(0)
    }
    const asked = () => app.request.mock.calls.map(([path, body]) => path === STORE_LISTENING ? (body as { minute: number }).minute : path)
    return { ...app, answer, asked }
  }

  test('it sets out a few at a time, the oldest first, and what the pupil does now doesn\'t wait behind it', async () => {
    const { start, asked, answer, kept, pass } = await afterNight()
    // Set after the night has been stored, so that its sixty writings don't count.
    const writing = vi.spyOn(kept, 'set')
    const outbox = start()
    outbox.wake()
    await pass(0)
    expect(asked()).toHaveLength(3)
    void outbox.send(HAND_IN_HOMEWORK, {}, pageWith())
    void outbox.leave(COMPLETE_TASK, {})
    expect(asked().slice(3)).toEqual([HAND_IN_HOMEWORK, COMPLETE_TASK])
    // The first round answers three old calls and the two new ones. The remaining 57 go three at a
    // time, which takes 19 more rounds.
    for (let times = 0; times < 20; times++) await answer()
    // Places 3 and 4 belong to the two new calls. The first three places were filled while `wake`
    // went through the list from its newest entry; from then on the oldest goes next.
    expect(asked().slice(5, 8)).toEqual([1, 2, 3])
    expect(asked()).toHaveLength(62)
    await pass(30_000)
    expect(kept.size).toBe(0)
    // Crossing out each arrival by itself would write the list about sixty times.
    expect(writing.mock.calls.length).toBeLessThan(6)
  })

  test('one that never ends gives way to others, and a sister who signs in meanwhile carries none', async () => {
    const { start, asked, answer, pupil, pass } = await afterNight()
    const outbox = start()
    outbox.wake()
    await pass(9000)
    expect(asked()).toHaveLength(3)
    await pass(1000)
    expect(asked()).toHaveLength(6)
    pupil.id = 8
    await answer()
    await pass(10 * MINUTE)
    // The others fail before they reach the server, because `request` compares the pupil first.
    // Their pauses then can't end while pupil 8 is signed in, however much time passes.
    expect(asked()).toHaveLength(6)
    pupil.id = 7
    outbox.wake()
    for (let times = 0; times < 20; times++) await answer()
    expect(new Set(asked()).size).toBe(60)
  })
})

test('homework gets the record as soon as that has arrived, from two windows in the same words', async () => {
  const { outbox, request, start, pass } = setup()
  const handIns: FollowingCall[] = [{ path: HAND_IN_HOMEWORK, body: { homework_id: 5 }, fromRecord: { record_id: 'record_id' } }]
  const handedIn = () => request.mock.calls.filter(([path]) => path === HAND_IN_HOMEWORK).map(([, body]) => body)
  // An answer without `record_id` leaves the hand-in nothing to refer to, so it doesn't set out.
  request.mockResolvedValueOnce({ data: {} })
  await outbox.send(STORE_GAME, {}, { ...pageWith(), handIns })
  expect(handedIn()).toEqual([])

  let answer!: (record: object) => void
  request.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  void outbox.send(STORE_GAME, {}, { ...pageWith(), handIns })
  start().wake()
  await pass(0)
  expect(handedIn()).toMatchObject([{ homework_id: 5, record_id: 3 }])
  answer({ data: { record_id: 3 } })
  await pass(0)
  // The key of a hand-in is the record's key with the path added, and its date is the record's. So
  // both windows send equal calls, which the server can know for a repetition.
  expect(handedIn()).toEqual(Array(2).fill(handedIn()[0]))
})

test('homework isn\'t handed in twice when the app ends as soon as its record has arrived', async () => {
  const { outbox, request, start, pass } = setup()
  for (let times = 0; times < 2; times++) request.mockRejectedValueOnce(offline)
  request.mockResolvedValueOnce({ data: { record_id: 3 } }).mockReturnValueOnce(new Promise(() => {}))
  void outbox.send(STORE_GAME, {}, { handIns: [{ path: HAND_IN_HOMEWORK, body: {}, fromRecord: {} }] })
  // Attempts at 0, 500 and 3500 ms: the third brings the record, and the homework sets out at once
  // and hangs. By then the list holds the homework for itself and no longer the game.
  await pass(3500)
  start().wake()
  await pass(0)
  expect(request.mock.calls.map(([path]) => path)).toEqual([STORE_GAME, STORE_GAME, STORE_GAME, HAND_IN_HOMEWORK, HAND_IN_HOMEWORK])
  expect(request.mock.calls[4]).toEqual(request.mock.calls[3])
})

test('what homework earns follows only when the class has taken it', async () => {
  const { outbox, request, pass } = setup()
  const points: FollowingCall = { path: COMPLETE_TASK, body: { task: 'read' }, fromRecord: { record_id: 'record_id' } }
  const handIns: FollowingCall[] = [{ path: HAND_IN_HOMEWORK, body: {}, fromRecord: {}, handIns: [points] }]
  request.mockImplementation(async (path) => {
    if (path === HAND_IN_HOMEWORK) throw new ApiError('分数未达标', 503)
    return { data: { record_id: 3 } }
  })
  await outbox.send(STORE_GAME, {}, { handIns })
  await pass(0)
  expect(request.mock.lastCall![0]).toBe(HAND_IN_HOMEWORK)

  request.mockImplementation(async path => ({ data: { record_id: path === HAND_IN_HOMEWORK ? 9 : 3 } }))
  await outbox.send(STORE_GAME, {}, { handIns })
  await pass(0)
  // The points carry 3, the game's record, and not the 9 with which the homework was answered:
  // nested calls are filled from the first record before the homework leaves.
  expect(request.mock.lastCall).toEqual([COMPLETE_TASK, expect.objectContaining({ task: 'read', record_id: 3 })])
})

test('an ended session holds the work back until the pupil has signed in again', async () => {
  const { outbox, request, pupil, pass } = setup()
  request.mockImplementationOnce(async () => {
    pupil.id = undefined
    throw new LoginRequiredError()
  })
  const answer = outbox.send(STORE_GAME, {})
  await pass(600_000)
  // Packed while nobody is signed in, it gets the last pupil's id and is held back without a call
  // to the server.
  const answerForLater = outbox.send(STORE_GAME, {})
  await pass(600_000)
  expect(request).toHaveBeenCalledOnce()
  pupil.id = 7
  outbox.wake()
  expect(await Promise.all([answer, answerForLater])).toEqual([{ record_id: 3 }, { record_id: 3 }])
})

test('a page that is opened again takes over what it sent before, and hears how that ends', async () => {
  const { outbox, request, start, pass, refused } = setup()
  request.mockRejectedValue(offline)
  void outbox.send(HAND_IN_HOMEWORK, { homework_id: 5 }, pageWith(undefined, true)).catch(() => {})
  await pass(5000)
  const held = vi.fn<(retry: () => void) => void>()
  const rejoin = (from: Outbox, id: number) => from.rejoin(HAND_IN_HOMEWORK, ({ homework_id }) => homework_id === id, pageWith(held).page)
  expect(rejoin(outbox, 6)).toBeUndefined()
  void outbox.send(STORE_ELIMINATION, {}, { handIns: [{ path: HAND_IN_HOMEWORK, body: { homework_id: 7 }, fromRecord: {} }] }).catch(() => {})
  const isExpected = (id: number) => outbox.isExpected(HAND_IN_HOMEWORK, ({ homework_id }) => homework_id === id)
  // 7 counts although its homework hasn't set out: it still hangs on the elimination game that is
  // under way.
  expect([5, 6, 7].map(isExpected)).toEqual([true, false, true])
  const arrival = rejoin(outbox, 5)
  await pass(0)
  expect(held).toHaveBeenCalledOnce()

  // The restarted outbox makes its first attempt here, still without a network. That quick failure
  // isn't told to the page, and the next attempt follows after 500 ms, when the server refuses.
  const restarted = rejoin(start(), 5)
  request.mockRejectedValue(new ApiError('练习已截止', 400))
  held.mock.lastCall![0]()
  await expect(arrival).rejects.toThrow('练习已截止')
  await pass(500)
  await expect(restarted).rejects.toThrow('练习已截止')
  expect(refused).not.toHaveBeenCalled()
})
