import type { UserRecord } from '@/core/session/user'
import { withinTime } from '@/platform/timeLimit'
import { scoreStars } from '@/study/lessons/limits'
import { buildReadRecord } from '@/study/lessons/readRecord'
import type { WaitingPage } from '@/study/outbox/outbox'
import { RecordingLost } from '@/study/speech/copyRecording'
import type { AssessmentResult } from '@/study/speech/result'
import { isHomework, memberOf, type PracticeContext, showStoring, waitingReader } from './context'
import { completeReviewDay, countReading, handInsLeft, homeworkEvent, planErrand } from './finishing'

const LONGEST_COPYING = 3000

/** Where a recording that begins now belongs in the object storage. */
export function recordingPath({ options, mode, profile, state, text }: PracticeContext, { userid }: UserRecord): string {
  const folder = mode === 'recite' ? `recite/yw/${state.group}` : `read/soe/${profile.audioGroup ?? 'extra'}`
  return `${folder}/${userid}/${text.article!.id}/${options.now()}.mp3`
}

/** What the reading is worth. Whoever hardly read, or can't be heard, gets no result. */
export function judgeResult(context: PracticeContext, assessed: AssessmentResult): AssessmentResult {
  const { options, profile, texts, state } = context
  const result = profile.averageScore ? { ...assessed, SuggestedScore: average(assessed) } : assessed
  if (result.SuggestedScore <= 0) throw new Error(texts.silent)
  if (100 * result.PronCompletion < 5) throw new Error(texts.incomplete)
  if (!result.tmp_audio_url) throw new Error(`未获取到录音，请重新${texts.word}`)
  if (state.homeworkId && memberOf(state)) options.track('homework_cn_assess', homeworkEvent(context, String(Math.trunc(result.SuggestedScore))))
  return result
}

const average = ({ PronAccuracy, PronFluency, PronCompletion }: AssessmentResult) => (PronAccuracy + 100 * PronFluency + 100 * PronCompletion) / 3

/**
 * Stores the section, and tells the plans of the last one. Returns what opens next by itself.
 * `held` hears when the server can't be reached yet; the given function tries again at once.
 */
export async function saveResult(context: PracticeContext, result: AssessmentResult, isWanted: () => boolean, held: WaitingPage['held']): Promise<'handingIn' | 'report' | undefined> {
  const { profile, state, text, session } = context
  const showing = session.capture()
  if (text.sections.length > 1 && state.phase === 'assessing') {
    await showAhead(context, result)
    if (!isWanted()) return
  }
  if (!await saveSection(context, result, isWanted, held) || !text.isLast) return

  // Nothing opens for a pupil who has left the page since, or hadn't finished.
  if (!session.valid(showing) || state.cutOff.includes(state.index)) return
  if (isHomework(context)) return 'handingIn'
  if (text.sections.length === 1 && !profile.manualReport) return 'report'
}

/** Nobody waits for the network to see the stars of a section. A text that is read in one go shows its own on the report. */
function showAhead(context: PracticeContext, result: AssessmentResult): Promise<void> {
  showScore(context, result)
  showStoring(context)
  return context.device.painted()
}

/** A weak line holds nothing up: the record is stored all the same, and the server completes the copy. */
async function copyRecording({ options, reading }: PracticeContext, { tmp_audio_url }: AssessmentResult, isWanted: () => boolean): Promise<void> {
  if (!options.persist) return
  try {
    await withinTime(LONGEST_COPYING, options.persist(tmp_audio_url, reading.audioPath, isWanted))
  }
  catch (error) {
    if (error instanceof RecordingLost) throw error
  }
}

/** Adds an assessed section to the record of this reading; the first one creates it. False when the reading was given up meanwhile. */
async function saveSection(context: PracticeContext, result: AssessmentResult, isWanted: () => boolean, held: WaitingPage['held']): Promise<boolean> {
  const { options, profile, texts, state, text, reading, kept } = context
  const body = (options.recordParams ?? buildReadRecord)({
    article: text.article!,
    user: reading.user!,
    group: state.group,
    recordId: state.recordId,
    retry: reading.retry,
    index: state.index,
    sections: text.sections,
    selected: reading.selected,
    paragraphCount: text.paragraphs.length,
    level: state.level,
    duration: state.time,
    memberId: memberOf(state),
    audioPath: reading.audioPath,
  }, result)
  await copyRecording(context, result, isWanted)
  if (!isWanted()) return false
  const { isLast } = text
  const errand = isLast ? planErrand(context, result.SuggestedScore) : undefined
  const handIns = isLast && !state.cutOff.length ? handInsLeft(context) : undefined
  const page = waitingReader(context, held)
  const storing = options.service.store(body, { page, errand, handIns })
  if (isLast) countReading(context)
  // From here on the outbox has it in hand, also after another start.
  kept.drop()
  const stored = await storing
  // For a pupil who has left, the outbox does it.
  if (isLast && !page.isPageGone() && stored?.record_id) completeReviewDay(context, stored)
  if (!isWanted()) return false
  if (!stored?.record_id) throw new RecordingLost(`${texts.word}评分失败，请重试~`)

  const isComplete = (body as { isend?: unknown }).isend === 1 || (profile.finalSectionCompletesRecord && text.isLast)
  Object.assign(reading, {
    retry: 0,
    previous: null,
    // The record has changed, so what it was handed in to must get it again.
    handedIn: {},
    completedId: isComplete ? stored.record_id : 0,
  })
  showScore(context, result)
  Object.assign(state, {
    phase: 'done',
    recordId: stored.record_id,
    score: Number(stored.score) || 0,
    reportDuration: stored.duration,
  })
  return true
}

function showScore({ state, text, reading }: PracticeContext, { Words, SuggestedScore, tmp_audio_url }: AssessmentResult): void {
  text.words = Words
  reading.recording = tmp_audio_url
  state.stars = scoreStars(SuggestedScore)
}
