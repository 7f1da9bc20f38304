import type { TextbookArticle } from '@/study/lessons/article'
import type { ReadReport, ReciteReport } from '../records'

// What the pupil's own report and the one that others see take from an answer in the same way.

const bookFields = (article?: TextbookArticle) => ({ bookId: article?.pv_book_id ?? 0, bookName: article?.book_name ?? '' })

const recordFields = (record: { audio_url?: string, read_sections?: number[], like_count?: number, is_like?: unknown }, id: number | string) => ({
  audioUrl: record.audio_url ?? '',
  sections: [...record.read_sections ?? []],
  recordId: String(id),
  likes: record.like_count ?? 0,
  liked: !!record.is_like,
})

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

export const recitationFields = (id: ReciteReport['_id'], record: NonNullable<ReciteReport['recite_record']>, article?: TextbookArticle) => ({
  score: Math.floor(record.score),
  chapterId: record.art_id,
  chapterName: record.title,
  group: record.group,
  ...recordFields(record, id),
  ...bookFields(article),
})
