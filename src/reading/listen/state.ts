import { reactive } from 'vue'

export type ListeningModal = '' | 'speed' | 'timer' | 'readers' | 'chapters' | 'font'

/** Playback as it stands before anything has sounded. */
export const atStart = {
  playing: false,
  /** Asked for, but not known to sound yet. */
  starting: false,
  failed: false,
  /** Seconds. */
  time: 0,
  duration: 0,
  /** Paragraph and item that are being read; -1 for none. */
  outer: -1,
  inner: -1,
}

export const createListeningState = () => reactive({
  ...atStart,
  /** Of a chapter in the group "textbook", else of an article. */
  id: 0,
  /** 0 for texts that belong to no textbook. */
  bookId: 0,
  group: '',
  /** Where the pupil came from: "textbook", "poetry" or nothing. */
  entrance: '',
  /** The task of a study plan that opened the page. */
  vacation: '',
  /** The tab to begin with. */
  defaultType: '',
  loading: false,
  failure: '',
  visible: false,
  speed: '1.0',
  loop: 0,
  timerIndex: 0,
  countdown: '0:00',
  showPy: false,
  font: 1,
  /** Level and paragraphs of a pupil's reading. */
  readerLevel: 0,
  readerSections: [] as number[],
  videoUrl: '',
  videoPlaying: false,
  modal: '' as ListeningModal,
  /** The panel of further actions is open. */
  more: false,
  /** The prompt about texts to be recited is shown. */
  memory: false,
  /** The page scrolls with the reading. */
  autoFollow: true,
  ranksLoaded: false,
})

export type ListeningState = ReturnType<typeof createListeningState>
