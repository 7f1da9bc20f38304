/*
 * Hands out upload credentials that hold for half an hour and checks the form posts signed with
 * them. What issue() gives out stays in a map within the closure, under its id; check() looks up
 * the id that a post names and computes the signature again from the kept secret. So credentials
 * hold only at the createCredentials() that issued them, and end with the process.
 */
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { StsCredentials } from '../../src/core/upload/answers.ts'
import type { Whole } from '../family.ts'

const LIFETIME = 30 * 60

interface Issued { userid: number, secretKey: string, sessionToken: string, expires: number }

const hmac = (key: string, text: string) => createHmac('sha1', key).update(text).digest('hex')
const sha1 = (text: string) => createHash('sha1').update(text).digest('hex')

function same(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)]
  // timingSafeEqual throws on buffers of unequal length, so the lengths are compared first, in
  // bytes and not in characters.
  return a.length === b.length && timingSafeEqual(a, b)
}

/** The signature that belongs to a form post to the root of the bucket. */
function signatureOf(secretKey: string, keyTime: string): string {
  return hmac(hmac(secretKey, keyTime), `sha1\n${keyTime}\n${sha1('post\n/\n\n\n')}\n`)
}

/** Gives out the right to upload for a short time, and recognises what was signed with it. Times are Unix seconds. */
export function createCredentials(now = () => Date.now() / 1000) {
  const issued = new Map<string, Issued>()

  return {
    issue(userid: number): Whole<Pick<StsCredentials, 'credentials' | 'expiredTime'>> {
      // Expired entries leave the map only here, so check() has to compare the time itself.
      for (const [id, { expires }] of issued) if (expires <= now()) issued.delete(id)
      const tmpSecretId = `TMP${randomBytes(12).toString('hex')}`
      const [tmpSecretKey, sessionToken] = [randomBytes(20).toString('hex'), randomBytes(32).toString('hex')]
      const expires = Math.floor(now()) + LIFETIME
      issued.set(tmpSecretId, { userid, secretKey: tmpSecretKey, sessionToken, expires })
      return { credentials: { tmpSecretId, tmpSecretKey, sessionToken }, expiredTime: expires }
    },

    /** Whose post it is, or why it is refused. */
    check(authorization: string, sessionToken: string): number | string {
      const items = new URLSearchParams(authorization)
      const item = (name: string) => items.get(`q-${name}`) ?? ''
      const holder = issued.get(item('ak'))
      if (!holder || holder.expires <= now()) return 'The credentials are unknown or expired'
      if (!same(sessionToken, holder.sessionToken)) return 'The session token is wrong'

      const keyTime = item('key-time')
      // Without a match, start stays undefined and the post is refused below.
      const [, start, end] = /^(\d+);(\d+)$/.exec(keyTime) ?? []
      if (!start || Number(start) > now() || Number(end) < now()) return 'The signature does not hold at this time'
      // signatureOf covers a post without signed headers or parameters, so one that lists any is
      // refused.
      const plain = item('sign-algorithm') === 'sha1' && item('sign-time') === keyTime && !item('header-list') && !item('url-param-list')
      return plain && same(item('signature'), signatureOf(holder.secretKey, keyTime)) ? holder.userid : 'The signature is wrong'
    },
  }
}
