import { outbox } from '.'
import type { HandIn, WaitingPage } from './outbox'
import { HAND_IN_HOMEWORK } from './paths'

export type HandedIn = { record_id?: number | string } | null

/** For every page on which a child's homework is handed in. It reaches the class once, also when the network comes back only later. */
export const homeworkHandIn = {
  submit: (body: object, page: WaitingPage, handIns?: HandIn[]): Promise<HandedIn> => outbox.send(HAND_IN_HOMEWORK, body, { page, handIns }),

  /** What was handed in before the page was left, if it is still on its way: a second record would only confuse the class. */
  rejoin: (homeworkId: string, memberId: string, page: WaitingPage): Promise<HandedIn> | undefined =>
    outbox.rejoin(HAND_IN_HOMEWORK, ({ homework_id, memberid }) => homework_id === homeworkId && memberid === memberId, page),
}

export type HomeworkHandIn = typeof homeworkHandIn
