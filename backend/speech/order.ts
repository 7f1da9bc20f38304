/** What a test wants of the next reading. */
export interface SpeechOrder {
  /** Every score of the reading that is not given by itself. */
  overall?: number
  accuracy?: number
  fluency?: number
  integrity?: number
  /** The scores of the characters in order; 0 is one that was left out. */
  items?: number[]
  /** The scores of every initial and every final. */
  phonemes?: { initial?: number, final?: number }
  /** The tone in which every character was heard. */
  heardTone?: number
  /** What was wrong with the recording, as `audioTips` has it. */
  tip?: number
  /** Status of a warning before the result. */
  warning?: number
  /** Status of an error in place of the result. */
  error?: number
  /** The service hears everything and never answers. */
  withhold?: boolean
  /** The connection breaks at once, when the sound has arrived, or when the result is due. */
  drop?: 'open' | 'sound' | 'result'
}
