import { messageOf } from '@/core/messageOf'
import type { UserRecord } from '@/core/session/user'
import { assessmentDurationMs } from '@/study/lessons/limits'
import { isRefusal } from '@/core/api/errors'
import { RecordingLost } from '@/study/speech/copyRecording'
import type { AssessmentResult } from '@/study/speech/result'
import { AssessmentRunner, pauseBeforeRescoring } from '@/study/speech/runner'
import { type PracticeContext, tell } from './context'
import type { createPlayback } from './playback'
import { judgeResult, recordingPath, saveResult } from './results'
import { findUnscored, keepUnscored } from './unscored'

const SAVE_AGAIN_AFTER = 30_000
const SIGN_IN_AGAIN = 2000

interface Steps {
  playback: ReturnType<typeof createPlayback>
  reset(): void
  createReport(): Promise<void>
}

/** From the tap on "start" to the stored result, section by section. */
export function createRounds(context: PracticeContext, { playback, reset, createReport }: Steps) {
  const { options, mode, texts, profile, state, text, session } = context

  async function start(): Promise<void> {
    if (!session.visible || !text.article || state.phase !== 'ready') return
    const objection = text.objection(mode)
    if (objection) return tell(context, objection)
    const user = options.user()
    if (!user) return

    reset()
    text.divide()
    state.phase = 'preparing'
    options.warning()
    await attempt(async (isWanted) => {
      const { reading } = context
      // The system's question may cover the app for a moment: that is no reason to give up.
      reading.isAsking = true
      await options.permission()
      reading.isAsking = false
      if (!isWanted()) return
      if (!session.visible) return reset()

      if (!text.sections[0]?.refText) throw new Error(`${texts.word}内容为空，请重新选择段落`)
      Object.assign(reading, { user: { ...user }, selected: [...state.selected], runner: createRunner(user) })
      await reading.runner!.ready
      if (isWanted()) countDown(3)
    })
  }

  function countDown(count: number): void {
    state.phase = 'countdown'
    state.count = count
    if (count) session.later(() => countDown(count - 1), 1000)
    else void attempt(record)
  }

  function createRunner({ userid }: UserRecord): AssessmentRunner {
    const limit = profile.durationMs ?? assessmentDurationMs(text.article!)
    return new AssessmentRunner(options.engine, limit, userid, state.level, {
      start: () => { state.phase = 'recording' },
      time: (seconds) => { state.time = seconds },
      end() {
        const isCutOff = !context.reading.isFinished && 1000 * state.time < limit
        const others = state.cutOff.filter(index => index !== state.index)
        Object.assign(state, { phase: 'assessing', cutOff: isCutOff ? [...others, state.index] : others })
      },
      result: result => void receive(result),
      recorded: () => keepUnscored(context),
      error: (error, canRepeat) => canRepeat ? waitForScore() : fail(error),
      warning: options.warnEngine,
    })
  }

  async function record(): Promise<void> {
    const { reading } = context
    const section = text.current
    if (!reading.runner || !reading.user || !section) return
    playback.stop()
    Object.assign(state, { phase: 'preparing', time: 0, stars: -1 })
    text.words = []
    Object.assign(reading, { recording: '', completedId: 0, misses: 0, isFinished: false, audioPath: recordingPath(context, reading.user) })
    await reading.runner.start(section.refText, section.zy_mode || 'chapter')
  }

  /** The pupil has finished the section. */
  function finish(): void {
    if (state.phase !== 'recording') return
    if (state.time <= (profile.minimumFinishSeconds ?? texts.minimumFinishSeconds)) return tell(context, texts.tooFast)
    context.reading.isFinished = true
    end()
  }

  /** What was read so far is assessed. */
  function end(): void {
    if (state.phase === 'recording') context.reading.runner?.stop()
  }

  async function receive(assessed: AssessmentResult): Promise<void> {
    if (isForSomebodyElse()) return release()
    state.phase = 'assessing'
    await attempt(() => save(judgeResult(context, assessed)))
  }

  /** Nothing but the server's refusal costs a pupil the result. */
  async function save(result: AssessmentResult): Promise<void> {
    const token = session.captureOperation()
    const isWanted = () => session.validOperation(token)
    const wait = (resume: () => void) => {
      if (!isWanted()) return
      state.phase = 'unsaved'
      context.reading.resume = resume
    }
    try {
      const next = await saveResult(context, result, isWanted, wait)
      if (!isWanted()) return
      if (!session.visible) release()
      else if (next === 'handingIn') state.modal = 'score'
      else if (next === 'report') void createReport()
    }
    catch (error) {
      if (isRefusal(error) || error instanceof RecordingLost || !isWanted()) throw error
      options.report(error, { article_id: text.article?.id, sentence_index: state.index })
      tell(context, messageOf(error, '请求失败，请重试'))
      const again = () => void attempt(() => save(result))
      if (context.reading.isLeft) later(again, SAVE_AGAIN_AFTER)
      else wait(again)
    }
  }

  /** The connection failed, but the recording is there. */
  function waitForScore(): void {
    const { reading } = context
    const rescore = () => reading.runner?.again()
    const misses = reading.misses++
    state.phase = 'unscored'
    reading.resume = rescore
    const pause = pauseBeforeRescoring(misses)
    if (reading.isLeft) later(rescore, pause)
    else session.later(rescore, pause)
  }

  /** Goes on with a recording that an earlier visit left without a score. False when there is none. */
  async function takeUp(): Promise<boolean> {
    const user = options.user()
    if (!user || state.phase !== 'ready') return false
    const found = await findUnscored(context, user)
    if (!found) return false

    const { recording, details: { index, time, level, recordId, cutOff = [], ...details } } = found
    Object.assign(state, { phase: 'assessing', index, time, level, recordId, cutOff, selected: details.selected })
    text.divide()
    const runner = createRunner(user)
    Object.assign(context.reading, { ...details, user: { ...user }, runner })
    void attempt(() => runner.takeUp(recording, time))
    return true
  }

  /** The page is gone, and with it the pupil who could tap. */
  function leave(): void {
    context.reading.isLeft = true
    later(resume, 0)
  }

  function later(step: () => void, pause: number): void {
    setTimeout(() => {
      // The session may have ended; who signs in next decides whose reading it was.
      if (!options.user()) later(step, SIGN_IN_AGAIN)
      else if (isForSomebodyElse()) release()
      else step()
    }, pause)
  }

  /** A page that is gone hears of no other pupil. */
  function isForSomebodyElse(): boolean {
    const { isLeft, user } = context.reading
    const userid = options.user()?.userid
    return isLeft && !!userid && userid !== user?.userid
  }

  /** Brings on what waits for the network, at a tap. */
  function resume(): void {
    if (state.phase !== 'unscored' && state.phase !== 'unsaved') return
    state.phase = state.phase === 'unsaved' ? 'saving' : 'assessing'
    context.reading.resume?.()
  }

  /** Records the next section, or the same one again. */
  async function next(again = false): Promise<void> {
    const { reading } = context
    if (state.phase !== 'done' || !reading.user || !session.visible || (!again && text.isLast)) return
    const { index, time, stars } = state
    const { recording, completedId } = reading
    reading.previous = { index, time, stars, recording, completedId, words: text.words }
    reading.retry = again ? 1 : 0
    if (!again) state.index++
    state.phase = 'preparing'
    await attempt(async (isWanted) => {
      reading.runner ??= createRunner(reading.user!)
      await reading.runner.ready
      if (isWanted()) await record()
    })
  }

  /** What fails after the reading was given up, or for another pupil, concerns nobody. */
  async function attempt(step: (isWanted: () => boolean) => Promise<void>): Promise<void> {
    const token = session.captureOperation()
    const isWanted = () => session.validOperation(token)
    try {
      await step(isWanted)
    }
    catch (error) {
      if (isWanted()) fail(error)
    }
  }

  function fail(error: unknown): void {
    options.report(error, { article_id: text.article?.id, sentence_index: state.index })
    context.kept.drop()
    stepBack()
    const message = messageOf(error, '请求失败，请重试')
    if (session.visible) tell(context, message)
    else context.reading.untold = message
  }

  /** The pupil would rather read again than wait. */
  function giveUp(): void {
    session.reset()
    context.kept.drop()
    stepBack()
  }

  /** Back to the last result if there is one, else to the start. The record stays as it is. */
  function stepBack(): void {
    const { reading } = context
    release()
    if (reading.previous) {
      const { index, time, stars, recording, completedId, words } = reading.previous
      Object.assign(state, { phase: 'done', index, time, stars })
      text.words = words
      Object.assign(reading, { recording, completedId, previous: null })
    }
    else Object.assign(state, { phase: 'ready', time: 0 })
    reading.retry = 0
  }

  /** Lets go of microphone and player. */
  function release(): void {
    const { reading } = context
    // After the page is gone, the microphone may be open for the next one.
    if (!reading.isLeft) reading.runner?.dispose()
    reading.runner = null
    context.kept.letGo()
    playback.stop()
  }

  return { start, takeUp, finish, end, next, resume, giveUp, leave, release }
}
