export interface Dated {
  at: number
  /** When it seemed too old for the first time. */
  doubtedAt?: number
}

/**
 * After an empty battery a tablet's clock may be years off until somebody puts it right.
 * So what seems too old is kept as long once more, with its date: work may count by that. Undefined when that time is over, too.
 */
export function stillKept<Entry extends Dated>(entry: Entry, lifetime: number): Entry | undefined {
  if (Date.now() - entry.at <= lifetime) return entry
  if (entry.doubtedAt === undefined) return { ...entry, doubtedAt: Date.now() }
  return Date.now() - entry.doubtedAt <= lifetime ? entry : undefined
}
