import { messageOf } from '@/core/messageOf'
import { buildObjectKey } from '@/core/upload/uploader'
import { showToast } from '@/platform/dialogs'
import type { SpeechEvaluationPayload } from '@/study/speech/payload'
import { AssessmentRunner, pauseBeforeRescoring } from '@/study/speech/runner'
import { withToneMark } from '@/study/text/tones'
import type { WordItem } from '../words/wordItem'
import type { WordReadContext } from './context'

const LIMIT = 10_000
const SHORTEST = 2

/** Records one word and has it scored. `recorded` gets the answer, and the place where the sound belongs. */
export function createRecording({ parts, state, session }: WordReadContext, recorded: (payload: SpeechEvaluationPayload, key: string) => void) {
  let runner: AssessmentRunner | undefined
  let latest = 0

  function reset(): void {
    latest++
    const ended = runner
    runner = undefined
    Object.assign(state, { phase: 'idle', time: 0 })
    ended?.dispose()
  }

  function createRunner(userid: number | string): AssessmentRunner {
    const mine = latest
    const isLive = () => mine === latest
    const begin = parts.now()
    const key = buildObjectKey(userid, 'w_read', `${begin}.mp3`, new Date(begin))
    let misses = 0
    return new AssessmentRunner(parts.engine, LIMIT, userid, 1, {
      start() {
        if (isLive()) state.phase = 'recording'
      },
      time(seconds) {
        if (!isLive()) return
        state.time = seconds
        if (seconds * 1000 >= LIMIT) state.phase = 'scoring'
      },
      record(payload) {
        if (!isLive()) return
        reset()
        recorded(payload, key)
      },
      result() {},
      error(error, canRepeat) {
        if (!isLive()) return
        if (!canRepeat) return fail(error)
        state.phase = 'unscored'
        session.later(() => isLive() && runner?.again(), pauseBeforeRescoring(misses++))
      },
    })
  }

  function fail(error: unknown): void {
    reset()
    if (session.visible) showToast({ title: messageOf(error, '录音启动失败') })
  }

  function finish(): void {
    if (state.phase !== 'recording' || state.time < SHORTEST) return
    state.phase = 'scoring'
    runner?.stop()
  }

  return {
    reset,
    finish,

    async start({ value, py }: WordItem, userid: number | string): Promise<void> {
      reset()
      const mine = latest
      state.phase = 'preparing'
      // A character of several readings has to be read as this lesson reads it.
      const isCharacter = Array.from(value).length === 1
      try {
        runner = createRunner(userid)
        await runner.start(isCharacter ? withToneMark(value, py) : value, isCharacter ? 'chapter' : 'word')
      }
      catch (error) {
        if (mine === latest) fail(error)
      }
    },

    /** Has the same recording scored once more. */
    again(): void {
      if (state.phase === 'unscored') state.phase = 'scoring'
      runner?.again()
    },

    /** The page is covered, perhaps by a phone that locks: what was read still gets its score. */
    hide(): void {
      finish()
      if (state.phase !== 'scoring' && state.phase !== 'unscored') reset()
    },
  }
}
