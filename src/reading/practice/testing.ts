import { vi } from 'vitest'
import { ApiError, LoginRequiredError } from '@/core/api/errors'
import { createClaims } from '@/study/drafts/testing'
import type { HomeworkConfig } from '@/study/lessons/readingService'
import { Outbox } from '@/study/outbox/outbox'
import { ANSWER_CHALLENGE, HAND_IN_HOMEWORK, STORE_READING } from '@/study/outbox/paths'
import { Readings } from '@/study/readings/readings'
import type { SpeechEngineConfig, UnscoredRecording } from '@/study/speech/engine'
import type { SpeechEngineFactory } from '@/study/speech/runner'
import type { PracticeOptions } from './options'
import { ReadingPractice } from './practice'

const line = (character: string, length: number) => character.repeat(length)

export const poem = { id: 11, title: '静夜思', full_text: ['床前明月光，'], text_py: ['chuáng'], is_short_article: 1 }
/** Each paragraph is long enough to be read by itself. */
export const story = { id: 12, title: '种子的梦', full_text: [line('一', 200), line('二', 200), line('三', 200)], text_py: [], recite_section: [2] }

/** The beginning of what the microphone gives, and how well it was read: a recording keeps that, however late it is scored. */
const recordingOf = (score = 90) => Uint8Array.of(0xFF, 0xF3, 0x48, 0xC0, score)
const scoreIn = (sound: Uint8Array) => sound.at(-1)!

type Body = Record<string, unknown>

/** Below it, a class takes no text. */
const MARK = 80

/** How long the microphone needs for that, in milliseconds. */
const HAND_OVER = 100

interface Setting<Practice> extends Partial<Omit<PracticeOptions, 'service'>> {
  create?(...collaborators: ConstructorParameters<typeof ReadingPractice>): Practice
  article?: object
  query?: Record<string, string>
  stored?: Record<string, unknown>
  /** The paragraphs that the homework asks for. */
  teacherChoice?: number[]
  homeworkConfig?: HomeworkConfig
  device?: Device
}

/** Takes calls as the back end does: one that is repeated is answered again, and does nothing a second time. */
function createServer(userid: () => number | undefined) {
  const answers = new Map<string, unknown>()
  /** Those that counted. */
  const calls: { path: string, body: Body, userid?: number, answer: unknown }[] = []
  let records = 0
  /** What was there before an older copy of its data was brought back. */
  const lost = new Set<unknown>()
  let sounds = 0
  let lostSounds = 0
  /** How well the parts of each record were read. */
  const scores = new Map<number, number[]>()
  const scoreOf = (record: unknown) => {
    const parts = scores.get(Number(record))!
    return parts.reduce((sum, score) => sum + score, 0) / parts.length
  }
  const storePart = ({ record_id, sentence_index, scoreinfo }: Body) => {
    const record = Number(record_id) || ++records
    const parts = scores.get(record) ?? []
    parts[Number(sentence_index)] = (scoreinfo as { SuggestedScore: number }).SuggestedScore
    scores.set(record, parts)
    return { record_id: record, score: scoreOf(record), duration: 9 }
  }
  const namesLost = ({ record_id, challenger_record_id, sections }: Body) =>
    lost.has(record_id ?? challenger_record_id) || Array.isArray(sections) && sections.some((section: Body) => Number(String(section.audio_url).split('/').at(-1)) <= lostSounds)
  const server = {
    calls,
    scoreOf,
    isOnline: true,
    newSound: () => `https://sound/${++sounds}`,
    /** Knows nothing any more of what was done until now. */
    forget(): void {
      for (const { answer } of calls) lost.add((answer as Body).record_id)
      lostSounds = sounds
      calls.length = 0
      answers.clear()
    },
    /** By path: what it has against the next call. */
    refusals: new Map<string, string>(),
    answer: (path: string, body: Body): unknown => {
      if (namesLost(body)) {
        if (body.sentence_index !== 0) throw new ApiError('请从头再来一遍', 410)
        return storePart({ ...body, record_id: '' })
      }
      if (path === HAND_IN_HOMEWORK) {
        if (Number(body.score) < MARK) throw new ApiError('分数未达标', 503)
        return { record_id: 51 }
      }
      if (path === ANSWER_CHALLENGE) return { pk_id: 31 }
      return 'scoreinfo' in body ? storePart(body) : { record_id: Number(body.record_id) || ++records }
    },
    request: vi.fn(async (path: string, { repeat_key, ...body }: Body): Promise<{ data: unknown }> => {
      if (!server.isOnline) throw { errMsg: 'request:fail' }
      const user = userid()
      if (!user) throw new LoginRequiredError()
      const refusal = server.refusals.get(path)
      if (refusal) {
        server.refusals.delete(path)
        throw new ApiError(refusal, 400)
      }
      const key = `${user} ${path} ${repeat_key as string}`
      if (!answers.has(key)) {
        const answer = server.answer(path, body)
        answers.set(key, answer)
        calls.push({ path, body, userid: user, answer })
      }
      return { data: answers.get(key) }
    }),
    /** The bodies of what was taken under this path. */
    taken: (path: string) => calls.filter(call => call.path === path).map(({ body }) => body),
  }
  return server
}

const never = () => new Promise<never>(() => {})

/** A phone with its pupils, the speech service and the server. The app on it can be closed and started again, or opened in another window. */
export function createDevice(stored: Record<string, unknown> = {}) {
  const kept = new Map(Object.entries(stored))
  const user = { current: { userid: 7 } as { userid: number } | null }
  const userid = () => user.current?.userid
  const server = createServer(userid)
  const storage = { getRaw: <T>(key: string) => (structuredClone(kept.get(key)) ?? null) as T | null, setRaw: (key: string, value: unknown) => void kept.set(key, structuredClone(value)), remove: (key: string) => void kept.delete(key) }
  const calls = { report: vi.fn(), refused: vi.fn(), unscored: vi.fn(), arrived: vi.fn(async () => {}), copySound: vi.fn(async () => {}), repeat: vi.fn() }
  const speech = {
    config: undefined as SpeechEngineConfig | undefined,
    /** Answers by itself. What is recorded now gets this score. */
    hears: undefined as number | undefined,
    /** The headset was pulled out. */
    isDeaf: false,
    /** How many recordings got a score. */
    scored: 0,
    /** When recordings ended, in seconds. */
    readAt: new Set<number>(),
  }
  const claimsOf = createClaims()

  /** What a window that was closed still had under way comes to nothing. */
  function start() {
    let isWindowOpen = true
    const isOpen = () => isWindowOpen
    const engine: SpeechEngineFactory = (config) => {
      speech.config = config
      let isWanted = true
      let read: UnscoredRecording['params']
      const score = (recorded?: UnscoredRecording) => speech.hears !== undefined && setTimeout(() => {
        if (!isWanted || !isOpen() || speech.hears === undefined) return
        if (!server.isOnline || !user.current) config.errorCallback('', '连接已断开', false, true)
        else {
          speech.scored++
          config.getEvalMessage({ overall: scoreIn(recorded!.sound), accuracy: 80, fluency: 70, integrity: 100, audioUrl: server.newSound() })
        }
      }, 300)
      queueMicrotask(config.engineFirstInitDone)
      return {
        startRecord({ params }) {
          if (speech.isDeaf) return config.errorCallback('', '录音失败，请检查麦克风是否可用后重试', false)
          read = params
          config.recorderCallback('onStart')
        },
        stopRecord() {
          speech.readAt.add(Math.floor(Date.now() / 1000))
          const sound = recordingOf(speech.hears)
          setTimeout(() => {
            if (!isWanted || !isOpen()) return
            this.unscored = { params: read, sound, refusals: 0 }
            config.recordedCallback()
            score(this.unscored)
          }, HAND_OVER)
        },
        repeat() {
          calls.repeat()
          score(this.unscored)
        },
        giveUp() { return { canRepeat: !!this.unscored } },
        destroyRecord() { isWanted = false },
      }
    }
    const outbox = new Outbox({
      api: { request: (path, body) => isOpen() ? server.request(path, body).then(answer => isOpen() ? answer : never(), error => isOpen() ? Promise.reject(error as Error) : never()) : never() },
      storage: { ...storage, getShared: storage.getRaw, isOnlyHere: () => false },
      userid,
      lastUserid: userid,
      arrived: calls.arrived,
      refused: calls.refused,
    })
    const windows = claimsOf(isOpen)
    const readings = new Readings({ user: () => user.current, engine, outbox, copySound: calls.copySound, unscored: calls.unscored, report: calls.report, warn() {} }, windows)
    return {
      engine,
      outbox,
      readings,
      close() {
        isWindowOpen = false
        windows.close()
      },
    }
  }

  type Window = ReturnType<typeof start>
  const open = new Set<Window>()
  const device = {
    ...calls,
    kept,
    user,
    server,
    storage,
    speech,
    /** The window that was opened last. */
    app: undefined as unknown as Window,
    /** Opens the app in another window, beside those that are there. */
    openWindow(): void {
      open.add(device.app = start())
      device.wake()
    },
    closeWindow(app: Window): void {
      open.delete(app)
      app.close()
    },
    /** The app is closed at this very moment, and opened again. */
    restart(): void {
      open.forEach(app => device.closeWindow(app))
      const now = Date.now()
      vi.clearAllTimers()
      // They take the clock back with them.
      vi.setSystemTime(now)
      device.openWindow()
    },
    /** Network, app or pupil are back. */
    wake(): void {
      for (const { outbox, readings } of open) {
        outbox.wake()
        void readings.wakeAll()
      }
    },
  }
  device.openWindow()
  return device
}

export type Device = ReturnType<typeof createDevice>

/** A practice on its page, with a microphone that the test speaks into. */
export async function openPractice<Practice extends ReadingPractice = ReadingPractice>({
  create = (...collaborators) => new ReadingPractice(...collaborators) as Practice,
  article = poem,
  query = {},
  stored = {},
  teacherChoice = [],
  homeworkConfig = {},
  device = createDevice(stored),
  ...options
}: Setting<Practice> = {}) {
  const { user, server, speech, repeat, report } = device
  const service = {
    article: vi.fn(async () => article),
    sections: vi.fn(async () => ({ sections: teacherChoice, config: homeworkConfig })),
  }
  const screen = {
    navigate: vi.fn(async (_type: string, { url }: { url: string, params?: object }) => ({ status: 'success' as 'success' | 'failed', url })),
    showToast: vi.fn(),
  }
  const calls = { refuseTwice: vi.fn(), permission: vi.fn(async () => {}), play: vi.fn() }
  const practice = create({
    route: '/read',
    storePath: STORE_READING,
    user: () => user.current,
    readings: device.app.readings,
    warning() {},
    stopAudio() {},
    track() {},
    report,
    ...calls,
    ...options,
    service: service as unknown as PracticeOptions['service'],
  }, { ...screen, storage: device.storage, choices: device.storage, painted: async () => {} } as unknown as ConstructorParameters<typeof ReadingPractice>[1])
  practice.load({ id: '12', group: 'textbook', ...query })

  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  // Its text may come later.
  void practice.show()
  await pass(0)

  async function answer(overall = 90, payload: { integrity?: number, audioUrl?: string } = {}) {
    await pass(HAND_OVER / 1000)
    speech.config!.getEvalMessage({ overall, accuracy: 80, fluency: 70, integrity: 100, audioUrl: 'https://sound', ...payload })
    await pass(0)
  }
  return {
    device, practice, state: practice.state, service, server, user, repeat, report, kept: device.kept, ...screen, ...calls, pass,
    toast: () => screen.showToast.mock.lastCall?.[0].title,
    start: async () => {
      void practice.start()
      await pass(3)
    },
    /** The pupil reads for so long, and the service answers. */
    async read(overall = 90, { seconds = 5, ...payload }: { seconds?: number, integrity?: number, audioUrl?: string } = {}) {
      await pass(seconds)
      practice.finish()
      await answer(overall, payload)
    },
    answer,
    async breakOff(message = '网络异常', canRepeat = false) {
      speech.config!.errorCallback('', message, false, canRepeat)
      await pass(0)
    },
    /** The pupil goes back. */
    async leave() {
      practice.hide()
      practice.dispose()
      await pass(0)
    },
  }
}
