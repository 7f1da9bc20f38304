import { randomBytes } from 'node:crypto'

const LIFETIME = 60_000

/** One-time tokens: each opens one assessment, for the user who asked for it, within a minute. */
export function createSpeechTokens(now = Date.now) {
  const given = new Map<string, { userid: number, ends: number }>()

  return {
    create(userid: number) {
      for (const [token, { ends }] of given) if (ends <= now()) given.delete(token)
      const token = randomBytes(24).toString('base64url')
      given.set(token, { userid, ends: now() + LIFETIME })
      return token
    },
    /** The user behind a token that was never taken before. */
    take(token: string) {
      const entry = given.get(token)
      given.delete(token)
      return entry && entry.ends > now() ? entry.userid : undefined
    },
  }
}
