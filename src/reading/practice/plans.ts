import type { PracticeContext } from './context'

const PASSED = 80

/** The reading is complete: the plans that sent the pupil here hear of it. Nobody waits for their answers. */
export function completePlans({ options, mode, state, text }: PracticeContext, assessed: number): void {
  const { recordId, score } = state
  const articleId = text.article!.id
  const tell = (answer?: Promise<unknown>) => void answer?.catch(error => options.report(error, { article_id: articleId }))

  if (mode === 'recite' && state.channel === 'roda') {
    tell(options.completeRecitePlan?.({ book_id: state.bookId, day: state.day, article_id: articleId, score, record_id: recordId }))
  }
  const isTooWeak = mode === 'recite' && state.fromPlan === 'final_review' && assessed < PASSED
  if (state.vacation && !isTooWeak) tell(options.vacationLegacy(state.vacation, recordId, assessed))
  if (mode === 'read') tell(options.vacationV2(recordId, articleId, assessed))
}
