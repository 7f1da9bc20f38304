import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { Brake } from '../brake.ts'
import { defineFamily } from '../family.ts'

const SETTING = 'CHANNEL_LOGIN_ACCOUNTS'
const LENGTH = 32

const guessing = new Brake()

const digest = promisify(scrypt) as (text: string, salt: string, length: number) => Promise<Buffer>
const pairText = (account: unknown, password: unknown) => JSON.stringify([String(account), String(password)])

/** One entry of the setting: neither the account's name nor its password can be read from it. */
export async function sealAccount(account: string, password: string): Promise<string> {
  const salt = randomBytes(16).toString('hex')
  return `${salt}:${(await digest(pairText(account, password), salt, LENGTH)).toString('hex')}`
}

/** The entries stand in the settings of the build, separated by commas. */
async function sealedAccounts(): Promise<string[]> {
  const { loadEnv } = await import('vite')
  const settings = loadEnv('production', fileURLToPath(new URL('../..', import.meta.url)), SETTING)
  return (settings[SETTING] ?? '').split(',').filter(Boolean)
}

async function matches(sealed: string, pair: string): Promise<boolean> {
  const [salt = '', hash = ''] = sealed.trim().split(':')
  const expected = Buffer.from(hash, 'hex')
  return expected.length === LENGTH && timingSafeEqual(await digest(pair, salt, LENGTH), expected)
}

/** The accounts that a partner gives to its customers. */
export const family = defineFamily({
  signedIn: {
    '/api/product/channel/login': async ({ params, user, world }) => {
      guessing.check(world, user.userid)
      // Counted at once: many tries may be under way together.
      guessing.failed(world, user.userid)
      const pair = pairText(params.account, params.password)
      const results = await Promise.all((await sealedAccounts()).map(sealed => matches(sealed, pair)))
      const passed = results.includes(true)
      if (passed) guessing.wasRight(world, user.userid)
      return { passed }
    },
  },
})
