/*
 * Plays random evenings on which a pupil puts photos, films, files and voices on the upload page
 * while the network, the storage, the windows and the signed-in user change. `createWorld` fakes
 * the device and the class, and `openWindow` loads the real modules afresh for each window;
 * `spendEvening` takes random steps, calms everything down and then hands in. It keeps its own
 * account of what the pupil added and compares that with what the class got. Time is faked and
 * chance is seeded, so an evening can be repeated from its seed.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { chance, createClaims, databaseInMemory } from '@/study/drafts/testing'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import { countsFrom } from '../../../backend/workDates.ts'

/** To spend more of them: EVENINGS=1000 FIRST=60 npx vitest run src/homework/upload/evenings.test.ts */
const EVENINGS = Number(process.env.EVENINGS) || 60
/**
 * The seed of the first evening. A single one is repeated with its seed as FIRST and EVENINGS=1.
 */
const FIRST = Number(process.env.FIRST) || 0
const STEPS = 25
/** Seconds until an upload is given up on which nothing moves. */
const SILENCE = 120
/** Half of the evenings have a deadline, so many seconds after their beginning at the most. */
const LATEST_DEADLINE = 600
const ADDRESS = { homework_id: '8117', memberid: '7001', submit_format: '0' }

// Timers are faked before a world is built, so that waits of minutes or an hour pass at once.
beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => void vi.useRealTimers())

const pause = (seconds: number) => new Promise(resolve => setTimeout(resolve, 1000 * seconds))
/**
 * Never settles; this is how calls from a closed window end, with neither an answer nor an error.
 */
const never = () => new Promise<never>(() => {})
/**
 * The async variant also lets promises go on between timers, which the chains of waits here need.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)

/** A phone with its browser, the storage and the class. */
function createWorld(pick: ReturnType<typeof chance>) {
  // All windows have the same pupil.
  setActivePinia(createPinia())
  const { database } = databaseInMemory()
  const claimsOf = createClaims()
  /** What each file shows, to tell them apart wherever they are. */
  const contents = new Map<Blob, string>()
  // What has arrived at the storage: address to the name that the file shows.
  const stored = new Map<string, string>()
  // Answers by `repeat_key`, so the same hand-in sent twice is entered once and answered alike.
  const answers = new Map<string, unknown>()
  const handedIn: { userid: number, work: string[] }[] = []
  const world = {
    user: 7 as number | null, isOnline: true, secondsPerFile: 1, stored, handedIn, count: 0,
    deadline: Infinity,
    /** By what a device says of its homework, as the lists and the class see it. */
    isOver: (params: object, since: unknown) => countsFrom({ ...params, timestamp: Math.floor(Date.now() / 1000) }, since) > world.deadline,
    /** Connections break without a word. */
    isWeak: false,
    /** What the device doesn't take in. */
    refused: 'nothing' as 'nothing' | 'files' | 'everything',
    /** Of each look into the database. */
    secondsPerLook: 0,
    /** What was under way in an earlier one never ends by itself. */
    network: 1,
    setNetwork(isThere: boolean) {
      world.isOnline = isThere
      // Sent after `isOnline` has changed, so that listeners who look at `navigator.onLine` find
      // the new state.
      window.dispatchEvent(new Event(isThere ? 'online' : 'offline'))
    },
  }
  // Shared by all windows, as the class refuses at most twice in an evening.
  let refusals = 0
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => world.isOnline)

  // Sends something over a network that may fail in several ways: offline at the start or the end
  // fails at once, a broken connection fails after a long silence, and one time in eight the act
  // is done but its answer is lost. The last case makes the sender repeat what has already worked.
  async function overTheLine<Answer>(seconds: number, signal: AbortSignal | undefined, act: () => Answer): Promise<Answer> {
    const failure = { errMsg: 'uploadFile:fail' }
    if (!world.isOnline) throw failure
    const { network } = world
    await new Promise((resolve, reject) => {
      setTimeout(() => {
        // Broken if the network has changed since the start; on a weak one, two out of three break
        // as well.
        const isBroken = network !== world.network || world.isWeak && !!pick(3)
        if (isBroken) setTimeout(reject, 1000 * SILENCE, failure)
        else resolve(null)
      }, 1000 * seconds)
      // The waiting ends at once when the sender gives up, and `act` is not run.
      signal?.addEventListener('abort', () => reject(signal.reason as Error))
    })
    if (!world.isOnline) throw failure
    const answer = act()
    // The work is done, and only its answer is lost.
    if (!pick(8)) throw failure
    return answer
  }

  /** The app in a window of its own. What a closed one still had under way comes to nothing. */
  async function openWindow() {
    let isOpen = true
    // Looks twice at whether the window is open: before the call, and again when it has settled. A
    // window that closes in between gets neither the result nor the error.
    const gate = <Arguments extends unknown[], Answer>(call: (...given: Arguments) => Promise<Answer>) =>
      (...given: Arguments): Promise<Answer> => isOpen ? call(...given).then(answer => isOpen ? answer : never(), error => isOpen ? Promise.reject(error as Error) : never()) : never()
    const { remove } = database
    // Slows down reading alone; `put` and `remove` take no extra time.
    const slowly = <Arguments extends unknown[], Answer>(look: (...given: Arguments) => Promise<Answer>) => async (...given: Arguments): Promise<Answer> => {
      if (world.secondsPerLook) await pause(world.secondsPerLook)
      return look(...given)
    }
    const [keys, all] = [slowly(database.keys), slowly(database.all)]
    // 'files' turns away entries that carry a file and still takes the rest, while 'everything'
    // lets nothing in.
    const put: typeof database.put = async (entry) => {
      if (world.refused === 'everything' || world.refused === 'files' && entry.file) throw new Error('full')
      return database.put(entry)
    }
    const claims = claimsOf(() => isOpen)
    // Gives each window its own copy of the modules and of their state. It has to come before the
    // mocks and imports, or the new window would share those of the last one.
    vi.resetModules()
    vi.doMock('@/platform/database', () => ({ database: { keys: gate(keys), all: gate(all), put: gate(put), remove: gate(remove) } }))
    vi.doMock('@/platform/claim', () => ({ claim: claims.claim, claimed: claims.claimed }))
    // Set before the imports, so that `close` knows the listeners which the modules add while they
    // load.
    const listen = vi.spyOn(window, 'addEventListener')
    const [stores, { api, storage }, { storageUploader }, files, { homeworkHandIn }, { createCustomizeUploadModel }, { dialogs }, { homeworkTransfers }] = await Promise.all([
      import('@/core/session/stores'), import('@/core/services'), import('@/core/upload'), import('@/platform/files'),
      import('@/study/outbox/homeworkHandIn'), import('../customizeUpload/customizeUpload'), import('@/platform/dialogs'), import('@/study/outbox/homeworkFiles'),
    ])
    const [{ outbox }, { ApiError }, { isOnlyHere }] = await Promise.all([import('@/study/outbox'), import('@/core/api/errors'), import('@/study/drafts/draft')])
    const [session, membership] = [stores.useSessionStore(), stores.useMembershipStore()]
    // Brings this window's two stores in line with the world's user; null means that nobody is
    // signed in.
    const signIn = () => {
      const userInfo = world.user ? { userid: world.user } : null
      session.userInfo = userInfo as never
      membership.syncUser(userInfo as never)
    }
    signIn()
    const upload = (key: string, path: string, { signal }: { signal?: AbortSignal } = {}) => {
      const file = files.resolveLocalFile(path)
      if (!file) throw new Error('file not found')
      // One to three times the current duration: 1 to 3 seconds usually, 20 to 60 when it is slow.
      return overTheLine(world.secondsPerFile * (1 + pick(3)), signal, () => {
        // Entered once the transfer has got through, so a broken upload leaves nothing behind.
        stored.set(`https://cos/${key}`, contents.get(file)!)
        return { url: `https://cos/${key}` }
      })
    }
    vi.spyOn(storageUploader, 'upload').mockImplementation(gate(async (...file) => upload(...file)))
    // The class's side of handing in. It may refuse for now, refuse because of the deadline, or
    // name files that it can't find; otherwise it enters the work and keeps the answer.
    vi.spyOn(api, 'request').mockImplementation(gate(async (path: string, { repeat_key, sections, ...body }: { repeat_key: string, counts_from: number, sections: { files: { url: string }[] }[] }) => {
      // The user at the time of the call, not of the answer, is the one for whom the work is
      // entered.
      const userid = world.user
      if (!userid || path !== HAND_IN_HOMEWORK) throw new Error('nobody to ask')
      return overTheLine(0.2, undefined, () => {
        // A key that is already known skips all refusals, even the deadline, and gets its first
        // answer again.
        if (!answers.has(repeat_key)) {
          if (refusals < 2 && !pick(6)) throw new ApiError(`练习还没有开始${++refusals}`, 400)
          // Judged by the time that the device names for its homework, not just by the moment of
          // arrival.
          if (world.isOver(body, body.counts_from)) throw new ApiError('班级练习提交时间已截止，无法提交！', 403)
          const addresses = sections.flatMap(section => section.files.map(({ url }) => url))
          const work = addresses.map(address => stored.get(address) ?? '')
          // File names are never empty, so an empty entry means an address that the storage
          // doesn't know. All such addresses are sent back.
          if (work.includes('')) throw new ApiError('文件还没有上传', 410, { data: { lost: addresses.filter(address => !stored.has(address)) } })
          answers.set(repeat_key, { data: { record_id: answers.size + 1 } })
          handedIn.push({ userid, work })
          // Other windows hear of it.
          setTimeout(() => window.dispatchEvent(new StorageEvent('storage', { key: 'voxbell:handed_in:' })))
        }
        return answers.get(repeat_key)
      })
    }) as never)

    // The name is the content, for example 'photo 4'. The count belongs to the world, so names
    // differ across windows too, and the Blob itself is the key for finding them again.
    const newFile = (name: string) => {
      const blob = new Blob([name])
      contents.set(blob, name)
      return files.keepFile(blob)
    }
    let hooks: { start(): void, stop(result: { tempFilePath: string }): void, piece?(sound: Uint8Array): void }
    let isSure = true
    const runtime = {
      audio: () => ({}),
      recorder: () => ({
        start(given: typeof hooks) {
          hooks = given
          // The recorder starts up to two seconds late, so a pupil can act before it is running.
          setTimeout(hooks.start, 1000 * pick(3))
        },
        stop: () => hooks.stop({ tempFilePath: newFile(`voice ${++world.count}`) }),
        cancel() {},
      }),
      permission: async () => {},
      // There is a wait before the choice and another before the files are there, so other steps
      // can fall in between.
      async images(_: number, chosen: () => void) {
        await pause(pick(3))
        chosen()
        await pause(pick(4))
        return Array.from({ length: 1 + pick(3) }, () => newFile(`photo ${++world.count}`))
      },
      async video() {
        await pause(pick(3))
        return { path: newFile(`film ${++world.count}`), name: 'film.mp4', size: 1 }
      },
      async files() {
        return Array.from({ length: 1 + pick(2) }, () => ({ path: newFile(`file ${++world.count}`), name: 'diary.docx', size: 1 }))
      },
      preview() {}, tellLeftOut() {},
      async confirm(_: string, signal?: AbortSignal) {
        await pause(pick(4))
        // The network comes and goes while the question is open.
        for (let changes = pick(3); changes; changes--) {
          world.setNetwork(!world.isOnline)
          await pause(pick(2))
        }
        // A question that was called off counts as a no, whatever the pupil would have said.
        return isSure && !signal?.aborted
      },
    }
    const openPage = () => {
      // A real page model: only the device around it is faked, while the hand-in functions come
      // from this window's modules.
      const page = createCustomizeUploadModel({ user: () => session.userInfo, runtime: runtime as never, ...homeworkHandIn })
      page.load(ADDRESS)
      return page
    }
    // At most one page per window. `show` creates it if needed, and `leave` disposes of it, so the
    // next one has to find its work again.
    let page: ReturnType<typeof openPage> | undefined
    const app = {
      get page() { return page },
      said: () => dialogs.toast?.title,
      transfers: homeworkTransfers,
      // Whether the lists would still call the homework open, by the date that this device holds
      // for it.
      isOpenInLists: async () => !world.isOver({}, (await homeworkHandIn.dates(ADDRESS.memberid))[ADDRESS.homework_id]),
      standing: () => homeworkHandIn.standing(ADDRESS.homework_id, ADDRESS.memberid),
      show() {
        page ??= openPage()
        page.model.show()
      },
      hide: () => page?.hide(),
      leave() {
        page?.hide()
        page?.dispose()
        page = undefined
      },
      /** On the page, as the pupil sees it. */
      work: () => [...page?.state.images ?? [], ...page?.media.items ?? []].map(({ url, tempPath }) => contents.get(files.resolveLocalFile(tempPath ?? '')!) ?? stored.get(url) ?? 'nothing'),
      /** What is to arrive without a tap. */
      isDue: () => !!page?.model.hasRest.value,
      isOnlyHere: () => isOnlyHere(''),
      answerWith(answer: boolean) { isSure = answer },
      wake: () => outbox.wake(),
      /** Another pupil signs in, or nobody is signed in any more. */
      change(before: number | null) {
        signIn()
        // Signing out leaves the page as it is; anyone who signs in after someone else, or after
        // nobody, finds it emptied.
        if (page && world.user && world.user !== before) page.forget()
        outbox.wake()
      },
      close() {
        // Comes first, so that nothing which the steps below set off can still get through the
        // gates.
        isOpen = false
        page = undefined
        // Timers of the closed window's modules may still fire. Their writes to the storage that
        // all windows share have to come to nothing.
        for (const name of ['setRaw', 'remove'] as const) vi.spyOn(storage, name).mockImplementation(() => {})
        for (const [type, listener] of listen.mock.calls) window.removeEventListener(type, listener)
        claims.close()
      },
    }
    app.wake()
    return app
  }
  // Extends the same object and doesn't copy it: the functions above read `world` at each call,
  // and the evening changes it from outside.
  return Object.assign(world, { openWindow })
}

/** The class gets the photos, and then each kind as a whole, in the order in which the pupil has added them. */
function byKind(work: string[]): string[] {
  const kindOf = (name: string) => name.split(' ', 1)[0]!
  // Photos are put in first, and the other kinds follow as they first appear: film 1, photo 2,
  // film 3 becomes photo 2, film 1, film 3.
  const kinds = new Set(['photo', ...work.map(kindOf)])
  return [...kinds].flatMap(kind => work.filter(name => kindOf(name) === kind))
}

/**
 * One evening in three parts: up to 25 random steps, then a calm in which whatever is due must
 * arrive, then up to five attempts to hand in. It returns the steps and whatever went wrong.
 */
async function spendEvening(seed: number) {
  vi.clearAllTimers()
  localStorage.clear()
  const pick = chance(seed)
  const world = createWorld(pick)
  const windows = [await world.openWindow()]
  let app = windows[0]!
  const steps: string[] = []
  const faults: string[] = []
  /** What the pupil has put there and not taken away. */
  let mine: string[] = []
  // What stood on the page when handing in began. While it is set, `mine` no longer grows, and
  // this is what the class should get.
  let atTap: string[] | undefined
  /** Something has stood on the page. */
  let isBegun = false
  let isInTime = true
  // Brings the account up to date after steps. Files arrive late, so new names are gathered from
  // the page and not at the tap that asked for them.
  const note = () => {
    // The class refused it, or the pupil took it back.
    if (!world.handedIn.length && app.standing() === 'open') atTap = undefined
    if (world.user === 7 && !atTap) for (const name of app.work()) if (!mine.includes(name)) mine.push(name)
    isBegun ||= mine.length > 0
  }
  // Drawn from a chance of its own, so the deadline doesn't shift the sequence of steps. Out of
  // 1200 seconds the lower 600 become a deadline, and the rest mean none.
  const seconds = chance(-2 - seed)(2 * LATEST_DEADLINE)
  if (seconds < LATEST_DEADLINE) {
    world.deadline = Date.now() + 1000 * seconds
    setTimeout(() => {
      // Counted at the deadline itself, so that work which appeared since the last step is still
      // in time.
      note()
      isInTime = isBegun
    }, 1000 * seconds)
  }
  const isMine = () => world.user === 7
  const go = async (next: typeof app) => {
    // Half of the time the old window stays visible, so two can be active at once.
    if (pick(2)) app.hide()
    app = next
    app.show()
    await pass(0)
  }

  /** What stands here twice happens more often. */
  const happenings: Record<string, () => unknown> = {
    // Not waited for: the next step may come while the choice is still open.
    photos: () => isMine() && void app.page?.images(),
    morePhotos: () => isMine() && void app.page?.images(),
    film: () => isMine() && void app.page?.pick('video'),
    files: () => isMine() && void app.page?.pick('file'),
    async voice() {
      if (!isMine() || !app.page) return
      app.page.openRecord()
      void app.page.startRecord()
      await pass(4 + pick(4))
      // One recording in three isn't stopped here and runs on into the following steps.
      if (pick(3)) app.page?.stopRecord()
    },
    async remove() {
      const { page } = app
      if (!page || !isMine()) return
      const kind = (['image', 'media'] as const)[pick(2)]!
      const list = kind === 'image' ? page.state.images : page.media.items
      const before = app.work()
      app.answerWith(true)
      // Limited to five seconds, as the question or a slow database may take longer.
      await Promise.race([page.remove(kind, pick(list.length || 1)), pass(5)])
      const after = app.work()
      // Struck off when exactly one item is gone, and then just what had been visible before. Work
      // that the page didn't show at the time stays in the account.
      if (after.length === before.length - 1) mine = mine.filter(name => after.includes(name) || !before.includes(name))
    },
    async handIn() {
      const { page } = app
      if (!page || !isMine() || atTap) return
      app.answerWith(!!pick(3))
      const submitted = page.submit()
      const saving = () => page.state.saving && !atTap
      // Gives the page up to five seconds to begin saving. The work is read at that moment, since
      // it can still change while the question is open.
      for (let moment = 0; moment < 50 && !saving(); moment++) await pass(0.1)
      if (saving()) atTap = app.work()
      // The outcome is judged by what the class has entered, not by this promise.
      void submitted
    },
    tryAgain: () => app.page?.model.sendRest(),
    wait: () => pass(1 + pick(30)),
    waitLong: () => pass(100),
    hide: () => app.hide(),
    show: () => app.show(),
    leave: () => app.leave(),
    come: () => app.show(),
    weak: () => { world.isWeak = true },
    strong: () => { world.isWeak = false },
    full: () => { world.refused = 'files' },
    fuller: () => { world.refused = 'everything' },
    /** An older copy of the storage is brought back. Films and documents would be gone, and so would photos that a full device couldn't keep. */
    forget() {
      // The prefix covers both `full` and `fuller`.
      if (steps.some(name => name.startsWith('full'))) return
      for (const [address, name] of world.stored) if (/photo|voice/.test(name)) world.stored.delete(address)
    },
    roomy: () => { world.refused = 'nothing' },
    lookSlowly: () => { world.secondsPerLook = 1.5 },
    lookQuickly: () => { world.secondsPerLook = 0 },
    changeNetwork() {
      // A new number breaks whatever is under way, even though the device stays online.
      world.network++
      if (world.isOnline) world.setNetwork(true)
    },
    slow: () => { world.secondsPerFile = 20 },
    quick: () => { world.secondsPerFile = 1 },
    goOffline: () => world.setNetwork(false),
    goOnline: () => world.setNetwork(true),
    async openWindow() {
      // At most three windows. Work that exists in this window alone couldn't be seen from
      // another, so the pupil stays.
      if (windows.length > 2 || app.isOnlyHere()) return
      windows.push(await world.openWindow())
      await go(windows.at(-1)!)
    },
    changeWindow: () => app.isOnlyHere() || go(windows[pick(windows.length)]!),
    async restart() {
      if (app.isOnlyHere()) return
      // Has to come before closing, because a closed window no longer has a page to read from.
      note()
      windows.splice(0).forEach(each => each.close())
      windows.push(app = await world.openWindow())
      app.show()
    },
    async changePupil() {
      const before = world.user
      // Half of the draws are pupil 7, whose work is followed; the others are another pupil and
      // nobody.
      world.user = [7, 8, null, 7][pick(4)]!
      for (const each of windows) each.change(before)
      if (app.page?.state.visible) app.show()
      await pass(0)
    },
  }

  app.show()
  for (let step = 0; step < STEPS && !world.handedIn.length; step++) {
    const name = Object.keys(happenings)[pick(Object.keys(happenings).length)]!
    steps.push(name)
    await happenings[name]!()
    await pass(0.1)
    note()
  }

  // Connections and database become quick again, but what the device refuses stays as it was.
  Object.assign(world, { isWeak: false, secondsPerFile: 1, secondsPerLook: 0 })
  if (world.isOnline && isMine() && app.page?.state.visible) {
    // An hour is far more than the silence after which an upload is given up, so anything that
    // still waits then would wait for good.
    await pass(60 * 60)
    if (app.isDue()) faults.push('something stands still')
  }
  // Kept so that each window can tell whether the pupil has really changed; pupil 7 keeps the page
  // if nobody else was there.
  const before = world.user
  world.user = 7
  windows.forEach(each => each.change(before))
  world.setNetwork(true)
  // More than three times the silence of 120 seconds, so broken uploads can fail and be tried
  // again.
  await pass(400)
  note()
  // The page is closed for once, so the one that opens next must restore the work from what was
  // kept.
  app.leave()
  // Several attempts, because the class may refuse twice and answers may get lost.
  for (let tries = 0; tries < 5 && !world.handedIn.length; tries++) {
    app.show()
    await pass(200)
    note()
    // Whoever began in time must still find the homework open, or there would be no way to hand it
    // in.
    if (isInTime && app.standing() === 'open' && !world.handedIn.length && !await app.isOpenInLists()) faults.push('the lists call it over')
    // An evening on which nothing was added gets a photo, so that there is something to hand in.
    if (!mine.length) void app.page!.images()
    await pass(60)
    note()
    app.answerWith(true)
    await pass(60)
    world.setNetwork(true)
    await pass(60)
    void app.page!.submit()
    await pass(200)
    // The network may have been switched off while the question was open, so it is switched on
    // once more.
    world.setNetwork(true)
    await pass(200)
  }
  const got = world.handedIn.map(({ userid, work }) => `${userid}: ${work.join()}`).join(' and ')
  // Who has begun too late may have been refused.
  const isRefused = !isInTime && !got
  // The work at the tap counts if handing in had begun, otherwise everything in the account.
  const wanted = `7: ${byKind(atTap ?? mine).join()}`
  // Compares the pupil, the pieces, their order and the number of hand-ins at once: a second one
  // would add ' and …' and so be a fault.
  if (got !== wanted && !isRefused) faults.push(`got ${got}, wanted ${wanted}${atTap && atTap.length !== mine.length ? `, had ${mine.join()}` : ''}`)
  windows.forEach(each => each.close())
  return { steps, faults }
}

test('whatever happens on an evening, a class gets once what the pupil has put on the page', async () => {
  const faults: unknown[] = []
  for (let seed = FIRST; seed < FIRST + EVENINGS; seed++) {
    const evening = await spendEvening(seed)
    // The seed and the steps are reported together, which is enough to play the evening again.
    if (evening.faults.length) faults.push({ seed, ...evening, steps: evening.steps.join(' ') })
  }
  expect(faults).toEqual([])
}, 3_600_000)
