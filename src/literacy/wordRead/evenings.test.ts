/*
 * Plays random evenings with a word list and compares what the server stored with what should have
 * been stored. spendEvening drives a real session and outbox on a simulated device, under fake
 * timers, and keeps its own books beside them: a list becomes complete when its last word has a
 * result, and finished when it is put away or handed in. At the end each pupil signs in once more,
 * so that waiting records can still leave, and both sides must match.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { createDevice } from '@/reading/practice/testing'
import { chance } from '@/study/drafts/testing'
import { STORE_WORD_READING } from '@/study/outbox/paths'
import { createWordReadSession } from './wordReadSession'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

beforeEach(() => void vi.useFakeTimers())

const STEPS = 60
const EVENINGS = 300
const words = ['思', '曲'].map((value, place) => ({ id: place + 1, value, py: 'sī', audio: '' }))

/** Careless children around one list of words, which they read to its end as often as they get there. */
async function spendEvening(seed: number) {
  // Timers left over from the evening before would otherwise fire in this one.
  vi.clearAllTimers()
  const pick = chance(seed)
  const device = createDevice()
  const { server, speech, user } = device
  speech.hears = 90
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)
  const steps: string[] = []
  /** The lists that were read to their end, and then put away or handed in: whose they are, and when. */
  const finished: string[] = []
  // owner is whose list the page holds, reader is who began the latest reading.
  let owner = user.current?.userid
  let reader = owner
  let isShown = false
  /** The list that stands there complete, and hasn't been put away yet. */
  let complete = ''
  // The results counted last. Each reading puts a new Map into the state, so comparing the object
  // itself tells a reread list from one already noted.
  let results: unknown

  const open = () => createWordReadSession({
    api: {
      query: async () => ({ title: '静夜思', catalog_id: 1, words }),
      // Goes through the device's own outbox, so that being offline, restarting and changing
      // pupils affect the delivery.
      store: (record: object, delivery: object) => device.app.outbox.send(STORE_WORD_READING, record, delivery),
      mistake: async () => {},
    },
    user: () => user.current,
    engine: device.app.engine,
    // Copying succeeds at once, so no word has to be reread for a lost recording.
    persist: async (_: string, key: string) => key,
    event() {},
    play() {},
    stopAudio() {},
  } as never)
  let page: ReturnType<typeof open> | undefined

  // Emptying complete makes a second call harmless, as when a report is asked for and then hides
  // the page.
  function count(): void {
    if (complete) finished.push(complete)
    complete = ''
  }

  function hide(): void {
    if (isShown) page?.hide()
    isShown = false
    count()
  }
  const show = async () => {
    if (!page || !user.current) return
    isShown = true
    void page.show()
    await pass(0)
  }
  // The report covers the list.
  vi.mocked(navigate).mockImplementation(async () => {
    hide()
    return { status: 'success', url: '' }
  })

  /** Starts to read the word that stands there. */
  async function read(): Promise<void> {
    reader = user.current!.userid
    // Emptied before each start, so that its first entry belongs to this reading.
    speech.readAt.clear()
    await page!.start()
  }

  function leave(): void {
    hide()
    page?.dispose()
    page = undefined
  }

  const happenings: Record<string, () => unknown> = {
    // Does whatever comes next for the pupil: open the list, show it, finish a recording, score
    // again, read, move on or ask for the report.
    async goOn() {
      if (!user.current) return
      if (!page) {
        page = open()
        page.load({ catalog_id: '1' })
        owner = user.current.userid
      }
      if (!isShown) return show()
      const { state } = page
      if (state.phase === 'recording') {
        await pass(2)
        page.finish()
      }
      else if (state.phase === 'unscored') page.scoreAgain()
      else if (state.phase !== 'idle') await pass(1)
      else if (!page.currentResult.value) await read()
      else if (page.isLast.value) {
        void page.createReport()
        count()
      }
      else page.next()
      await pass(pick(2))
    },
    readAgain: () => isShown && user.current && page?.state.phase === 'idle' && page.currentResult.value && read(),
    wait: () => pass(1 + pick(40)),
    lock: hide,
    unlock: show,
    leave,
    /** Phones hide an app before they end it. */
    async close() {
      // The page is dropped without dispose, since an app that is ended gets no chance to tidy up.
      hide()
      await pass(pick(3))
      page = undefined
      device.restart()
    },
    goOffline: () => { server.isOnline = false },
    goOnline() {
      server.isOnline = true
      device.wake()
    },
    /** Whoever isn't signed in any more finds the login above the list. */
    async changePupil() {
      user.current = [{ userid: 7 }, { userid: 8 }, null][pick(3)]!
      const userid = user.current?.userid
      // owner stays as it was: if 7 signs out and comes back, the list is kept, but if 8 comes
      // instead, it is forgotten.
      if (!userid) return hide()
      if (userid !== owner) {
        const wasShown = isShown
        // Comes before forget, so that a complete list is still counted for the one who read it.
        hide()
        page?.forget()
        if (wasShown) await show()
      }
      owner = userid
      device.wake()
    },
  }

  for (let step = 0; step < STEPS; step++) {
    // Two draws in three go on with the list; the third picks among all happenings, goOn included.
    const name = pick(3) ? 'goOn' : Object.keys(happenings)[pick(Object.keys(happenings).length)]!
    steps.push(name)
    // Remembered because the step may drop the page, while its results still have to be looked at.
    const shown = page
    await happenings[name]!()
    if (shown?.state.results.size === words.length && shown.state.results !== results) {
      complete = `${reader} ${[...speech.readAt][0]}`
      results = shown.state.results
    }
    // A list completed out of sight is handed in unasked, so it counts at once, before a rereading
    // can replace it.
    if (!isShown) count()
  }

  server.isOnline = true
  leave()
  for (const userid of [7, 8]) {
    user.current = { userid }
    device.wake()
    await pass(400)
  }
  const stored = server.calls.filter(({ path }) => path === STORE_WORD_READING)
  // A record sent under another pupil's login gets an addition that matches no finished list. Both
  // sides are sorted, as the order of arrival doesn't matter.
  return { steps, finished: finished.sort(), stored: stored.map(({ userid, body }) => `${userid} ${Number(body.made_at)}${userid === body.userid ? '' : ` of ${Number(body.userid)}`}`).sort() }
}

test('whatever happens on an evening, each list that was read to its end counts once, for its reader, and for the time at which it was read', async () => {
  const faults: unknown[] = []
  let lists = 0
  for (let seed = 0; seed < EVENINGS; seed++) {
    const { steps, finished, stored } = await spendEvening(seed)
    lists += finished.length
    if (stored.join() !== finished.join()) faults.push({ seed, finished, stored, steps: steps.join(' ') })
  }
  expect(faults).toEqual([])
  // Guards against passing with evenings on which hardly a list was finished.
  expect(lists).toBeGreaterThan(EVENINGS)
}, 60_000)
