import { outbox } from '@/study/outbox'
import type { WaitingPage } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'

/** What a child hands in reaches the class once, also when the network comes back only later. */
export const handInHomework = (body: object, page: WaitingPage) =>
  outbox.send(HAND_IN_HOMEWORK, body, { page })

/** What the child has handed in from here before, if it is still on its way. */
export const rejoinHandIn = (homeworkId: string, memberId: string, page: WaitingPage) =>
  outbox.rejoin(HAND_IN_HOMEWORK, ({ homework_id, memberid }) => homework_id === homeworkId && memberid === memberId, page)
