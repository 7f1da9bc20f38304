/*
 * Turns the server's answers into fields to be assigned onto the report's state. The public part
 * comes from readingFields and recitationFields; ownReading and ownRecitation spread that and add
 * the article's traits, the owner and the rendered analysis. Nothing here touches the state
 * itself, so the caller decides whether and when a result is applied. Absent values mostly become
 * 0, an empty string or an empty list.
 */
import { avatarOrDefault } from '@/core/profile/avatar'
import type { UserRecord } from '@/core/session/user'
import type { TextbookArticle } from '@/study/lessons/article'
import { renderAssessedText } from '@/study/text/assessedText'
import type { ReadReport, ReciteReport, ReportOwnerCard } from '../records'
import { buildPoemNote } from './poemNote'
import type { ReportState } from './state'

const POEMS = ['古诗', '古词']
const REVIEW_PLAN = 'roda'
/**
 * Compared with the unrounded score: 79.6 shows as 79 and counts as low, 80 doesn't.
 */
const REVIEW_LIMIT = 80

/**
 * The fallbacks are written out so that assigning them also clears the book of an earlier report.
 */
const bookFields = (article?: TextbookArticle) => ({ bookId: article?.pv_book_id ?? 0, bookName: article?.book_name ?? '' })

/**
 * Only an explicit false means unfinished; a record without is_complete counts as complete. The
 * paragraphs are copied, so changing the state's list leaves the answer alone.
 */
const recordFields = (record: { audio_url?: string, read_sections?: number[], is_complete?: boolean, like_count?: number, is_like?: unknown }, id: number | string) => ({
  audioUrl: record.audio_url ?? '',
  sections: [...record.read_sections ?? []],
  isUnfinished: record.is_complete === false,
  recordId: String(id),
  likes: record.like_count ?? 0,
  liked: !!record.is_like,
})

/** What everybody sees of a reading. */
export const readingFields = (report: ReadReport) => ({
  score: report.SuggestedScore,
  accuracy: report.PronAccuracy ?? 0,
  fluency: report.PronFluency ?? 0,
  completion: report.PronCompletion ?? 0,
  chapterId: report.chapter_id,
  chapterName: report.chapter_name,
  group: report.group,
  // Without a level the one of the page's address stays.
  ...(report.level_info?.level && { level: report.level_info.level }),
  levelTitle: report.level_info?.title ?? '',
  levelDesc: report.level_info?.desc ?? '',
  ...recordFields(report, report._id),
  ...bookFields(report.chapter),
})

/** What everybody sees of a recitation. */
export const recitationFields = (id: ReciteReport['_id'], record: NonNullable<ReciteReport['recite_record']>, article?: TextbookArticle) => ({
  score: Math.floor(record.score),
  chapterId: record.art_id,
  chapterName: record.title,
  group: record.group,
  ...recordFields(record, id),
  ...bookFields(article),
})

/**
 * Needs the exact category. The empty string that stands for a missing chapter matches nothing.
 */
export const isPoem = (category: string): boolean => POEMS.includes(category)

/**
 * An absent or non-numeric catalog id becomes 0, which the journeys leave out of the address. Only
 * the number 1 makes a recitation needed.
 */
const articleFields = (article?: TextbookArticle) => ({
  catalogId: Number(article?.catalog_id) || 0,
  stageId: article?.stage_id ?? 0,
  reciteCategory: article?.category ?? '',
  needRecite: article?.need_recite === 1,
})

/** Links to a report are copied for whole classes, so whoever looks at it needn't be the one who read. */
function ownerFields(owner: ReportOwnerCard | undefined, viewer: UserRecord) {
  // An owner without an id counts as the viewer. Ids are compared as text, so 7 and '7' are the
  // same pupil.
  const isOwn = !owner?.userid || String(owner.userid) === String(viewer.userid)
  // The viewer's own data is spread last and wins over the card; what only the card knows
  // survives. Another pupil's card passes unchanged.
  return { isOwn, owner: isOwn ? { ...owner, ...viewer, avatar: avatarOrDefault(viewer.avatar) } : owner }
}

/** A reading with all that its reader learns from it. */
export function ownReading(report: ReadReport, viewer: UserRecord): Partial<ReportState> {
  const { chapter, wordscore = [], rhythm, PronFluency } = report
  // Other texts get an empty note instead of none, so that assigning it wipes the note of an
  // earlier poem.
  const note = isPoem(chapter?.category ?? '') ? buildPoemNote(wordscore, rhythm, PronFluency) : { text: '', segments: [] }
  return {
    ...readingFields(report),
    ...articleFields(chapter),
    progress: report.progress ?? null,
    ...ownerFields(report.user, viewer),
    flowerLimit: report.flower_score_limit ?? 90,
    analysis: renderAssessedText(chapter, { words: wordscore, chosen: report.read_sections }),
    poemSensoryNote: note.text,
    poemSensorySegments: note.segments,
  }
}

/** A recitation with all that its reciter learns from it; nothing when the answer lacks the record or its owner. */
export function ownRecitation({ _id, recite_record: record, recite_user, article, share_key = '' }: ReciteReport, viewer: UserRecord, channel: string): Partial<ReportState> | null {
  // The loader treats this null like an absent answer and reports missing data.
  if (!record || !recite_user) return null
  return {
    ...recitationFields(_id, record, article),
    ...articleFields(article),
    accuracy: record.accuracy ?? 0,
    fluency: record.fluency ?? 0,
    completion: record.completion ?? 0,
    shareKey: share_key,
    ...ownerFields(recite_user, viewer),
    low: channel === REVIEW_PLAN && record.score < REVIEW_LIMIT,
    analysis: renderAssessedText(article, {
      words: (record.sections ?? []).flatMap(({ wordscore = [] }) => wordscore),
      chosen: record.read_sections,
      mode: 'recite',
    }),
  }
}
