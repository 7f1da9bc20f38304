export interface Dated {
  at: number
  /** It seemed too old before, and was dated anew. */
  isDoubted?: true
}

/**
 * After an empty battery a tablet's clock may be years off until somebody puts it right.
 * So what seems too old is dated anew once; undefined only when it has grown too old again.
 */
export function stillKept<Entry extends Dated>(entry: Entry, lifetime: number): Entry | undefined {
  if (Date.now() - entry.at <= lifetime) return entry
  return entry.isDoubted ? undefined : { ...entry, at: Date.now(), isDoubted: true }
}
