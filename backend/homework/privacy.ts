import type { Account } from '../accounts.ts'
import type { Best } from '../reading/bests.ts'
import type { World } from '../world.ts'
import { isKeptFrom, pupils } from './classes.ts'
import { handInsOf } from './records.ts'

/** Tells which readings somebody else's child handed in as homework and keeps private. */
export function readingsKeptFrom(world: World, user: Pick<Account, 'userid'>) {
  const children = pupils(world).list().filter(child => isKeptFrom(user, child))
  return (reading: Pick<Best, 'id' | 'userid' | 'kind' | 'articleId'>) => children.some(({ accounts, memberId }) =>
    accounts.includes(reading.userid) && handInsOf(world, reading).some(record => record.memberId === memberId))
}
