import { LoginRequiredError } from '@/core/api/errors'
import type { Report } from '@/core/log/reporter'
import type { LogTopic } from '@/core/log/sink'
import { messageOf } from '@/core/messageOf'
import type { Socket, SocketEvents } from '@/platform/socket'
import { createAttempt, type SpeechAttempt } from './attempt'
import { converse } from './conversation'
import { attemptDiagnostic } from './diagnostic'
import { attemptFailures, type Failure, type FailureReason } from './failures'
import type { SpeechEvaluationPayload } from './payload'
import { type SpeechParams, startFrame, stopFrame } from './protocol'
import type { SpeechRecorder } from './recorder'
import { speechStatusMessages, statusCodeText } from './status'

export interface SpeechEngineConfig {
  coreType: { userId: string, looseness: number }
  engineFirstInitDone(): void
  recorderCallback(event: 'onStart' | 'onStop'): void
  /** The recording is over and has no scores yet. */
  recordedCallback(): void
  /** `reported`: the error log knows of this failure already. `canRepeat`: the recording is still there and may be scored once more. */
  errorCallback(code: string, message: string, reported: boolean, canRepeat?: boolean): void
  warningCallback(status: string | number, message: string): void
  getEvalMessage(payload: SpeechEvaluationPayload): void
}

/** A recording that has no scores yet. */
export interface UnscoredRecording { params: SpeechParams, page?: string, sound: Uint8Array<ArrayBuffer>, refusals: number }

interface SpeechEngineParts {
  recorder: Pick<SpeechRecorder, 'start' | 'stop' | 'cancel'>
  read(path: string): Promise<Uint8Array<ArrayBuffer>>
  discard(path: string): void
  ensurePermission(stillWanted: () => boolean): Promise<void>
  requestToken(patience: number): Promise<string>
  connect(mode: string, token: string, events: SocketEvents): Socket
  report(report: Report, topic?: LogTopic): unknown
  currentPage(): string | undefined
}

/** With these answers of the service, the same recording has no better chance: the text is at fault, or what was heard. */
const HOPELESS = ['10002', '13021', '23104', '23121', '23122']
/** Any other refusal may pass, but after so many the pupil should hear of it and read again. */
const MOST_REFUSALS = 3
/** A line that was too slow once would be too slow each time. */
const PATIENCE_FOR_REPEATS = 2

/** Records one reading after the other and has each scored by the speech service. */
export class SpeechEngine {
  /** The last recording, for as long as it has no scores; or an earlier one that is to be repeated. */
  unscored?: UnscoredRecording

  private attempt?: SpeechAttempt
  /** It records, or is about to. */
  private needsMicrophone = true
  private destroyed = false

  constructor(private config: SpeechEngineConfig, private parts: SpeechEngineParts) {
    queueMicrotask(() => {
      if (!this.destroyed) config.engineFirstInitDone()
    })
  }

  startRecord({ params }: { params: SpeechParams }): void {
    if (this.destroyed || this.attempt) return
    this.unscored = undefined
    this.needsMicrophone = true
    this.attempt = createAttempt(params, this.parts.currentPage())
    void this.record(this.attempt)
  }

  /** Has the last recording scored once more, after an error that allowed it. */
  repeat(): void {
    const { unscored } = this
    if (this.destroyed || this.attempt || !unscored) return
    this.needsMicrophone = false
    this.attempt = createAttempt(unscored.params, unscored.page, PATIENCE_FOR_REPEATS)
    void this.score(this.attempt, unscored.sound)
  }

  stopRecord(): void {
    const { attempt } = this
    if (!attempt) return
    attempt.stage = 'record_stop'
    try {
      this.parts.recorder.stop()
      // The pupil waits from here on, so the token comes while the last sounds are still being written.
      attempt.token = this.parts.requestToken(attempt.patience)
      attempt.token.catch(() => {})
    }
    catch (cause) {
      this.fail(attempt, 'record_stop_failed', { cause })
    }
  }

  /** Ends an attempt that takes too long. Says the same of it as `errorCallback`. */
  giveUp(reason: string): { reported?: boolean, canRepeat?: boolean } {
    const { attempt } = this
    if (!attempt) return {}
    this.endAttempt()
    return { reported: this.diagnose(attempt, reason), canRepeat: !!this.unscored }
  }

  destroyRecord(): void {
    if (this.destroyed) return
    this.destroyed = true
    this.unscored = undefined
    // Otherwise it is open for the next text already.
    if (this.needsMicrophone) this.parts.recorder.cancel()
    this.endAttempt()
  }

  private isCurrent(attempt: SpeechAttempt): boolean {
    return this.attempt === attempt
  }

  private async record(attempt: SpeechAttempt): Promise<void> {
    try {
      await this.parts.ensurePermission(() => this.isCurrent(attempt))
    }
    catch (cause) {
      const denied = (cause as { reason?: unknown } | null)?.reason === 'denied'
      return this.fail(attempt, denied ? 'permission_denied' : 'permission_failed', { message: errorText(cause), cause })
    }
    if (!this.isCurrent(attempt)) return

    attempt.stage = 'record_start'
    try {
      this.parts.recorder.start({
        start: () => {
          if (!this.isCurrent(attempt)) return
          attempt.stage = 'recording'
          this.config.recorderCallback('onStart')
        },
        stop: ({ tempFilePath }) => {
          this.needsMicrophone = false
          if (!this.isCurrent(attempt)) return this.parts.discard(tempFilePath)
          this.config.recorderCallback('onStop')
          void this.assess(attempt, tempFilePath)
        },
        error: (message, cause) => this.fail(attempt, 'recorder_error', { message, cause }),
      })
    }
    catch (cause) {
      this.fail(attempt, 'record_start_failed', { message: errorText(cause), cause })
    }
  }

  private async assess(attempt: SpeechAttempt, path: string): Promise<void> {
    try {
      attempt.stage = 'read'
      // Read even for an attempt that has just ended: reading is what removes the file.
      const sound = await this.parts.read(path)
      if (!this.isCurrent(attempt)) return
      this.unscored = { params: attempt.params, page: attempt.page, sound, refusals: 0 }
      this.config.recordedCallback()
      await this.score(attempt, sound)
    }
    catch (cause) {
      this.fail(attempt, ...assessFailure(attempt, cause))
    }
  }

  private async score(attempt: SpeechAttempt, sound: Uint8Array<ArrayBuffer>): Promise<void> {
    try {
      attempt.audioBytes = sound.byteLength
      attempt.stage = 'authorization'
      const token = await (attempt.token ?? this.parts.requestToken(attempt.patience))
      if (!this.isCurrent(attempt)) return

      attempt.stage = 'connect'
      const frames = [startFrame(this.config.coreType, attempt.params), sound, stopFrame()]
      attempt.hangUp = converse(attempt, frames, events => this.parts.connect(attempt.params.mode, token, events), {
        warning: status => this.warn(attempt, status),
        result: payload => this.finish(attempt, payload),
        failed: (reason, failure) => this.fail(attempt, reason, failure),
      })
    }
    catch (cause) {
      this.fail(attempt, ...assessFailure(attempt, cause))
    }
  }

  private warn(attempt: SpeechAttempt, status: string | number): void {
    attempt.warningCode = statusCodeText(status)
    this.config.warningCallback(status, speechStatusMessages[status] ?? '评测音频质量异常')
  }

  private finish(attempt: SpeechAttempt, payload: SpeechEvaluationPayload): void {
    this.endAttempt()
    this.unscored = undefined
    void this.parts.report({ userid: this.config.coreType.userId, page: attempt.page, engine: 'zy', data: payload }, 'record-log')
    try {
      this.config.getEvalMessage(payload)
    }
    catch (cause) {
      this.diagnose(attempt, 'result_handler_failed', { cause })
    }
  }

  private fail(attempt: SpeechAttempt, reason: FailureReason, failure: Failure = {}): void {
    if (!this.isCurrent(attempt)) return
    this.endAttempt()
    const reported = this.diagnose(attempt, reason, failure)
    const status = String(failure.status ?? '')
    const isRefusedAgain = reason === 'vendor_error' && !!this.unscored && ++this.unscored.refusals >= MOST_REFUSALS
    if (isRefusedAgain || HOPELESS.includes(status)) this.unscored = undefined
    this.config.errorCallback(status, failure.message || attemptFailures[reason], reported, !!this.unscored)
  }

  private endAttempt(): void {
    const { attempt } = this
    this.attempt = undefined
    attempt?.hangUp?.()
  }

  private diagnose(attempt: SpeechAttempt, reason: string, failure: Failure = {}): boolean {
    // Reading too softly is no fault of the app.
    if (attempt.reported || String(failure.status) === '23104') return attempt.reported
    attempt.reported = true
    void this.parts.report(attemptDiagnostic(attempt, this.config.coreType.userId, reason, failure))
    return true
  }
}

const errorText = (error: unknown): string => error instanceof Error ? error.message : ''

function assessFailure({ stage }: SpeechAttempt, cause: unknown): [FailureReason, Failure] {
  if (stage === 'read') return [(cause as { reason?: FailureReason }).reason ?? 'read_failed', { message: messageOf(cause), cause }]
  if (cause instanceof LoginRequiredError) return ['login_required', { message: cause.message, cause }]
  return [stage === 'authorization' ? 'authorization_failed' : 'connect_failed', { cause }]
}
