import { outbox } from '@/study/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'

/** What a child hands in reaches the class once, also when the network comes back only later. */
export const handInHomework = (body: object, held: (retry: () => void) => void, isPageGone: () => boolean) =>
  outbox.send(HAND_IN_HOMEWORK, body, held, undefined, { handIns: [], isPageGone })

/** What the child has handed in from here before, if it is still on its way. */
export const rejoinHandIn = (homeworkId: string, memberId: string, held: (retry: () => void) => void, isPageGone: () => boolean) =>
  outbox.rejoin(HAND_IN_HOMEWORK, ({ homework_id, memberid }) => homework_id === homeworkId && memberid === memberId, held, isPageGone)
