/*
 * Plays whole visits to the practice page on a fake clock. A case opens a page on a device, moves
 * it with start, read, pass, answer or breakOff, then leaves it or restarts the device, opens it
 * again, and compares the state with the calls that the server took. The set runs once for reading
 * and once for reciting, which store their parts under different paths. Drafts lie in a database
 * in memory that outlasts a restart, so a case can tell a page that was left from an app that was
 * closed.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { DoneAlready } from '@/core/api/errors'
import { COMPLETE_TASK } from '@/core/points/api'
import { database } from '@/platform/database'
import { homeworkPlace } from '@/study/drafts/draft'
import { dateOf } from '@/study/drafts/homeworkDates'
import { ANSWER_CHALLENGE, COUNT_STUDY, ENTER_CONTEST, HAND_IN_HOMEWORK, HAND_IN_LEVEL_TASK, NOTE_MISTAKES, REVIEW_DAY_DONE, STORE_READING, STORE_RECITAL, type StoringPath } from '@/study/outbox/paths'
import type { Paper } from '@/study/readings/paper'
import type { PracticeMode } from './modes'
import type { PracticeProfile } from './options'
import { createDevice, type Device, openPractice, poem, story } from './testing'
import { handIn, heldResult, orReadAgain } from './view/actions'

/*
 * Everything that may happen to a child that reads a text aloud: with real models, readings and outbox, on a device with a server,
 * a speech service and a network that the test moves. Whoever changes how a reading goes on begins here.
 */

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

/**
 * The mock must be made in vi.hoisted, because vitest moves vi.mock above the imports and its
 * factory would otherwise meet a constant that isn't initialised yet.
 */
const showModal = vi.hoisted(() => vi.fn())
// The other dialogs stay real. A plain vi.fn() returns undefined, so a case that reaches a
// question has to give showModal an answer first.
vi.mock('@/platform/dialogs', async original => ({ ...await original<object>(), showModal }))

/**
 * The class asks for a score of 80. The scores in the homework cases are chosen around that
 * number, so changing it here changes what many of them prove.
 */
const homework = { homework_id: '5', memberid: '70', submit_score: '80' }
const level = { from: 'summer_plan_homework', plan_id: '4', student_id: '70' }
/**
 * Milliseconds, as vitest's timers take them. The page's own pass counts in seconds and is
 * therefore given HOUR / 1000.
 */
const HOUR = 60 * 60 * 1000

beforeEach(async () => {
  vi.useFakeTimers()
  // A Sunday evening. Cases rely on the day: one opens a contest of 2026-03-09 as another day, and
  // one lets 16 hours pass to arrive at Monday morning.
  vi.setSystemTime('2026-03-08T18:00:00+08:00')
  localStorage.clear()
  // Drafts are meant to outlast a page, so what one case left behind would be found by the next
  // and be taken up as a half-read text.
  await database.remove('')
})

// The store path goes into the page and is also what taken() counts by, so a part that was stored
// under the other mode's path would show up as not stored.
describe.each<{ mode: PracticeMode, store: StoringPath }>([
  { mode: 'read', store: STORE_READING },
  { mode: 'recite', store: STORE_RECITAL },
])('a text to $mode', ({ mode, store }) => {
  type Setting = NonNullable<Parameters<typeof openPractice>[0]>

  // A case's setting is spread after the defaults and can replace the text, or take the store path
  // away with undefined. The query alone is merged, so entrance stays "textbook" unless the case
  // names another.
  const open = (device: Device, setting: Setting = {}) =>
    openPractice({ mode, storePath: store, article: story, device, ...setting, query: { entrance: 'textbook', ...setting.query } })

  // Restarts the device without telling the page, as when a system ends the app. Advancing by zero
  // milliseconds lets pending promises and timers that are due run before the case goes on.
  async function closeApp(device: Device): Promise<void> {
    device.restart()
    await vi.advanceTimersByTimeAsync(0)
  }

  /** What the server has taken, by the number of calls. */
  const taken = ({ server }: Device) => ({
    parts: server.taken(store).map(({ sentence_index }) => sentence_index),
    records: new Set(server.taken(store).map(({ record_id }, index) => index ? record_id : 1)).size,
    points: server.taken(COMPLETE_TASK).length,
    counted: server.taken(COUNT_STUDY).length,
    homework: server.taken(HAND_IN_HOMEWORK).length,
    levels: server.taken(HAND_IN_LEVEL_TASK).length,
  })
  // What taken() gives when nothing has arrived. Cases spread it and name only what differs, so a
  // call nobody expected makes the comparison fail.
  const nothing = { parts: [], records: 0, points: 0, counted: 0, homework: 0, levels: 0 }
  // Three parts in one record. The first call can't know its record yet and is counted as 1; the
  // later two must carry that same 1, or the set would grow beyond one entry. Points and the study
  // count come once for the text, not once for a part.
  const wholeStory = { parts: [0, 1, 2], records: 1, points: 1, counted: 1, homework: 0, levels: 0 }
  const wholePoem = { ...wholeStory, parts: [0] }

  type Page = Awaited<ReturnType<typeof open>>

  /** Reads the next parts, the first one included, and waits for their scores. */
  async function readParts(page: Page, count: number, scores: number[] = []): Promise<void> {
    // With a count of 0 nothing is read, which the case of the lost microphone uses. A score that
    // isn't given is passed on as undefined and left to page.read.
    for (let part = 0; part < count; part++) {
      // From "ready" the text is begun with start, otherwise next goes on to the following part.
      // That lets the helper continue a half-read text that was opened again.
      if (page.state.phase === 'ready') await page.start()
      else page.practice.next()
      await page.read(scores[part])
    }
  }

  /** Reads to the end, and the speech service can't be reached. */
  async function readUnscored(page: Page): Promise<void> {
    await page.start()
    await page.pass(5)
    page.practice.finish()
    // Within this second the finished recording gets on its way to the speech service. A
    // connection that broke before would have nothing to break off.
    await page.pass(1)
    // The connection fails twice in a row, and after the second time the page stands at
    // "unscored", as later cases check.
    await page.breakOff('连接已断开', true)
    await page.breakOff('连接已断开', true)
  }

  test('a poem: the report opens by itself', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await readParts(page, 1)
    // navigate is called when a report opens, so the 1 is the report. The page itself is back at
    // "ready", free for another reading.
    expect([page.navigate.mock.calls.length, page.state.phase, taken(device)]).toEqual([1, 'ready', wholePoem])
  })

  test.each([['left', false], ['closed', true]])('a poem %s before its score, and opened again before it comes: its report opens by itself', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.pass(1)
    if (isClosed) await closeApp(device)
    else await page.leave()
    const later = await open(device, { article: poem })
    // The second page takes over the recording that waits for its score, and doesn't ask for
    // another reading. As it is open when the answer comes, the report opens without a tap.
    expect(later.state.phase).toBe('assessing')
    await later.answer()
    expect([later.navigate.mock.calls.length, taken(device)]).toEqual([1, wholePoem])
  })

  test('a poem whose score came while its pupil was away: its stars stand there, and the way to the report', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.leave()
    await page.answer()
    const later = await open(device, { article: poem })
    // Nobody was there to see the score, so nothing may open by itself on return: navigate stays
    // at 0 until createReport is called.
    expect([later.state.phase, later.state.stars, later.navigate.mock.calls.length]).toEqual(['done', 3, 0])
    await later.practice.createReport()
    expect([later.navigate.mock.calls.length, taken(device)]).toEqual([1, wholePoem])
  })

  test('a hand-in without a network closes its question, and tells that it waits', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await readParts(page, 1)
    device.server.isOnline = false
    // Not awaited: the hand-in finds no network, and under a fake clock no time would pass while
    // the case stood waiting for it. The five seconds below move it on.
    void page.practice.createReport()
    await page.pass(5)
    expect(page.state).toMatchObject({ modal: '', phase: 'unsaved' })
  })

  test.each([['left', false], ['closed', true]])('a long text %s after its last part: points and level count once, and next time it begins anew', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { query: level })
    await readParts(page, 3)
    if (isClosed) await closeApp(device)
    else await page.leave()
    const later = await open(device, { query: level })
    // The level was handed in although nobody tapped. A second hand-in on opening the text again
    // would show as levels: 2.
    expect([later.state.phase, taken(device)]).toEqual(['ready', { ...wholeStory, levels: 1 }])
  })

  test.each([
    ['stored', 'left'], ['stored', 'closed'],
    ['being scored', 'left'], ['being scored', 'closed'],
    ['without a network', 'left'], ['without a network', 'closed'],
  ])('left after part 2 of 3, which is %s, and %s: it goes on with part 3, in the same record', async (step, how) => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 1)
    page.practice.next()
    if (step === 'stored') await page.read()
    else {
      // The other two steps begin alike: part 2 is recorded and finished, and its score is still
      // due. Two broken connections then turn it into a recording that waits for the network.
      await page.pass(5)
      page.practice.finish()
      await page.pass(1)
      if (step === 'without a network') {
        await page.breakOff('连接已断开', true)
        await page.breakOff('连接已断开', true)
      }
    }
    if (how === 'closed') await closeApp(device)
    else await page.leave()
    // Showing the app again sends what waits to the speech service once more, so that the answer
    // two lines below has a request to answer.
    device.wake()
    await page.pass(0)
    if (step !== 'stored') await page.answer()
    // An hour for anything that is repeated in the background. A part sent twice would show as [0,
    // 1, 1, 2], a new record as records: 2.
    await page.pass(HOUR / 1000)

    const later = await open(device)
    // index counts from 0, so 1 is part 2. The next call of readParts therefore reads part 3,
    // which reaches the server as sentence_index 2.
    expect(later.state).toMatchObject({ phase: 'done', index: 1 })
    await readParts(later, 1)
    await later.practice.createReport()
    expect([later.navigate.mock.calls.length, taken(device)]).toEqual([1, wholeStory])
  })

  test('on a full device a half-read text goes on for as long as the app is open', async () => {
    const device = createDevice()
    // With each write refused the progress lives in memory alone. The page is left but the device
    // isn't restarted, so the second page can still find it.
    const full = vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
    const page = await open(device)
    await readParts(page, 2)
    await page.leave()
    const later = await open(device)
    expect(later.state).toMatchObject({ phase: 'done', index: 1 })
    await readParts(later, 1)
    expect(taken(device)).toEqual(wholeStory)
    full.mockRestore()
  })

  test('homework read on a full device without a network is written down when the app is shown and there is room: it reaches its class though the app has ended', async () => {
    const device = createDevice()
    // From here on the speech service answers by itself with 90, so this case needs no
    // page.answer, which wouldn't work once the app has ended.
    device.speech.hears = 90
    device.server.isOnline = false
    const full = vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
    const page = await open(device, { article: poem, query: homework })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.pass(1)
    // Nothing could be written, so closing the app now would lose the reading. isOnlyHere must
    // turn false before the case may close it.
    expect(page.practice.isOnlyHere).toBe(true)
    // The room comes back before the app is shown, because wake is the moment at which writing is
    // tried again.
    full.mockRestore()
    device.wake()
    await page.pass(1)
    expect(page.practice.isOnlyHere).toBe(false)
    await closeApp(device)
    device.server.isOnline = true
    device.wake()
    await vi.advanceTimersByTimeAsync(HOUR)
    expect(taken(device).homework).toBe(1)
  })

  test('a text that is opened above itself, perhaps from its ranking, goes on in whichever page comes into view', async () => {
    const device = createDevice()
    const below = await open(device)
    below.practice.hide()
    const above = await open(device)
    await readParts(above, 1)
    above.practice.next()
    await above.pass(5)
    above.practice.hide()
    // The lower page is shown before the upper one is disposed of, and without waiting for it, so
    // the text must change hands in this order, too. The pass(0) below lets both finish.
    void below.practice.show()
    above.practice.dispose()
    await below.pass(0)
    // Part 2 had been recorded for five seconds when its page was hidden and then disposed of. It
    // doesn't count, and the lower page stands after part 1, index 0.
    expect(below.state).toMatchObject({ phase: 'done', index: 0 })
    await readParts(below, 2)

    below.practice.hide()
    // A third page finishes the text while the lower one is hidden. On return that one has to
    // notice that its parts are used up, and stand at "ready" instead of offering them again.
    const another = await open(device)
    await another.practice.createReport()
    await another.leave()
    await below.practice.show()
    expect([below.state.phase, taken(device)]).toEqual(['ready', wholeStory])
    await readParts(below, 1)
    expect(below.state.phase).toBe('done')
  })

  test('whoever goes back while part 3 is recorded reads only that one again', async () => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 2)
    page.practice.next()
    await page.pass(5)
    await page.leave()
    // The recording was dropped when the page was left, so this answer finds nobody. Parts 1 and 2
    // remain, and part 3 isn't stored.
    await page.answer()
    expect((await open(device)).state).toMatchObject({ phase: 'done', index: 1 })
    expect(taken(device).parts).toEqual([0, 1])
  })

  /** What a ranking or a report leaves behind that asks for certain paragraphs. */
  const wishKey = mode === 'read' ? 'level_and_sections' : 'recite_sections'

  test('other paragraphs, or another level, are asked for: a half-read text goes on as it was, and they are chosen when it begins anew', async () => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 2)
    await page.leave()
    // The wish stays in the storage until a page takes it. The half-read text keeps its own
    // choice, [1, 2, 3] at level 1, because parts already read would not fit another one.
    device.storage.setRaw(wishKey, { read_sections: [3], level: 2 })
    const later = await open(device)
    expect(later.state).toMatchObject({ phase: 'done', index: 1, selected: [1, 2, 3], level: 1 })
    // With true it begins anew without a question. Without it showModal would be asked, and has no
    // answer in this case.
    await later.practice.beginAnew(true)
    // The wish for paragraph 3 comes into force now. Its level applies to reading only; for
    // reciting the level stays 1.
    expect(later.state).toMatchObject({ phase: 'ready', selected: [3], level: mode === 'read' ? 2 : 1 })
  })

  test.each([
    ['a class', homework],
    ['a level of the holidays', level],
    ['a rival', { pkMode: '1', targetRecordId: '9', pk_sections: '1,2,3' }],
  ])('what somebody else has chosen for %s stays, whatever is asked for', async (_, query) => {
    const device = createDevice()
    // The query wins over the stored wish. Had the wish counted, selected would be [3], and a
    // pupil would hand in other paragraphs than those asked for.
    device.storage.setRaw(wishKey, { read_sections: [3], level: 2 })
    expect((await open(device, { query })).state).toMatchObject({ phase: 'ready', selected: [1, 2, 3], level: 1 })
  })

  test.each([['whose text doesn\'t load', {}], ['of a homework', { query: homework }]])('what was asked for on a page %s counts for no other text', async (_, setting) => {
    const device = createDevice()
    const half = await open(device)
    await readParts(half, 2)
    await half.leave()
    device.storage.setRaw(wishKey, { read_sections: [3], level: 2 })
    // This page can't follow the wish, but must use it up all the same. If it stayed in the
    // storage, one of the two texts opened below would follow it: the half-read one, or the one
    // with the id 13.
    const failing = await open(device, { article: poem, ...setting, query: { id: '', ...'query' in setting && setting.query } })
    await failing.leave()
    expect((await open(device)).state).toMatchObject({ phase: 'done', index: 1 })
    expect((await open(device, { query: { id: '13' } })).state).toMatchObject({ phase: 'ready', selected: [1, 2, 3], level: 1 })
  })

  test.each([['hidden', true], ['beside it', false]])('a text that is opened again in a second window, the first one %s, goes on there, and back in the first one as it is by then', async (_, isHidden) => {
    const device = createDevice()
    const first = await open(device)
    await readParts(first, 1)
    if (isHidden) first.practice.hide()
    // Kept before openWindow puts another app in its place, because closeWindow needs the first
    // one further down.
    const { app } = device
    device.openWindow()
    const second = await open(device)
    expect(second.state).toMatchObject({ phase: 'done', index: 0 })
    await readParts(second, 1)

    if (isHidden) await first.practice.show()
    // A tap brings it back. The microphone is asked for in a tap of its own.
    else await first.practice.start()
    await first.pass(0)
    // A text belongs to one window at a time. As the first takes it back, with the part that was
    // read meanwhile, the second falls to "ready", though it had read that part itself.
    expect([first.state, second.state]).toMatchObject([{ phase: 'done', index: 1 }, { phase: 'ready' }])
    device.closeWindow(app)
    await second.practice.show()
    await readParts(second, 1)
    expect([second.state.phase, taken(device)]).toEqual(['done', wholeStory])
  })

  test.each([['in an older window, which comes into view', true], ['in a second one beside it', false]])('a text is opened %s, while the first one records it: what was read until then is scored there, as after a locked phone', async (_, isOlder) => {
    const device = createDevice()
    const older = await open(device)
    await readParts(older, 1)
    older.practice.hide()
    device.openWindow()
    const first = await open(device)
    first.practice.next()
    await first.pass(5)
    // Either the first window is hidden and an older page comes into view, or both stay visible
    // side by side. That decides whether the first one has anybody to tell about it.
    if (isOlder) {
      first.practice.hide()
      void older.practice.show()
    }
    else device.openWindow()
    const second = isOlder ? older : await open(device)
    await second.pass(0)
    // A visible page says that its recording was interrupted; a hidden one stays silent. The new
    // window shows at once what was stored, part 1.
    expect([first.state.phase, first.toast(), second.state]).toMatchObject(['ready', isOlder ? undefined : '录音中断了，课文已在另一个窗口打开', { phase: 'done', index: 0 }])
    // A second later the five seconds of part 2 arrive from the first window and are scored here
    // as index 1. They count as broken off, since nobody had finished them.
    await second.pass(1)
    expect([first.state.phase, second.state]).toMatchObject(['ready', { phase: 'assessing', index: 1 }])
    await second.answer()
    expect(second.state).toMatchObject({ phase: 'done', index: 1, isBrokenOff: true })
    await readParts(second, 1)
    expect([second.state.phase, taken(device)]).toEqual(['done', wholeStory])
  })

  test('whoever is being counted in while the sound of another window comes gets that scored', async () => {
    const device = createDevice()
    const first = await open(device)
    await first.start()
    await first.pass(5)
    device.openWindow()
    const second = await open(device)
    // Not awaited, so the count-in is still running when the other window's recording arrives.
    // That recording goes first: the page assesses it instead of recording.
    void second.practice.start()
    await second.pass(10)
    expect(second.state.phase).toBe('assessing')
    await second.answer()
    expect(second.state).toMatchObject({ phase: 'done', index: 0, isBrokenOff: true })
  })

  test('whoever reads on at once in the second window is not disturbed by what the first one had recorded', async () => {
    const device = createDevice()
    const first = await open(device)
    await readParts(first, 1)
    first.practice.next()
    await first.pass(5)
    device.openWindow()
    const second = await open(device)
    // Here no time is left for the hand-over; the second window reads part 2 itself. The parts are
    // [0, 1, 2] in the end, so what the first window had of part 2 was not stored beside it.
    await readParts(second, 2)
    expect([second.state.phase, taken(device)]).toEqual(['done', wholeStory])
  })

  test('a second window takes the text away while it is still loading: it comes all the same, and disturbs nobody who reads it there', async () => {
    const device = createDevice()
    // The text comes after six seconds of the fake clock. They pass while the second window opens,
    // starts and records, so the first page finishes loading only when the text already belongs to
    // the other.
    const opening = open(device, { article: new Promise(resolve => setTimeout(resolve, 6000, story)) })
    await vi.advanceTimersByTimeAsync(0)
    device.openWindow()
    const second = await open(device)
    await second.start()
    await second.pass(3)
    const first = await opening
    expect([first.practice.article, first.state.phase, second.state.phase]).toEqual([story, 'ready', 'recording'])
    await second.read()
    // This start doesn't record. The first window had lost the text, so the tap brings it back as
    // it stands by now, with part 1 read elsewhere.
    await first.practice.start()
    expect(first.state).toMatchObject({ phase: 'done', index: 0 })
  })

  test.each([['on its way', 1], ['not even asked for', 0]])('a score that is %s comes to the second window, and is stored once', async (_, seconds) => {
    const device = createDevice()
    const first = await open(device, { article: poem, query: { ...homework, entrance: 'homework' } })
    await first.start()
    await first.pass(5)
    first.practice.finish()
    // After one second the recording is on its way to the speech service, after none it hasn't
    // been asked about yet. Both must end the same in the second window.
    await first.pass(seconds)
    device.openWindow()
    const second = await open(device, { article: poem, query: { ...homework, entrance: 'homework' } })
    await second.pass(1)
    expect([first.state.phase, second.state.phase]).toEqual(['ready', 'assessing'])
    await second.answer()
    expect(second.state.modal).toBe('score')
    // The hand-in happens in the second window alone. If the first one still held the recording,
    // the store path or the homework would show two calls.
    await second.practice.createReport()
    expect(taken(device)).toEqual({ ...wholePoem, homework: 1 })
  })

  test.each([['the first', 0, { phase: 'ready' }], ['a later', 2, { phase: 'done', index: 1 }]])('the microphone is gone when %s part is to be recorded: the page says so, and shows what there is', async (_, count, expected) => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, count)
    device.speech.isDeaf = true
    if (count) page.practice.next()
    else await page.start()
    await page.pass(1)
    // The page falls back to what it showed before the attempt: "ready" when nothing was read,
    // else the last finished part. The failed one can then be read as usual.
    expect([page.state, page.toast()]).toMatchObject([expected, '录音失败，请检查麦克风是否可用后重试'])
    device.speech.isDeaf = false
    await readParts(page, 3 - count)
    expect(taken(device)).toEqual(wholeStory)
  })

  // Long enough to be a part of its own. Put first it moves the parts that were already read, put
  // last it makes a fourth one.
  const another = '四'.repeat(200)

  test.each([
    ['the same text for another homework', { query: { ...homework, homework_id: '6' } }],
    ['the text of a contest on another day', { query: { day: '2026-03-09' } }],
  ])('%s begins anew', async (_, setting) => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 2)
    await page.leave()
    // A draft belongs to the text together with what it is read for. The two parts were read for
    // nobody, so neither the homework nor the contest day finds them.
    expect((await open(device, setting)).state.phase).toBe('ready')
  })

  test.each([
    ['half read', 2, `课文有修改，请重新${mode === 'read' ? '朗读' : '背诵'}`],
    ['read to its end', 3, undefined],
  ])('a text that was changed since it was %s begins anew, and says why if anything is lost', async (_, count, toast) => {
    const device = createDevice()
    const page = await open(device, { query: homework })
    await readParts(page, count)
    await page.leave()
    const later = await open(device, { article: { ...story, full_text: [another, ...story.full_text] }, query: homework })
    expect([later.state.phase, later.toast()]).toEqual(['ready', toast])
  })

  test.each([
    ['the whole text, which has grown since', [], [...story.full_text, another], [1, 2, 3, 4]],
    ['paragraphs of which the text has lost one since', [1, 2, 3], story.full_text.slice(0, 2), [1, 2]],
  ])('a class wants %s: whoever begins anew reads what is wanted now', async (_, teacherChoice, full_text, wanted) => {
    // An empty choice stands for the whole text, so a fourth paragraph makes it [1, 2, 3, 4]. A
    // choice of [1, 2, 3] is cut to what still exists: [1, 2].
    const device = createDevice()
    const page = await open(device, { query: homework, teacherChoice })
    await readParts(page, 1)
    await page.leave()
    const later = await open(device, { article: { ...story, full_text }, query: homework, teacherChoice })
    // Not each change to a text costs the part that was read. Where it survives, the pupil has to
    // begin anew before the new choice shows.
    if (later.state.phase === 'done') await later.practice.beginAnew(true)
    expect(later.state).toMatchObject({ phase: 'ready', selected: wanted })
  })

  test.each([['left', false], ['closed', true]])('homework %s before its score is handed in by itself, once', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: { ...homework, entrance: 'homework' } })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.pass(1)
    if (isClosed) await closeApp(device)
    else await page.leave()
    await page.answer()
    // Closing the app once more after the hand-in shows that nothing finished is sent again from
    // the database: homework stays at 1.
    await closeApp(device)
    expect([taken(device), device.refused.mock.calls.length]).toEqual([{ ...wholePoem, homework: 1 }, 0])
    expect(device.server.taken(HAND_IN_HOMEWORK)).toMatchObject([{ homework_id: '5', memberid: '70', record_id: 1, score: 90 }])
  })

  test('a server that has forgotten a half-read text: it begins anew, and a first part that is read once more needs nothing before it', async () => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 1)
    // forget also empties what taken() counts. The expected [0, 1] are therefore the calls since
    // then: part 1, which next(true) reads once more, and part 2.
    device.server.forget()
    page.practice.next(true)
    await page.read()
    await readParts(page, 1)
    expect([page.state.index, taken(device).parts]).toEqual([1, [0, 1]])
    device.server.forget()
    // Part 3 belongs to a record that the server no longer knows, so it can't be stored. The page
    // goes back to "ready" and gives the reason, instead of storing a text that lacks its
    // beginning.
    await readParts(page, 1)
    expect(page.state).toMatchObject({ phase: 'ready', reason: '请从头再来一遍' })
    await readParts(page, 3)
    expect(taken(device)).toMatchObject({ parts: [0, 1, 2], points: 1, counted: 1 })
  })

  test('a server that has forgotten what waits for a tap: the tap says so, and the text begins anew', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await readParts(page, 1)
    device.server.forget()
    await page.practice.createReport()
    // The question about the score is closed as well, as there is no longer anything to hand in.
    expect(page.state).toMatchObject({ phase: 'ready', modal: '', reason: '请从头再来一遍' })
    await readParts(page, 1)
    await page.practice.createReport()
    expect(taken(device).homework).toBe(1)
  })

  test('homework that is refused while its pupil is told in a dialog, and may be done again', async () => {
    const device = createDevice()
    device.server.refusals.set(HAND_IN_HOMEWORK, '练习已截止')
    const page = await open(device, { article: poem, query: homework })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.leave()
    await page.answer()
    // The pupil is on another page by now, so the message names the poem. The draft is given up
    // after the refusal, or the same hand-in would wait there again.
    expect(device.refused.mock.calls).toEqual([['《静夜思》：练习已截止', HAND_IN_HOMEWORK]])
    expect((await open(device, { article: poem, query: homework })).state.phase).toBe('ready')
  })

  test.each([['left', false], ['closed', true]])('homework whose score was seen, and which is %s, waits for a tap', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await readParts(page, 1)
    expect(page.state.modal).toBe('score')
    await page.pass(1)
    if (isClosed) await closeApp(device)
    else await page.leave()
    const later = await open(device, { article: poem, query: homework })
    // Once its score was on the screen, homework is handed in by a tap. A score that nobody saw
    // goes to the class by itself, as the case of homework left before its score shows.
    expect([later.state.phase, later.state.modal, taken(device).homework]).toEqual(['done', 'score', 0])
    await later.practice.createReport()
    expect([later.navigate.mock.calls.length, taken(device).homework]).toEqual([1, 1])
  })

  test.each([
    ['for nobody', {}, false],
    ['as homework', homework, true],
    ['against a rival', { pkMode: '1', targetRecordId: '9' }, true],
  ])('whoever has seen the score of a long text that was read %s is asked before leaving: %o', async (_, query, asks) => {
    const page = await open(createDevice(), { query })
    await readParts(page, 3)
    // isUnfinished is the reason to ask before leaving. Read for nobody, the text has been counted
    // by now; a class or a rival gets nothing until the tap.
    expect([page.state.phase, page.practice.isUnfinished]).toEqual(['done', asks])
  })

  // If the parts weigh the same, 90, 90 and 30 give 70, and a perfect last part lifts that to 93,
  // so one part is enough. With 50, 50 and 90 even 100 at the end gives 67, below the 80 asked
  // for, so the whole text must be read again.
  test.each<[string, object, object, number[]]>([
    ['a poem that begins anew', poem, { phase: 'ready' }, [30]],
    ['a long text of which only the last part is read again', story, { phase: 'done', index: 1 }, [90, 90, 30]],
    ['a long text that begins anew, as a better last part wouldn\'t help', story, { phase: 'ready' }, [50, 50, 90]],
  ])('homework whose score was below the mark, and which was left, is %s', async (_, article, expected, scores) => {
    const device = createDevice()
    const page = await open(device, { article, query: homework })
    await readParts(page, scores.length, scores)
    await page.practice.createReport()
    await page.leave()
    expect([(await open(device, { article, query: homework })).state, taken(device).homework]).toMatchObject([expected, 0])
  })

  test('the phone locks during the hand-in: it counts once, with its points, and the report opens on return', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: { ...homework, entrance: 'homework' } })
    await readParts(page, 1)
    void page.practice.createReport()
    page.practice.hide()
    await page.pass(1)
    // The hand-in goes through while the phone is locked, but a hidden page opens nothing. The
    // report waits for show().
    expect(page.navigate).not.toHaveBeenCalled()
    await page.practice.show()
    await page.pass(0)
    expect([page.navigate.mock.calls.length, taken(device)]).toEqual([1, { ...wholePoem, homework: 1 }])
  })

  test('a hand-in that waits for the network can be tried again by whoever comes back, and leads to its report', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await readParts(page, 1)
    device.server.isOnline = false
    void page.practice.createReport()
    await page.pass(5)
    await page.leave()
    const later = await open(device, { article: poem, query: homework })
    await later.pass(0)
    expect(later.state.phase).toBe('unsaved')
    device.server.isOnline = true
    // resume repeats the waiting hand-in, now with a network. It leads on to the report, as the
    // first tap would have done.
    later.practice.resume()
    await later.pass(0)
    expect([later.navigate.mock.calls.length, taken(device).homework]).toEqual([1, 1])
  })

  test('homework that waits for the network, opened again without its text, is said to be done', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await readParts(page, 1)
    device.server.isOnline = false
    void page.practice.createReport()
    await page.pass(5)
    await page.leave()
    // The refusal must win over the text that fails to load. Both the page and the toast carry its
    // words, and the pupil isn't told that the network is to blame.
    const refuseTwice = () => { throw new DoneAlready('正在交给班级') }
    const later = await open(device, { article: Promise.reject(new Error('没有网络')), query: homework, refuseTwice })
    expect([later.state.failure, later.toast()]).toEqual(['正在交给班级', '正在交给班级'])
  })

  /** The phone locks in the middle of the last part, perhaps when that is read once more, and what was read is scored. */
  async function breakLast(page: Page, score?: number): Promise<void> {
    // On the last part the argument is true, and that part is read once more; before it next goes
    // on as usual. Calling this twice in a row therefore breaks off the last part twice.
    if (page.state.phase === 'ready') await page.start()
    else page.practice.next(page.practice.isLast)
    await page.pass(5)
    // Hiding the page ends the recording as a locked phone does. Unlike finish it marks the result
    // as broken off, and the answer below still scores what was said until then.
    page.practice.hide()
    await page.answer(score)
  }

  test('a phone that locks: what was read is scored, and the pupil decides whether it counts', async () => {
    const device = createDevice()
    const page = await open(device, { query: level })
    await readParts(page, 2)
    await breakLast(page)
    await page.practice.show()
    // All three parts are stored, but neither points nor the level have been sent. These wait for
    // createReport, by which the pupil accepts the reading as it is.
    expect([page.state.phase, page.state.isBrokenOff, taken(device)]).toEqual(['done', true, { ...nothing, parts: [0, 1, 2], records: 1 }])
    await page.practice.createReport()
    expect([page.navigate.mock.calls.length, taken(device)]).toEqual([1, { ...wholeStory, levels: 1 }])
  })

  test.each([['left', false], ['closed', true]])('a last part that broke off, and whose page is %s, is to be read again', async (_, isClosed) => {
    const device = createDevice()
    const query = { channel: 'roda', day: '2', book_id: '6' }
    const page = await open(device, { query })
    await readParts(page, 2)
    await breakLast(page)
    if (isClosed) await closeApp(device)
    else await page.leave()
    const later = await open(device, { query })
    expect([later.state.phase, later.state.index, later.state.isBrokenOff]).toEqual(['done', 1, false])
    // The broken part has been stored, yet the page stands at index 1, so that part 3 is read
    // again. Reciting reports the review day here already, reading doesn't.
    expect([taken(device), device.server.taken(REVIEW_DAY_DONE).length]).toEqual([{ ...nothing, parts: [0, 1, 2], records: 1 }, mode === 'recite' ? 1 : 0])
    await readParts(later, 1)
    // Part 3 is stored a second time, in the same record, and brings the points and the count with
    // it, once.
    expect(taken(device)).toEqual({ ...wholeStory, parts: [0, 1, 2, 2] })
  })

  test.each([['left', false], ['closed', true]])('homework that a locked phone has ended, and whose page is %s: if it is good enough it waits for a tap, also after its deadline', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { query: homework })
    await readParts(page, 2)
    await breakLast(page)
    if (isClosed) await closeApp(device)
    else await page.leave()
    device.wake()
    await page.pass(HOUR / 1000)
    const later = await open(device, { query: homework })
    expect([later.state.phase, later.state.index, later.state.isBrokenOff, taken(device).homework]).toEqual(['done', 2, true, 0])
    // The homework keeps the time of its reading, not that of its score or of today. An hour, 3600
    // seconds, has passed since, so the date lies more than 3000 seconds back.
    expect(dateOf(homeworkPlace(7, '5', '70'))).toBeLessThan(Date.now() / 1000 - 3000)
    await later.practice.createReport()
    expect([taken(device).homework, device.server.taken(HAND_IN_HOMEWORK)[0]!.score]).toEqual([1, 90])
  })

  test.each([
    ['homework is kept, and waits for a tap', homework, { phase: 'done', isBrokenOff: true }],
    ['what was read for nobody is to be read again', {}, { phase: 'ready' }],
  ])('a phone has locked, and its owner comes back, but leaves before the score: %s', async (_, query, expected) => {
    const device = createDevice()
    const page = await open(device, { article: poem, query })
    await page.start()
    await page.pass(5)
    page.practice.hide()
    await page.pass(1)
    await page.practice.show()
    await page.leave()
    await page.answer()
    expect((await open(device, { article: poem, query })).state).toMatchObject(expected)
  })

  test.each([['left', false], ['closed', true]])('a level of a class\'s holidays that a locked phone has ended, and whose page is %s, waits for a tap, too', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: level })
    await breakLast(page)
    if (isClosed) await closeApp(device)
    else await page.leave()
    // A hundred hours, over four days, in which the level must neither be handed in by itself nor
    // be thrown away.
    await page.pass(100 * HOUR / 1000)
    const later = await open(device, { article: poem, query: level })
    // One tap doesn't give it up.
    showModal.mockResolvedValueOnce({ confirm: false })
    await later.practice.beginAnew()
    expect([later.state, taken(device).levels]).toMatchObject([{ phase: 'done', score: 90, isBrokenOff: true }, 0])
    await later.practice.createReport()
    expect(taken(device)).toEqual({ ...wholePoem, levels: 1 })
  })

  test('homework whose last part broke off, and breaks off once more after some words: the better recording stays', async () => {
    const device = createDevice()
    const page = await open(device, { query: homework })
    await readParts(page, 2)
    await breakLast(page)
    await page.practice.show()
    // The second break brings 20 against the earlier 90. As neither was read to its end, the
    // better one stays, and the toast says so.
    await breakLast(page, 20)
    await page.practice.show()
    expect([page.state, page.toast()]).toMatchObject([{ phase: 'done', score: 90, isBrokenOff: true }, '录音中断了，原来的成绩还在'])
    await page.practice.createReport()
    expect(taken(device).homework).toBe(1)
  })

  test('the last part of long homework broke off, and is read once more, too softly for the class: who has left before the score reads only that part again', async () => {
    const device = createDevice()
    const page = await open(device, { query: homework })
    await readParts(page, 2)
    await breakLast(page)
    await page.practice.show()
    page.practice.next(true)
    await page.pass(5)
    page.practice.finish()
    await page.leave()
    // Here the part was read to its end, so its 30 replaces the better recording that had broken
    // off. With equal weights 90, 90 and 30 give 70, which is below 80: the class refuses it, and
    // parts 1 and 2 remain.
    await page.answer(30)
    expect(device.refused.mock.calls).toEqual([['《种子的梦》：分数未达标', HAND_IN_HOMEWORK]])
    const later = await open(device, { query: homework })
    expect(later.state).toMatchObject({ phase: 'done', index: 1 })
    await readParts(later, 1)
    await later.practice.createReport()
    expect(taken(device).homework).toBe(1)
  })

  // Levels exist for reading only, so the table is empty for reciting and the case doesn't run
  // there.
  test.each(mode === 'read' ? [[1, 1], [3, 2]] : [])('a poem that broke off is read again at level %i: the server has %i records, one for each level', async (chosen, records) => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await breakLast(page)
    await page.leave()
    const later = await open(device, { article: poem })
    later.practice.level(chosen)
    await readParts(later, 1)
    // taken() counts the first call as record 1 whatever came back. To tell one record from two,
    // the ids are read from the server's answers instead.
    expect(new Set(device.server.calls.filter(({ path }) => path === store).map(({ answer }) => (answer as { record_id: number }).record_id)).size).toBe(records)
  })

  test('a last part that broke off is read again by itself, and the good ones are only given up after a question', async () => {
    const device = createDevice()
    const page = await open(device, { query: level })
    await readParts(page, 2)
    await breakLast(page)
    await page.practice.show()
    // orReadAgain adds the side button to the actions it is given. The main one is a stand-alone
    // dummy that the call needs and nobody taps.
    const { side } = orReadAgain(page.practice, { main: { text: '', icon: '', run() {} } })
    void side!.run()
    await page.read()
    expect([page.state.phase, page.state.isBrokenOff, taken(device)]).toEqual(['done', false, { ...wholeStory, parts: [0, 1, 2, 2], levels: 1 }])

    // Both answers to the question, one after the other: a no must leave all parts in place, or
    // the second round would have nothing left to give up.
    for (const [confirm, phase] of [[false, 'done'], [true, 'ready']] as const) {
      showModal.mockResolvedValueOnce({ confirm })
      await page.practice.beginAnew()
      expect(page.state.phase).toBe(phase)
    }
  })

  test('an earlier part that broke off costs nothing', async () => {
    const device = createDevice()
    const page = await open(device, { query: level })
    await breakLast(page)
    await page.practice.show()
    await readParts(page, 2)
    await page.leave()
    // Only a break in the last part waits for a decision. Here part 1 broke off and the rest was
    // read to its end, so points and level are sent without a tap.
    expect(taken(device)).toEqual({ ...wholeStory, levels: 1 })
  })

  test.each<[string, (page: Page, device: Device) => Promise<unknown>]>([
    ['left', page => page.leave()],
    ['closed', (_, device) => closeApp(device)],
    ['ended by a call, too, and left', async (page) => {
      page.practice.hide()
      await page.answer()
      await page.leave()
    }],
    ['lost, and the part before it read once more until another call', async (page) => {
      await page.breakOff()
      page.practice.next(true)
      await page.pass(5)
      page.practice.hide()
      await page.answer()
      await page.leave()
    }],
  ])('whoever begins the next part after one that broke off has decided: when that is %s, the text goes on there, and what was never reached is no mistake', async (_, end) => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 1)
    await breakLast(page, 60)
    await page.practice.show()
    page.practice.next()
    await page.pass(5)
    await end(page, device)

    const later = await open(device)
    // By going on the pupil has accepted the part that broke off: it stays at index 1 without the
    // mark, whatever became of part 3.
    expect(later.state).toMatchObject({ phase: 'done', index: 1, isBrokenOff: false })
    await readParts(later, 1)
    // The words after the break were not spoken, so they must not be noted as mistakes. The list
    // stays empty although that part scored 60.
    expect([taken(device).counted, device.server.taken(NOTE_MISTAKES)]).toEqual([1, []])
  })

  test.each(['silence', 'a lock', 'a failure'])('a good part that is read again stays when that ends in %s', async (end) => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 2)
    page.practice.next(true)
    await page.pass(5)
    if (end === 'a lock') page.practice.hide()
    if (end === 'silence') page.practice.finish()
    if (end === 'a failure') await page.breakOff()
    else await page.answer(end === 'silence' ? 0 : 40)
    await page.practice.show()
    // The three stars belong to the earlier reading. Neither silence with 0, nor a broken 40, nor
    // a lost connection may take its place.
    expect(page.state).toMatchObject({ phase: 'done', index: 1, stars: 3, isBrokenOff: false })
  })

  test('a part of which an earlier version kept no points can be read again', async () => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 1)
    await page.leave()
    const [half] = await database.all('') as unknown as { key: string, piece: Paper }[]
    // Takes the points out of the stored draft itself, between two visits. With nothing to compare
    // against, the new reading has to be accepted and not be turned down as worse.
    half!.piece.parts[0]!.result = undefined
    await database.put(half!)
    const later = await open(device)
    later.practice.next(true)
    await later.read()
    expect(later.state).toMatchObject({ phase: 'done', index: 0, stars: 3 })
  })

  const longStory = { ...story, full_text: [...story.full_text, another] }
  // Without a store path no part goes to the server, so taken() shows no parts for these texts,
  // while the homework itself is handed in as usual.
  const teachers: Setting = { storePath: undefined, profile: { fullText: true } }

  test.each<[string, Setting, (page: Page) => unknown]>([
    ['by whoever sees both scores', {}, page => page.read(60)],
    ['by whoever leaves before the second score', {}, async (page) => {
      await page.pass(5)
      page.practice.finish()
      await page.leave()
      await page.answer(60)
    }],
    ['as a teacher wrote it', teachers, page => page.read(60)],
  ])('a good last part of homework is read once more, and worse, %s: the class gets the good one', async (_, setting, readAgain) => {
    const device = createDevice()
    const page = await open(device, { ...setting, query: homework })
    await readParts(page, 3)
    // The question about the score opened after the last part. It is closed here so that the check
    // below can tell whether a worse second reading opens it again.
    page.state.modal = ''
    page.practice.next(true)
    await readAgain(page)
    // Whoever stayed sees that the old score counts and taps. Whoever left gets the homework
    // handed in by itself, again with 90 and not with 60.
    if (page.state.visible) {
      expect([page.toast(), page.state]).toMatchObject(['这次没有上次好，原来的成绩还在', { phase: 'done', stars: 3, score: 90, modal: '' }])
      await page.practice.createReport()
    }
    expect([taken(device).parts, device.server.taken(HAND_IN_HOMEWORK)]).toMatchObject([setting === teachers ? [] : [0, 1, 2], [{ score: 90 }]])
  })

  const [anew, part] = mode === 'read' ? ['重新朗读', '重读本段'] : ['重新背诵', '重背本段']

  // With equal weights 92, 92, 92 and 20 give 74, and a perfect last part makes it 94: that part
  // alone is offered, without a question. With the 20 in front even 100 at the end gives only 76,
  // so the whole text is offered, after a question, because good parts would be lost. A single
  // weak part has nothing to lose and isn't asked about.
  test.each([
    ['too weak, but a better last part is enough', longStory, [92, 92, 92, 20], part, false],
    ['too weak for any last part', longStory, [20, 92, 92, 92], anew, true],
    ['too weak, and has only one part', poem, [20], anew, false],
    ['good enough', longStory, [92, 92, 92, 92], anew, true],
    ['good enough, and has only one part', poem, [92], anew, true],
  ])('homework that is %s: one tap for a better score costs no good part', async (_, article, scores, text, asks) => {
    for (const setting of [{}, teachers]) {
      // Both settings run within one case, so the drafts of the first round have to go before the
      // second.
      await database.remove('')
      const page = await open(createDevice(), { article, ...setting, query: homework })
      await readParts(page, scores.length, scores)
      // The pupil declines. Where a question is due the page must therefore stay at "done", and a
      // text that begins anew unasked is told apart from it.
      showModal.mockReset().mockResolvedValue({ confirm: false })
      const { side } = handIn(page.practice)
      expect(side!.text).toBe(text)
      await side!.run()
      await page.pass(0)
      expect(showModal).toHaveBeenCalledTimes(asks ? 1 : 0)
      // Three endings: the question was declined, the fourth part (index 3) is being recorded at
      // once, or the poem stands at its beginning.
      expect(page.state).toMatchObject(asks ? { phase: 'done' } : text === part ? { phase: 'recording', index: 3 } : { phase: 'ready' })
    }
  })

  // A 70 stays although the class asks for 80, since with the 90 before it the mean is just 80. A
  // 20 is dropped, and when it comes first the good part behind it goes as well, which leaves
  // nothing to go on from.
  test.each([
    ['well enough', [90, 70], 1],
    ['too weakly for the class', [90, 20], 0],
    ['well enough, but the one before it too weakly', [20, 90], -1],
  ])('calls end parts of homework %s, and its reader goes on, but leaves during the next one: only what was good enough stays', async (_, scores, index) => {
    const device = createDevice()
    const page = await open(device, { article: longStory, query: homework })
    for (const [place, score] of scores.entries()) {
      // A 90 in first place is read to its end. The other parts are ended by hiding the page,
      // which needs the show() below before the next one can begin.
      if (score === 90 && !place) await readParts(page, 1)
      else await breakLast(page, score)
      await page.practice.show()
    }
    page.practice.next()
    await page.pass(5)
    await page.leave()
    expect((await open(device, { article: longStory, query: homework })).state).toMatchObject(index < 0 ? { phase: 'ready' } : { phase: 'done', index, stars: 3, isBrokenOff: false })
  })

  test('calls end the first part of homework, too weakly, and the third of four: the fourth can be read', async () => {
    const device = createDevice()
    const page = await open(device, { article: longStory, query: homework })
    await breakLast(page, 20)
    await page.practice.show()
    await readParts(page, 1)
    await breakLast(page, 90)
    await page.practice.show()
    await readParts(page, 1)
    // The weak first part can't be made up for: with equal weights 20, 90, 90 and even 100 give
    // 75. So the remedy is the whole text, but the fourth part could be read and stored all the
    // same.
    expect([page.state, taken(device).parts]).toMatchObject([{ phase: 'done', index: 3, remedy: 'text' }, [0, 1, 2, 3]])
  })

  test.each([['left', false], ['closed', true]])('read on Sunday and %s, sent on Monday: it counts for Sunday, without being opened again', async (_, isClosed) => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await page.start()
    await page.pass(5)
    // The moment at which the reading ends, not the one at which it is scored or sent. The calls
    // at the end are compared with it.
    const sunday = Date.now()
    page.practice.finish()
    await page.pass(1)
    device.server.isOnline = false
    await page.breakOff('连接已断开', true)
    await page.breakOff('连接已断开', true)
    if (isClosed) await closeApp(device)
    else await page.leave()
    // From Sunday at 18:00 to Monday at 10:00, without a network.
    await vi.advanceTimersByTimeAsync(16 * HOUR)
    device.server.isOnline = true
    device.wake()
    await page.pass(0)
    await page.answer()
    expect(taken(device).homework).toBe(1)
    // Each call that the server got must carry the Sunday, in whole seconds. One that took the
    // clock of the sending would count for Monday.
    for (const { body } of device.server.calls) expect(body.made_at).toBe(Math.floor(sunday / 1000))
  })

  test.each([
    ['gets its score at once', false],
    ['waits for its score without a network', true],
    ['waits for its score because the app was closed', true],
  ])('homework that was read too softly, and %s: it may be done better after the deadline: %s', async (how, mayBeDoneBetter) => {
    const device = createDevice()
    const page = await open(device, { article: poem, query: homework })
    await page.start()
    await page.pass(5)
    const read = Math.floor(Date.now() / 1000)
    page.practice.finish()
    await page.pass(1)
    // The steps are chosen by words in the case's title, so rewording a title can silently change
    // what is tested.
    if (how.includes('network')) {
      await page.breakOff('连接已断开', true)
      await page.breakOff('连接已断开', true)
    }
    if (how.includes('closed')) {
      await closeApp(device)
      await page.pass(HOUR / 1000)
    }
    device.wake()
    await page.pass(0)
    await page.answer(60)
    // 60 is below 80, so nothing is handed in. The time of the reading is kept only where the
    // score came late, because then the pupil could not know before that it wasn't enough.
    expect([taken(device).homework, dateOf(homeworkPlace(7, '5', '70'))]).toEqual([0, mayBeDoneBetter ? read : undefined])
  })

  test('a session that ends while the score is awaited takes nothing away from its pupil, and another child sees nothing of it', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.pass(1)
    device.user.current = null
    page.practice.identityChanged()
    await page.breakOff('请登录后重新操作', true)
    await page.breakOff('请登录后重新操作', true)
    device.user.current = { userid: 8 }
    page.practice.identityChanged()
    await page.practice.show()
    device.wake()
    // Forgets the attempts made so far, so that the hour below counts only what is sent while the
    // other child is signed in. That has to be none.
    device.repeat.mockClear()
    await page.pass(HOUR / 1000)
    expect([page.state.phase, device.repeat.mock.calls.length, taken(device)]).toEqual(['ready', 0, nothing])

    device.user.current = { userid: 7 }
    page.practice.identityChanged()
    await page.practice.show()
    await page.pass(0)
    // With its owner back the recording is sent once, and the page waits for the score again
    // instead of asking for a new reading.
    expect([page.state.phase, device.repeat.mock.calls.length]).toEqual(['assessing', 1])
    await page.answer()
    expect([page.navigate.mock.calls.length, taken(device)]).toEqual([1, wholePoem])
  })

  test.each<[string, (page: Page) => Promise<void>, string]>([
    ['can\'t be heard', page => page.breakOff('声音过小，请大声朗读'), '声音过小，请大声朗读'],
    ['holds another text', page => page.answer(90, { integrity: 2 }), mode === 'read' ? '请认真朗读哦!' : '请认真背诵！'],
  ])('whoever has left a recording to itself hears that it %s', async (_, end, reason) => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.pass(1)
    await page.leave()
    await end(page)
    // The message names the poem, as its page is gone. Nothing is stored, and the recording isn't
    // kept, since asking again could not give it a score.
    expect([device.unscored.mock.calls, taken(device), (await open(device, { article: poem })).state.phase]).toEqual([[['静夜思', reason]], nothing, 'ready'])
  })

  test.each([['nobody', null], ['another child', { userid: 8 }]])('a recording whose page was left waits while %s is signed in', async (_, other) => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await readUnscored(page)
    await page.leave()
    device.user.current = other
    device.wake()
    await page.pass(0)
    // Waking the device may not send a recording of somebody who isn't signed in. The calls are
    // counted from here on, over a whole hour.
    device.repeat.mockClear()
    await page.pass(HOUR / 1000)
    expect(device.repeat).not.toHaveBeenCalled()

    device.user.current = { userid: 7 }
    device.wake()
    await page.pass(0)
    await page.answer()
    expect(taken(device)).toEqual(wholePoem)
  })

  test('a session that is confirmed while a later part is recorded changes nothing', async () => {
    const device = createDevice()
    const page = await open(device)
    await readParts(page, 1)
    page.practice.next()
    device.user.current = null
    page.practice.identityChanged()
    // The same user comes back before the recording ends. The page compares who it is, so the
    // recording goes on and is stored in the record of part 1.
    device.user.current = { userid: 7 }
    page.practice.identityChanged()
    await page.practice.show()
    device.wake()
    await page.pass(0)
    expect(page.state).toMatchObject({ phase: 'recording', index: 1 })
    await page.read()
    expect(taken(device)).toMatchObject({ parts: [0, 1], records: 1 })
  })

  const duel = { pkMode: '1', targetRecordId: '9', pk_sections: '1' }
  const contest: PracticeProfile = { manualReport: true, recipients: () => [{ path: ENTER_CONTEST, body: { id: 11 }, fromRecord: { record_id: 'record_id' } }] }

  test.each<[string, string, Setting, number]>([
    ['enters its contest by itself', ENTER_CONTEST, { profile: contest }, 1],
    ['answers its challenge at a tap, without being read again', ANSWER_CHALLENGE, { query: duel }, 0],
  ])('a poem that was left before its score %s', async (_, path, setting, byItself) => {
    const device = createDevice()
    const page = await open(device, { article: poem, ...setting })
    // Not each of these pages waits at "ready"; one that has begun by itself must not be started a
    // second time.
    if (page.state.phase === 'ready') await page.start()
    await page.pass(5)
    page.practice.finish()
    await page.leave()
    await page.answer()
    await closeApp(device)
    expect(device.server.taken(path)).toHaveLength(byItself)
    const later = await open(device, { article: poem, ...setting })
    await later.pass(10)
    expect(later.state.phase).toBe(byItself ? 'ready' : 'done')
    await later.practice.createReport()
    // The contest was entered while nobody was there, so the later page is at "ready" and opens no
    // report: 1 - 1 is 0. The challenge waited at "done", and its tap sends it and opens one: 1 -
    // 0.
    expect([device.server.taken(path).length, taken(device).counted, later.navigate.mock.calls.length]).toEqual([1, 1, 1 - byItself])
  })

  test.each<[string, Setting, string]>([
    ['for nobody', {}, COUNT_STUDY],
    ['for a level of the holidays', { query: level }, HAND_IN_LEVEL_TASK],
  ])('a poem is read %s on two days without a network, the app closed after each: both readings have their record and their day', async (_, setting, path) => {
    const device = createDevice()
    device.speech.hears = 90
    device.server.isOnline = false
    const days = ['Mon Mar 09 2026', 'Tue Mar 10 2026']
    for (const day of days) {
      vi.setSystemTime(`${day} 18:00`)
      const page = await open(device, { article: poem, ...setting })
      await page.pass(1)
      // On the second day the first reading is still held, and its side button clears the way for
      // a new one. On the first day nothing is held, which the ?. lets pass.
      void heldResult(page.practice)?.actions.side!.run()
      await page.start()
      await page.pass(5)
      page.practice.finish()
      await page.pass(5)
      expect(page.state.phase).toBe('unscored')
      await closeApp(device)
    }
    device.server.isOnline = true
    device.wake()
    await vi.advanceTimersByTimeAsync(HOUR)

    const stored = device.server.calls.filter(call => call.path === store)
    const dayOf = ({ made_at }: Record<string, unknown>) => new Date(1000 * Number(made_at)).toDateString()
    // Neither reading may carry a record id: the second is a reading of its own and not a repeated
    // part of the first. made_at is in seconds, hence the 1000. The order of sending isn't
    // promised, so both sides are compared sorted.
    expect(stored.map(({ body }) => [body.record_id, dayOf(body)]).sort()).toEqual(days.map(day => ['', day]))
    expect(device.server.taken(path).map(dayOf).sort()).toEqual(days)
    // The second one greets its pupil, and is done then.
    await (await open(device, { article: poem, ...setting })).leave()
    expect(await database.keys('')).toEqual([])
  })

  test('whoever reads a poem too softly, and once more before its score, hears that the first reading has none', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem })
    await readUnscored(page)
    page.practice.repeatUnscored()
    await page.pass(1)
    await page.answer(0)
    expect(device.unscored).toHaveBeenCalledTimes(1)
  })

  test.each<[string, Setting, boolean]>([
    ['a poem for nobody', { article: poem }, true],
    ['a poem as homework', { article: poem, query: homework }, false],
    ['a poem for a contest', { article: poem, profile: contest }, false],
    ['a poem against a rival', { article: poem, query: duel }, false],
    ['the first of several parts', {}, false],
  ])('%s was read to its end and has no score yet: it may be read once more: %s', async (_, setting, offers) => {
    const page = await open(createDevice(), setting)
    await readUnscored(page)
    // Reading once more is offered for a poem that is read for nobody. Where a class, a contest or
    // a rival waits for the recording, or further parts depend on it, there is no side button.
    expect([page.state.phase, !!heldResult(page.practice)!.actions.side]).toEqual(['unscored', offers])
  })

  test('whoever has seen the score of a contest decides whether it counts', async () => {
    const device = createDevice()
    const page = await open(device, { article: poem, profile: contest })
    await readParts(page, 1)
    await page.leave()
    const later = await open(device, { article: poem, profile: contest })
    // The score was seen before the page was left, so the contest isn't entered by itself, unlike
    // the poem above that was left before its score.
    expect([later.state.phase, device.server.taken(ENTER_CONTEST)]).toEqual(['done', []])
    await later.practice.createReport()
    expect([device.server.taken(ENTER_CONTEST).length, later.navigate.mock.calls.length]).toEqual([1, 1])
  })

  test.each([
    ['read to its end', 'unscored', '先离开也没关系', true],
    ['read to its end on a full device', 'unscored', '请先不要关闭应用', true],
    ['read to its end on a full device', 'unsaved', '请先不要关闭应用', true],
    ['read to its end', 'unsaved', undefined, true],
    ['ended by a call', 'unscored', '请先留在这一页', false],
    ['ended by a call', 'unsaved', '请先留在这一页', false],
  ])('a poem %s that is %s without a network: its note says whether leaving is fine', async (how, phase, words, isKept) => {
    const device = createDevice()
    if (how.includes('full')) vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
    const page = await open(device, { article: poem, query: homework })
    await page.start()
    await page.pass(5)
    // Hiding ends the recording as a call does, and then the pupil still has to decide about it.
    // finish makes it a complete reading that can be handed in alone.
    if (how === 'ended by a call') page.practice.hide()
    else page.practice.finish()
    device.server.isOnline = false
    await page.pass(1)
    await page.practice.show()
    if (phase === 'unsaved') await page.answer()
    else {
      await page.breakOff('连接已断开', true)
      await page.breakOff('连接已断开', true)
    }
    await page.pass(1)
    expect(page.state.phase).toBe(phase)
    const { text } = heldResult(page.practice)!.note
    if (words) expect(text).toContain(words)
    else expect(text).toBeUndefined()

    await page.leave()
    device.server.isOnline = true
    device.wake()
    await page.pass(0)
    // An answer is due only for a complete reading that has no score yet. An "unsaved" one has its
    // score and lacks the hand-in, and the one ended by a call is not kept after leaving.
    if (phase === 'unscored' && isKept) await page.answer()
    // The full device makes no difference here, because the app stays open. What a call had ended
    // doesn't reach the class, which is why its note asks the pupil to stay.
    expect(taken(device).homework).toBe(isKept ? 1 : 0)
  })
})
