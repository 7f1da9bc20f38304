import { pointsService } from '@/core/points'
import { COMPLETE_TASK, taskCompletion } from '@/core/points/api'
import type { PointsService } from '@/core/points/service'
import type { UserRecord } from '@/core/session/user'
import { outbox } from '.'
import type { FollowingCall } from './outbox'

/** For reports, which show what the work has earned. Without a network the points follow, and wait in the task centre. */
export const workPoints: Pick<PointsService, 'completeTask'> = {
  completeTask: task => pointsService.completeTask({ ...task, deliver: (path, body) => outbox.leave(path, body) }),
}

/** For a pupil who doesn't get as far as the report. The record that earned the points may still be on its way. */
export const earningOf = (taskSlug: string, user: UserRecord, recordId?: number | string): FollowingCall =>
  ({ path: COMPLETE_TASK, body: taskCompletion(taskSlug, user, recordId), fromRecord: recordId ? {} : { record_id: 'record_id' } })
