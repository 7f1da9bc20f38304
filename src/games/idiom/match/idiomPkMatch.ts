import { computed, shallowReactive } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showModal, showToast } from '@/platform/dialogs'
import { GameClock } from '../../shared/clock/gameClock'
import { createReportDelivery } from '@/study/outbox/reportDelivery'
import type { IdiomPkClient } from '../idiomPkClient'
import type { IdiomPkAnswer, IdiomPkMatchData, OptionValue } from '../answers'
import { NO_OPTION, scoreOf, TIME_LIMIT } from '../rules'
import { wantsMusic } from '../wantsMusic'
import { recordOf, rehearseRival } from './contestRecord'

interface Parts {
  api: Pick<IdiomPkClient, 'match' | 'create'>
  user?: () => Pick<UserRecord, 'userid'> | null
  /** Starts or pauses the music. */
  music(on: boolean): void
  /** Plays the countdown's tick, or the sound for a right or a wrong answer. */
  sound(name: 'tick' | 'match' | 'miss'): void
  stopSound(): void
  random?(): number
}

// Milliseconds.
const TICK = 200
const SHORTEST_SEARCH = 3000
const SEARCH_VARIES = 2000
const SECOND = 1000
const REVEAL = 1000
const BUMP = 1000

const COUNTDOWN = 3

const freshContest = () => ({
  phase: 'loading' as 'loading' | 'ready' | 'countdown' | 'playing' | 'finished',
  /** A rival is being asked for. */
  loading: false,
  /** Why there is none. */
  failure: '',
  count: COUNTDOWN,
  data: null as IdiomPkMatchData | null,
  /** Place of the question. */
  index: 0,
  /** What was chosen for it. */
  self: undefined as OptionValue | undefined,
  rival: undefined as OptionValue | undefined,
  /** Both have answered it. */
  done: false,
  /** How much of its time is used up, in per cent. */
  progress: 0,
  scoreSelf: 0,
  scoreRival: 0,
  /** What was just won. */
  addSelf: 0,
  addRival: 0,
  /** The pupil is being asked whether to give up. */
  exitPending: false,
})

/** The contest with idioms against a rival whose answers were recorded. Everything in it runs on one clock, which can stand still. */
export function createIdiomPkMatch(parts: Parts) {
  const { api, user = currentUser, random = Math.random } = parts
  const state = shallowReactive(freshContest())
  const session = new PageSession(user)
  const delivery = createReportDelivery(session, { unsent: '报告生成失败，请重试', unopened: '报告打开失败，请重试' })
  const clock = new GameClock()
  clock.hold(true)
  clock.add(tick, TICK, true)
  const searchTime = SHORTEST_SEARCH + SEARCH_VARIES * random()

  let query = { grade: 1, vacation: '' }
  /** Milliseconds on the clock: altogether, in this phase, and on this question. */
  let time = { total: 0, phase: 0, question: 0 }
  let bumpEnds = { addSelf: 0, addRival: 0 }
  let answers = { self: [] as IdiomPkAnswer[], rival: [] as IdiomPkAnswer[] }
  let script: IdiomPkAnswer[] = []
  let leaving: AbortController | undefined

  const questions = computed(() => state.data?.questions ?? [])
  const question = computed(() => ['playing', 'finished'].includes(state.phase) ? questions.value[state.index] : undefined)
  const isLive = () => session.visible && !state.exitPending
  /** The pupil has answered everything. */
  const isAnswered = () => !!state.data && answers.self.length === questions.value.length

  function tick(): void {
    time.total += TICK
    time.phase += TICK
    if (state.addSelf && time.total >= bumpEnds.addSelf) state.addSelf = 0
    if (state.addRival && time.total >= bumpEnds.addRival) state.addRival = 0

    if (state.phase === 'playing') playOn()
    else if (state.phase === 'loading') meetRival()
    else if (time.phase % SECOND !== 0) return
    else if (state.phase === 'ready') enter('countdown')
    else countDown()
  }

  function enter(phase: typeof state.phase): void {
    state.phase = phase
    time.phase = 0
    if (phase === 'countdown') {
      state.count = COUNTDOWN
      parts.sound('tick')
    }
    if (phase === 'playing') ask(0)
  }

  /** The search takes a while even if somebody is found at once. */
  function meetRival(): void {
    if (state.data && time.total >= searchTime) enter('ready')
  }

  function countDown(): void {
    state.count--
    if (state.count > 0) parts.sound('tick')
    else enter('playing')
  }

  function ask(index: number): void {
    Object.assign(state, { index, self: undefined, rival: undefined, done: false, progress: 0 })
    time.question = 0
    letRivalAnswer()
  }

  function playOn(): void {
    time.question += TICK
    state.progress = Math.min(100, Math.floor(100 * time.question / TIME_LIMIT))
    if (state.self === undefined && time.question >= TIME_LIMIT) answer(NO_OPTION)
    letRivalAnswer()
    if (!state.done || time.phase < REVEAL) return
    time.phase = 0
    if (state.index + 1 < questions.value.length) ask(state.index + 1)
    else finish()
  }

  function letRivalAnswer(): void {
    const next = script[state.index]
    if (state.rival !== undefined || !next || time.question < next.duration) return
    state.rival = next.option
    answers.rival.push(next)
    score()
  }

  function answer(value: OptionValue): void {
    const chosen = question.value!.options.find(({ option }) => String(option) === String(value))
    if (!chosen && value !== NO_OPTION) return
    const is_correct = chosen?.is_correct ?? 0
    state.self = chosen?.option ?? NO_OPTION
    answers.self.push({ option: state.self, is_correct, duration: time.question })
    parts.sound(is_correct ? 'match' : 'miss')
    score()
    if (isAnswered()) handIn()
  }

  /** How the rival did stays hidden until the pupil has answered, too. */
  function score(): void {
    const total = questions.value.length
    raise('scoreSelf', 'addSelf', scoreOf(answers.self, total))
    if (state.self === undefined) return
    raise('scoreRival', 'addRival', scoreOf(answers.rival, total))
    if (state.rival === undefined || state.done) return
    state.done = true
    time.phase = 0
  }

  function raise(points: 'scoreSelf' | 'scoreRival', gain: 'addSelf' | 'addRival', value: number): void {
    if (value === state[points]) return
    state[gain] = value - state[points]
    bumpEnds[gain] = time.total + BUMP
    state[points] = value
  }

  /** What the rival will answer is known, but still to be seen. */
  function handIn(): void {
    const record = recordOf(state.data!, query.grade, answers.self, script)
    const errand = query.vacation ? { task: query.vacation } : undefined
    void delivery.begin(async page => ({ url: '/pkgLiteracy/pages/wordIdiomPkScore/index', params: { record_id: await api.create(record, { page, errand }) } }), () => state.phase === 'playing')
  }

  function finish(): void {
    clock.hold(true)
    state.phase = 'finished'
  }

  async function findRival(): Promise<void> {
    const searching = session.captureOperation()
    Object.assign(state, { loading: true, failure: '' })
    try {
      const match = await api.match(query.grade)
      if (!session.validOperation(searching)) return
      script = rehearseRival(match, random)
      state.data = match
      meetRival()
    }
    catch (error) {
      // What failed while nobody looked is simply tried again.
      if (!session.validOperation(searching) || !session.visible) return
      clock.hold(true)
      noteFailure(state, error, '请求失败')
      showToast({ title: state.failure })
    }
    finally {
      if (session.validOperation(searching)) state.loading = false
    }
  }

  const match = withSession(session, {
    state,
    question,
    total: computed(() => questions.value.length),
    /** Whether the finished contest has arrived. */
    delivery: delivery.state,
    submitAgain: delivery.goOn,

    load({ grade_id, vacation_plan = '' }: Record<string, string>): void {
      query = { grade: Number(grade_id) || Number(readBookHistory()?.grade_id) || 1, vacation: vacation_plan }
    },

    /** The contest goes on where it stopped. */
    async show(): Promise<void> {
      if (!user()) return
      parts.music(wantsMusic.value)
      if (state.phase === 'finished') return delivery.goOn()
      clock.hold(false)
      if (!state.data && !state.loading) await findRival()
    },

    fallback: '请求失败',

    hide(): void {
      clock.hold(true)
      parts.music(false)
      parts.stopSound()
      leaving?.abort()
      state.exitPending = false
    },

    /** A contest goes on, or arrives, once its pupil has signed in again. */
    get outlivesSession() { return !!state.data },
    forget(): void {
      session.reset()
      delivery.forget()
      script = []
      answers = { self: [], rival: [] }
      time = { total: 0, phase: 0, question: 0 }
      bumpEnds = { addSelf: 0, addRival: 0 }
      Object.assign(state, freshContest())
    },

    dispose(): void {
      clock.dispose()
      delivery.forget()
    },

    choose(option: OptionValue): void {
      if (isLive() && state.phase === 'playing' && state.self === undefined) answer(option)
    },

    toggleMusic(): void {
      if (!isLive()) return
      wantsMusic.value = !wantsMusic.value
      parts.music(wantsMusic.value)
    },

    /** Nothing is given up before the first question, nor after the last. */
    isContested: (): boolean => isLive() && state.phase !== 'loading' && !isAnswered(),

    async exit(go: () => unknown = goBack): Promise<void> {
      if (!isLive()) return
      if (!match.isContested()) return match.leave(go)
      const showing = session.capture()
      leaving = new AbortController()
      state.exitPending = true
      clock.hold(true)
      const { confirm } = await showModal({ title: '确定放弃这场PK吗？', content: '坚持一下，精彩在后头', signal: leaving.signal })
      if (!session.valid(showing)) return
      state.exitPending = false
      if (confirm) match.leave(go)
      else clock.hold(false)
    },

    leave(go: () => unknown = goBack): void {
      match.hide()
      void go()
    },
  }) satisfies PageModel & Record<string, unknown>
  return match
}
