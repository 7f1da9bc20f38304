/** One item of a reading: what is read, and when, in milliseconds from the start of the audio. */
export interface TimedText { text: string, start: number }

/** Paragraph and item, from 0. */
export interface TimingPlace { outer: number, inner: number }
export interface TimingEntry extends TimingPlace { start: number }

// The eye goes ahead of the ear.
const LEAD = 300

export function indexTimings(paragraphs: readonly (readonly Pick<TimedText, 'start'>[])[]): TimingEntry[] {
  return paragraphs
    .flatMap((items, outer) => items.map(({ start }, inner) => ({ start, outer, inner })))
    .sort((one, other) => one.start - other.start)
}

/** The item that is being read. Runs several times a second, so it bisects. */
export function timingAt(entries: readonly TimingEntry[], seconds: number): TimingPlace {
  const target = seconds * 1000 + LEAD
  let from = 0
  let to = entries.length
  while (from < to) {
    const middle = (from + to) >> 1
    if (entries[middle]!.start < target) from = middle + 1
    else to = middle
  }
  const { outer, inner } = entries[from - 1] ?? { outer: -1, inner: -1 }
  return { outer, inner }
}

export function formatClock(seconds: unknown, padMinutes = true): string {
  const whole = Math.max(0, Math.floor(Number(seconds) || 0))
  const minutes = String(Math.floor(whole / 60)).padStart(padMinutes ? 2 : 1, '0')
  return `${minutes}:${String(whole % 60).padStart(2, '0')}`
}
