import { vi } from 'vitest'
import type { HomeworkConfig } from '@/study/lessons/readingService'
import type { Delivery, WaitingPage } from '@/study/outbox/outbox'
import type { SpeechEngineConfig } from '@/study/speech/engine'
import type { PracticeOptions } from './options'
import { ReadingPractice } from './practice'

const line = (character: string, length: number) => character.repeat(length)

export const poem = { id: 11, title: '静夜思', full_text: ['床前明月光，'], text_py: ['chuáng'], is_short_article: 1 }
/** Each paragraph is long enough to be read by itself. */
export const story = { id: 12, title: '种子的梦', full_text: [line('一', 200), line('二', 200), line('三', 200)], text_py: [], recite_section: [2] }

/** The beginning of what the microphone gives. */
const mp3 = Uint8Array.of(0xFF, 0xF3, 0x48, 0xC0, 0)

interface Setting<Practice> extends Partial<Omit<PracticeOptions, 'service'>> {
  create?(...collaborators: ConstructorParameters<typeof ReadingPractice>): Practice
  article?: object
  query?: Record<string, string>
  stored?: Record<string, unknown>
  /** The paragraphs that the homework asks for. */
  teacherChoice?: number[]
  homeworkConfig?: HomeworkConfig
}

/** A practice on its page, with an engine that the test speaks for. */
export async function openPractice<Practice extends ReadingPractice = ReadingPractice>({
  create = (...collaborators) => new ReadingPractice(...collaborators) as Practice,
  article = poem,
  query = {},
  stored = {},
  teacherChoice = [],
  homeworkConfig = {},
  ...options
}: Setting<Practice> = {}) {
  let engine: SpeechEngineConfig | undefined
  let records = 0
  const kept = new Map(Object.entries(stored))
  const user = { current: { userid: 7 } as { userid: number } | null }
  const service = {
    article: vi.fn(async () => article),
    sections: vi.fn(async () => ({ sections: teacherChoice, config: homeworkConfig })),
    store: vi.fn(async (body: { record_id?: number | string }, _delivery?: Delivery) => ({ record_id: Number(body.record_id) || ++records, score: 85, duration: 9 })),
    pk: vi.fn(async () => ({ pk_id: 31 })),
    summer: vi.fn(async () => ({})),
    statistic: vi.fn(async () => ({})),
  }
  const device = {
    storage: { getRaw: (key: string) => kept.get(key) ?? null, setRaw: (key: string, value: unknown) => void kept.set(key, value), remove: (key: string) => void kept.delete(key) },
    navigate: vi.fn(async (_type: string, { url }: { url: string, params?: object }) => ({ status: 'success' as 'success' | 'failed', url })),
    showToast: vi.fn(),
    painted: async () => {},
  }
  const calls = {
    refuseTwice: vi.fn(),
    submitHomework: vi.fn(async (_body: object, _page: WaitingPage): Promise<void> => {}),
    leave: vi.fn(),
    submitLevelTask: vi.fn(async () => {}),
    completeRecitePlan: vi.fn(async () => {}),
    permission: vi.fn(async () => {}),
    play: vi.fn(),
    report: vi.fn(),
  }
  const repeat = vi.fn()
  const practice = create({
    route: '/read',
    user: () => user.current,
    engine(config) {
      engine = config
      queueMicrotask(config.engineFirstInitDone)
      return {
        startRecord({ params }) {
          this.unscored = { params, sound: mp3.slice(), refusals: 0 }
          config.recorderCallback('onStart')
        },
        stopRecord: config.recordedCallback,
        repeat,
        giveUp: () => ({}),
        destroyRecord() {},
      }
    },
    now: Date.now,
    warning() {},
    stopAudio() {},
    track() {},
    warnEngine() {},
    ...calls,
    ...options,
    service: service as unknown as PracticeOptions['service'],
  }, device as unknown as ConstructorParameters<typeof ReadingPractice>[1])
  practice.load({ id: '12', group: 'textbook', ...query })
  await practice.show()

  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  async function answer(overall: number, payload: { integrity?: number, audioUrl?: string } = {}) {
    engine!.getEvalMessage({ overall, accuracy: 80, fluency: 70, integrity: 100, audioUrl: 'https://sound', ...payload })
    await pass(0)
  }
  return {
    practice, state: practice.state, service, kept, user, ...device, ...calls, pass, repeat,
    toast: () => device.showToast.mock.lastCall?.[0].title,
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
      engine!.errorCallback('', message, false, canRepeat)
      await pass(0)
    },
  }
}
