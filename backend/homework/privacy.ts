import type { Account } from '../accounts.ts'
import { type Best } from '../reading/bests.ts'
import type { World } from '../world.ts'
import { isKeptFrom, pupils } from './classes.ts'
import { handInsOf } from './records.ts'

/** Whether somebody else's child handed this reading in as homework, and keeps its practice private. */
export const isReadingKeptFrom = (world: World, user: Pick<Account, 'userid'>, reading: Pick<Best, 'id' | 'userid' | 'kind' | 'articleId'>) =>
  reading.userid !== user.userid && handInsOf(world, reading).some(({ memberId }) => {
    const child = pupils(world).where('memberId', memberId)[0]
    return child && isKeptFrom(user, child)
  })
