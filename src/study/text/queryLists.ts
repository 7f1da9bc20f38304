import { DeadEnd } from '@/core/api/errors'
import { decodeText } from '@/core/router/url'

/** A query value as text, percent-decoded where that is possible. */
export const safeDecode = (value: unknown): string => decodeText(String(value ?? ''))

const pieces = (text: string): string[] => text.split(',').filter(Boolean)

const isTextOrNumber = (value: unknown): value is string | number => typeof value === 'string' || typeof value === 'number'

export const splitIds = (value: unknown): string[] => Array.isArray(value) ? value.map(String) : pieces(safeDecode(value))

export function parseWordIds(value: unknown, complaint = '字词参数无效，请重新选择'): number[] {
  return splitIds(value).map((piece) => {
    const id = /^-?\d+$/.test(piece.trim()) ? Number(piece) : NaN
    if (!Number.isSafeInteger(id)) throw new DeadEnd(complaint)
    return id
  })
}

/** A list that came in a page's address: as JSON, or separated by commas. */
export function parseListParam(value: unknown): (string | number)[] {
  if (Array.isArray(value)) return value.filter(isTextOrNumber)
  if (typeof value !== 'string') return []
  const text = safeDecode(value)
  try {
    const list: unknown = JSON.parse(text)
    if (Array.isArray(list)) return list.filter(isTextOrNumber)
  }
  catch {
    // No JSON: a list separated by commas.
  }
  return pieces(text)
}
