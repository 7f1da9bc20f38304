interface Marker { userId: string, recordId: string }

let marker: Marker | null = null

/** Tells the report that it follows right upon the reading, so that only this once it saves the weak characters. */
export const freshAssessmentMarker = {
  /** Returns what takes this very marker away again. */
  leave(userId: unknown, recordId: unknown): () => void {
    const mine = marker = { userId: String(userId), recordId: String(recordId) }
    return () => {
      if (marker === mine) marker = null
    }
  },
  /** True, once, for the report of that record. */
  take(userId: unknown, recordId: unknown): boolean {
    const matches = marker?.userId === String(userId) && marker.recordId === String(recordId)
    if (matches) marker = null
    return matches
  },
}

export { freshAssessmentMarker as freshReportMarker }
