import { decodeResponsePayload } from '@/core/api/payload'
import { api } from '@/core/services'
import { choices } from '@/core/session/pupilStore'
import type { PracticeService } from '@/reading/practice/options'
import { readService } from '@/study/lessons'
import { type MaterialArticle, normalizeArticle } from '@/study/lessons/article'
import type { ReadingRecordContext } from '@/study/lessons/readRecord'

/** What reading such a text aloud asks the server. */
export const materialReadingService: PracticeService = {
  async article(id) {
    const { data } = await api.request('/api/product/yw/material/item', { id })
    const article: MaterialArticle | null = decodeResponsePayload(data)
    if (!Array.isArray(article?.full_text)) throw new Error('课文加载失败')
    return normalizeArticle({ ...article, audio: article.audio_full_url || article.audio })
  },
  sections: homeworkId => readService.sections(homeworkId),
}

/** From which score on a reading counts for the morning plan. */
const DEFAULT_MARK = 80

export const wholeNumber = (text = ''): number | '' => /^\d+$/.test(text) ? Number(text) : ''

/** The body that stores one part, but for its scores. `place` is the day of the plan that the text was opened for. */
export function buildMaterialRecord(context: ReadingRecordContext, place: { id: number, week: number | '', day: number | '' }) {
  const { article, user, level } = context
  return {
    userid: user.userid,
    id: place.id || article.id,
    title: article.title,
    level: level || 1,
    week: place.week,
    day: place.day,
    from: (article as MaterialArticle).from,
    clock_in_score: choices.getRaw('rule-score') ?? DEFAULT_MARK,
  }
}
