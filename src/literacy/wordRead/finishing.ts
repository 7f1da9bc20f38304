import { lostIn } from '@/core/api/errors'
import { createReportDelivery, type Report } from '@/study/outbox/reportDelivery'
import { nobody, type WaitingPage } from '@/study/outbox/outbox'
import type { HandedIn } from '@/study/outbox/homeworkHandIn'
import { summarizeWordRead } from '../pronunciation/wordResult'
import { homeworkEvent, type WordReadContext } from './context'
import type { createReadings } from './readings'

/** Takes a list that was read to its end to the server, or to the class, and opens its report. */
export function createFinishing(context: WordReadContext, readings: ReturnType<typeof createReadings>) {
  const { parts, state, session } = context
  // A pupil who reads a word once more meanwhile isn't torn away from it.
  const isWaitedFor = { get visible() { return session.visible && state.phase === 'idle' } }
  const delivery = createReportDelivery(isWaitedFor, { unsent: '生成失败', unopened: '报告打开失败，请重试' })

  /** Hands the homework in, or stores the record. */
  async function store(page: WaitingPage): Promise<HandedIn> {
    const { query, assignment, newest } = context
    const { results } = state
    // The words of a homework may all be there from an earlier visit.
    const userid = newest?.userid ?? parts.user()!.userid
    // Nobody can be led back to a word while nobody looks.
    if (session.visible) await readings.requireSound(() => results === state.results)
    const summary = summarizeWordRead(state.words, results)
    const { duration, score, words } = summary
    if (assignment.active) {
      if (!readings.areGood()) throw new Error('请先完成达标跟读')
      parts.event('homework_cn_score', homeworkEvent(score))
      return parts.submit({ homework_id: assignment.id, memberid: assignment.member, userid, duration, score, wordscore: words }, page)
    }
    return parts.api.store({
      userid,
      catalog_id: query.catalogId,
      ...query.articleId && { article_id: query.articleId },
      title: state.title,
      ...summary,
      word_group_id: query.groupId,
    }, { page, errand: query.vacation ? { task: query.vacation, score } : undefined, ...newest })
  }

  async function reportOf(storing: Promise<HandedIn>): Promise<Report> {
    const { results } = state
    const answer = await storing.catch((error) => {
      // By now another child's words may stand there, or one was read anew.
      if (results === state.results) readings.letGo(lostIn(error) ?? [])
      throw error
    })
    const id = answer?.record_id
    if (!id) throw new Error('生成失败')
    readings.handedIn()
    const { active, id: homework_id, member: memberid, minimum: submit_score } = context.assignment
    return active
      ? { url: '/pkgHomework/pages/wordWinterReadScore/index', params: { scoreid: String(id), from: 'wordRead', homework_id, memberid, submit_score } }
      : { type: 'navigateTo', url: '/pkgLiteracy/pages/wordReadScore/index', params: { record_id: String(id), from: 'wordRead' } }
  }

  /** Goes on where it stopped, if it has begun already. */
  const report = () => delivery.hasBegun ? delivery.goOn() : delivery.begin(page => reportOf(store(page)))

  return {
    delivery,
    report,

    /** What was handed in on an earlier visit may still be on its way. False when nothing is. */
    rejoin(): boolean {
      const { id, member } = context.assignment
      const isOnItsWay = !!parts.rejoin(id, member, nobody)
      // Once it is refused, another tap hands it in anew.
      if (isOnItsWay) void delivery.begin(page => reportOf(parts.rejoin(id, member, page) ?? store(page)))
      return isOnItsWay
    },

    /** Whoever puts the phone away after the last word finds the report on coming back. Homework is only handed in at a tap. */
    reportUnasked(): void {
      const isFinished = state.words.length > 0 && state.results.size === state.words.length
      if (isFinished && !session.visible && !delivery.hasBegun && !context.assignment.active) void report()
    },
  }
}
