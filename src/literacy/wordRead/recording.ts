import { computed } from 'vue'
import { messageOf } from '@/core/messageOf'
import { buildObjectKey } from '@/core/upload/uploader'
import { showToast } from '@/platform/dialogs'
import { Scoring } from '@/study/readings/scoring'
import type { SpeechEvaluationPayload } from '@/study/speech/payload'
import { withToneMark } from '@/study/text/tones'
import type { WordItem } from '../words/wordItem'
import { isDone, type Reader, type WordReadContext } from './context'

const LIMIT = 10_000
const SHORTEST = 2

interface RecordingEvents {
  /** The score is there. `key` is the place where the sound belongs. */
  recorded(payload: SpeechEvaluationPayload, key: string, reader: Reader): void
  /** The word was read at that time, and has to wait for its score. */
  held(at: number): void
}

/** Records one word and has it scored. */
export function createRecording(context: WordReadContext, { recorded, held }: RecordingEvents) {
  const { parts, state, session } = context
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
      const begin = parts.now()
      const key = buildObjectKey(userid, 'w_read', `${begin}.mp3`, new Date(begin))
      // A character of several readings has to be read as this lesson reads it.
      const isCharacter = Array.from(value).length === 1
      const part = { refText: isCharacter ? withToneMark(value, py) : value, mode: isCharacter ? 'chapter' : 'word', level: 1, limitMs: LIMIT, seconds: 0, at: begin }
      const isLive = () => mine === scoring
      const mine: Scoring = scoring = new Scoring(part, userid, parts.engine, {
        changed() {
          if (!isLive()) return
          Object.assign(state, { phase: mine.step, time: part.seconds })
          if (mine.step === 'unscored') held(part.at)
        },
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

    /** The page is covered, perhaps by a phone that locks: what was read still gets its score, unless the word has a good one already. */
    hide(): void {
      if (!isDone(context)) finish()
      if (state.phase !== 'assessing' && state.phase !== 'unscored') reset()
    },
  }
}
