import type { PageSession } from '@/core/page/pageSession'
import type { navigate } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import type { StorageService } from '@/core/storage/service'
import type { showToast } from '@/platform/dialogs'
import type { painted } from '@/platform/idle'
import { waitingPage, type WaitingPage } from '@/study/outbox/outbox'
import type { KeptRecording } from '@/study/speech/keptRecording'
import type { AssessedWord } from '@/study/speech/result'
import type { AssessmentRunner } from '@/study/speech/runner'
import type { ModeTexts, PracticeMode } from './modes'
import type { PracticeOptions, PracticeProfile } from './options'
import type { PracticeState } from './state'
import type { PracticeText } from './text'
import type { UnscoredSection } from './unscored'

export interface PracticeDevice {
  storage: Pick<StorageService, 'getRaw' | 'setRaw' | 'remove'>
  navigate: typeof navigate
  showToast: typeof showToast
  painted: typeof painted
}

/** When storing takes longer, the page says what it waits for. */
const SLOW = 800

/** What a reading remembers beside what the page shows, from its start to its report. */
export const newReading = () => ({
  user: null as UserRecord | null,
  /** The paragraphs chosen when it began. */
  selected: [] as number[],
  runner: null as AssessmentRunner | null,
  /** 1 while a section is read once more. */
  retry: 0 as 0 | 1,
  /** Where the recording of the current section belongs. */
  audioPath: '',
  /** Address of the last section's recording. */
  recording: '',
  /** The record, once its last section is stored. */
  completedId: 0,
  /** The result to come back to when the next section fails. */
  previous: null as { index: number, time: number, stars: number, recording: string, completedId: number, words: AssessedWord[] } | null,
  /** The counters of the day know of it. */
  isCounted: false,
  /** How often the current recording couldn't be scored. */
  misses: 0,
  /** Brings a result on that waits for the network. */
  resume: null as (() => void) | null,
  /** The pupil is being asked for the microphone. */
  isAsking: false,
  isReporting: false,
  /** The pupil has said that the section is read. */
  isFinished: false,
  /** The page was left or covered before that. */
  isCutShort: false,
  /** The page is gone, but not the pupil's work: it is scored and stored all the same. */
  isLeft: false,
  /** Why the recording failed while nobody saw the page; told to whoever comes back. */
  untold: '',
  /** What the record was handed in to already. */
  handedIn: {} as { homework?: true, levelTask?: true, pkId?: number | string },
})

/** What the steps of one practice share. */
export interface PracticeContext {
  options: PracticeOptions
  mode: PracticeMode
  texts: ModeTexts
  profile: PracticeProfile
  state: PracticeState
  text: PracticeText
  session: PageSession
  device: PracticeDevice
  /** What waits on the device for a score. */
  kept: KeptRecording<UnscoredSection>
  /** A reset begins a new one. */
  reading: ReturnType<typeof newReading>
}

/** There is a result, but not of all that was to be read. */
export const isCutOff = ({ phase, cutOff, index }: PracticeState): boolean => phase === 'done' && cutOff.includes(index)

/** A page that nobody sees says nothing. */
export function tell({ session, device }: PracticeContext, title: string): void {
  if (session.visible) device.showToast({ title })
}

/** Whoever waits here for work to arrive: until the reading is given up, or its page left. */
export function waitingReader({ session, reading }: PracticeContext, held: WaitingPage['held']): WaitingPage {
  const { isPageGone } = waitingPage(session, held)
  return { held, isPageGone: () => reading.isLeft || isPageGone() }
}

/** Something is on its way to the server, and nothing else can be done meanwhile. */
export function showStoring({ state, session }: PracticeContext): void {
  state.phase = 'storing'
  session.later(() => {
    if (state.phase === 'storing') state.phase = 'saving'
  }, SLOW)
}

/** The member of a class who does the homework; a teacher may try it as one. */
export const memberOf = ({ trialMemberId, memberId }: PracticeState): string => trialMemberId || memberId

/** For whom homework is handed in. */
export const homeworkMember = ({ mode, state }: PracticeContext): string => mode === 'read' ? memberOf(state) : state.memberId || state.trialMemberId

/** Reciting is only homework for members of the class. */
export const isHomework = ({ mode, state }: PracticeContext): boolean => !!state.homeworkId && (mode === 'read' || !!memberOf(state))
