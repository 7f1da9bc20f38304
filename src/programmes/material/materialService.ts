import { decodeResponsePayload } from '@/core/api/payload'
import { api, storage } from '@/core/services'
import type { PracticeService } from '@/reading/practice/options'
import { readService } from '@/study/lessons'
import { normalizeArticle, type TextbookArticle } from '@/study/lessons/article'
import type { StoredReading } from '@/study/lessons/readingService'
import type { ReadingRecordContext } from '@/study/lessons/readRecord'
import { outbox } from '@/study/outbox'
import { STORE_MATERIAL } from '@/study/outbox/paths'
import type { AssessmentResult } from '@/study/speech/result'

/** A text that stands in no textbook. */
export interface MaterialArticle extends TextbookArticle {
  /** "MorningReading" or "TongueTwister". */
  from?: string
  audio_full_url?: string
}

/** What reading such a text aloud asks the server. */
export const materialReadingService: PracticeService = {
  async article(id) {
    const { data } = await api.request('/api/product/yw/material/item', { id })
    const article = decodeResponsePayload<MaterialArticle | null>(data)
    if (!Array.isArray(article?.full_text)) throw new Error('课文加载失败')
    return normalizeArticle({ ...article, audio: article.audio_full_url || article.audio })
  },
  store: (payload, delivery) => outbox.send<StoredReading | null>(STORE_MATERIAL, payload, delivery),
  pk: (...answer) => readService.pk(...answer),
  statistic: userid => readService.statistic(userid),
  sections: homeworkId => readService.sections(homeworkId),
  summer: params => readService.summer(params),
}

/** From which score on a reading counts for the morning plan. */
const DEFAULT_MARK = 80

export const wholeNumber = (text = ''): number | '' => /^\d+$/.test(text) ? Number(text) : ''

/** The body that stores one assessed part. `place` is the day of the plan that the text was opened for. */
export function buildMaterialRecord(context: ReadingRecordContext, { Words, ...scoreinfo }: AssessmentResult, place: { id: number, week: number | '', day: number | '' }) {
  const { article, user, audioPath, level, duration } = context
  return {
    userid: user.userid,
    scoreinfo,
    wordscore: Words ?? null,
    id: place.id || article.id,
    title: article.title,
    audio_url: audioPath,
    level: level || 1,
    duration,
    week: place.week,
    day: place.day,
    from: (article as MaterialArticle).from,
    clock_in_score: storage.getRaw('rule-score') ?? DEFAULT_MARK,
  }
}
