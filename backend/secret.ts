import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { existsSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const LENGTH = 64

/** A key that only this installation knows, made at its first start. The one that signs calls stands in the built app. */
export function readSecret(folder: string): string {
  const file = join(folder, 'secret')
  // On a full disk a file may be there and empty: whoever seals with nothing seals for everybody.
  if (existsSync(file) && statSync(file).size === LENGTH) return readFileSync(file, 'utf8')
  const key = randomBytes(LENGTH / 2).toString('hex')
  writeFileSync(`${file}.new`, key, { mode: 0o600, flush: true })
  renameSync(`${file}.new`, file)
  return key
}

export const sealOf = ({ secret }: { secret: string }, text: string) => createHmac('sha256', secret).update(text).digest('hex')

export function isSeal(world: { secret: string }, text: string, seal: unknown): boolean {
  const [given, expected] = [Buffer.from(String(seal)), Buffer.from(sealOf(world, text))]
  return given.length === expected.length && timingSafeEqual(given, expected)
}

/** A seal that tells itself until when it holds, in seconds: "1798675200.9f3c…". */
export const passUntil = (world: { secret: string }, text: string, expires: number) => `${expires}.${sealOf(world, `${text} ${expires}`)}`

export function isPass(world: { secret: string }, text: string, pass: unknown): boolean {
  const [expires, seal] = String(pass).split('.')
  return Number(expires) > Date.now() / 1000 && isSeal(world, `${text} ${expires}`, seal)
}
