import type { AssessmentResult } from '@/study/speech/result'
import { isHomework, memberOf, type PracticeContext } from './context'
import { homeworkEvent } from './handingIn'
import { completePlans } from './plans'
import { saveSection } from './saving'

interface Steps {
  fail(error: unknown): void
  release(): void
  createReport(): Promise<void>
}

/** A section has been assessed: it is stored, and after the last one the reading is brought to its end. */
export async function receiveResult(context: PracticeContext, assessed: AssessmentResult, { fail, release, createReport }: Steps): Promise<void> {
  const { options, profile, state, text, session, reading } = context
  if (reading.isSaving) return
  reading.isSaving = true
  state.phase = 'assessing'
  const showing = session.capture()
  const token = session.captureOperation()
  const isWanted = () => session.validOperation(token)
  const result = profile.averageScore ? { ...assessed, SuggestedScore: average(assessed) } : assessed
  try {
    const reproach = carelessness(context, result)
    if (reproach) return fail(reproach)
    if (state.homeworkId && memberOf(state)) options.track('homework_cn_assess', homeworkEvent(context, String(Math.trunc(result.SuggestedScore))))
    if (!await saveSection(context, result, isWanted) || !text.isLast) return

    completePlans(context, result.SuggestedScore)
    // Nothing opens for a pupil who has left the page since.
    if (!session.valid(showing)) return
    if (isHomework(context)) state.modal = 'score'
    else if (text.sections.length === 1 && !profile.manualReport) void createReport()
  }
  finally {
    reading.isSaving = false
    if (isWanted() && !session.visible) release()
  }
}

const average = ({ PronAccuracy, PronFluency, PronCompletion }: AssessmentResult) => (PronAccuracy + 100 * PronFluency + 100 * PronCompletion) / 3

/** What to say to a pupil who hardly read; such a result isn't stored. */
function carelessness({ texts }: PracticeContext, { SuggestedScore, PronCompletion }: AssessmentResult): string | undefined {
  if (SuggestedScore <= 0) return texts.silent
  return 100 * PronCompletion < 5 ? texts.incomplete : undefined
}
