import type { UserRecord } from '@/core/session/user'
import type { UnscoredRecording } from '../speech/engine'
import type { AssessmentResult } from '../speech/result'
import { AssessmentRunner, pauseBeforeRescoring, type SpeechEngineFactory } from '../speech/runner'
import type { SpeechEvaluationPayload } from '../speech/payload'
import type { Part } from './paper'

/** What is to be heard, and what is learnt of it. */
type Recorded = Pick<Part, 'refText' | 'mode' | 'level' | 'limitMs' | 'seconds'> & Partial<Part>

export interface ScoringEvents {
  /** The microphone is open, another second has passed, or the score has to wait. */
  changed(): void
  /** The sound is there, and can be written down. */
  recorded?(recording: UnscoredRecording): void
  /** `payload` is the service's own answer. */
  scored(result: AssessmentResult, payload: SpeechEvaluationPayload): void
  /** There will be no score: only another reading helps. */
  failed(error: unknown): void
  warning?(status: string | number, message: string): void
}

type ScoringStep =
  /** The microphone doesn't hear yet. */
  | 'opening'
  | 'recording'
  /** The recording is over, and the speech service has it, or is about to get it. */
  | 'assessing'
  /** The service couldn't be reached. The recording is there, and will be sent again. */
  | 'unscored'

/** From the microphone to the score of one part, however often that takes. */
export class Scoring {
  step: ScoringStep = 'opening'

  private runner: AssessmentRunner
  private misses = 0
  private timer?: ReturnType<typeof setTimeout>
  private isFinished = false

  constructor(private part: Recorded, userid: UserRecord['userid'], engine: SpeechEngineFactory, private events: ScoringEvents) {
    const { limitMs, level } = part
    let payload: SpeechEvaluationPayload
    this.runner = new AssessmentRunner(engine, limitMs, userid, level, {
      start: () => this.enter('recording'),
      time: (seconds) => {
        part.seconds = seconds
        events.changed()
      },
      end: () => {
        part.isCutOff = !this.isFinished && 1000 * part.seconds < limitMs
        part.at = Date.now()
        this.enter('assessing')
      },
      recorded: () => this.runner.unscored && events.recorded?.(this.runner.unscored),
      record: (answer) => { payload = answer },
      result: result => events.scored(result, payload),
      error: (error, canRepeat) => canRepeat ? this.wait() : events.failed(error),
      warning: events.warning,
    })
  }

  /** Opens the microphone. */
  async record(): Promise<void> {
    await this.runner.start(this.part.refText, this.part.mode)
  }

  /** What was read so far is scored; unless the reader has finished, it counts as broken off. */
  stop(isFinished = false): void {
    this.isFinished = isFinished
    this.runner.stop()
  }

  /** Has the sound scored that an earlier page, or an earlier start of the app, has left. */
  async takeUp(recording: UnscoredRecording): Promise<void> {
    this.step = 'assessing'
    await this.runner.takeUp(recording, this.part.seconds)
  }

  /** Doesn't wait any longer. */
  again(): void {
    if (this.step !== 'unscored') return
    clearTimeout(this.timer)
    this.enter('assessing')
    this.runner.again()
  }

  end(): void {
    clearTimeout(this.timer)
    this.runner.dispose()
  }

  private wait(): void {
    this.enter('unscored')
    this.timer = setTimeout(() => this.again(), pauseBeforeRescoring(this.misses++))
  }

  private enter(step: ScoringStep): void {
    this.step = step
    this.events.changed()
  }
}
