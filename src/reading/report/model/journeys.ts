/*
 * Opens the places that a pupil can reach from a report and builds the cards for sharing it. The
 * actions read the state when they are called, so they carry what the loaded report put there.
 * What the next page needs travels in its address, except the paragraphs for a recitation, which
 * are handed over through storage. The two card builders depend on their arguments alone and can
 * be used without the actions.
 */
import { urlBases } from '@/core/config/settings'
import type { NavigationResult } from '@/core/router/router'
import type { PageShareSpec } from '@/core/share/builder'
import { whileBusy } from '@/core/ui/whileBusy'
import type { ReportKind } from '../records'
import type { ReportContext } from './context'
import { practiceGroup, reportKinds } from './kinds'

/**
 * Both family actions are tracked under this name and told apart by their type.
 */
const FAMILY_EVENT = 'shared_reading_v2'

/** Where a pupil can go from a report. The page falls silent before anything opens. */
export function createJourneys({ kind, state, session, page, tools }: ReportContext) {
  // The functions taken out here are called without their object, so they mustn't rely on "this";
  // storage and links stay whole.
  const { navigate, showToast, storage, track, links } = tools
  const traits = reportKinds[kind]

  // Asked anew on each call, because the group is known only once the report has loaded.
  const isMaterial = () => kind === 'read' && state.group === 'material'
  // The kind decides first: a recitation is 'article-recite' whatever its group.
  const challenge = () => kind === 'recite' ? 'article-recite' : isMaterial() ? 'material-read' : 'article-read'
  const countFamily = (type: string) => track(FAMILY_EVENT, { type }, { reportCurrentPage: true, reportSourcePage: false })

  return {
    /** Practises the weak characters. */
    async practiceWeakWords(): Promise<NavigationResult | undefined> {
      const { weakWords, catalogId } = state
      // This comes before the audio is stopped, so a tap that leads nowhere doesn't interrupt the
      // recording.
      if (kind !== 'read' || !session.visible || !weakWords.length) return
      page.stopAudio()
      // One character without a positive id holds back the whole list, and nothing is opened.
      if (weakWords.some(({ id }) => id <= 0)) {
        showToast({ title: '生字数据缺少编号，请返回报告重试' })
        return
      }
      // The three lists run in the same order: the nth id, pinyin and tone belong to one
      // character. A catalog id of 0 is left out.
      return navigate('navigateTo', {
        url: '/pkgLiteracy/pages/wordRead/index',
        params: {
          ...(catalogId && { catalog_id: catalogId }),
          word_ids: weakWords.map(({ id }) => id).join(','),
          target_pinyin: weakWords.map(({ py }) => py).join(','),
          target_tone: weakWords.map(({ tone }) => tone).join(','),
        },
      })
    },

    /** Recites the text that was just read so well. */
    recite(): void {
      page.stopAudio()
      // The traits of the recitation are needed here, not those of the report on the page.
      const { practicePage, handOverKey } = reportKinds.recite
      // Must be stored before the practice opens. The empty list replaces any paragraphs left
      // there by an earlier choice.
      storage.setRaw(handOverKey, { read_sections: [] })
      // The id is that of the text, not of the record; the group 'primary-textbook' becomes
      // 'textbook'.
      void navigate('navigateTo', { url: practicePage, params: { id: state.chapterId, group: practiceGroup(state.group) } })
    },

    // Opens the landing page of a challenge. The id from the address stands in while the answer
    // hasn't supplied a record id.
    inviteParent(): Promise<NavigationResult> {
      page.stopAudio()
      countFamily('邀请家长点击')
      return navigate('navigateTo', {
        url: '/pkgLiteracy/pages/challengeLanding/index',
        params: { targetRecordId: state.recordId || state.scoreId, mode: challenge() },
      })
    },

    /** A parent reads the same paragraphs to beat the child. */
    parentChallenge(): Promise<NavigationResult> {
      page.stopAudio()
      countFamily('亲子共读挑战点击')
      // Material has its own reading page. Paragraphs 2 and 3 travel as "2,3"; without chosen
      // paragraphs the parameter is absent.
      return navigate('navigateTo', {
        url: isMaterial() ? '/pkgLiteracy/pages/reading/index' : traits.practicePage,
        params: {
          id: state.chapterId,
          pkMode: 1,
          targetRecordId: state.scoreId,
          pkRecordType: challenge(),
          ...(state.sections.length && { pk_sections: state.sections.join(',') }),
          isParent: 1,
        },
      })
    },

    /** Copies an invitation for the class. */
    copyClass: () => whileBusy(state, 'copying', session, isActive => links.copyStudentReportLink({
      path: `/${traits.page}`,
      params: { scoreid: state.scoreId, homework_id: state.homeworkId, ...(kind === 'read' && { level: state.level }) },
      title: state.chapterName,
      behaviorLabel: traits.word,
      isActive,
    }), '复制失败，请重试'),
  }
}

/**
 * The score is null as long as no report has loaded; the titles then leave its place empty, while
 * a score of 0 is printed.
 */
interface SharedReport {
  scoreId: string
  homeworkId: string
  channel: string
  chapterId: number
  chapterName: string
  bookName: string
  level: number
  score: number | null
  shareKey?: string
}

/** The data attributes of the share button. */
export type ShareChoice = Record<string, string | undefined>

/** Shows the report to others. */
export function reportCard(kind: ReportKind, report: SharedReport): PageShareSpec {
  const { word, sharedPage } = reportKinds[kind]
  // A reading is found again with its chapter and level, a recitation with its channel.
  const { scoreId, homeworkId, channel, chapterId, chapterName, bookName, level, score } = report
  return {
    title: `我${word}了${bookName}《${chapterName}》，得分${score ?? ''}欢迎挑战我！（不用下载）`,
    path: `/${sharedPage}`,
    params: { scoreid: scoreId, homework_id: homeworkId, ...(kind === 'read' ? { chapter_id: chapterId, level } : { channel }) },
  }
}

/** Calls classmates or parents to recite the same text. */
export function challengeCard({ chapterName, score, shareKey }: SharedReport, { share_target, record_id, record_type }: ShareChoice): PageShareSpec {
  // Anything but 'friend', also a missing attribute, addresses the parents. The target picks the
  // picture too, such as pk_recite_friend.png.
  const [target, invited] = share_target === 'friend' ? ['friend', '同学'] : ['parent', '爸妈']
  return {
    title: `《${chapterName}》我拿了 ${score ?? ''} 分！邀请${invited}和我一起背，看看能得多少分！`,
    path: '/pkgLiteracy/pages/challengeLanding/index',
    params: { targetRecordId: record_id, mode: !record_type || record_type === 'recite' ? 'article-recite' : record_type, ...shareKey && { share_key: shareKey } },
    imageUrl: `${urlBases.static}/assets/vxbl/images/share/pk_recite_${target}.png`,
  }
}
