import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

export type RequestBody = Record<string, unknown>

/** Drops what has no value and brings the rest into the form that is sent and signed. */
export function normalizeBody(params: RequestBody): RequestBody {
  const body: RequestBody = {}
  for (const [name, value] of Object.entries(params)) {
    if (value === null || value === undefined || Number.isNaN(value)) continue
    body[name] = typeof value === 'boolean' ? Number(value) : typeof value === 'string' ? value.trim() : value
  }
  return body
}

/** MD5 over the texts and numbers in the order of their names. Plain comparison, because the server sorts by character code. */
export function signBody(body: RequestBody, secret: string): string {
  const text = Object.keys(body)
    .sort((a, b) => a < b ? -1 : a > b ? 1 : 0)
    .filter(name => typeof body[name] === 'string' || typeof body[name] === 'number')
    .map(name => name + String(body[name]))
    .join('')
  return bytesToHex(md5(utf8ToBytes(text + secret))).toUpperCase()
}
