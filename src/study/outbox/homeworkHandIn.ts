import { DoneAlready } from '@/core/api/errors'
import type { RequestBody } from '@/core/api/sign'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { withinTime } from '@/platform/timeLimit'
import { outbox } from '.'
import { homeworkPlace, isOnlyHere } from '../drafts/draft'
import { datesOf, takeOverDates } from '../drafts/homeworkDates'
import { handedIn } from './handedIn'
import { type HomeworkFiles, noteFiles } from './homeworkFiles'
import { UNSENT_WORK, type WaitingPage } from './outbox'
import { HAND_IN_HOMEWORK } from './paths'

export type HandedIn = { record_id?: number | string } | null

/** "sent": the pupil has handed it in, and it arrives by itself. */
export type HomeworkStanding = 'open' | 'sent' | 'arrived'

/** The browser's database may be busy with a film, or never answer. */
const LONGEST_LOOK = 1000

const isFor = (homeworkId: string, memberId: string) => ({ homework_id, memberid }: RequestBody) =>
  String(homework_id) === homeworkId && String(memberid ?? '') === memberId

const placeOf = (homeworkId: string, memberId: string) => homeworkPlace(currentUser()?.userid ?? '', homeworkId, memberId)

/** For every page on which a child's homework is handed in. It reaches the class once, also when the network comes back only later. */
export const homeworkHandIn = {
  /** Where the body needs the address of one of the `files`, which the storage doesn't have yet, it names its id. */
  submit(body: RequestBody, page: WaitingPage, files?: HomeworkFiles): Promise<HandedIn> {
    const place = homeworkPlace(currentUser()?.userid ?? '', body.homework_id, body.memberid)
    return outbox.send(HAND_IN_HOMEWORK, files?.size ? { ...body, files: noteFiles(place, files) } : body, { page })
  },

  /** What was handed in before the page was left, if it is still on its way: a second record would only confuse the class. */
  rejoin: (homeworkId: string, memberId: string, page: WaitingPage): Promise<HandedIn> | undefined =>
    outbox.rejoin(HAND_IN_HOMEWORK, isFor(homeworkId, memberId), page),

  /** What has become of it on this device. Pages that compute with it hear when it arrives, and don't ask for it again. */
  standing(homeworkId: string, memberId: string): HomeworkStanding {
    if (handedIn.has(placeOf(homeworkId, memberId))) return 'arrived'
    return outbox.isExpected(HAND_IN_HOMEWORK, isFor(homeworkId, memberId)) ? 'sent' : 'open'
  },

  /** For the lists: from when on a child's tasks count, of which something was done on this device. The server knows whether that is in time. */
  async dates(memberId: number | string): Promise<Record<string, number>> {
    const owner = currentUser()?.userid ?? ''
    await withinTime(LONGEST_LOOK, takeOverDates(owner)).catch(() => {})
    return datesOf(owner, memberId)
  },

  /** The device couldn't keep all of it, or not that it was handed in: until it has arrived, the app has to stay open. */
  isOnlyHere: (homeworkId: string, memberId: string): boolean => isOnlyHere(placeOf(homeworkId, memberId)) || storage.isOnlyHere(UNSENT_WORK),

  /** The server knows better: it is still to be done. */
  reopen: (homeworkId: string, memberId: string): void => handedIn.remove(placeOf(homeworkId, memberId)),
}

export type HomeworkHandIn = typeof homeworkHandIn

/** For pages that can't show homework which is still on its way: they don't let it begin anew. */
export function refuseTwice(homeworkId: string, memberId: string): void {
  if (!outbox.isExpected(HAND_IN_HOMEWORK, isFor(homeworkId, memberId))) return
  outbox.wake()
  throw new DoneAlready('这份练习已经做完了，正在交给班级，不用再做一遍')
}
