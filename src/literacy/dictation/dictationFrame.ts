import type { PageSession } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import type { BackgroundAudioOwner } from '@/study/audio/owner'
import { createReportDelivery } from '@/study/outbox/reportDelivery'
import type { dictationApi } from './dictationApi'
import type { DictationRecord } from './answers'
import type { createSeconds } from './seconds'

export interface DictationParts {
  api: Pick<typeof dictationApi, 'store' | 'statistic'>
  user(): Pick<UserRecord, 'userid'> | null
  player: Pick<BackgroundAudioOwner, 'release'>
}

interface Dictation {
  page: 'dictationOnline' | 'dictationOffline'
  state: { visible: boolean, loading: boolean, tips: boolean, started: boolean, words: readonly unknown[] }
  clock: ReturnType<typeof createSeconds>
  /** Under which it speaks. */
  voice: symbol
  load(): Promise<void>
  record(userid: number | string): DictationRecord
  /** The task of a study plan that it fulfils. */
  task(): string
  /** Back to the first word. */
  reset(): void
  /** The pupil comes from the report, and begins anew. */
  beginAnew(): void
  /** The words are there, and the pupil goes on with them. */
  goOn?(): void
  /** Nothing is left to be written, though the pupil may still write it better. */
  isWritten?(): boolean
  /** It is over. */
  end?(): void
  hide?(): void
}

/** What a dictation on the screen and one on paper have in common: how they begin, wait for their pupil, and are handed in. */
export function createDictationFrame({ api, user, player }: DictationParts, session: PageSession, dictation: Dictation) {
  const { state, clock, voice } = dictation
  /** It is handed in for them, whoever has signed in meanwhile. */
  let writer: UserRecord['userid'] | undefined
  const delivery = createReportDelivery(session, { unsent: '请求失败', unopened: '打开报告失败，请重试' })
  /** Then it is changed no more, also while it waits for the network. */
  const isHandedIn = () => delivery.state.saving || delivery.state.held || delivery.state.reported

  function reset(): void {
    delivery.forget()
    dictation.reset()
  }

  async function finish(): Promise<void> {
    if (!writer || !session.visible || !state.started || !state.words.length) return
    const userid = writer
    clock.stop()
    player.release(voice)
    dictation.end?.()
    if (delivery.hasBegun) return delivery.goOn()
    // It counts for the day on which it was written, whenever it arrives.
    api.statistic(userid).catch(() => {})
    await delivery.begin(async (page) => {
      const task = dictation.task()
      const record_id = (await api.store(dictation.record(userid), { page, userid, errand: task ? { task } : undefined }))?.record_id
      if (!record_id) throw new Error('生成失败')
      return { type: 'navigateTo', url: `/pkgLiteracy/pages/${dictation.page}Report/index`, params: { record_id: String(record_id), from: dictation.page } }
    })
  }

  async function goOn(): Promise<void> {
    if (delivery.state.reported) {
      reset()
      dictation.beginAnew()
    }
    if (delivery.hasBegun) return delivery.goOn()
    if (!state.started) return
    dictation.goOn?.()
    clock.start()
  }

  const page = {
    /** Whether the finished dictation has arrived. */
    delivery: delivery.state,
    finish,

    show(): Promise<void> {
      session.show()
      state.visible = true
      // Without a network it may have begun before anybody was known.
      if (!state.started || !writer) writer = user()?.userid
      return state.words.length ? goOn() : dictation.load()
    },

    fallback: '请求失败',

    hide(): void {
      // Nobody may come back for the last tap.
      if (!delivery.hasBegun && dictation.isWritten?.()) void finish()
      session.hide()
      clock.stop()
      Object.assign(state, { visible: false, loading: false })
      dictation.hide?.()
    },

    dispose(): void {
      page.hide()
      session.dispose()
      player.release(voice)
      delivery.forget()
    },

    /** The pupil has begun, and would lose what was written. */
    get isUnderWay() { return state.started && !isHandedIn() },
    get outlivesSession() { return page.isUnderWay || 'restorable' },
    /** Another pupil begins with the first word. */
    forget(): void {
      player.release(voice)
      Object.assign(state, { words: [], started: false, tips: false })
      reset()
    },
  }

  return {
    page,
    reset,
    isOpen: () => session.visible && state.started && !state.tips && !isHandedIn(),
  }
}
