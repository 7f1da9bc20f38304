import type { UserRecord } from '@/core/session/user'
import type { ReadingService } from '@/study/lessons/readingService'
import type { ReadingRecordContext } from '@/study/lessons/readRecord'
import type { HandIn, WaitingPage } from '@/study/outbox/outbox'
import type { AssessmentResult } from '@/study/speech/result'
import type { SpeechEngineFactory } from '@/study/speech/runner'
import type { PracticeMode } from './modes'

export type PracticeService = Pick<ReadingService, 'article' | 'sections' | 'store' | 'pk' | 'summer' | 'statistic'>

/** What a screen brings to its practice. */
export interface PracticeOptions {
  mode?: PracticeMode
  /** That of the screen. */
  route: string
  /** Absent on the pages for textbook texts. */
  profile?: PracticeProfile
  service: PracticeService
  /** Null while nobody is signed in or the page isn't ready. */
  user(): UserRecord | null
  /** Resolves when the microphone may be used. */
  permission(): Promise<void>
  engine: SpeechEngineFactory
  now(): number
  submitHomework(body: HomeworkSubmission, page: WaitingPage, handIns: HandIn[]): Promise<unknown>
  /** Throws while this homework is still on its way to the class. */
  refuseTwice(homeworkId: string, memberId: string): void
  /** What nobody waits for. */
  leave(handIn: HandIn): void
  submitLevelTask(body: LevelTaskSubmission, page: WaitingPage): Promise<unknown>
  /** What study plans call reading any text here: such a task needs no token in the address. */
  planTask?: 'poem-read' | 'sync-read'
  /** Plans get the score that the server gave the record, not that of its last section. */
  plansTakeStoredScore?: boolean
  completeRecitePlan?(day: RecitePlanDay): Promise<unknown>
  /** A reading begins: time to look at the network. */
  warning(): void
  /** Plays the pupil's recording; `ended` also follows a stop or a failure. */
  play(address: string, ended: () => void): void
  stopAudio(): void
  track(event: string, data: Record<string, unknown>): void
  report(error: unknown, data: Record<string, unknown>): void
  warnEngine(status: string | number, message: string): void
  /** Copies the service's recording to its place before the section is stored. */
  persist?(address: string, path: string, isWanted: () => boolean): Promise<unknown>
  /** The body that stores a section, where it isn't the usual one. */
  recordParams?(context: ReadingRecordContext, result: AssessmentResult): object
}

/** How a reading programme differs from a textbook text. */
export interface PracticeProfile {
  group?: string
  /** There is no choice of paragraphs. */
  fullText?: boolean
  /** Stored font size, level and choice are ignored. */
  isolatedPreferences?: boolean
  /** Limit of one recording. */
  durationMs?: number
  /** The score is the mean of accuracy, fluency and completeness. */
  averageScore?: boolean
  /** A reading of one section doesn't open its report by itself. */
  manualReport?: boolean
  /** The last section completes the record whatever its body says. */
  finalSectionCompletesRecord?: boolean
  /** Folder of the recordings. */
  audioGroup?: string
  minimumFinishSeconds?: number
  reportPath?: string
  reportFrom?: string | false
  reportParams?(): Record<string, unknown>
  /** The points task that a finished text completes. */
  pointsTask?: string
  shareTitle?: string
  sharePath?: string
}

export interface HomeworkSubmission {
  homework_id: string
  record_id: number
  score: number
  memberid: string | null
  /** Orders of the paragraphs that were read; empty for the whole text. */
  sections: number[]
  level: number
  duration: number
}

export interface LevelTaskSubmission { task_id: number, student_id: number, record_id: number, error_items: never[] }

export interface RecitePlanDay { book_id: string, day: string, article_id: number, score: number, record_id: number }

/** Left in the storage by a screen that opens a practice for certain paragraphs; none means the whole text. */
export interface SectionSelection { level?: number, read_sections: number[] }
