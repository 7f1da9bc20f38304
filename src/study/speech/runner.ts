import { onNetworkBack } from '@/platform/device'
import { beginWork } from '@/platform/newVersion'
import type { SpeechEngine, SpeechEngineConfig, UnscoredRecording } from './engine'
import { speechEngineError } from './errors'
import type { SpeechEvaluationPayload } from './payload'
import { type AssessmentResult, toAssessmentResult } from './result'

export interface AssessmentEvents {
  /** The microphone is recording. */
  start(): void
  /** Whole seconds since the start, once a second. */
  time(seconds: number): void
  /** The recording is over, by a stop or at its limit; `result` or `error` follows. */
  end?(): void
  result(result: AssessmentResult): void
  /** The sound is there as `unscored`. Whoever closes the app before it has its score would lose it, unless it is written down. */
  recorded?(): void
  /** The attempt failed, though its recording was sent twice; the message is meant for the pupil. With `canRepeat` it may be scored `again`. */
  error(error: Error, canRepeat: boolean): void
  /** The service is not content with the sound; the attempt goes on. */
  warning?(status: string | number, message: string): void
  /** The service's own answer, just before `result`. */
  record?(payload: SpeechEvaluationPayload): void
}

export type SpeechEngineFactory = (config: SpeechEngineConfig) => Pick<SpeechEngine, 'startRecord' | 'repeat' | 'stopRecord' | 'giveUp' | 'destroyRecord' | 'unscored'>

const PATIENCE = 20_000
/** A weak line still sends a recording so many times faster than it was made. */
const UPLOAD_SPEED = 4
const RESCORE_AFTER = [2000, 4000, 10_000, 30_000]
const LOOSENESS: Record<number, number> = { 1: 9, 2: 5, 3: 1 }

/** How long an owner waits, after so many misses before this one, until the same recording is sent `again`. */
export const pauseBeforeRescoring = (misses: number): number => RESCORE_AFTER[misses] ?? RESCORE_AFTER.at(-1)!

const errorOr = (error: unknown, text: string) => error instanceof Error ? error : new Error(text)

/**
 * Records and scores readings, one attempt at a time; each ends with exactly one `result` or `error`.
 * After an error the owner has the recording scored again, where that is possible, or disposes of the runner and takes a new one:
 * the engine may still be busy with the old attempt.
 */
export class AssessmentRunner {
  readonly ready: Promise<void>

  private engine?: ReturnType<SpeechEngineFactory>
  private alive = true
  private pending = false
  private recording = false
  private settling = false
  /** A recording waits to be scored again. */
  private isUnscored = false
  private isSentTwice = false
  private stopListening = () => {}
  private endWork = () => {}
  private mode = 'chapter'
  private startedAt = 0
  private recordedMs = 0
  private clock?: ReturnType<typeof setInterval>
  private timeout?: ReturnType<typeof setTimeout>
  private resolveReady!: () => void
  private rejectReady!: (error: Error) => void

  constructor(
    createEngine: SpeechEngineFactory,
    private durationMs: number,
    userId: string | number,
    level: number,
    private events: AssessmentEvents,
  ) {
    this.ready = new Promise((resolve, reject) => {
      this.resolveReady = resolve
      this.rejectReady = reject
    })
    this.ready.catch(() => {})
    this.stopListening = onNetworkBack(() => this.again())
    this.wait(() => this.fail(new Error('语音启动超时，请重试')))
    try {
      this.engine = createEngine(this.engineConfig(String(userId), LOOSENESS[level] ?? 9))
    }
    catch (error) {
      this.fail(errorOr(error, '语音启动失败，请重试'))
    }
  }

  async start(refText: string, mode = 'chapter'): Promise<void> {
    await this.ready
    if (!this.alive || !this.engine || this.pending) return
    if (!refText?.trim()) throw new Error('朗读内容为空，请重新选择段落')

    this.mode = mode
    this.beginAttempt()
    this.recording = this.settling = this.isUnscored = this.isSentTwice = false
    this.waitForEngine('record_start_timeout', '录音启动超时，请重试')
    try {
      this.engine.startRecord({ params: { mode, refText } })
    }
    catch (error) {
      this.fail(errorOr(error, '录音启动失败'))
    }
  }

  /** Ends the recording; the result follows. */
  stop(): void {
    if (!this.alive || !this.pending || this.settling) return
    this.settling = true
    const wasRecording = this.endRecording()
    // The engine may fail at once; the wait then has to be over already.
    this.waitForResult()
    this.events.end?.()
    if (wasRecording) this.engine?.stopRecord()
  }

  /** Has the recording of a failed attempt scored once more. It also happens by itself as soon as the network is back. */
  again(): void {
    if (!this.alive || this.pending || !this.isUnscored) return
    this.isUnscored = false
    this.beginAttempt()
    this.settling = true
    this.waitForResult()
    this.engine?.repeat()
  }

  /** The recording that has no score yet. */
  get unscored(): UnscoredRecording | undefined {
    return this.engine?.unscored
  }

  /** Has a recording scored that an earlier runner made. */
  async takeUp(recording: UnscoredRecording, seconds: number): Promise<void> {
    await this.ready
    if (!this.alive || !this.engine || this.pending) return
    this.engine.unscored = recording
    this.mode = recording.params.mode
    this.recordedMs = seconds * 1000
    this.isUnscored = true
    this.again()
  }

  dispose(): void {
    if (!this.alive) return
    this.alive = false
    this.stopListening()
    this.endAttempt()
    this.rejectReady(new Error('录音已退出'))
    this.engine?.destroyRecord()
  }

  private engineConfig(userId: string, looseness: number): SpeechEngineConfig {
    return {
      coreType: { userId, looseness },
      engineFirstInitDone: () => {
        if (!this.alive) return
        clearTimeout(this.timeout)
        this.resolveReady()
      },
      recorderCallback: (event) => {
        if (!this.alive || !this.pending) return
        if (event === 'onStop') this.stop()
        else if (!this.recording && !this.settling) this.beginRecording()
      },
      recordedCallback: () => {
        if (this.alive) this.events.recorded?.()
      },
      warningCallback: (status, message) => {
        if (this.alive) this.events.warning?.(status, message)
      },
      errorCallback: (code, message, reported, canRepeat) => this.fail(speechEngineError(code, message, reported), canRepeat),
      getEvalMessage: (payload) => {
        if (!this.alive || !this.pending) return
        this.endAttempt()
        this.events.record?.(payload)
        this.events.result(toAssessmentResult(payload, this.mode))
      },
    }
  }

  private beginRecording(): void {
    clearTimeout(this.timeout)
    this.recording = true
    this.startedAt = performance.now()
    this.events.start()
    if (!this.recording) return
    this.clock = setInterval(() => this.tick(), 1000)
  }

  private tick(): void {
    const seconds = Math.floor((performance.now() - this.startedAt) / 1000)
    this.events.time(seconds)
    if (seconds >= this.durationMs / 1000) this.stop()
  }

  private wait(expired: () => void, patience = PATIENCE): void {
    clearTimeout(this.timeout)
    this.timeout = setTimeout(expired, patience)
  }

  private waitForResult(): void {
    this.waitForEngine('result_timeout', '评测结果超时，请重新朗读', PATIENCE + this.recordedMs / UPLOAD_SPEED)
  }

  private waitForEngine(reason: string, message: string, patience?: number): void {
    this.wait(() => {
      const { reported, canRepeat } = this.engine?.giveUp(reason) ?? {}
      this.fail(reported ? speechEngineError('', message, true) : new Error(message), canRepeat)
    }, patience)
  }

  private fail(error: Error, canRepeat = false): void {
    if (!this.alive) return
    const { pending, recording } = this
    this.endAttempt()
    this.rejectReady(error)
    if (recording) this.engine?.stopRecord()
    this.isUnscored = pending && canRepeat
    if (this.isUnscored && !this.isSentTwice) {
      // A lost packet or a slow line is made up for before anybody needs to hear of it.
      this.isSentTwice = true
      this.again()
    }
    else if (pending) this.events.error(error, canRepeat)
  }

  private beginAttempt(): void {
    this.pending = true
    this.endWork = beginWork()
  }

  private endAttempt(): void {
    this.pending = this.settling = false
    this.endWork()
    this.endRecording()
    clearTimeout(this.timeout)
  }

  private endRecording(): boolean {
    const was = this.recording
    this.recording = false
    if (was) this.recordedMs = performance.now() - this.startedAt
    clearInterval(this.clock)
    return was
  }
}
