/** The record of a reading, as the server knows it so far. */
export interface StoredReading {
  record_id?: number
  score?: number
  /** Seconds. */
  duration?: number
}
