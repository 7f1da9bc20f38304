import { messageOf } from '@/core/messageOf'
import { navigate } from '@/core/router/router'
import { showToast } from '@/platform/dialogs'
import type { HandedIn } from '@/study/outbox/homeworkHandIn'
import { waitingPage, type WaitingPage } from '@/study/outbox/outbox'
import { RecordingLost } from '@/study/speech/copyRecording'
import { summarizeWordRead } from '../pronunciation/wordResult'
import { homeworkEvent, type WordReadContext } from './context'
import type { createReadings } from './readings'

type Id = number | string

/** Takes a list that was read to its end to the server, or to the class, and opens its report. */
export function createFinishing(context: WordReadContext, readings: ReturnType<typeof createReadings>) {
  const { parts, state, session } = context
  /** Counts what is handed in; a later reading replaces what is still on its way. */
  let latest = 0
  let isUnderWay = false
  let sendNow: (() => void) | undefined

  /** Another reading of a word makes another record. */
  function forget(): void {
    latest++
    isUnderWay = false
    sendNow = undefined
    Object.assign(state, { recordId: '', savedPending: false, held: false })
  }

  function waiting(): WaitingPage {
    const mine = latest
    return waitingPage(session, (retry) => {
      if (mine !== latest) return
      sendNow = retry
      state.held = true
      if (state.phase === 'saving') state.phase = 'idle'
    })
  }

  /** Hands the homework in, or stores the record. */
  async function store(userid: Id): Promise<HandedIn> {
    const mine = latest
    await readings.requireSound(() => mine === latest)
    if (mine !== latest) return null

    const { query, assignment } = context
    const summary = summarizeWordRead(state.words, state.results)
    const { duration, score, words } = summary
    if (assignment.active) {
      if ([...state.results.values()].some(result => result.score < assignment.minimum)) throw new Error('请先完成达标跟读')
      parts.event('homework_cn_score', homeworkEvent(score))
      return parts.submit({ homework_id: assignment.id, memberid: assignment.member, userid, duration, score, wordscore: words }, waiting())
    }
    return parts.api.store({
      userid,
      catalog_id: query.catalogId,
      ...query.articleId && { article_id: query.articleId },
      title: state.title,
      ...summary,
      word_group_id: query.groupId,
    }, { page: waiting(), errand: query.vacation ? { task: query.vacation, score } : undefined })
  }

  async function openReport(): Promise<void> {
    if (!session.visible) return
    const { state: { recordId }, assignment } = context
    const { status } = assignment.active
      ? await navigate('redirectTo', {
          url: '/pkgHomework/pages/wordWinterReadScore/index',
          params: { scoreid: recordId, from: 'wordRead', homework_id: assignment.id, memberid: assignment.member, submit_score: assignment.minimum },
        })
      : await navigate('navigateTo', { url: '/pkgLiteracy/pages/wordReadScore/index', params: { record_id: recordId, from: 'wordRead' } })
    if (status === 'failed') throw new Error('报告打开失败，请重试')
    if (status === 'success') state.savedPending = false
  }

  function tellFailure(error: unknown): void {
    if (!session.visible) return
    if (error instanceof RecordingLost || context.assignment.active) showToast({ title: messageOf(error, '生成失败') })
    else showToast({ title: '生成失败', icon: 'error' })
  }

  /** Goes on while the page is hidden; its report then waits for the next showing. */
  async function arrival(userid: Id, storing: Promise<HandedIn>): Promise<void> {
    const mine = latest
    // A page that is gone hears of no other pupil.
    const isMine = () => mine === latest && (parts.user()?.userid ?? userid) === userid
    isUnderWay = true
    state.phase = 'saving'
    try {
      const id = (await storing)?.record_id
      if (!isMine()) return
      if (!id) throw new Error('生成失败')
      Object.assign(state, { recordId: String(id), savedPending: true, held: false })
      // A pupil who reads a word once more meanwhile isn't torn away from it.
      if (['idle', 'saving'].includes(state.phase)) await openReport()
    }
    catch (error) {
      if (!isMine()) return
      state.held = false
      tellFailure(error)
    }
    finally {
      if (isMine()) {
        isUnderWay = false
        if (state.phase === 'saving') state.phase = 'idle'
      }
    }
  }

  return {
    forget,
    /** On its way, and not held up. */
    isBusy: () => isUnderWay && !state.held,
    isUnderWay: () => isUnderWay,

    save(userid: Id): Promise<void> {
      forget()
      return arrival(userid, store(userid))
    },

    /** What was handed in on an earlier visit may still be on its way. False when nothing is. */
    rejoin(userid: Id): boolean {
      const { id, member } = context.assignment
      const earlier = parts.rejoin(id, member, waiting())
      if (earlier) void arrival(userid, earlier)
      return !!earlier
    },

    /** Tries at once, instead of after a while, to reach the server. */
    sendNow(): void {
      Object.assign(state, { held: false, phase: 'saving' })
      sendNow?.()
    },

    /** The record is stored already: only its report is missing. */
    async openPending(): Promise<void> {
      const view = session.capture()
      state.phase = 'saving'
      try {
        await openReport()
      }
      catch (error) {
        tellFailure(error)
      }
      finally {
        if (session.valid(view)) state.phase = 'idle'
      }
    },
  }
}
