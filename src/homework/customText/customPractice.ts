import { computed, reactive, toRaw } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { Draft, homeworkPlace } from '@/study/drafts/draft'
import { earningOf } from '@/study/outbox/earnings'
import type { HandedIn, HomeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { waitingPage } from '@/study/outbox/outbox'
import { KeptRecording } from '@/study/speech/keptRecording'
import type { AssessmentResult } from '@/study/speech/result'
import { AssessmentRunner, pauseBeforeRescoring, type SpeechEngineFactory } from '@/study/speech/runner'
import { type CustomHomeworkTextClient, type PracticeSection, practiceSections } from './customText'
import { buildSubmission, customPointsTask, meanScore } from './submission'

export type CustomMode = 'read' | 'recite'

/** "unscored": what was read is kept, but the service couldn't be reached. */
type Phase = 'ready' | 'preparing' | 'countdown' | 'recording' | 'assessing' | 'unscored' | 'done'

interface Parts extends HomeworkHandIn {
  mode: CustomMode
  user?: () => UserRecord | null
  texts: Pick<CustomHomeworkTextClient, 'article'>
  permission(): Promise<unknown>
  engine: SpeechEngineFactory
  report(error: unknown): void
  /** Tells when the line is weak. */
  checkNetwork?(): void
}

interface SectionResult extends AssessmentResult {
  /** The section ended by a locked phone or a call, not by its reader. */
  isCutOff?: boolean
}

/** The sections that were scored, and the text that they belong to. */
interface ReadSoFar { at: number, text: string, results: (SectionResult | undefined)[] }

/** The speech service doesn't keep recordings for long, and the class wants to hear them. */
const LONGEST_KEPT = 24 * 60 * 60 * 1000

const LIMIT = 299_000
const PASS_MARK = 80
const INCOMPLETE = '评测记录不完整，请重新练习'

const isWhole = (result?: AssessmentResult): result is AssessmentResult => !!result?.SuggestedScore && !!result.tmp_audio_url && result.Words.length > 0

/** A teacher's own text, read or recited section by section and handed in as homework. */
export function createCustomPractice(parts: Parts) {
  const { mode, user = currentUser } = parts
  const [verb, word] = mode === 'recite' ? ['背诵', '背'] as const : ['朗读', '读'] as const
  const session = new PageSession(user)
  const state = reactive({
    loading: false,
    failure: '',
    title: '',
    lines: [] as string[],
    sections: [] as PracticeSection[],
    results: [] as (SectionResult | undefined)[],
    phase: 'ready' as Phase,
    index: 0,
    count: 3,
    time: 0,
    /** The score is shown. */
    modal: false,
    submitting: false,
    /** The result waits for the network; this sends it at once. */
    retrySending: null as (() => void) | null,
  })
  const current = computed(() => state.sections[state.index])
  const isCutOff = computed(() => state.phase === 'done' && !!state.results[state.index]?.isCutOff)
  const isComplete = computed(() => state.sections.length > 0 && state.sections.every((_, index) => state.results[index]))
  const score = computed(() => meanScore(state.sections.map((_, index) => state.results[index])))

  let homeworkId = ''
  let memberId = ''
  let passMark = PASS_MARK
  let storedRecord = ''
  /** What belongs to this child and homework is kept here. */
  let place = ''
  let draft: Draft<ReadSoFar> | undefined
  /** Waits on the device for a score. */
  const kept = new KeptRecording<{ index: number, time: number, isCutOff?: boolean }>()
  let runner: AssessmentRunner | null = null
  /** The system asks for the microphone, which may hide the app for a moment. */
  let isAsking = false
  /** The page was covered or left while the child was reading. */
  let isCutShort = false
  /** The child has said that the section is read. */
  let isFinished = false
  let hasBrokenOff = false
  let isLeft = false

  const say = (title: string) => session.visible && showToast({ title })

  function tearDown(): void {
    runner?.dispose()
    runner = null
    kept.letGo()
  }

  function reset(): void {
    if (state.submitting) return
    tearDown()
    storedRecord = ''
    Object.assign(state, { phase: 'ready', index: 0, time: 0, count: 3, modal: false, results: [], retrySending: null })
  }

  /** Gives up the section under way. Those before it keep their scores. */
  function stepBack(): void {
    kept.drop()
    tearDown()
    Object.assign(state, { time: 0, modal: false })
    if (state.index > 0) Object.assign(state, { index: state.index - 1, phase: 'done' })
    else reset()
  }

  function fail(error: unknown): void {
    stepBack()
    say(messageOf(error, '请求失败，请重试'))
    parts.report(error)
  }

  function receive(result: AssessmentResult): void {
    if (!result.SuggestedScore) {
      stepBack()
      return void say(`请认真${verb}`)
    }
    if (!isWhole(result)) return fail(new Error(INCOMPLETE))
    kept.drop()
    state.results[state.index] = { ...result, duration: state.time, isCutOff: hasBrokenOff }
    void draft?.keep('read', { at: Date.now(), text: state.lines.join('\n'), results: toRaw(state.results) })
    Object.assign(state, { phase: 'done', time: 0 })
    if (session.visible) state.modal = isComplete.value && !hasBrokenOff
    else tearDown()
  }

  function createRunner(userid: UserRecord['userid']): AssessmentRunner {
    let misses = 0
    const mine: AssessmentRunner = new AssessmentRunner(parts.engine, LIMIT, userid, 1, {
      start: () => mine === runner && Object.assign(state, { phase: 'recording', time: 0 }),
      time: seconds => mine === runner && void (state.time = seconds),
      end() {
        if (mine !== runner) return
        state.phase = 'assessing'
        hasBrokenOff = !isFinished && 1000 * state.time < LIMIT
      },
      result: result => mine === runner && receive(result),
      recorded() {
        if (mine === runner && mine.unscored) kept.keep(`${place}recording/`, mine.unscored, { index: state.index, time: state.time, isCutOff: hasBrokenOff })
      },
      error(error, canRepeat) {
        if (mine !== runner) return
        if (!canRepeat) return fail(error)
        state.phase = 'unscored'
        if (isLeft) return tearDown()
        if (!misses) say(messageOf(error, '网络不太好，请再试一次'))
        session.later(() => mine === runner && mine.again(), pauseBeforeRescoring(misses++))
      },
      warning: (status, message) => parts.report(Object.assign(new Error(message), { name: 'SpeechEngineWarning', code: status })),
    })
    return mine
  }

  /** Goes on with a recording that an earlier visit left without a score. */
  async function takeUp(isWanted: () => boolean): Promise<void> {
    const userid = user()!.userid
    const found = await kept.takeUp(`${place}recording/`)
    if (!found || !isWanted() || !['ready', 'done'].includes(state.phase)) return
    const { recording, details: { index, time, isCutOff = false } } = found
    if (state.sections[index]?.section !== recording.params.refText) return kept.drop()
    Object.assign(state, { index, time, phase: 'assessing' })
    hasBrokenOff = isCutOff
    runner = createRunner(userid)
    await runner.takeUp(recording, time)
  }

  async function record(): Promise<void> {
    if (!runner || !current.value) return
    const mine = runner
    isCutShort = isFinished = false
    Object.assign(state, { phase: 'preparing', time: 0 })
    parts.checkNetwork?.()
    try {
      await mine.start(current.value.section, 'chapter')
    }
    catch (error) {
      if (mine === runner) fail(error)
    }
  }

  function countDown(): void {
    Object.assign(state, { phase: 'countdown', count: 3 })
    const tick = () => {
      if (state.phase !== 'countdown') return
      state.count--
      if (state.count) session.later(tick, 1000)
      else void record()
    }
    session.later(tick, 1000)
  }

  /** Gets the microphone ready; the first section is counted in, the others begin at once. */
  async function prepare(begin: () => unknown): Promise<void> {
    const userid = user()?.userid
    if (!userid) return
    const operation = session.captureOperation()
    state.phase = 'preparing'
    isAsking = true
    const isWanted = () => session.validOperation(operation) && state.phase === 'preparing'
    try {
      await parts.permission()
      if (!isWanted()) return
      runner ??= createRunner(userid)
      await runner.ready
    }
    catch (error) {
      if (isWanted()) fail(error)
      return
    }
    finally {
      isAsking = false
    }
    if (!isWanted()) return
    if (session.visible) begin()
    else stepBack()
  }

  async function openReport(): Promise<void> {
    const page = mode === 'recite' ? 'customReciteScore' : 'customHomeworkScore'
    await navigate('redirectTo', { url: `/pkgHomework/pages/${page}/index`, params: { assessment_done: 1, record_id: storedRecord } })
  }

  const waiting = () => waitingPage(session, (retry) => { state.retrySending = retry })

  function send(): Promise<HandedIn> {
    const results = state.results.filter(isWhole)
    if (results.length < state.sections.length) throw new Error(INCOMPLETE)
    return parts.submit(buildSubmission(homeworkId, memberId, results), waiting(), [earningOf(customPointsTask(mode), user()!)])
  }

  async function submit(earlier?: Promise<HandedIn>): Promise<void> {
    if (!session.visible || state.submitting || !isComplete.value) return
    if (score.value < passMark) return void (state.modal = true)
    const operation = session.captureOperation()
    Object.assign(state, { submitting: true, modal: false })
    try {
      if (!storedRecord) {
        const answer = await (earlier ?? send())
        if (!session.validOperation(operation)) return
        if (!(Number(answer?.record_id) > 0)) throw new Error('练习提交未返回有效记录，请重试')
        storedRecord = String(answer!.record_id)
        tearDown()
        say('已提交')
      }
      if (session.visible) await openReport()
    }
    catch (error) {
      if (session.validOperation(operation)) say(messageOf(error, '请求失败，请重试'))
    }
    finally {
      if (session.validOperation(operation)) Object.assign(state, { submitting: false, retrySending: null })
    }
  }

  async function show(): Promise<void> {
    // What was handed in while the page was covered.
    if (storedRecord && !state.submitting) return openReport()
    if (state.lines.length || !user()) return
    await loadPage(state, session, async (isWanted) => {
      if (!homeworkId) throw new DeadEnd('练习参数缺失')
      const { title, full_text } = await parts.texts.article(homeworkId)
      if (!isWanted()) return
      place = homeworkPlace(user()!.userid, homeworkId, memberId)
      draft = new Draft(`${place}sections/`)
      const earlier = await draft.first()
      if (!isWanted()) return
      Object.assign(state, { sections: practiceSections(full_text), title, lines: full_text })
      const isGood = earlier?.text === full_text.join('\n') && Date.now() - earlier.at < LONGEST_KEPT
      if (isGood) Object.assign(state, { results: earlier.results, index: earlier.results.length - 1, phase: 'done' })
      const handedIn = isComplete.value && parts.rejoin(homeworkId, memberId, waiting())
      if (handedIn) void submit(handedIn)
      else void takeUp(isWanted)
    }, '练习加载失败')
  }

  return withSession(session, {
    state,
    verb,
    word,
    current,
    isCutOff,
    isComplete,
    score,
    isBelowMark: computed(() => score.value < passMark),
    passMark: () => passMark,

    load(query: Record<string, string>): void {
      homeworkId = query.homework_id ?? ''
      memberId = query.ty_memberid || (query.memberid ?? '')
      const mark = Number(query.submit_score ?? Number.NaN)
      passMark = Number.isFinite(mark) ? mark : PASS_MARK
    },
    show,

    hide(): void {
      Object.assign(state, { modal: false, loading: false })
      if (isAsking) return
      // What has been read is still scored, also while the phone is locked.
      isCutShort = state.phase === 'recording'
      if (isCutShort && state.time > 1) runner?.stop()
      else if (['preparing', 'countdown', 'recording'].includes(state.phase)) stepBack()
    },
    /** Whoever goes back while reading gives the section up; one that was finished still gets its score. */
    dispose(): void {
      isLeft = true
      if (state.phase !== 'assessing' || isCutShort) tearDown()
    },
    outlivesSession: true,
    forget(): void {
      session.reset()
      Object.assign(state, { submitting: false, loading: false })
      reset()
      Object.assign(state, { title: '', lines: [], sections: [], failure: '' })
    },

    start(): void {
      if (!session.visible || state.phase !== 'ready' || !current.value) return
      reset()
      void prepare(countDown)
    },
    finish(): void {
      if (state.phase !== 'recording') return
      if (state.time <= 1) say(`好像${word}得太快了呢，${word}完再点哦~`)
      else {
        isFinished = true
        runner?.stop()
      }
    },
    next(): void {
      if (!session.visible || state.phase !== 'done' || state.submitting || state.index >= state.sections.length - 1) return
      state.index++
      void prepare(record)
    },
    /** Has the kept recording scored once more. */
    scoreAgain(): void {
      if (state.phase !== 'unscored') return
      state.phase = 'assessing'
      runner?.again()
    },
    reset,
    submit: () => submit(),
    openScore(): void {
      if (session.visible && isComplete.value && !state.submitting) state.modal = true
    },
    closeScore(): void {
      if (!state.submitting) state.modal = false
    },
  }) satisfies PageModel & Record<string, unknown>
}
