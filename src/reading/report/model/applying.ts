import { defaultAvatar, isMessagingDefaultAvatar } from '@/core/profile'
import type { UserRecord } from '@/core/session/user'
import type { TextbookArticle } from '../../services'
import { renderAssessedText } from '../../text'
import type { ReadReport, ReciteReport } from '../records'
import { buildPoemNote } from './poemNote'
import type { ReportState } from './state'

const POEMS = ['古诗', '古词']
const RODA = 'roda'
const RODA_LIMIT = 80

export const isPoem = (category: string): boolean => POEMS.includes(category)

const articleFields = (article?: TextbookArticle): Partial<ReportState> => ({
  catalogId: Number(article?.catalog_id) || 0,
  bookId: article?.pv_book_id || 0,
  bookName: article?.book_name ?? '',
  stageId: article?.stage_id || 0,
  reciteCategory: article?.category ?? '',
  needRecite: article?.need_recite === 1,
})

export function readingFields(report: ReadReport, reader: UserRecord): Partial<ReportState> {
  const { chapter, wordscore = [], rhythm, level_info } = report
  const fluency = report.PronFluency ?? 0
  const note = isPoem(chapter?.category ?? '') ? buildPoemNote(wordscore, rhythm, fluency) : { text: '', segments: [] }
  return {
    score: report.SuggestedScore,
    progress: report.progress ?? null,
    accuracy: report.PronAccuracy ?? 0,
    fluency,
    completion: report.PronCompletion ?? 0,
    chapterId: report.chapter_id,
    chapterName: report.chapter_name,
    group: report.group,
    owner: reader,
    audioUrl: report.audio_url ?? '',
    sections: [...report.read_sections ?? []],
    recordId: String(report._id),
    likes: report.like_count ?? 0,
    liked: !!report.is_like,
    ...(level_info?.level && { level: level_info.level }),
    levelTitle: level_info?.title ?? '',
    levelDesc: level_info?.desc ?? '',
    flowerLimit: report.flower_score_limit ?? 90,
    ...articleFields(chapter),
    analysis: renderAssessedText(chapter, wordscore),
    poemSensoryNote: note.text,
    poemSensorySegments: note.segments,
  }
}

/** Nothing when the answer lacks the record or its owner. */
export function recitationFields({ _id, recite_record: record, recite_user, article }: ReciteReport, reciter: UserRecord, channel: string): Partial<ReportState> | null {
  if (!record || !recite_user) return null
  const { avatar } = reciter
  return {
    score: Math.floor(record.score),
    accuracy: record.accuracy ?? 0,
    fluency: record.fluency ?? 0,
    completion: record.completion ?? 0,
    chapterId: record.art_id,
    chapterName: record.title,
    group: record.group,
    owner: { ...recite_user, avatar: avatar && !isMessagingDefaultAvatar(avatar) ? avatar : defaultAvatar },
    audioUrl: record.audio_url ?? '',
    sections: [...record.read_sections ?? []],
    recordId: String(_id),
    likes: record.like_count ?? 0,
    liked: !!record.is_like,
    low: channel === RODA && record.score < RODA_LIMIT,
    ...articleFields(article),
    analysis: renderAssessedText(article, (record.sections ?? []).flatMap(({ wordscore = [] }) => wordscore), 'recite'),
  }
}
