import type { Params } from './family.ts'

// What the app tells in a call may be a number, its digits, or nothing at all.

/** From 0 to `most`; what is no number counts as 0. */
export const amount = (value: unknown, most = Infinity): number => Math.min(most, Math.max(0, Number(value) || 0))

/** Records in a list. Whatever else stands there tells nothing. */
export const listOf = (value: unknown): Params[] =>
  Array.isArray(value) ? value.filter(entry => typeof entry === 'object' && entry !== null) : []

/** One page of a long list. Pages are counted from 1; whoever names none gets the first. */
export function onePage<Row>(rows: readonly Row[], page: unknown, size: number): Row[] {
  const start = (Math.max(1, Number(page) || 1) - 1) * size
  return rows.slice(start, start + size)
}

/** The app asks for some hundred at a time: the words or the texts of a book. */
const MOST_IDS = 5000

/** Ids as the app sends them: a list, or a text with commas. */
export const ids = (value: unknown): number[] =>
  [...new Set((Array.isArray(value) ? value : String(value ?? '').split(',')).slice(0, MOST_IDS).map(Number))].filter(id => Number.isSafeInteger(id) && id > 0)
