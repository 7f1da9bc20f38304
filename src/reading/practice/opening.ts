/*
 * Leads from a finished paper to its report: the duel's for a challenge, otherwise the scores.
 * Both ways resolve to true when navigation succeeded, so a caller can offer another attempt. The
 * duel needs the challenge's answer in the paper beforehand, as its `pk_id` goes into the address.
 */
import { ANSWER_CHALLENGE } from '@/study/outbox/paths'
import type { Paper } from '@/study/readings/paper'
import type { PracticeContext } from './context'

/** Opens what follows upon a finished reading. True once it is open. */
export const openReport = (context: PracticeContext, paper: Paper): Promise<boolean> =>
  context.state.pk ? openDuel(context, paper) : openScores(context, paper)

async function openDuel({ state, device }: PracticeContext, { answers }: Paper): Promise<boolean> {
  const { status } = await device.navigate('redirectTo', {
    url: '/pkgLiteracy/pages/challengeReport/index',
    params: { pkId: answers[ANSWER_CHALLENGE]!.pk_id, isParent: state.parent ? 1 : 0 },
  })
  return status === 'success'
}

async function openScores({ mode, texts, profile, state, device }: PracticeContext, { answers, record }: Paper): Promise<boolean> {
  // The default applies to undefined alone: a profile's false stays false and is sent as null
  // below.
  const { reportFrom = texts.reportFrom } = profile
  // Homework replaces the practice page, other readings leave it beneath the report.
  const { status } = await device.navigate(state.homeworkId ? 'redirectTo' : 'navigateTo', {
    url: profile.reportPath ?? texts.reportPath,
    params: {
      assessment_done: 1,
      scoreid: record?.record_id,
      ...(mode === 'recite' ? { channel: state.channel || null, from_plan: state.fromPlan || null } : { level: state.level }),
      from: reportFrom || null,
      ...profile.reportParams?.(answers),
      entrance: state.entrance || null,
      homework_id: state.homeworkId || null,
      memberid: state.memberId || null,
    },
  })
  return status === 'success'
}
