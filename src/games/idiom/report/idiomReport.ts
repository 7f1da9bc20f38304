/*
 * Builds the model behind the report on a finished idiom contest. `load` only keeps the record id;
 * `show` fetches the record unless it is already there, fills the shared state, draws a closing
 * line at random and sets the music. The wrong answers are derived from that record, and their
 * explanations are asked for when they are first opened, then matched to them one by one. Both
 * requests run through the page session, and an answer that is no longer wanted when it comes is
 * dropped.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { sharedPictures } from '@/core/config/settings'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { whileBusy } from '@/core/ui/whileBusy'
import type { IdiomPkClient } from '../idiomPkClient'
import type { IdiomAnalysis, IdiomPkReport } from '../answers'
import { wantsMusic } from '../wantsMusic'

interface Parts {
  api: Pick<IdiomPkClient, 'detail' | 'analysis'>
  user?: () => Pick<UserRecord, 'userid'> | null
  /** Starts or pauses the music. */
  music(on: boolean): void
  random?(): number
}

type WrongAnswer = IdiomPkReport['pk_detail'][number] & { /** Its place in the contest, from 1. */ errIndex: number }

/** Who won, as the server puts it. */
export const pkResult = { won: 1, lost: 2, drawn: 3 }

const DRAWN = ['你的实力有目共睹，下次定能赢！']
/**
 * A draw has no entry here: 3, an unknown result and a missing one (taken as 0) all fall back to
 * `DRAWN`.
 */
const resultTexts: Record<number, string[]> = {
  [pkResult.won]: ['今日你无疑是最耀眼的星！', '轻松取胜，牛啊！', 'PK 时脑子转得飞快，真牛！', '知识力量爆棚，厉害着呢！'],
  [pkResult.lost]: ['别愁眉，查漏补缺，再战定出彩', '没关系，查漏补缺，下次惊艳众人'],
}

/**
 * Drops what is short of a second: 59,999 ms gives 59秒, 125,000 gives 2分5秒 and 120,000, with no
 * seconds over, 2分钟.
 */
export function formatIdiomDuration(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60]
  if (!minutes) return `${rest}秒`
  return rest ? `${minutes}分${rest}秒` : `${minutes}分钟`
}

/** The explanation of a wrong answer: by its id, else by the idiom, else the one in its place. */
function explanationOf({ id, idiom }: WrongAnswer, place: number, found: IdiomAnalysis[]): IdiomAnalysis {
  return found.find(entry => entry.id !== undefined && String(entry.id) === String(id))
    ?? found.find(entry => entry.idiom === idiom)
    ?? found[place]
    ?? { idiom, desc: '' }
}

/** How a contest ended. Its owner reads it, and whoever got the shared card. */
export function createIdiomReport({ api, user = currentUser, music, random = Math.random }: Parts) {
  const freshReport = () => ({
    loading: false,
    failure: '',
    data: null as IdiomPkReport | null,
    resultText: '',
    /** The explanations of the wrong answers, once they have been asked for. */
    analyses: [] as IdiomAnalysis[],
    errorOpen: false,
    errorLoading: false,
    /** Which wrong answer is explained. */
    tab: 0,
  })
  // Shallow, so the view notices only the assignment of a field: `analyses` has to be replaced
  // whole, not pushed to.
  const state = shallowReactive(freshReport())
  const session = new PageSession(user)
  let recordId = ''

  // Places are numbered before the right answers are dropped: if the second and fourth are wrong,
  // `errIndex` is 2 and 4, while their places in this list are 0 and 1.
  const errors = computed((): WrongAnswer[] => (state.data?.pk_detail ?? [])
    .map((answer, place) => ({ ...answer, errIndex: place + 1 })).filter(answer => !answer.is_correct))

  async function fetchReport(): Promise<void> {
    await loadPage(state, session, async (isWanted) => {
      const data = await api.detail(recordId)
      if (!isWanted()) return
      const texts = resultTexts[data.pk_result ?? 0] ?? DRAWN
      // With four texts a draw of 0.6 gives 2.4, so the text at place 2; `random` has to stay
      // below 1.
      Object.assign(state, { data, resultText: texts[Math.floor(random() * texts.length)] })
      music(wantsMusic.value)
    })
  }

  const report = withSession(session, {
    state,
    errors,

    load({ record_id = '' }: Record<string, string>): void {
      recordId = record_id
    },

    // On a return the record is still there, so only the music is set again. After `forget` it is
    // fetched anew, since the record id outlives the state.
    async show(): Promise<void> {
      if (state.data) music(wantsMusic.value)
      else if (!recordId) noteFailure(state, new DeadEnd('记录不存在'))
      else await fetchReport()
    },

    hide(): void {
      music(false)
    },

    forget(): void {
      Object.assign(state, freshReport())
    },

    /** Explains what went wrong. */
    async openErrors(): Promise<void> {
      if (!errors.value.length) return
      await whileBusy(state, 'errorLoading', session, async (isWanted) => {
        if (!state.analyses.length) {
          const found = await api.analysis(errors.value.map(({ id }) => id))
          if (!isWanted()) return
          state.analyses = errors.value.map((answer, place) => explanationOf(answer, place, found))
        }
        Object.assign(state, { tab: 0, errorOpen: true })
      }, '请求失败')
    },

    // `place` counts from 0 within `errors`, unlike `errIndex`; a place without a wrong answer
    // leaves the tab as it was.
    selectTab(place: number): void {
      if (session.visible && errors.value[place]) state.tab = place
    },

    closeErrors(): void {
      state.errorOpen = false
    },

    again(): void {
      if (session.visible && state.data) void navigate('redirectTo', { url: '/pkgLiteracy/pages/wordIdiomPk/index', params: { grade_id: state.data.grade_id } })
    },

    goHome(): void {
      void navigate('switchTab', { url: '/pages/index/index' })
    },

    share: () => ({
      title: '请留步，你敢应战吗？成语PK一决胜负！',
      path: '/pkgLiteracy/pages/wordIdiomPkScoreShare/index',
      params: { record_id: recordId },
      imageUrl: `${sharedPictures}games/share-idioms.png`,
    }),
  }) satisfies PageModel & Record<string, unknown>
  return report
}
