import { createHash, timingSafeEqual } from 'node:crypto'
import type { Params } from './family.ts'

/** MD5 over the names and values of all texts and numbers, sorted by name, followed by the key. */
export function signatureOf(params: Params, secret: string): string {
  const hash = createHash('md5')
  for (const name of Object.keys(params).sort()) {
    const value = params[name]
    if (name !== 'sign' && (typeof value === 'string' || typeof value === 'number')) hash.update(name + value)
  }
  return hash.update(secret).digest('hex').toUpperCase()
}

export function isSigned(params: Params, secret: string): boolean {
  const given = Buffer.from(String(params.sign ?? ''))
  const expected = Buffer.from(signatureOf(params, secret))
  return given.length === expected.length && timingSafeEqual(given, expected)
}
