import { outbox } from '@/study/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'

/** What a child hands in reaches the class once, also when the network comes back only later. */
export const handInHomework = (body: object, held: (retry: () => void) => void, isPageGone: () => boolean) =>
  outbox.send(HAND_IN_HOMEWORK, body, held, undefined, { handIns: [], isPageGone })
