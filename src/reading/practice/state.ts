import { reactive } from 'vue'
import type { Remedy } from '@/study/readings/paper'
import type { PracticeMode } from './modes'
import { readPracticeQuery } from './query'

/** What the page does by itself before it opens the microphone: it asks whether it may, and counts the pupil in. */
export type OwnPhase = 'preparing' | 'countdown'
/** How far the reading is that the page shows. */
export type ShownPhase = 'ready' | 'opening' | 'recording' | 'assessing' | 'done'
  /** The score of a section is shown, and on its way to the server. */
  | 'storing'
  /** The recording is there, but couldn't be scored yet; */
  | 'unscored'
  /** the score is there, but couldn't be stored yet. */
  | 'unsaved'
  /** It takes a while, or the pupil has asked for another attempt. */
  | 'saving'
export type PracticePhase = OwnPhase | ShownPhase
export type PracticeModal = '' | 'score' | 'level' | 'font'

/** Where every reading begins. */
export const atStart = {
  own: '' as OwnPhase | '',
  shown: 'ready' as ShownPhase,
  loading: false,
  /** The section under way. */
  index: 0,
  /** Seconds recorded of it. */
  time: 0,
  /** Of five stars the last one that is lit, from 0; -1 for none. */
  stars: -1,
  /** The recording of this section broke off before the pupil had finished, perhaps because the phone locked, and nobody has gone on since. */
  isBrokenOff: false,
  score: 0,
  /** What has to be read better before the class takes the text. */
  remedy: undefined as Remedy | undefined,
  modal: '' as PracticeModal,
}

export const createPracticeState = (mode: PracticeMode) => reactive({
  ...readPracticeQuery({}, mode),
  ...atStart,
  get phase(): PracticePhase { return this.own || this.shown },
  visible: false,
  /** Why the last attempt came to nothing. It stays until the next one: a toast is gone before a child has read it. */
  reason: '',
  /** Shown in place of the text. */
  failure: '',
  level: 1,
  showPy: false,
  font: 1,
  count: 0,
  /** The pupil hears the own recording. */
  playing: false,
  /** The prompt about texts to be recited is shown, */
  memory: false,
  /** for one paragraph rather than the whole text. */
  slice: false,
})

export type PracticeState = ReturnType<typeof createPracticeState>
