import type { FollowingCall } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import type { Submit } from '@/study/outbox/reportDelivery'
import { summerPlanCall } from '@/study/plans/summerPlan'
import type { GameReport } from '../reports/gameReport'
import type { GameWordService } from '../words/gameWordService'
import { type GameLaunchQuery, isHomework, memberOf } from '../words/launchQuery'

/** Takes the game to the class or plan that waits for it. */
function addressee(query: GameLaunchQuery, { list, duration }: GameReport): FollowingCall | undefined {
  if (!isHomework(query)) return summerPlanCall(query.from, query.plan_id, query.student_id, list.filter(entry => entry.error_count > 0).map(entry => entry.id))
  return { path: HAND_IN_HOMEWORK, body: { homework_id: query.homework_id, memberid: memberOf(query) || null, sections: [], duration }, fromRecord: { record_id: 'id' } }
}

interface ArcadeSubmissionParts {
  service: Pick<GameWordService, 'create'>
  /** Resolves once nothing lies over the game. */
  mayOpen(): Promise<unknown>
  reportPage: string
}

/** Takes one finished game to the server, whose outbox hands it in, and tells which report to open. */
export function createArcadeSubmission({ service, mayOpen, reportPage }: ArcadeSubmissionParts, query: GameLaunchQuery, report: GameReport): Submit {
  /** After a refusal the page may stay open for days until the pupil tries again. */
  const at = Date.now()
  const waiting = addressee(query, report)

  return async (page) => {
    const id = (await service.create(report, { page, at, handIns: waiting && [waiting] }))?.id
    if (!id) throw new Error('报告提交失败，请重试')
    await mayOpen()
    return { url: reportPage, params: { id, from: query.from } }
  }
}
