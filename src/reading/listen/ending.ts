import type { ChapterItem } from '@/core/learning/chapterItem'
import { loopModes } from './choices'
import type { ListeningContext } from './context'
import { nextInPlaylist } from './playlist'

/** More than this share of the reading has to be heard before it counts. */
const ENOUGH = 0.8
const PAUSE_BETWEEN_RECORDS = 2000
const PLAN_TASK = 'textbook-listen:'

interface Continuation {
  /** The same reading once more. */
  again(): void
  open(node: ChapterItem): void
}

/** What follows when a reading has ended: it counts if it was heard, and the loop mode tells what is played next. */
export function createEnding(context: ListeningContext, { again, open }: Continuation) {
  const { options, state, text, session, isAlive } = context
  let isRecording = false
  let lastRecord = -Infinity

  async function reward(): Promise<void> {
    const token = session.capture()
    const result = await options.completeTask()
    // The next round of a loop brings none, and leaves the popup of the first one alone.
    if (result.is_popup && session.valid(token)) text.reward = result
  }

  async function record(): Promise<void> {
    const user = options.user()
    const { article } = text
    const now = options.now()
    if (!user || !article || isRecording || now - lastRecord < PAUSE_BETWEEN_RECORDS) return
    isRecording = true
    lastRecord = now
    // In a dead spot the points arrive later; the next reading counts all the same.
    if (state.entrance === 'textbook') void reward()
    const outcomes = await Promise.allSettled([
      options.service.record(article, state.bookId, user),
      state.vacation.startsWith(PLAN_TASK) && options.vacation(state.vacation),
    ])
    isRecording = false
    const failure = outcomes.find(outcome => outcome.status === 'rejected')
    if (failure && isAlive()) options.report(failure.reason, article)
  }

  function goOn(): void {
    if (state.loop === loopModes.off) return
    const next = state.loop === loopModes.lesson ? undefined : nextInPlaylist(text.chapters, state, state.loop)
    if (next && Number(next.id) !== state.id) open(next)
    // Poems opened from their poet, for example, stand in no list.
    else again()
  }

  return (length: number, secondsHeard: number): void => {
    if (length > 0 && secondsHeard / length > ENOUGH) void record()
    goOn()
  }
}
