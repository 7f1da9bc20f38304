import { DoneAlready } from '@/core/api/errors'
import type { RequestBody } from '@/core/api/sign'
import { outbox } from '.'
import type { HandIn, WaitingPage } from './outbox'
import { HAND_IN_HOMEWORK } from './paths'

export type HandedIn = { record_id?: number | string } | null

const isFor = (homeworkId: string, memberId: string) => ({ homework_id, memberid }: RequestBody) =>
  String(homework_id) === homeworkId && String(memberid ?? '') === memberId

/** For every page on which a child's homework is handed in. It reaches the class once, also when the network comes back only later. */
export const homeworkHandIn = {
  submit: (body: object, page: WaitingPage, handIns?: HandIn[]): Promise<HandedIn> => outbox.send(HAND_IN_HOMEWORK, body, { page, handIns }),

  /** What was handed in before the page was left, if it is still on its way: a second record would only confuse the class. */
  rejoin: (homeworkId: string, memberId: string, page: WaitingPage): Promise<HandedIn> | undefined =>
    outbox.rejoin(HAND_IN_HOMEWORK, isFor(homeworkId, memberId), page),
}

export type HomeworkHandIn = typeof homeworkHandIn

/** For pages that can't show homework which is still on its way: they don't let it begin anew. */
export function refuseTwice(homeworkId: string, memberId: string): void {
  if (outbox.isExpected(HAND_IN_HOMEWORK, isFor(homeworkId, memberId))) throw new DoneAlready('这份练习已经做完了，正在交给班级，不用再做一遍')
}
