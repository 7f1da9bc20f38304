/*
 * Plays random evenings of a child with a practice page, on a fake clock, device and server, and
 * checks what the server was told in the end. spendEvening draws steps from a seed, carries them
 * out on the current page and its other windows, then sets everything right and goes on until the
 * reading has arrived. Its flags add, replace or remove steps for a special case, and its result
 * carries the server with its calls and what was noted on the way. The tests run one seed after
 * another and collect the failing ones with their steps, so that such an evening can be played
 * again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { COMPLETE_TASK } from '@/core/points/api'
import { database } from '@/platform/database'
import { chance } from '@/study/drafts/testing'
import { Draft, homeworkPlace, placeOfReadings } from '@/study/drafts/draft'
import { dateOf } from '@/study/drafts/homeworkDates'
import { ANSWER_CHALLENGE, COUNT_STUDY, ENTER_CONTEST, HAND_IN_HOMEWORK, STORE_READING } from '@/study/outbox/paths'
import type { Paper } from '@/study/readings/paper'
import { countsFrom } from '../../../backend/workDates.ts'
import type { PracticeProfile } from './options'
import { createDevice, openPractice, poem, story } from './testing'
import { heldResult } from './view/actions'

// vitest lifts this call above the imports, so the helper has to be imported inside the factory; a
// name imported at the top wouldn't be ready yet.
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

// The fake timers replace Date as well, so Date.now() moves along with pass and can be set forward
// by sleep.
beforeEach(() => void vi.useFakeTimers())

const STEPS = 30
/** To spend more of them: EVENINGS=1000 npx vitest run src/reading/practice/evenings.test.ts */
const EVENINGS = Number(process.env.EVENINGS) || 150

/** What a text is read for. */
interface Purpose extends Pick<NonNullable<Parameters<typeof openPractice>[0]>, 'storePath' | 'profile'> {
  query?: Record<string, string>
  /** The last call that it leads to. */
  ends: string
}

const alone: Purpose = { ends: COUNT_STUDY }
const homework: Purpose = { query: { entrance: 'homework', homework_id: '5', memberid: '70', submit_score: '80' }, ends: HAND_IN_HOMEWORK }
/**
 * Without a storePath, isHomework holds even when no member is known, and no record is expected:
 * the first test wants 0 of them, and the test of the forgetful server finds the parts in the
 * sections of the hand-in instead.
 */
const teachers: Purpose = { ...homework, storePath: undefined, profile: { fullText: true } }
const rival: Purpose = { query: { pkMode: '1', targetRecordId: '9' }, ends: ANSWER_CHALLENGE }
const contest: PracticeProfile = { manualReport: true, recipients: () => [{ path: ENTER_CONTEST, body: { id: 12 }, fromRecord: { record_id: 'record_id' } }] }

/** How many seconds a text may take to come. */
const LOADING = [0, 0, 1, 3, 8, 20]

/** In how many seconds a class may take nothing more. */
const DEADLINES = [20, 60, 200, 5 * 60 * 60]

/** What takes its place on some evenings. */
const otherStory = { ...story, title: '种子醒了', full_text: story.full_text.map(line => line.replaceAll('一', '春').replaceAll('二', '夏').replaceAll('三', '秋')) }

/** A careless child and its family, around one text. Then the child reads that to its end. */
async function spendEvening(seed: number, { query, ends, ...purpose }: Purpose, { isExchanged = false, isRepeated = false, isGoodAtFirst = false, hasDeadline = false, isForgotten = false } = {}) {
  // Leftovers of the seed before would disturb this one. The spies have to go before
  // database.remove is called, as an evening with a deadline replaces that very method.
  vi.clearAllTimers()
  vi.restoreAllMocks()
  localStorage.clear()
  await database.remove('')
  // Everything random on this evening comes from this one sequence. One more or one fewer call of
  // pick changes all choices after it, and a seed noted earlier then stands for another evening.
  const pick = chance(seed)
  const device = createDevice()
  const { server, speech, user, copySound } = device
  speech.hears = 90
  copySound.mockImplementation(async () => {
    if (pick(2)) throw new Error('it can\'t be copied now')
  })
  // The async variant also lets promises go on between the timers. Even pass(0) is of use: it runs
  // what is due now and what hangs on it.
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)
  const steps: string[] = []
  /** After which steps a page in view neither had its text nor waited for it, or didn't get the microphone ready to the end. */
  const stuck: string[] = []
  /** After which steps a recording was gone, though its pupil had only changed the window. */
  const lost: string[] = []
  /** When recordings ended that had to wait for their score, in seconds. */
  const waitedAt = new Set<number>()
  // && binds more tightly than ||: a repeated reading takes the poem each time, one that is good
  // at first or has a deadline takes it about half of the time, the others take the story. On
  // those others pick isn't even called.
  let text = isRepeated || (isGoodAtFirst || hasDeadline) && pick(2) ? poem : story

  let isReported = false
  const open = async () => {
    const seconds = LOADING[pick(LOADING.length)]!
    // The text is fixed at this moment. If it is exchanged while a page still loads, that page
    // gets the old one, and only pages opened later get the new one.
    const article = seconds ? new Promise(resolve => setTimeout(resolve, 1000 * seconds, text)) : text
    const opened = await openPractice({ article, device, query: { entrance: 'textbook', ...query }, ...purpose })
    // An opened report ends the evening, see isOver. The answer has to be a success, since
    // createReport takes anything else for a report that didn't open.
    opened.navigate.mockImplementation(async (_, { url }) => {
      isReported = true
      return { status: 'success', url }
    })
    return opened
  }
  type Page = Awaited<ReturnType<typeof open>>
  let page: Page | undefined = await open()
  /** The other windows, with what they show. */
  const windows: { app: typeof device.app, page?: Page }[] = []
  let nights = 0

  /** Nobody waits until the text has come. */
  async function show(): Promise<void> {
    // Not awaited, because a text may hang on a timer of up to 20 seconds, and the fake clock
    // stands still until pass moves it.
    void page?.practice.show()
    await pass(0)
  }

  async function goToWindow({ app, page: shown }: typeof windows[number]): Promise<void> {
    device.app = app
    page = shown
    await show()
  }

  /** The app does so once somebody has signed in or out elsewhere: what these windows show belongs to a session that is gone. */
  function restartOtherWindows(): void {
    // openWindow puts a new app into device.app, so the pupil's own one is kept here and put back
    // after the loop. The entries are changed in place and keep their order.
    const { app } = device
    for (const window of windows) {
      device.closeWindow(window.app)
      device.openWindow()
      Object.assign(window, { app: device.app, page: undefined })
    }
    device.app = app
  }

  // Only a page in view with somebody signed in can be stuck. It is, if it has no text and neither
  // loads nor shows a failure, or if it still is in one of the two phases before it is ready, once
  // the step and its pass are over.
  const isStuck = ({ practice, state }: Page) => state.visible && !!user.current
    && (!practice.article && !state.loading && !state.failure || state.phase === 'opening' || state.phase === 'preparing')

  const isRecording = (shown?: Page) => shown?.state.phase === 'recording'

  const leave = async () => {
    await page?.leave()
    page = undefined
  }
  const isOver = () => isExchanged
    ? server.taken(STORE_READING).some(({ chapter_name, isend }) => chapter_name === otherStory.title && isend)
    : isReported || server.taken(ends).length > 0

  /** What the page offers as the next step. */
  async function goOn(): Promise<void> {
    // One call is one move, chosen by the phase, and takes at least a second: a recording gets
    // three seconds and is then finished. In a phase without a branch only time passes. Callers
    // therefore repeat it until they see what they want.
    page ??= await open()
    const { practice, state } = page
    if (!state.visible) await show()
    if (state.phase === 'ready') await page.start()
    else if (state.phase === 'recording') {
      await pass(3)
      practice.finish()
    }
    else if (state.phase === 'done') void (practice.isLast ? practice.createReport() : practice.next())
    else if (state.phase === 'unscored' || state.phase === 'unsaved') practice.resume()
    await pass(1)
  }

  const happenings: Record<string, () => unknown> = {
    goOn,
    goOnToo: goOn,
    goOnOnceMore: goOn,
    goOnStill: goOn,
    wait: () => pass(1 + pick(40)),
    lock: () => page?.practice.hide(),
    unlock: show,
    leave,
    async close() {
      // Unlike leave, this drops the pages without telling them, as when the app is killed. Only
      // what was already stored can be found again.
      page = undefined
      windows.length = 0
      device.restart()
      await pass(pick(3))
    },
    /** The one that is there is covered, or stands beside it. */
    async openWindow() {
      if (pick(2)) page?.practice.hide()
      windows.push({ app: device.app, page })
      device.openWindow()
      page = pick(2) ? await open() : undefined
    },
    async changeWindow() {
      if (!windows.length) return
      if (pick(2)) page?.practice.hide()
      windows.push({ app: device.app, page })
      // The window that is being left was pushed last, and pick leaves out the last place. With
      // two others there are now three entries, pick(2) gives 0 or 1, and 2 is the one just left.
      await goToWindow(windows.splice(pick(windows.length - 1), 1)[0]!)
    },
    async closeWindow() {
      if (!windows.length) return
      device.closeWindow(device.app)
      await goToWindow(windows.pop()!)
    },
    // At another level, a first part that broke off would begin another record.
    wish: () => device.storage.setRaw('level_and_sections', { level: 1, read_sections: [] }),
    loseMicrophone: () => { speech.isDeaf = true },
    findMicrophone: () => { speech.isDeaf = false },
    // At most two nights of ten hours, later calls do nothing. Setting the clock runs no timers,
    // so they are as far from their end as before although the date has moved.
    sleep: () => nights++ < 2 && vi.setSystemTime(Date.now() + 10 * 60 * 60 * 1000),
    goOffline: () => { server.isOnline = false },
    async goOnline() {
      server.isOnline = true
      device.wake()
    },
    silence: () => { speech.hears = 0 },
    speak: () => { speech.hears = 90 },
    readAgain() {
      const held = page && heldResult(page.practice)
      if (held) void held.actions.side?.run()
      // Whoever has seen a good score keeps it.
      else if (page?.state.phase === 'done' && !isGoodAtFirst) return isRepeated ? page.practice.beginAnew(true) : page.practice.next(true)
    },
    async changePupil() {
      // The draw may also give the pupil who is signed in already. 7 is the one whose reading the
      // tests follow, null is nobody.
      user.current = [{ userid: 7 }, { userid: 8 }, null][pick(3)]!
      page?.practice.identityChanged()
      if (page?.state.visible) await show()
      restartOtherWindows()
      device.wake()
    },
  }

  if (isForgotten) happenings.bringBackCopy = () => server.forget()
  if (isExchanged) {
    happenings.exchangeText = () => { text = otherStory }
    // Nobody gives up what was read before.
    delete happenings.silence
    delete happenings.readAgain
  }

  if (isGoodAtFirst) {
    // The first parts of a story are read online and get their scores. Then the connection goes,
    // so the last part, or the poem, stays unscored although it was heard at 90. Only after that
    // may the readings become weak.
    while (text === story && page.state.index < 2) await goOn()
    server.isOnline = false
    while (page.state.phase !== 'unscored') await goOn()
    // Gives 0 or 40, silent or weak. It stands in for speak too, so nothing on this evening brings
    // the hearing back to 90.
    const weaken = () => { speech.hears = pick(2) * 40 }
    weaken()
    Object.assign(happenings, { silence: weaken, speak: weaken })
  }
  if (isRepeated || isGoodAtFirst) {
    server.isOnline = false
    // Each name is equally likely, so more names for the same step make it more frequent. Of 41
    // names in the end, 14 go on and 11 read again.
    for (let more = 0; more < 10; more++) Object.assign(happenings, { [`goOn ${more}`]: goOn, [`readAgain ${more}`]: happenings.readAgain })
    // Nobody gives up what was read before.
    delete happenings.silence
  }

  /** At some time on this evening, or in the night. */
  const deadline = hasDeadline ? Date.now() + 1000 * DEADLINES[pick(DEADLINES.length)]! : Infinity
  /** Before it, the text was read well enough, or to an end whose score was still to come. */
  let isInTime = false
  /** When that was read of which the last score is still to come. */
  let waitsSince: number | undefined
  /** As the lists and the class see it. */
  const isLate = (params: object) => countsFrom({ ...params, timestamp: Math.floor(Date.now() / 1000) }, dateOf(homeworkPlace(7, '5', '70'))) > deadline
  if (hasDeadline) {
    // The original is kept and called for what is in time. A hand-in that comes too late is
    // refused before it gets there, with the error of a server that says no, not that of a lost
    // connection.
    const { request } = server
    server.request = vi.fn(async (path, body) => {
      if (path === HAND_IN_HOMEWORK && isLate(body)) throw new ApiError('班级练习提交时间已截止，无法提交！', 403)
      return request(path, body)
    })
    let isFull = false
    // Taken before the spies are set, as database.put inside its own replacement would call itself
    // without end.
    const { put, remove } = database
    vi.spyOn(database, 'remove').mockImplementation(async (key) => {
      waitsSince = undefined
      await remove(key)
    })
    vi.spyOn(database, 'put').mockImplementation(async (entry) => {
      const { parts, latest, texts, record } = (entry as unknown as { piece: Paper }).piece
      // Each saved paper shows whether it waits for its last score: its latest recording is whole
      // and belongs to the last text, index 2 of a story with three. Both notes come before the
      // error of the full device, so a reading that couldn't be kept still counts as read.
      waitsSince = latest?.recording && !latest.isCutOff && latest.index === texts.length - 1 ? latest.at : undefined
      if (Date.now() < deadline && !latest && parts.length === texts.length && record!.score! >= 80) isInTime = true
      if (isFull) throw new Error('full')
      await put(entry)
    })
    vi.spyOn(console, 'warn').mockReturnValue()
    happenings.fill = () => { isFull = true }
    happenings.mumble = () => { speech.hears = 60 }
    for (let more = 0; more < 10; more++) happenings[`goOn ${more}`] = goOn
    for (let more = 0; more < 10; more++) happenings[`readAgain ${more}`] = happenings.readAgain!
    // What a full device can't keep ends with its window.
    for (const name of ['close', 'openWindow', 'changeWindow', 'closeWindow', 'changePupil'] as const) {
      // The original step has to be held in a constant, since the wrapper takes its place under
      // the same name. Whether the device is full is asked when the step comes, not now.
      const happen = happenings[name]!
      happenings[name] = () => isFull || happen()
    }
  }

  async function noteWaiting(): Promise<void> {
    for (const { latest } of await new Draft<Paper>(placeOfReadings(7)).pieces()) {
      // Kept in whole seconds, because the tests compare it with the made_at of the calls.
      if (latest?.recording && !latest.isCutOff) waitedAt.add(Math.floor(latest.at / 1000))
    }
  }

  for (let step = 0; step < STEPS && !isOver(); step++) {
    const name = Object.keys(happenings)[pick(Object.keys(happenings).length)]!
    steps.push(name)
    // What has to be compared is noted before the step: how many recordings were scored, which one
    // waited before the deadline, and whether one was running.
    const { scored } = speech
    const waited = Date.now() < deadline && waitsSince
    const isChange = isRecording(page) && (name === 'openWindow' || name === 'changeWindow')
    await happenings[name]!()
    // Others go on at once.
    const waits = isChange && pick(2) > 0
    await pass(waits ? 1 : 0)
    if (isExchanged || isRepeated) await noteWaiting()
    // The deadline passed during this step while the same recording still waited for its score.
    // With a deadline after 20 seconds, a wait of 30 does that.
    if (waited && Date.now() > deadline && waitsSince === waited) isInTime = true
    const pages = [page, ...windows.map(window => window.page)]
    // After a second in another window, the recording must either go on in some page or have been
    // sent to be scored. It is lost if neither is true, though pupil 7 was signed in and online.
    if (waits && user.current?.userid === 7 && server.isOnline && speech.scored === scored && !pages.some(isRecording)) lost.push(steps.join(' '))
    if (pages.some(shown => shown && isStuck(shown))) stuck.push(steps.join(' '))
    // Whoever else is signed in reads nothing here.
    if (user.current?.userid !== 7 && name.startsWith('goOn')) await leave()
  }

  if (isExchanged) text = otherStory
  if (hasDeadline) vi.setSystemTime(Date.now() + pick(5) * 24 * 60 * 60 * 1000)
  user.current = { userid: 7 }
  server.isOnline = true
  // After a good first reading the later ones stay weak to the very end; a hearing of 90 here
  // would hide that one of them had been handed in.
  if (!isGoodAtFirst) speech.hears = 90
  speech.isDeaf = false
  await leave()
  await pass(0)
  device.wake()
  await pass(60)
  // Asked after what waited had a minute to be sent, and before anything more is read: is nothing
  // handed in yet, and would a reading made now come too late?
  const isShut = !isOver() && isLate({})
  for (let tries = 0; tries < 40 && !isOver(); tries++) await goOn()
  // Gives calls that are still on their way the time to arrive, so that a second hand-in would be
  // seen as well.
  await pass(400)
  return { server, steps, stuck, lost, waitedAt, isInTime, isShut, readAt: speech.readAt }
}

const once = { records: 1, parts: '0,1,2', points: 1, counted: 1, ended: 1 }

test.each<[string, Purpose, object]>([
  ['alone', alone, once],
  ['as homework', homework, once],
  ['against a rival', rival, once],
  ['for a contest', { profile: contest, ends: ENTER_CONTEST }, { ...once, points: 0 }],
  ['in the morning', { profile: { copiesSound: true, pointsTask: 'reading' }, ends: COUNT_STUDY }, once],
  ['because a teacher wrote it', teachers, { records: 0, parts: '', points: 0, counted: 0, ended: 1 }],
])('whatever happens on an evening, a text that is read %s counts once, and for the time at which it was read', async (_, purpose, expected) => {
  const faults: unknown[] = []
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { server, steps, stuck, lost, readAt } = await spendEvening(seed, purpose)
    const mine = server.calls.filter(({ userid }) => userid === 7)
    const stored = mine.filter(({ path }) => path === STORE_READING).map(({ body }) => body)
    const of = (path: string) => mine.filter(call => call.path === path).length
    const seen = {
      strangers: server.calls.length - mine.length,
      records: stored.filter(({ record_id }) => !record_id).length,
      parts: [...new Set(stored.map(({ sentence_index }) => sentence_index))].sort().join(),
      points: of(COMPLETE_TASK),
      counted: of(COUNT_STUDY),
      ended: of(purpose.ends),
      misdated: mine.filter(({ body }) => !readAt.has(Number(body.made_at))).length,
      stuck: stuck[0],
      lost: lost[0],
    }
    const right = { strangers: 0, ...expected, misdated: 0, stuck: undefined, lost: undefined }
    // Compared as text, so the keys have to stand in the same order on both sides, also in the
    // expected objects. Fields that are undefined vanish from both, which is why stuck and lost
    // only show when there is one.
    if (JSON.stringify(seen) !== JSON.stringify(right)) faults.push({ seed, seen: JSON.stringify(seen), steps: steps.join(' ') })
  }
  expect(faults).toEqual([])
}, 3_600_000)

test.each<[string, Purpose]>([
  ['as homework', homework],
  ['against a rival', rival],
  ['for a contest', { profile: contest, ends: ENTER_CONTEST }],
  ['because a teacher wrote it', teachers],
])('a server that forgets, at whatever moment: a text that is read %s gets there all the same, with all its parts', async (_, purpose) => {
  const faults: unknown[] = []
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { server, steps, stuck } = await spendEvening(seed, purpose, { isForgotten: true })
    const [{ record_id, challenger_record_id, sections } = {}] = server.taken(purpose.ends)
    const stored = server.calls.filter(({ path, answer }) => path === STORE_READING && (answer as { record_id: number }).record_id === (record_id ?? challenger_record_id))
    // Only which parts arrived matters here, not how often: whatever the server has forgotten may
    // have to be sent again.
    const parts = purpose === teachers ? Object.keys(sections ?? {}) : stored.map(({ body }) => body.sentence_index)
    const seen = { parts: [...new Set(parts)].sort().join(), stuck: stuck[0] }
    if (seen.parts !== '0,1,2' || seen.stuck) faults.push({ seed, seen: JSON.stringify(seen), steps: steps.join(' ') })
  }
  expect(faults).toEqual([])
}, 3_600_000)

test.each([['alone', alone], ['as homework', homework]])('a text that is read %s makes room for another one: what was read before still counts, and never for the new one', async (_, purpose) => {
  const faults: unknown[] = []
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { server, steps, waitedAt } = await spendEvening(seed, purpose, { isExchanged: true })
    const stored = server.taken(STORE_READING)
    // One entry for each pair of record and title. A record that got parts of both texts gives two
    // entries but one id, so mixed becomes 2 - 1 = 1.
    const textsByRecord = new Set(server.calls.filter(({ path }) => path === STORE_READING).map(({ body, answer }) => `${(answer as { record_id: number }).record_id} ${String(body.chapter_name)}`))
    const records = new Set([...textsByRecord].map(name => name.split(' ')[0]))
    const seen = {
      forgotten: [...waitedAt].filter(at => !stored.some(({ made_at }) => made_at === at)).length,
      mixed: textsByRecord.size - records.size,
      isRead: stored.some(({ chapter_name, isend }) => chapter_name === otherStory.title && isend),
    }
    if (JSON.stringify(seen) !== JSON.stringify({ forgotten: 0, mixed: 0, isRead: true })) faults.push({ seed, seen: JSON.stringify(seen), steps: steps.join(' ') })
  }
  expect(faults).toEqual([])
}, 3_600_000)

test('a poem that is read once more, while it has no score yet: each reading counts', async () => {
  const faults: unknown[] = []
  let repeated = 0
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { server, steps, waitedAt, stuck } = await spendEvening(seed, alone, { isRepeated: true })
    const counted = server.taken(COUNT_STUDY).map(({ made_at }) => made_at)
    if (waitedAt.size > 1) repeated++
    const forgotten = [...waitedAt].filter(at => !counted.includes(at)).length
    if (forgotten || stuck.length) faults.push({ seed, forgotten, stuck: stuck[0], steps: steps.join(' ') })
  }
  // The second value keeps the test from passing on nothing: of 150 evenings, more than 15 must
  // have had at least two readings waiting.
  expect([faults, repeated > EVENINGS / 10]).toEqual([[], true])
}, 3_600_000)

test.each<[string, Purpose]>([
  ['as homework', homework],
  ['because a teacher wrote it', teachers],
  ['against a rival', rival],
  ['for a contest', { profile: contest, ends: ENTER_CONTEST }],
])('a text that was read %s, and well, waits for its score: whoever waits for it gets that reading, however weak, silent or cut off the later ones are', async (_, purpose) => {
  const faults: unknown[] = []
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { server, steps, stuck } = await spendEvening(seed, purpose, { isGoodAtFirst: true })
    // A hand-in without a score of its own is looked up by its record. The text of the list must
    // be exactly 90, so none at all fails, and so does a second one, as in 90,40.
    const scores = server.taken(purpose.ends).map(({ score, record_id, challenger_record_id }) => score ?? server.scoreOf(record_id ?? challenger_record_id))
    if (String(scores) !== '90' || stuck.length) faults.push({ seed, scores, stuck: stuck[0], steps: steps.join(' ') })
  }
  expect(faults).toEqual([])
}, 3_600_000)

test('homework that was read in time, well enough or without a score until then, is taken after its deadline, however often it is read once more, also from a full device', async () => {
  const faults: unknown[] = []
  let counted = 0
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { server, steps, isInTime, isShut } = await spendEvening(seed, homework, { hasDeadline: true })
    // Evenings on which nothing was read in time prove nothing and are left out; the count at the
    // end makes sure that enough remain.
    if (!isInTime) continue
    counted++
    const taken = server.taken(HAND_IN_HOMEWORK).length
    if (taken !== 1 || isShut) faults.push({ seed, taken, isShut, steps: steps.join(' ') })
  }
  expect([faults, counted > EVENINGS / 10]).toEqual([[], true])
}, 3_600_000)
