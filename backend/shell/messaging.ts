/*
 * Hands out short-lived sign-in codes and takes them back. The phone's routes list accounts, add
 * one, or ask for a code for one of them. The code waits in a collection with its provider and
 * expiry until redeemCode, which the sign-in routes call, turns it into a user ID.
 */
import { randomBytes } from 'node:crypto'
import { type Account, dayOf, isSeed } from '../accounts.ts'
import { defineFamily, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

// The other company's side: who is signed in to the messaging app, and the codes it gives for them.

interface IssuedCode { provider: string, userid: number, expires: number }

const CODE_LIFETIME = 5 * 60 * 1000

const codesOf = defineCollection<IssuedCode>('login-codes')

function issueCode(world: World, provider: string, userid: number): string {
  const codes = codesOf(world)
  for (const [code, { expires }] of codes.entries()) {
    // Codes that were never redeemed are cleared here, as the next one is issued.
    if (expires < Date.now()) codes.delete(code)
  }
  const code = randomBytes(16).toString('hex')
  codes.put(code, { provider, userid, expires: Date.now() + CODE_LIFETIME })
  return code
}

/** The user whom a code stands for; it counts only once, for the provider that gave it, and not for long. */
export function redeemCode(world: World, code: unknown, providers: string[]): number | null {
  const issued = codesOf(world).get(String(code))
  // A wrong provider leaves the code in place, so the right one can still redeem it.
  if (!issued || !providers.includes(issued.provider)) return null
  // Deleted before the expiry is looked at: an expired code is gone after one try, too.
  codesOf(world).delete(String(code))
  return issued.expires < Date.now() ? null : issued.userid
}

const noteOn = (account: Account) => isSeed(account) ? '示例账号，只用来试一试' : `${dayOf(account.createtime)} 注册`

const people = (world: World) => world.accounts.list().map(account => ({ id: account.userid, name: account.nickname, note: noteOn(account) }))

export const family = defineFamily({
  http(app, world) {
    app.get('/phone/messaging/accounts', async () => people(world))
    app.post('/phone/messaging/accounts', async (request, reply) => {
      const { name } = (request.body ?? {}) as { name?: string }
      try {
        return { id: world.accounts.add(name).userid }
      }
      catch (error) {
        // Only a refusal becomes an answer with its own code; other errors are passed on.
        if (!(error instanceof Refusal)) throw error
        return reply.code(error.code).send({ error: error.message })
      }
    })
    app.post('/phone/messaging/code', async (request, reply) => {
      const { provider, account } = (request.body ?? {}) as { provider?: string, account?: number }
      const user = world.accounts.find(Number(account))
      if (!user) return reply.code(404).send({ error: '没有这个账号' })
      return { code: issueCode(world, String(provider), user.userid) }
    })
  },
})
