import type { UserRecord } from '@/core/session/user'
import type { TextbookArticle } from '@/study/lessons/article'
import type { ReadingService } from '@/study/lessons/readingService'
import type { ReadingRecordContext } from '@/study/lessons/readRecord'
import type { AssessmentSection } from '@/study/lessons/sections'
import type { StoringPath } from '@/study/outbox/paths'
import type { Paper, Recipient } from '@/study/readings/paper'
import type { Readings } from '@/study/readings/readings'
import type { ModeTexts, PracticeMode } from './modes'

export type PracticeService = Pick<ReadingService, 'article' | 'sections'>

/** What a screen brings to its practice. */
export interface PracticeOptions {
  mode?: PracticeMode
  /** That of the screen. */
  route: string
  /** Absent on the pages for textbook texts. */
  profile?: PracticeProfile
  service: PracticeService
  /** The call that stores a part. Without it a text is only handed in, as a whole. */
  storePath?: StoringPath
  /** Its body, where it isn't the usual one. What isn't known before the recording is added later. */
  recordParams?(context: ReadingRecordContext): object
  /** Where the reading is that this page shows. */
  readings: Pick<Readings, 'at' | 'adopt' | 'hearOfLosses' | 'isOnlyHere'>
  /** Null while nobody is signed in or the page isn't ready. */
  user(): UserRecord | null
  /** Resolves when the microphone may be used. */
  permission(): Promise<void>
  /** Throws while this homework is still on its way to the class. */
  refuseTwice(homeworkId: string, memberId: string): void
  /** What study plans call reading any text here: such a task needs no token in the address. */
  planTask?: 'poem-read' | 'sync-read'
  /** Plans get the score that the server gave the record, not that of its last section. */
  plansTakeStoredScore?: boolean
  /** A reading begins: time to look at the network. */
  warning(): void
  /** Plays the pupil's recording; `ended` also follows a stop or a failure. */
  play(address: string, ended: () => void): void
  stopAudio(): void
  track(event: string, data: Record<string, unknown>): void
  report(error: unknown, data: Record<string, unknown>): void
}

/** How a reading programme differs from a textbook text. */
export interface PracticeProfile {
  group?: string
  /** There is no choice of paragraphs. */
  fullText?: boolean
  /** Stored font size, level and choice are ignored. */
  isolatedPreferences?: boolean
  /** The size of the letters, where the pupil can't choose it. */
  font?: number
  /** Divides the text into recordings, where that isn't done as usual. */
  divide?(article: TextbookArticle): AssessmentSection[]
  /** Limit of one recording. */
  durationMs?: number
  /** The score is the mean of accuracy, fluency and completeness. */
  averageScore?: boolean
  /** A reading of one section doesn't open its report by itself. */
  manualReport?: boolean
  /** Folder of the recordings. */
  audioGroup?: string
  /** The recordings are copied there before they are stored. */
  copiesSound?: boolean
  minimumFinishSeconds?: number
  /** What is said in other words than usual. */
  texts?: Partial<ModeTexts>
  invalidLink?: string
  /** Said once the text is handed in. */
  handedIn?: string
  /** Who else waits for the finished text. The day is that of the page's address. */
  recipients?(article: TextbookArticle, day: string): Recipient[]
  reportPath?: string
  reportFrom?: string | false
  /** `answers`: what those who waited for the reading have said, by the path of the call. */
  reportParams?(answers: Paper['answers']): Record<string, unknown>
  /** The points task that a finished text completes. */
  pointsTask?: string
  shareTitle?: string
  sharePath?: string
}

/** Left in the storage by a screen that opens a practice for certain paragraphs; none means the whole text. */
export interface SectionSelection { level?: number, read_sections: number[] }
