import { computed } from 'vue'
import { messageOf } from '@/core/messageOf'
import { buildObjectKey } from '@/core/upload/uploader'
import { showToast } from '@/platform/dialogs'
import { Scoring } from '@/study/readings/scoring'
import type { SpeechEvaluationPayload } from '@/study/speech/payload'
import { withToneMark } from '@/study/text/tones'
import type { WordItem } from '../words/wordItem'
import type { Reader, WordReadContext } from './context'

const LIMIT = 10_000
const SHORTEST = 2

/** Records one word and has it scored. `recorded` gets the answer, the place where the sound belongs, and whose it is. */
export function createRecording({ parts, state, session }: WordReadContext, recorded: (payload: SpeechEvaluationPayload, key: string, reader: Reader) => void) {
  let scoring: Scoring | undefined
  const mayFinish = computed(() => state.phase === 'recording' && state.time >= SHORTEST)

  function reset(): void {
    const ended = scoring
    scoring = undefined
    Object.assign(state, { phase: 'idle', time: 0 })
    ended?.end()
  }

  function fail(error: unknown): void {
    reset()
    if (session.visible) showToast({ title: messageOf(error, '录音启动失败') })
  }

  function finish(): void {
    if (mayFinish.value) scoring?.stop(true)
  }

  return {
    reset,
    mayFinish,
    finish,

    async start({ value, py }: WordItem, userid: number | string): Promise<void> {
      reset()
      const begin = parts.now()
      const key = buildObjectKey(userid, 'w_read', `${begin}.mp3`, new Date(begin))
      // A character of several readings has to be read as this lesson reads it.
      const isCharacter = Array.from(value).length === 1
      const part = { refText: isCharacter ? withToneMark(value, py) : value, mode: isCharacter ? 'chapter' : 'word', level: 1, limitMs: LIMIT, seconds: 0, at: begin }
      const isLive = () => mine === scoring
      const mine: Scoring = scoring = new Scoring(part, userid, parts.engine, {
        changed: () => isLive() && Object.assign(state, { phase: mine.step, time: part.seconds }),
        scored(_, payload) {
          if (!isLive()) return
          reset()
          recorded(payload, key, { userid, at: part.at })
        },
        failed: error => isLive() && fail(error),
      })
      state.phase = mine.step
      try {
        await mine.record()
      }
      catch (error) {
        if (isLive()) fail(error)
      }
    },

    /** Has the same recording scored once more. */
    again: () => scoring?.again(),

    /** The page is covered, perhaps by a phone that locks: what was read still gets its score. */
    hide(): void {
      finish()
      if (state.phase !== 'assessing' && state.phase !== 'unscored') reset()
    },
  }
}
