/*
 * Plays four games to their last answer, then lets chance decide what becomes of the page, the
 * app, the line and the device's date. Each entry of `games` plays one game with an outbox it is
 * given and returns the page with the calls that the server must get. `setup` supplies the server
 * and a storage that outlives the app, so that a later outbox can send what an earlier one left.
 * Each evening has its own server and storage, and ends by comparing what arrived with what was
 * expected.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { chance } from '@/study/drafts/testing'
import { Outbox } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK, STORE_ELIMINATION, STORE_GAME } from '@/study/outbox/paths'
import { createArcadeGameFlow } from './arcade/flow/arcadeGameFlow'
import { createLevelSaving } from './arcade/flow/levelSaving'
import { createChaiziGame } from './arcade/chaizi/game/chaiziGame'
import { createWhackMoleGame } from './arcade/mole/whackMoleGame'
import { createGameRuntime } from './arcade/runtime/gameRuntime'
import { GameWordService } from './arcade/words/gameWordService'
import { EliminationApi } from './elimination/eliminationApi'
import { createEliminationGame } from './elimination/game/eliminationGame'
import { createIdiomPkMatch } from './idiom/match/idiomPkMatch'
import { IdiomPkClient } from './idiom/idiomPkClient'

/** To spend more of them: EVENINGS=1000 FIRST=60 npx vitest run src/games/lastScene.test.ts */
const EVENINGS = Number(process.env.EVENINGS) || 25
/**
 * A failure names its evening, so FIRST=37 EVENINGS=1 plays that one alone.
 */
const FIRST = Number(process.env.FIRST) || 0

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })), goBack: vi.fn() }))

const user = () => ({ userid: 5 })
const HOMEWORK = { from: 'homework', homework_id: '31', student_id: '5', book_id: '132' }
/**
 * Twelve hours, far more than an evening takes, so a date taken on sending instead of on finishing
 * would stand out.
 */
const NIGHT = 12 * 60 * 60 * 1000
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/** A game whose last answer has just been given. */
interface Played {
  page: { show(): unknown, hide(): void, dispose(): void }
  settings?: { open(): void, close(): void }
  /** What the server has to know of it in the end. */
  calls: string[]
}

/**
 * Each player returns right after the last answer, without waiting for it to be stored: what
 * follows is the stretch under test.
 */
const games: Record<string, (outbox: Outbox, random: () => number) => Promise<Played>> = {
  async moles(outbox, random) {
    const words = [{ id: 1, word: '风', pinyin: 'fēng', phonetic: '' }, { id: 3, word: '山', pinyin: 'shān', phonetic: '' }]
    // Only the questions are made up; storing still goes through the service and so through the
    // outbox.
    const service = Object.assign(new GameWordService({ request: vi.fn() }, outbox), { questions: async () => ({ words, title: '', bookId: '' }) })
    const runtime = createGameRuntime('whackMole', { channels: [] })
    const flow = createArcadeGameFlow('whackMole', runtime, { service, user })
    flow.load(HOMEWORK)
    await flow.show()
    const game = createWhackMoleGame(flow, runtime, random)
    game.start()
    while (!['ending', 'ended'].includes(game.state.phase)) {
      await pass(100)
      // The target changes as the game goes on, so the right mole is looked for anew at each step
      // of 100 ms.
      const right = game.holes.find(mole => mole?.status === 'active' && mole.word.word === game.target.value?.word)
      if (right) game.hit(right.holeIndex)
    }
    return { page: { ...flow, dispose: () => (game.dispose(), flow.dispose()) }, settings: runtime, calls: [STORE_GAME, HAND_IN_HOMEWORK] }
  },

  async elimination(outbox, random) {
    // The character stands for its own pinyin, so that one value finds both cards of a pair.
    const words = [...'山水火'].map((value, id) => ({ id, value, py: value }))
    const game = createEliminationGame({
      user, random, api: Object.assign(new EliminationApi({ request: vi.fn() }, outbox), { query: async () => ({ words }) }),
      shareInfo: async () => ({}), refuseTwice() {}, music() {}, sound() {}, say() {}, stopSound() {}, vibrate() {},
    })
    game.load({ ...HOMEWORK, word_group_id: '9' })
    void game.show()
    await pass(3000)
    for (const { value } of words) {
      await pass(300)
      // The card with the text is chosen first. The search for its partner passes over cards that
      // bear a text, or it could find the same card again.
      for (const side of ['text', 'sub'] as const) game.choose(game.cards.value.findIndex(card => card[side] === value && !(side === 'sub' && card.text)))
    }
    return { page: game, calls: [STORE_ELIMINATION, HAND_IN_HOMEWORK] }
  },

  async idioms(outbox, random) {
    const client = new IdiomPkClient({ request: vi.fn() }, outbox)
    // Option 0 is right in both questions, so the loop below can answer blindly with 0.
    const questions = [0, 1].map(id => ({ id, idiom: '', question: '', type: 1, options: [{ option: 0, is_correct: 1 }, { option: 1, is_correct: 0 }] }))
    const share_record = { id: 7, score: 50, duration: 9000, rb_record: [{ is_correct: 1, duration: 3000 }, { is_correct: 0, duration: 12_600 }] }
    const match = createIdiomPkMatch({ api: { match: async () => ({ questions, share_record }) as never, create: client.create.bind(client) }, user, random, music() {}, sound() {}, stopSound() {} })
    match.load({ grade_id: '3' })
    void match.show()
    while (match.isContested() || match.state.phase === 'loading') {
      await pass(200)
      match.choose(0)
    }
    return { page: match, calls: ['/api/product/yw/idiom/pk/record/create'] }
  },

  async chaizi(outbox) {
    const runtime = createGameRuntime('chaizi', { channels: [] })
    const word = { id: 5, word: '大', strokes: [1, 2, 3].map(code => ({ code })), answers: [{ char: '大', pinyin: 'dà', code_groups: [[1, 2, 3]] }] }
    // Collecting takes 700 ms by the game's own clock, and the copywriter never offers a diploma,
    // so nothing waits for a tap.
    const game = createChaiziGame(runtime, {
      user, view: { animate: async () => {} }, collect: () => new Promise(resolve => runtime.clock.add(resolve, 700)),
      api: { word: async () => word, list: async () => ({ list: [] }) } as never,
      saving: createLevelSaving(new GameWordService({ request: vi.fn() }, outbox)),
      copywriter: { shouldShow: () => false } as never,
    })
    game.load({ level: '4', level_id: '14', word_id: '5' })
    await game.show()
    game.hear({ type: 'ready', revision: 1, id: 1, points: [], width: 1, height: 1 })
    // These are places in `strokes`, not codes: 0, 1 and 2 pick the codes 1, 2 and 3, the one
    // group that makes up the answer.
    for (const stroke of [0, 1, 2]) game.toggle(stroke)
    game.check()
    return { page: game, calls: [STORE_GAME] }
  },
}

/** A server behind a bad line, and a device whose app may end at any moment. */
function setup(random: () => number) {
  // Keyed by `repeat_key`, as a server that knows repeats would do: the same call sent twice
  // counts once, while a second key for the same game shows up as one call too many.
  const taken = new Map<string, { path: string, at: number }>()
  const kept = new Map<string, unknown>()
  const line = { isBad: true }
  let run = 0

  function openWindow(): Outbox {
    // Each outbox remembers the run in which it was opened. `endApp` raises the number, and from
    // then on the older ones are dead.
    const mine = run
    // Code of an ended app must not go on, not even into its error handling, so its promise
    // neither resolves nor rejects.
    const whileItRuns = <Answer>(answer: Answer) => mine === run ? answer : new Promise<never>(() => {})
    return new Outbox({
      api: {
        async request(path, { repeat_key, made_at }) {
          await whileItRuns(null)
          const luck = line.isBad ? random() : 1
          // The cube makes most answers quick and a few slow: 0.5 gives about 188 ms, 0.9 about
          // 1094.
          await new Promise(resolve => setTimeout(resolve, 1500 * random() ** 3))
          // Up to 0.2 the call is lost on its way. Between 0.2 and 0.4 the server takes it, yet
          // the sender is told that it failed and has to send it again; from 0.4 on all goes well.
          // `made_at` is in seconds, hence the 1000.
          if (luck > 0.2) taken.set(repeat_key as string, { path, at: 1000 * Number(made_at) })
          // The app may have ended while the call was under way: the server has it, but nobody
          // hears of it.
          await whileItRuns(null)
          if (luck < 0.4) throw { errMsg: 'request:fail' }
          return { data: { id: 900, record_id: 901 } }
        },
      },
      storage: {
        // Copies go out and come in, as with a real storage: without them two outboxes would share
        // objects and see each other's unsaved changes.
        getShared: (key: string) => structuredClone(kept.get(key) ?? null) as never,
        setRaw: (key, value) => void (mine === run && kept.set(key, JSON.parse(JSON.stringify(value)))),
        remove: key => void (mine === run && kept.delete(key)),
        isOnlyHere: () => false,
      },
      userid: () => 5,
      lastUserid: () => 5,
      arrived: async () => {},
    })
  }
  return { openWindow, endApp: () => void run++, line, taken: () => [...taken.values()] }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

test.each(Object.keys(games))('%s: whatever happens after the last answer, the game is stored and handed in once, with its date', async (name) => {
  for (let evening = FIRST; evening < FIRST + EVENINGS; evening++) {
    // Fate, delays, luck and the games' own draws come from this one source, made from the
    // evening's number.
    const pick = chance(evening)
    const random = () => pick(1000) / 1000
    vi.mocked(navigate).mockClear()
    const { openWindow, endApp, line, taken } = setup(random)
    const { page, settings, calls } = await games[name]!(openWindow(), random)
    const end = Date.now()
    if (pick(2)) settings?.open()
    await pass(4000 * random() ** 2)
    const fate = ['stays', 'is left', 'is put away', 'is closed', 'is put away and closed'][pick(5)]!
    if (fate.includes('put away')) page.hide()
    if (fate === 'is left') page.dispose()
    // A second outbox on the same storage, at a time when the first may still be sending.
    if (pick(2)) openWindow().wake()
    await pass(4000 * random() ** 2)
    if (fate.includes('closed')) endApp()
    // The phone sleeps, and its timers with it.
    if (pick(2)) vi.setSystemTime(Date.now() + NIGHT)
    // Opened after `endApp`, so it belongs to the new run and knows only what was written to the
    // storage.
    if (fate.includes('closed')) openWindow().wake()
    if (fate === 'is put away') void page.show()
    settings?.close()
    line.isBad = false
    // Ten minutes on a good line, for whatever still waits to be sent again.
    await pass(600_000)
    // Sorted, because calls may arrive in either order; the evening and its fate are there to be
    // read in a failure.
    expect([evening, fate, taken().map(({ path }) => path).sort()]).toEqual([evening, fate, [...calls].sort()])
    expect(taken().filter(({ at }) => at > end), `evening ${evening}`).toEqual([])
    // Only a page that is still open, or open again, can lead on to its report.
    const endsWithReport = name !== 'chaizi' && ['stays', 'is put away'].includes(fate)
    if (endsWithReport) expect(navigate, `evening ${evening}`).toHaveBeenCalled()
    page.dispose()
  }
})
