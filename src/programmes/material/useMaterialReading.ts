import { watch } from 'vue'
import { openFeedback } from '@/core/feedback/openFeedback'
import { navigate } from '@/core/router/router'
import { analytics } from '@/core/services'
import { ReadingPractice } from '@/reading/practice/practice'
import { usePracticePage } from '@/reading/practice/usePracticePage'
import { STORE_MATERIAL } from '@/study/outbox/paths'
import { MorningGradeNames } from '../morning/morningPlan'
import newTag from './new.svg'
import { buildMaterialRecord, materialReadingService, wholeNumber } from './materialService'

const PAGE = '/pkgLiteracy/pages/reading/index'

/** The page on which a text outside the textbooks is read aloud. */
export function useMaterialReading() {
  let query: Record<string, string> = {}
  const isTwister = () => query.type === 'TongueTwister'

  const page = usePracticePage({
    mode: 'read',
    route: PAGE,
    noticeDuration: 4000,
    create(options) {
      const practice: ReadingPractice = new ReadingPractice({
        ...options,
        service: materialReadingService,
        storePath: STORE_MATERIAL,
        recordParams: context => buildMaterialRecord(context, { id: practice.state.id, week: wholeNumber(query.week), day: wholeNumber(query.day) }),
        profile: {
          group: 'material',
          fullText: true,
          audioGroup: 'material',
          copiesSound: true,
          durationMs: 239_000,
          minimumFinishSeconds: 3,
          reportFrom: false,
          pointsTask: 'yw_morning_reading',
          get reportPath() {
            return `/pkgLiteracy/pages/${isTwister() ? 'scoreRkl' : 'score'}/index`
          },
          reportParams: () => ({ level: practice.state.level, isRap: query.isRap ?? '' }),
          sharePath: PAGE,
        },
      })
      return practice
    },
  })
  const { practice } = page

  const track = (event: string, data = {}) => void analytics.report(event, data, { sourcePage: 'current' })
  watch(() => [practice.article, practice.state.showPy], ([text, isShown], [before]) => {
    // A text that has just come decides for itself.
    if (text === before) track('pinyin_display', { pingyin_control: isShown ? 'show' : 'hide' })
  })

  return {
    ...page,
    traits: { repeatsLast: true, rankTag: { src: newTag, alt: '新' } },
    trackLevel: () => track('scale'),
    /** The text was opened for a day of the plan, which lets the pupil hear it first. */
    hasModel: () => !!query.day,

    load(values: Record<string, string>): void {
      query = values
      // Whatever else the address might name, homework for example, has no say here.
      const { id = '', week = '', day = '', vacation_plan = '', pkMode = '', targetRecordId = '', pkRecordType = '', isParent = '' } = values
      // A text that returns on another day of the plan is read anew.
      page.load({ id, day: day && `${week}-${day}`, vacation_plan, pkMode, targetRecordId, pkRecordType, isParent })
    },

    async openRank(): Promise<void> {
      const { article, state } = practice
      const params = { id: state.id, article_id: article?.id, group: 'material', chapter_name: article?.title, levelIndex: state.level, from: 'morningReading' }
      const { status } = await navigate('navigateTo', { url: '/pkgReading/pages/rank/index', params })
      if (status === 'success') practice.reset()
    },
    openFeedback: () => openFeedback('', practice.article?.title ?? '', MorningGradeNames[Number(query.grade_id) - 1] ?? '337晨读'),
  }
}
