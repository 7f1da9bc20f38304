/*
 * Runs the reader against a stubbed service, one stubbed sound and fake timers, while settings go
 * through the real storage. A test opens a book, acts through the reader's own methods, and plays
 * the part of the device by calling the sound's listeners. What counts is the reader's state, the
 * address in the sound, and the calls the stubs have received. The storage entry and the stubs are
 * reset before each test, so a place carries over only between readers of the same test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import * as dialogs from '@/platform/dialogs'
import * as idle from '@/platform/idle'
import { createEbookReader } from './ebookReader'
import type { EbookAccess, EbookPageAnswer } from './answers'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })) }))

const KEY = 'ebook_setting'

/** Two regions over each other, and one whose clip is silent. With the key 0 small coordinates come as they are. */
const answerOf = (pageNo: number): EbookPageAnswer => ({
  pageImgUrl: `/${pageNo}.png`, pageWidth: 100, pageHeight: 150, rs_num: 0,
  pc: [{ zurl: `/${pageNo}-a.mp3` }, { zurl: '/tips.mp3' }, { zurl: '' }, { zurl: `/${pageNo}-b.mp3` }],
  rs: [[0, 0], [1, 10], [2, 20], [3, 30]].map(([pcno, y]) => ({ pcno: pcno!, x1: 0, x2: 50, y1: y!, y2: y! + 10 })),
})

/**
 * One sound serves all readers of a test. A listener registered later replaces the earlier one, so
 * an event reaches the reader that registered last.
 */
const audio = {
  src: '', playbackRate: 1, paused: false, play: vi.fn(), stop: vi.fn(), destroy: vi.fn(),
  ended: () => {}, pause: () => {}, failed: () => {},
  onError: (failed: (error: { errMsg: string }) => void) => void Object.assign(audio, { failed: () => failed({ errMsg: '' }) }),
  // The listener is stored under the event's name: calling audio.ended() then tells the reader
  // that the clip is over.
  on: (event: string, listener: () => void) => void Object.assign(audio, { [event]: listener }),
}
const service = { access: vi.fn(), catalogs: vi.fn(), page: vi.fn(), auth: vi.fn() }
let toast: MockInstance
let user: UserRecord | null

beforeEach(() => {
  // The pauses between clips and the waits after a failure pass only when a test advances the
  // clock.
  vi.useFakeTimers()
  setActivePinia(createPinia())
  storage.remove(KEY)
  user = { userid: 1 } as UserRecord
  Object.assign(audio, { src: '', playbackRate: 1, paused: false })
  // Turning a page waits for a frame to be painted. Here that is over at once.
  vi.spyOn(idle, 'painted').mockResolvedValue()
  toast = vi.spyOn(dialogs, 'showToast')
  // There is no book_id in this answer, so the reader keeps the one from the query. The other
  // values let the licence test get as far as the service.
  service.access.mockReset().mockResolvedValue({ res_id: 7, third_party: 2, status: 'success', version: '人教版' } satisfies EbookAccess)
  // Nine pages in two chapters: index 0 is page 1, and index 8 is page 9.
  service.catalogs.mockReset().mockResolvedValue([{ catalogName: '一', pns: 1, pne: 5 }, { catalogName: '二', pns: 6, pne: 9 }])
  service.page.mockReset().mockImplementation(async (_, pageNo: number) => answerOf(pageNo))
  service.auth.mockReset()
})

/**
 * The screen is as wide as the page, 100, so the regions keep their coordinates and taps can be
 * given in the same numbers.
 */
const create = () => createEbookReader({ user: () => user, viewport: () => ({ width: 100, height: 800, navHeight: 50 }), audio: () => audio, service })

/**
 * The same order as in the app: load takes the book and place from the query, and show then
 * fetches the contents and the first pages.
 */
async function open(query: Record<string, string> = { book_id: '5' }) {
  const reader = create()
  reader.load(query)
  await reader.show()
  return reader
}

test('each book opens where it was left, a new one at its start, all as fast as before', async () => {
  const first = await open()
  await first.change(6)
  first.speed('1.5')
  first.hide()
  expect((await open()).state).toMatchObject({ index: 6, speed: '1.5' })
  const second = await open({ book_id: '6' })
  expect(second.state).toMatchObject({ index: 0, speed: '1.5' })
  await second.change(2)
  second.hide()
  expect([(await open()).state.index, (await open({ book_id: '6' })).state.index]).toEqual([6, 2])
  // A place named in the query goes before the stored one, even if it is 0.
  expect((await open({ book_id: '5', currentSwiper: '0' })).state.index).toBe(0)
  // 99 lies beyond the book and is cut to 8, the index of its last page.
  expect((await open({ book_id: '5', currentSwiper: '99' })).state.index).toBe(8)
})

test('books that lie over each other are read equally fast, and the last one read keeps its place', async () => {
  const below = await open()
  below.hide()
  const above = await open({ book_id: '6' })
  above.speed('2.0')
  above.hide()
  await below.show()
  expect(below.state.speed).toBe('2.0')
  below.hide()
  await above.show()
  await above.change(3)
  above.hide()
  // This reader is already hidden, so closing it saves nothing. Otherwise book 5 would be stored
  // as the last one read.
  below.dispose()
  expect((await open({ book_id: '6' })).state.index).toBe(3)
})

test('a book goes on where it was read on in a page above it, and otherwise stays as it is', async () => {
  const below = await open()
  below.tap(0, 10, 15)
  below.hide()
  await below.show()
  // The place is unchanged, so showing the book again leaves the tapped line marked.
  expect(below.state).toMatchObject({ index: 0, selected: 1 })
  below.hide()
  const above = await open()
  await above.change(7)
  above.hide()
  await below.show()
  // Moving from index 0 to 7 clears the mark, loads page 8 with its neighbours 7 and 9, and drops
  // pages 1 and 2, which are more than three away.
  expect([below.state.index, below.state.selected, Object.keys(below.state.loaded)]).toEqual([7, -1, ['7', '8', '9']])
})

test('a textbook with a reader of its own can be tried again if that page doesn\'t open', async () => {
  service.access.mockResolvedValue({ method: 'h5', buy_link: 'https://reader.example/' })
  // Only the first attempt fails. The refresh below falls back to the mock's own answer, a
  // success.
  vi.mocked(navigate).mockResolvedValueOnce({ status: 'failed', url: '' })
  const reader = await open()
  expect([reader.state.failure, reader.state.isDeadEnd]).toEqual(['页面打开失败，请重试', false])
  await reader.refresh()
  expect(reader.state.failure).toBe('')
})

test('a book that another one took the place of opens where that one was left', async () => {
  storage.setRaw(KEY, { book_id: 8, currentSwiper: 3 })
  // An earlier version has stored that; the next book leaves it alone.
  const other = await open({ book_id: '6' })
  other.hide()
  // The service answers the request for book 5 with book 8, so the place stored for 8 applies.
  service.access.mockResolvedValue({ book_id: 8 })
  expect((await open()).state).toMatchObject({ bookId: 8, index: 3 })
})

test('a book whose contents name no page is left again: asking once more would bring the same', async () => {
  service.catalogs.mockResolvedValueOnce([])
  expect((await open()).state).toMatchObject({ failure: '课本目录为空', isDeadEnd: true })
})

test('a phone that locks while the book opens finds it open afterwards', async () => {
  const reader = create()
  reader.load({ book_id: '5' })
  const opening = reader.show()
  // Hiding comes before the service has answered, so what arrives afterwards must not fill the
  // state.
  reader.hide()
  await opening
  expect(reader.state).toMatchObject({ loading: false, pages: [] })
  // Without pages there is no place worth saving, and an earlier one would be overwritten.
  expect(storage.getRaw(KEY)).toBeNull()
  await reader.show()
  expect(reader.current.value?.pageNo).toBe(1)
})

test('a finger finds the line under it; one without a sound ends what is heard', async () => {
  const { tap, state } = await open()
  // 10.9 is cut to 10, which is the lower edge of region 0 and the upper edge of region 1. The
  // first one wins.
  tap(0, 20, 10.9)
  expect([audio.src, state.selected]).toEqual(['/1-a.mp3', 0])
  audio.stop.mockClear()
  // x = 80 lies right of all regions, which end at 50. The mark goes, but the sound isn't stopped.
  tap(0, 80, 5)
  expect([state.selected, audio.stop.mock.calls.length]).toEqual([-1, 0])
  // Region 2 belongs to the clip with an empty address: here the sound is stopped as well.
  tap(0, 20, 25)
  expect([state.selected, audio.stop.mock.calls.length]).toEqual([-1, 1])
  // Page index 1 isn't the current one, as happens with a neighbour in the swiper, so the tap is
  // ignored.
  tap(1, 20, 5)
  expect(state.selected).toBe(-1)
})

test('reading on skips tips and silence, turns the pages, and ends with the book', async () => {
  const { state, tap, toggle, place, change } = await open()
  await change(7)
  toggle('repeat')
  toggle('continuous')
  // The two modes exclude each other: switching one on switches the other off.
  expect(state.repeat).toBe(false)
  tap(7, 20, 5)
  const heard = [audio.src]
  for (let i = 0; i < 3; i++) {
    audio.ended()
    await vi.advanceTimersByTimeAsync(500)
    heard.push(audio.src)
  }
  // After clip 0 of page 8 come the tips at 1 and the silence at 2, both skipped, then clip 3.
  // Nothing follows it there, so page 9 begins at its clip 0.
  expect(heard).toEqual(['/8-a.mp3', '/8-b.mp3', '/9-a.mp3', '/9-b.mp3'])
  expect([state.index, place.value.chapter]).toEqual([8, 1])
  audio.ended()
  await vi.advanceTimersByTimeAsync(500)
  expect(state.continuous).toBe(false)
  expect(toast).toHaveBeenLastCalledWith({ title: '连读完毕' })
})

test('reading on stops where another app takes the sound, and goes on with the next tap', async () => {
  const { state, tap, toggle } = await open()
  toggle('continuous')
  tap(0, 20, 5)
  // The pause before this clip is only told now.
  audio.pause()
  // The sound says it isn't paused, so this is a late message and the clip goes on.
  expect(state.playing).toBe(true)
  audio.paused = true
  audio.pause()
  // Only the playing ends. The mode stays on, which is why the next tap reads on from there.
  expect([state.playing, state.continuous]).toEqual([false, true])
  tap(0, 20, 5)
  audio.ended()
  await vi.advanceTimersByTimeAsync(500)
  expect([audio.src, state.playing]).toEqual(['/1-b.mp3', true])
})

test('reading on comes back after a dead spot, with the line or the page that was missing', async () => {
  const { state, tap, toggle } = await open()
  toggle('continuous')
  toast.mockClear()
  tap(0, 20, 5)
  // The wait grows from two to five seconds when the retry fails as well, and each retry takes the
  // same line again.
  for (const pause of [2000, 5000]) {
    audio.src = ''
    audio.failed()
    expect(state.playing).toBe(false)
    await vi.advanceTimersByTimeAsync(pause)
    expect([audio.src, state.playing]).toEqual(['/1-a.mp3', true])
  }

  // A tap drops the comeback, so the waits start from two seconds again further down.
  tap(0, 20, 35)
  // The second page has come. The third doesn't, though each line of the second asks for it, too.
  for (let i = 0; i < 3; i++) service.page.mockRejectedValueOnce({ errMsg: 'request:fail' })
  const heard = []
  for (let i = 0; i < 3; i++) {
    audio.ended()
    await vi.advanceTimersByTimeAsync(500)
    heard.push(audio.src)
  }
  // The book has already moved to index 2, the missing page, while the sound still holds the last
  // address of page 2.
  expect([heard, state.index, state.playing]).toEqual([['/2-a.mp3', '/2-b.mp3', '/2-b.mp3'], 2, false])
  await vi.advanceTimersByTimeAsync(2000)
  expect([audio.src, state.playing]).toEqual(['/3-a.mp3', true])
  // Two failed clips and three failed requests for page 3 give one message each.
  expect(toast.mock.calls).toEqual([[{ title: '音频播放失败，请重试' }], [{ title: '网络不太好，请稍后再试' }]])
})

test.each<[string, (reader: Awaited<ReturnType<typeof open>>) => unknown]>([
  ['has turned the page', ({ change }) => change(1)],
  ['has ended reading on', ({ toggle }) => toggle('continuous')],
  ['has gone elsewhere', ({ hide }) => hide()],
])('who %s in a dead spot hears nothing when the network is back', async (_, act) => {
  const reader = await open()
  reader.toggle('continuous')
  reader.tap(0, 20, 5)
  // From here a retry is waiting, and each of the three acts has to keep it from playing.
  audio.failed()
  await act(reader)
  audio.play.mockClear()
  // Ten minutes are far longer than the waits seen above, so a retry that was merely put off would
  // show.
  await vi.advanceTimersByTimeAsync(600_000)
  expect(audio.play).not.toHaveBeenCalled()
})

test('one clip is repeated until something else is done', async () => {
  const { tap, toggle, change } = await open()
  toggle('repeat')
  tap(0, 20, 35)
  audio.play.mockClear()
  audio.ended()
  await vi.advanceTimersByTimeAsync(500)
  expect([audio.src, audio.play.mock.calls.length]).toEqual(['/1-b.mp3', 1])
  audio.ended()
  // The page is turned within the half second before the repetition, which cancels it.
  await change(1)
  await vi.advanceTimersByTimeAsync(500)
  expect(audio.play).toHaveBeenCalledTimes(1)
})

test.each(['continuous', 'repeat'] as const)('whoever ends the mode "%s" between two lines hears nothing more, and the screen may go dark', async (mode) => {
  const { state, tap, toggle } = await open()
  toggle(mode)
  tap(0, 20, 5)
  audio.play.mockClear()
  audio.ended()
  // The next clip is already due in half a second. When the timer fires, neither mode is on, so it
  // plays nothing and playing becomes false.
  toggle(mode)
  await vi.advanceTimersByTimeAsync(500)
  expect([state.playing, audio.play.mock.calls.length]).toEqual([false, 0])
})

test('a page that fails can be asked for again, and one that comes too late is dropped', async () => {
  const { change, page, lostPicture, state } = await open()
  service.page.mockRejectedValueOnce({ errMsg: 'request:fail' })
  await change(4)
  expect(state.missing).toEqual({ 5: '网络不太好，请稍后再试' })
  await Promise.all([page(4), page(4)])
  // Two requests for page 5 in all: the one that failed, and one shared by both calls made at the
  // same time.
  expect(service.page.mock.calls.filter(([, pageNo]) => pageNo === 5)).toHaveLength(2)
  expect(state.loaded[5]?.pageNo).toBe(5)
  // The answer had come, but the picture didn't load: the page counts as missing again.
  lostPicture(5)
  expect([state.loaded[5], state.missing[5]]).toEqual([undefined, '课本页加载失败，请重试'])
  await page(4)
  expect([state.loaded[5]?.pageNo, state.missing[5]]).toEqual([5, undefined])

  let arrive = (_: EbookPageAnswer) => {}
  service.page.mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }))
  const late = page(7)
  await change(0)
  arrive(answerOf(8))
  await late
  // Back at index 0, page 8 is seven away and is dropped on arrival, as are pages 5 and 6. Page 4
  // is three away and stays.
  expect(Object.keys(state.loaded)).toEqual(['1', '2', '4'])
})

test('another pupil gets nothing of the former one but the place', async () => {
  const reader = await open()
  await reader.change(2)
  reader.hide()
  user = { userid: 2 } as UserRecord
  reader.forget()
  // The index survives, so the next pupil's book opens at page 3, but with access asked for anew.
  expect(reader.state).toMatchObject({ access: null, pages: [], loaded: {}, index: 2 })
  await reader.show()
  expect(service.access).toHaveBeenLastCalledWith(5, user)
  expect(reader.current.value?.pageNo).toBe(3)
})

test('the licence is shown once it has a text', async () => {
  const { auth, state } = await open()
  // A blank text counts as a failure, and the pupil gets the general message.
  service.auth.mockResolvedValueOnce(' ')
  await auth()
  expect(toast).toHaveBeenLastCalledWith({ title: '版权核验加载失败，请重试' })
  service.auth.mockResolvedValue('《语文》')
  await Promise.all([auth(), auth()])
  // One call for the blank answer and one for the pair: the second of two simultaneous calls finds
  // a check under way and returns.
  expect(service.auth).toHaveBeenCalledTimes(2)
  expect(state).toMatchObject({ qr: '《语文》', scan: true })
})
