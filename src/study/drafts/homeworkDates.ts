import { storage } from '@/core/services'
import { database } from '@/platform/database'
import type { Dated } from './stillKept'

/** In milliseconds, by the place of the homework. They stand where no device refuses anything. */
type Dates = Record<string, number>

const DATES = 'homework_dates'
/** What is never handed in makes room for newer tasks. */
const MOST_DATES = 300

const allDates = () => storage.getRaw<Dates>(DATES) ?? {}
const inSeconds = (date: number) => Math.floor(date / 1000)

/**
 * A homework counts from when its child first had something to hand in, whatever becomes of that: whoever reads a text once more
 * for a better score isn't late. Only the class's answer removes the date.
 */
export function noteDate(place: string, at = Date.now()): void {
  const dates = allDates()
  const before = dates[place] ?? at
  // The clock was ahead until somebody put it right. Of a date that can't be true the server thinks the best.
  const earliest = before > Date.now() ? 0 : Math.min(before, at)
  if (earliest === dates[place]) return
  const others = Object.entries(dates).filter(([other]) => other !== place)
  storage.setRaw(DATES, Object.fromEntries([...others, [place, earliest]].slice(-MOST_DATES)))
}

export function forgetDate(place: string): void {
  const { [place]: known, ...others } = allDates()
  if (known !== undefined) storage.setRaw(DATES, others)
}

/** In seconds, as the server wants it. */
export function dateOf(place: string): number | undefined {
  const date = allDates()[place]
  return date === undefined ? undefined : inSeconds(date)
}

/** Those of a child's homework, by its id. */
export function datesOf(userid: number | string, memberId: unknown): Record<string, number> {
  const found = Object.entries(allDates()).flatMap(([place, date]) => {
    const [owner, , homeworkId, member] = place.split('/')
    return owner === String(userid) && member === String(memberId) ? [[homeworkId, inSeconds(date)]] : []
  })
  return Object.fromEntries(found) as Record<string, number>
}

/** Versions until December 2026 dated photos, films and recordings only in their drafts, which last for a month. */
export async function takeOverDates(userid: number | string): Promise<void> {
  const dates = allDates()
  const keys = await database.keys(`${userid}/homework/`).catch(() => [])
  // Words count only once all of them are read.
  const places = keys.filter(key => !key.includes('/words/')).map(key => `${key.split('/', 4).join('/')}/`)
  for (const place of new Set(places)) {
    if (place in dates) continue
    const pieces = await database.all<Dated & { key: string, piece: Partial<Dated> }>(place).catch(() => [])
    for (const { at, piece } of pieces) noteDate(place, piece.at ?? at)
  }
}
