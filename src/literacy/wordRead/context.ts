import { shallowReactive } from 'vue'
import type { PageSession } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import type { HomeworkHandIn } from '@/study/outbox/homeworkHandIn'
import type { Scoring } from '@/study/readings/scoring'
import type { SpeechEngineFactory } from '@/study/speech/runner'
import type { WordReading } from '../pronunciation/wordResult'
import type { HomeworkWordPractice } from '../wordHomework/homeworkWordPractice'
import type { WordItem } from '../words/wordItem'
import type { wordReadApi } from './wordReadApi'
import type { WordReadHomework, WordReadQuery } from './wordReadQuery'

export const PAGE = 'pkgLiteracy/pages/wordRead/index'

export interface WordReadParts extends Pick<HomeworkHandIn, 'submit' | 'rejoin'> {
  api: Pick<typeof wordReadApi, 'query' | 'store' | 'mistake'>
  homework: Pick<HomeworkWordPractice, 'query'>
  event(name: string, data: Record<string, string>): void
  user(): Pick<UserRecord, 'userid'> | null
  engine: SpeechEngineFactory
  persist(url: string, key: string, isCurrent: () => boolean): Promise<string>
  /** Tells `done` when the clip ends, fails or is stopped. */
  play(address: string, done: () => void): void
  stopAudio(): void
  now(): number
}

export interface Reader { userid: UserRecord['userid'], at: number }

/** How a word was read. */
export interface WordReadResult extends WordReading {
  score: number
  /** The copying of its recording to our storage, while it runs and after it succeeded. */
  kept?: Promise<void>
}

/** A reading that came second to the one that stands. */
interface WeakerReading extends Pick<WordReadResult, 'score' | 'info'> { than: WordReadResult }

export const createWordReadState = () => shallowReactive({
  loading: false,
  /** Why there are no words. */
  failure: '',
  title: '',
  words: [] as WordItem[],
  /** By the place of the word. */
  results: new Map<number, WordReadResult>() as ReadonlyMap<number, WordReadResult>,
  /** Counts only as long as the better one stands there. */
  weaker: undefined as WeakerReading | undefined,
  index: 0,
  /** Seconds of the recording. */
  time: 0,
  /** "unscored": the recording is there, but the service couldn't be reached. */
  phase: 'idle' as Scoring['step'] | 'idle',
  /** "word_" and an id, or the pupil's own reading. */
  playing: '',
  /** The word was read, but not well enough for the homework. */
  minimumOpen: false,
})

/** What the steps from the first word to the report share. */
export interface WordReadContext {
  parts: WordReadParts
  state: ReturnType<typeof createWordReadState>
  session: PageSession
  query: WordReadQuery
  assignment: WordReadHomework
  /** Who has read the newest word, and when: the list counts for them and for that day, whoever is signed in when it is stored. */
  newest?: Reader
}

/** Whether a word needn't be read again. */
export const isDone = ({ state, assignment }: WordReadContext, place = state.index): boolean => (state.results.get(place)?.score ?? -1) >= assignment.minimum

/** How the analytics tell homework of this kind. */
export const homeworkEvent = (score: number) => ({ study_type: '字词', study_mode: '朗读字词', study_score: String(Math.trunc(score)), source_page: PAGE })
