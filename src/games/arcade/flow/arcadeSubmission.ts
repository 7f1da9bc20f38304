import type { NavigationOptions } from '@/core/router/router'
import type { HandIn, WaitingPage } from '@/study/outbox/outbox'
import { HAND_IN_HOMEWORK, HAND_IN_LEVEL_TASK, PLAN_DONE } from '@/study/outbox/paths'
import type { GameReport } from '../reports/gameReport'
import type { GameWordService } from '../words/gameWordService'
import { type GameLaunchQuery, isHomework } from '../words/launchQuery'

type Id = number | string

/** Who waits for the result: the class, or a plan. Their calls take the report's id as `record_id`. */
function addressees(query: GameLaunchQuery, { list, duration }: GameReport) {
  const found: Pick<HandIn, 'path' | 'body'>[] = []
  if (isHomework(query)) {
    const memberid = query.memberid || query.student_id || null
    found.push({ path: HAND_IN_HOMEWORK, body: { homework_id: query.homework_id, memberid, sections: [], duration } })
  }
  if (query.plan_id && query.from === 'summer_plan_homework') {
    const error_items = list.filter(entry => entry.error_count > 0).map(entry => entry.id)
    found.push({ path: HAND_IN_LEVEL_TASK, body: { task_id: Number(query.plan_id), student_id: Number(query.student_id) || 0, error_items } })
  }
  if (query.plan_id && query.from === 'summer_plan_default') {
    found.push({ path: PLAN_DONE, body: { plan_id: Number(query.plan_id), score: 0 } })
  }
  return found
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
  let recordId: Id | undefined
  let isLeft = false
  let waitingPage: WaitingPage | undefined
  const missing = addressees(query, report)

  /** What the outbox was given once arrives by itself; only what the server refuses is still missing. */
  async function handIn(record_id: Id, page: WaitingPage): Promise<void> {
    const call = missing.shift()!
    try {
      await service.handIn(call.path, { ...call.body, record_id }, page)
    }
    catch (error) {
      missing.unshift(call)
      throw error
    }
  }

  async function create(page: WaitingPage): Promise<Id> {
    const handIns = missing.map(call => ({ ...call, fromRecord: { record_id: 'id' } }))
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
      while (missing.length) {
        await mayHandIn()
        if (isLeft) return stayForgotten()
        await handIn(recordId, page)
      }
      if (!await mayGoOn() || isLeft) return stayForgotten()
      return { url: reportPage, params: { id: recordId, from: query.from } }
    },

    /** The page is gone or plays another game. Until the record has arrived, the outbox has the rest in hand. */
    leave(isSamePupil = true): void {
      if (isLeft) return
      isLeft = true
      if (recordId && isSamePupil) missing.splice(0).forEach(call => service.handIn(call.path, { ...call.body, record_id: recordId }, waitingPage).catch(() => {}))
    },
  }
}

export type ArcadeSubmission = ReturnType<typeof createArcadeSubmission>
