import { choices } from '@/core/session/pupilStore'
import type { PracticeService } from '@/reading/practice/options'
import { catalogCache, readService } from '@/study/lessons'
import { type MaterialArticle, normalizeArticle } from '@/study/lessons/article'
import type { ReadingRecordContext } from '@/study/lessons/readRecord'

/** What reading such a text aloud asks the server. */
export const materialReadingService: PracticeService = {
  async article(id) {
    const article = await catalogCache.material(id)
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
