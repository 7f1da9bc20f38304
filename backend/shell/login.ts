/*
 * Trades a code from the messaging side for a session. Each path fixes the providers whose codes
 * it takes; any other code ends in a 400.
 */
import { type Call, defineFamily, Refusal } from '../family.ts'
import type { Account } from '../accounts.ts'
import { redeemCode } from './messaging.ts'

const signInWith = (...providers: string[]) => ({ params, world }: Call<Account | null>) => {
  const userid = redeemCode(world, params.code, providers)
  if (!userid) throw new Refusal(400, '授权已失效，请重新登录')
  return world.accounts.openSession(userid)
}

export const family = defineFamily({
  anyone: {
    '/api/product/login': signInWith('weixin', 'apple'),
    '/api/product/login/for/huawei': signInWith('huawei'),
  },
})
