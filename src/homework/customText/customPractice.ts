import { api } from '@/core/services'
import type { PracticeMode } from '@/reading/practice/modes'
import type { PracticeProfile, PracticeService } from '@/reading/practice/options'
import { ReadingPractice } from '@/reading/practice/practice'
import { usePracticePage } from '@/reading/practice/usePracticePage'
import { readService } from '@/study/lessons'
import { HAND_IN_HOMEWORK } from '@/study/outbox/paths'
import { CustomHomeworkTextClient, customPointsTask, practiceSections } from './customText'

const PASS_MARK = 80

const isRecital = (mode: PracticeMode) => mode === 'recite'

const encouragement = (mode: PracticeMode) => `请认真${isRecital(mode) ? '背诵' : '朗读'}`

/** A teacher's own text has no record: all its parts are handed in together. */
export const customProfile = (mode: PracticeMode): PracticeProfile => ({
  fullText: true,
  isolatedPreferences: true,
  divide: ({ full_text }) => practiceSections(full_text),
  durationMs: 299_000,
  minimumFinishSeconds: 1,
  texts: { silent: encouragement(mode), incomplete: encouragement(mode) },
  invalidLink: '练习参数缺失',
  handedIn: '已提交',
  pointsTask: customPointsTask(mode),
  reportPath: `/pkgHomework/pages/${isRecital(mode) ? 'customReciteScore' : 'customHomeworkScore'}/index`,
  reportFrom: false,
  reportParams(answers) {
    const record_id = answers[HAND_IN_HOMEWORK]?.record_id
    if (!(Number(record_id) > 0)) throw new Error('练习提交未返回有效记录，请重试')
    return { record_id }
  },
})

/** Fetches it like any other text. One that can't be practised is refused at once. */
export const customTextService = (texts: Pick<CustomHomeworkTextClient, 'article'>): Pick<PracticeService, 'article'> => ({
  async article(id) {
    const text = await texts.article(String(id))
    practiceSections(text.full_text)
    return { id, text_py: [], ...text }
  },
})

const service: PracticeService = {
  ...customTextService(new CustomHomeworkTextClient(api)),
  // It has none to choose from, but the answer says whether the class will take it.
  sections: (homeworkId, memberId) => readService.sections(homeworkId, memberId),
}

/** The page on which such a text is read or recited. */
export function useCustomPractice(mode: PracticeMode) {
  const page = usePracticePage({
    mode,
    route: `/pkgHomework/pages/${isRecital(mode) ? 'customRecite' : 'customRead'}/index`,
    noticeDuration: 4000,
    create: options => new ReadingPractice({ ...options, service, profile: customProfile(mode) }),
  })

  return {
    ...page,
    load: (query: Record<string, string>) => page.load(customQuery(query)),
  }
}

export function customQuery({ homework_id = '', memberid = '', ty_memberid, submit_score }: Record<string, string>) {
  const isMarked = Number.isFinite(Number(submit_score ?? Number.NaN))
  return { id: homework_id, homework_id, memberid: ty_memberid || memberid, submit_score: isMarked ? submit_score! : String(PASS_MARK) }
}
