import type { NavigationOptions } from '@/core/router/router'
import { type FollowingCall, goingOn, type WaitingPage } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import { summerPlanCall } from '@/study/plans/summerPlan'
import type { GameReport } from '../reports/gameReport'
import type { GameWordService } from '../words/gameWordService'
import { type GameLaunchQuery, isHomework } from '../words/launchQuery'

type Id = number | string

/** Who waits for the result: the class, or a plan. The call takes the report's id as `record_id`. */
function addressee(query: GameLaunchQuery, { list, duration }: GameReport): Pick<FollowingCall, 'path' | 'body'> | undefined {
  if (!isHomework(query)) return summerPlanCall(query.from, query.plan_id, query.student_id, list.filter(entry => entry.error_count > 0).map(entry => entry.id))
  const memberid = query.memberid || query.student_id || null
  return { path: HAND_IN_HOMEWORK, body: { homework_id: query.homework_id, memberid, sections: [], duration } }
}

interface ArcadeSubmissionParts {
  service: Pick<GameWordService, 'create' | 'handIn'>
  /** Whether the game's page is still there and may go on, told once nothing lies over the game. */
  mayGoOn(): Promise<boolean>
  /** Resolves when the result may be handed in, if that isn't the same. */
  mayHandIn?(): Promise<unknown>
  reportPage: string
}

/**
 * Takes one finished game to the server, then to the class or plan that waits for it, and tells which report to open.
 * Called again it goes on where it stopped. The page waits for each step; what is missing when it is left arrives by itself.
 */
export function createArcadeSubmission({ service, mayGoOn, mayHandIn = mayGoOn, reportPage }: ArcadeSubmissionParts, query: GameLaunchQuery, report: GameReport) {
  /** The page may stay open for days until there is a network. */
  const at = Date.now()
  let recordId: Id | undefined
  let isLeft = false
  let waitingPage: WaitingPage
  let missing = addressee(query, report)

  /** The report opens all the same if the class doesn't take the game, perhaps because its deadline has passed. */
  async function handIn(record_id: Id): Promise<void> {
    const call = missing
    missing = undefined
    if (call) await service.handIn(call.path, { ...call.body, record_id }, { page: goingOn(waitingPage), at }).catch(() => {})
  }

  async function create(page: WaitingPage): Promise<Id> {
    const handIns = missing && [{ ...missing, fromRecord: { record_id: 'id' } }]
    const id = (await service.create(report, { page, handIns }))?.id
    if (!id) throw new Error('报告提交失败，请重试')
    return id
  }

  /** A game that was left is forgotten: nobody waits for its report. */
  const stayForgotten = () => new Promise<never>(() => {})

  return {
    async submit(page: WaitingPage): Promise<NavigationOptions> {
      waitingPage = page
      recordId ??= await create(page)
      if (missing) {
        await mayHandIn()
        if (isLeft) return stayForgotten()
        await handIn(recordId)
      }
      if (!await mayGoOn() || isLeft) return stayForgotten()
      return { url: reportPage, params: { id: recordId, from: query.from } }
    },

    /** The page is gone or plays another game. Until the record has arrived, the outbox has the rest in hand. */
    leave(isSamePupil = true): void {
      if (isLeft) return
      isLeft = true
      if (recordId && isSamePupil) void handIn(recordId)
    },
  }
}

export type ArcadeSubmission = ReturnType<typeof createArcadeSubmission>
