/*
 * Builds what a shared page needs: a title, a path and the params of its link. Both functions only
 * read what they are given, the report and, for a challenge, the attributes of the pressed button.
 */
import { urlBases } from '@/core/config/settings'
import type { PageShareSpec } from '@/core/share/builder'
import type { ReportKind } from '../records'
import { reportKinds } from './kinds'

interface SharedReport {
  scoreId: string
  homeworkId: string
  channel: string
  chapterId: number
  chapterName: string
  bookName: string
  level: number
  score: number | null
}

/** The data attributes of the share button. */
export type ShareChoice = Record<string, string | undefined>

/** Shows the report to others. */
export function reportCard(kind: ReportKind, report: SharedReport): PageShareSpec {
  const { word, sharedPage } = reportKinds[kind]
  const { scoreId, homeworkId, channel, chapterId, chapterName, bookName, level, score } = report
  // A reading's link carries chapter_id and level, a recitation's the channel, under the names
  // that `load` in sharedReport.ts reads. `??` keeps a score of 0 in the title and leaves only an
  // unknown one blank.
  return {
    title: `我${word}了${bookName}《${chapterName}》，得分${score ?? ''}欢迎挑战我！（不用下载）`,
    path: `/${sharedPage}`,
    params: { scoreid: scoreId, homework_id: homeworkId, ...(kind === 'read' ? { chapter_id: chapterId, level } : { channel }) },
  }
}

/** Calls classmates or parents to recite the same text. */
export function challengeCard({ chapterName, score }: SharedReport, { share_target, record_id, record_type }: ShareChoice): PageShareSpec {
  // Whatever isn't 'friend', a missing target too, invites a parent, and the target also picks the
  // picture: pk_recite_parent.png.
  const [target, invited] = share_target === 'friend' ? ['friend', '同学'] : ['parent', '爸妈']
  return {
    title: `《${chapterName}》我拿了 ${score ?? ''} 分！邀请${invited}和我一起背，看看能得多少分！`,
    path: '/pkgLiteracy/pages/challengeLanding/index',
    params: { targetRecordId: record_id, mode: !record_type || record_type === 'recite' ? 'article-recite' : record_type },
    imageUrl: `${urlBases.static}/assets/vxbl/images/share/pk_recite_${target}.png`,
  }
}
