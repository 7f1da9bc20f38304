import { reactive } from 'vue'
import type { TaskCompletionResult } from '@/core/points/service'
import { type AssessedTextAnalysis, renderAssessedText } from '@/study/text/assessedText'
import type { ReadingProgress, ReportKind, ReportOwnerCard } from '../records'
import { reportKinds } from './kinds'
import type { PoemNote } from './poemNote'
import type { WeakWord } from './weakWords'

/** A page without a report; one pupil's report leaves nothing else behind for the next. */
export const noReport = (kind: ReportKind) => ({
  loaded: false,
  loading: false,
  /** It couldn't be fetched. */
  failure: '',

  /** Null until it is known. */
  score: null as number | null,
  progress: null as ReadingProgress | null,
  accuracy: 0,
  fluency: 0,
  completion: 0,

  chapterId: 0,
  bookId: 0,
  /** 1 primary, 2 junior, 3 senior school. */
  stageId: 0,
  catalogId: 0,
  chapterName: '',
  group: '',
  bookName: '',
  shareKey: '',
  levelTitle: '',
  levelDesc: '',
  reciteCategory: '',
  needRecite: false,
  /** Orders of the paragraphs that were read; none for the whole text. */
  sections: [] as number[],
  /** The text wasn't read to its end. */
  isUnfinished: false,

  owner: null as ReportOwnerCard | null,
  /** The viewer is the one who read. */
  isOwn: true,
  audioUrl: '',
  analysis: renderAssessedText(null) as AssessedTextAnalysis,
  weakWords: [] as WeakWord[],
  weakLoading: false,
  poemSensoryNote: '',
  poemSensorySegments: [] as PoemNote['segments'],

  recordId: '',
  likes: 0,
  liked: false,
  liking: false,

  /** A red flower can be claimed. */
  flower: false,
  flowerLimit: reportKinds[kind].flowerLimit,
  flowerModal: false,
  /** The recitation is not good enough for its plan. */
  low: false,
  encouragement: '' as '' | 'high' | 'low',
  reward: null as TaskCompletionResult | null,
  /** A spoken word about the score. */
  tipUrl: '',

  /** Whoever shares gets an offer. */
  welfare: false,
  sharing: false,
  /** The offer is shown. */
  shared: false,
  /** The invitation for the class is on its way to the clipboard. */
  copying: false,
})

export function readReportQuery(query: Record<string, string | undefined>) {
  const text = (name: string) => String(query[name] ?? '')
  return {
    scoreId: text('scoreid'),
    homeworkId: text('homework_id'),
    from: text('from'),
    entrance: text('entrance'),
    channel: text('channel'),
    isParent: text('isParent') === '1',
    level: Number(text('level')) || 0,
  }
}

export const createReportState = (kind: ReportKind) => reactive({ ...readReportQuery({}), ...noReport(kind) })

export type ReportState = ReturnType<typeof createReportState>
