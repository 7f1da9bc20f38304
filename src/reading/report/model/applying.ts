/*
 * Turns the server's answer about a reading or a recitation into the fields of the report's state.
 * Both ways start from the fields of the record, add those of the article and then set the owner
 * and the marked text; what comes later in the object wins.
 */
import { avatarOrDefault } from '@/core/profile/avatar'
import type { UserRecord } from '@/core/session/user'
import type { TextbookArticle } from '@/study/lessons/article'
import { renderAssessedText } from '@/study/text/assessedText'
import type { ReadReport, ReciteReport } from '../records'
import { readingFields, recitationFields } from './fields'
import { buildPoemNote } from './poemNote'
import type { ReportState } from './state'

const POEMS = ['古诗', '古词']
const RODA = 'roda'
/**
 * The limit itself is not low: on this channel a score of 79 is, 80 is not.
 */
const RODA_LIMIT = 80

export const isPoem = (category: string): boolean => POEMS.includes(category)

/**
 * Without an article the ids become 0 and nothing needs reciting. need_recite must be the number
 * 1; the string '1' doesn't count.
 */
const articleFields = (article?: TextbookArticle) => ({
  catalogId: Number(article?.catalog_id) || 0,
  stageId: article?.stage_id ?? 0,
  reciteCategory: article?.category ?? '',
  needRecite: article?.need_recite === 1,
})

/** A reading as its reader sees it. */
export function ownReading(report: ReadReport, reader: UserRecord): Partial<ReportState> {
  const { chapter, wordscore = [], rhythm, PronFluency } = report
  // Other texts get a blank note, not a missing one, so both note fields are set in every result.
  const note = isPoem(chapter?.category ?? '') ? buildPoemNote(wordscore, rhythm, PronFluency) : { text: '', segments: [] }
  return {
    ...readingFields(report),
    ...articleFields(chapter),
    progress: report.progress ?? null,
    owner: reader,
    flowerLimit: report.flower_score_limit ?? 90,
    analysis: renderAssessedText(chapter, wordscore),
    poemSensoryNote: note.text,
    poemSensorySegments: note.segments,
  }
}

/** A recitation as its reciter sees it; nothing when the answer lacks the record or its owner. */
export function ownRecitation({ _id, recite_record: record, recite_user, article }: ReciteReport, { avatar }: UserRecord, channel: string): Partial<ReportState> | null {
  // Callers must be ready for null, since neither scores nor owner could be filled in.
  if (!record || !recite_user) return null
  // The owner's picture comes from the user passed in, not from the answer. Word scores of all
  // sections are joined in their order into one list, because the text is marked as a whole.
  return {
    ...recitationFields(_id, record, article),
    ...articleFields(article),
    accuracy: record.accuracy ?? 0,
    fluency: record.fluency ?? 0,
    completion: record.completion ?? 0,
    owner: { ...recite_user, avatar: avatarOrDefault(avatar) },
    low: channel === RODA && record.score < RODA_LIMIT,
    analysis: renderAssessedText(article, (record.sections ?? []).flatMap(({ wordscore = [] }) => wordscore), 'recite'),
  }
}
