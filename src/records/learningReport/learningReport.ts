/*
 * Holds the state of the study report page: which pupil and day are asked for, the answer, the
 * chosen tab and the recording that sounds. Parameters given to load decide the request, and show
 * sends it each time the page appears. The computed values are all derived from the one data
 * object, so replacing it renews the scores, minutes and shares together. Pupil and day form a key
 * by which show tells a repeated load from a new report, which first clears the old one.
 */
import { computed, shallowReactive } from 'vue'
import { daysFrom, formatDate } from '@/core/page/calendar'
import { dropLoad, loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import type { PageShareSpec } from '@/core/share/builder'
import { showToast } from '@/platform/dialogs'
import { createClipPlayer } from '@/study/audio/clipPlayer'
import type { Abilities, StudyReport } from './answers'
import { studyReportApi } from './studyReportApi'

/** In the order in which they stand around the chart. */
const ReportAbilities: { key: keyof Abilities, label: string, colour: string }[] = [
  { key: 'article_read_score', label: '朗读表达', colour: '#00BCFF' },
  { key: 'listen_score', label: '听文章', colour: '#E17FFF' },
  { key: 'new_word_score', label: '字词积累', colour: '#FF9D00' },
  { key: 'task_score', label: '每日任务', colour: '#FF2515' },
  { key: 'article_recite_score', label: '背诵积累', colour: '#5CC200' },
]

const ABILITIES = 0
const STUDY_DATA = 1
const MINUTE = 60_000

const parts = ['ability', 'study_data', 'excellent', 'bad_record', 'study_durations', 'weekday_durations'] as const
/**
 * The server may send a part as an empty object, which counts as missing.
 */
const hasContent = (part: object | null | undefined): boolean => !!part && Object.keys(part).length > 0
const wholeMinutes = (duration?: number): number => Math.floor((duration ?? 0) / MINUTE)

/** What the server found out about a pupil's recent studies. */
export function createLearningReport({
  user = currentUser,
  api = studyReportApi,
  createPlayer = createClipPlayer,
  now = () => new Date(),
} = {}) {
  // Only the top level is tracked: data has to be replaced as a whole, since a change inside it
  // would not update the computed values.
  const state = shallowReactive({
    loaded: false,
    failure: '',
    /** The abilities or the study data. */
    tab: ABILITIES,
    /** Somebody else's report, opened from a card. */
    shared: false,
    reportDate: '',
    data: {} as StudyReport,
    /** The button whose recording sounds: two of them may have the same one. */
    playing: '',
  })
  const session = new PageSession(user)
  const player = createPlayer(() => showToast({ title: '播放失败，请重试~' }))
  let wanted: { userid?: string, date?: string, share_key?: string } = {}
  let shareKey: string | undefined
  let shownKey = ''

  const hasReport = computed(() => parts.some(part => hasContent(state.data[part])))

  const abilities = computed(() => ReportAbilities.map(ability => ({ ...ability, score: Number(state.data.ability?.[ability.key]) || 0 })))

  const study = computed(() => ({
    ...state.data.study_data,
    today_listen_duration: wholeMinutes(state.data.study_data?.today_listen_duration),
    total_listen_duration: wholeMinutes(state.data.study_data?.total_listen_duration),
  }))

  /** Reading, reciting and listening in percent of the time spent on all three. */
  const timeShares = computed(() => {
    const { read_ms = 0, recite_ms = 0, listen_ms = 0 } = state.data.study_durations ?? {}
    const total = read_ms + recite_ms + listen_ms
    // Rounded to two decimals: 1 of 3 gives 3333 / 100 = 33.33. Each share is rounded by itself,
    // so three equal times add up to 99.99. A total of 0 gives zeros instead of NaN.
    return [read_ms, recite_ms, listen_ms].map(time => total ? Math.round(time / total * 10_000) / 100 : 0)
  })

  function clear(): void {
    Object.assign(state, { data: {}, loaded: false, tab: ABILITIES, reportDate: '' })
    shownKey = ''
  }

  // Read afresh at each call, so a page left open past midnight asks for the new yesterday. An
  // empty date also falls back to yesterday, hence || and not ??.
  const request = () => ({
    userid: wanted.userid ?? user()?.userid,
    date: wanted.date || formatDate(daysFrom(now(), -1)),
  })

  async function show(): Promise<void> {
    const { userid, date } = request()
    if (!user() || !userid) return
    const key = `${userid} ${date}`
    // The key is set before the answer comes, so it alone doesn't prove that a report arrived;
    // loaded does. For the same report the old data stays in view while it is asked for again.
    const isSame = key === shownKey && state.loaded
    if (!isSame) {
      clear()
      state.reportDate = date
    }
    shownKey = key
    // Has to be read before the answer replaces data, because it asks whether the report shown
    // until now was the latest.
    const keepsTab = isSame && state.data.is_latest === 1
    dropLoad(state)
    // The page itself says what fails, and offers another try.
    await loadQuietly(state, session, async (isWanted) => {
      const answer = await api.query(userid, date, wanted.share_key)
      const data = answer?.report_data ?? {}
      // An array is an object to typeof as well, so it needs its own check. A null report has
      // already become {} and passes as an empty one.
      if (typeof data !== 'object' || Array.isArray(data)) throw new TypeError('no report')
      // Another load may have taken over during the request; its state must not be overwritten by
      // this answer.
      if (!isWanted()) return
      shareKey = answer?.share_key
      Object.assign(state, { data, reportDate: answer?.date_at || date, loaded: true })
      if (!keepsTab) state.tab = data.is_latest === 1 ? STUDY_DATA : ABILITIES
    }, '加载失败，点击重试')
  }

  function stop(): void {
    state.playing = ''
    player.stop()
  }

  function hide(): void {
    stop()
  }

  return withSession(session, {
    state,
    hasReport,
    abilities,
    study,
    timeShares,
    show,
    hide,

    load({ userid, date, share_key }: Record<string, string>): void {
      // A date alone belongs to nobody.
      if (userid) wanted = { userid, date, share_key }
      state.shared = !!userid
    },

    dispose(): void {
      player.destroy()
    },

    /** A shared report stays that of the same pupil. */
    forget: clear,

    /** The second tap on a recording ends it. */
    play(button: string, url?: string): void {
      if (!session.visible || !url) return
      if (state.playing === button) return stop()
      // The end of an earlier clip may be told after another button was tapped, and must not clear
      // that button's mark.
      player.play(url, () => { if (state.playing === button) state.playing = '' })
      state.playing = button
    },

    share(): PageShareSpec {
      const { userid, date } = request()
      // The day the server gave goes before the one asked for, so that the card opens the report
      // that was seen.
      return { title: '快来看看我最近的学习成果吧~', path: '/pkgStudy/pages/learningReport/learningReport', params: { userid, date: state.reportDate || date, share_key: shareKey } }
    },
  }) satisfies PageModel & Record<string, unknown>
}

export type LearningReportModel = ReturnType<typeof createLearningReport>
