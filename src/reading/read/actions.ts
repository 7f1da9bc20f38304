import nextIcon from '@/artwork/icons/arrow-right.svg?raw'
import checkIcon from '@/artwork/icons/check.svg?raw'
import fontIcon from '@/artwork/icons/font-size.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import rankIcon from '@/artwork/icons/trophy.svg?raw'
import type { ReadingPractice } from '../practice/practice'
import { finishPart, handIn, type PracticeActions, repeatPart } from '../practice/view/actions'
import classTag from './class.svg'

export interface ReadingTraits {
  /** Also the last part of a long text may be read once more before its report. */
  repeatsLast?: boolean
  /** On the way to the ranking, where no homework has a mark of its own. */
  rankTag?: { src: string, alt: string }
}

export function chooseActions(practice: ReadingPractice, openRank: () => unknown, { repeatsLast, rankTag }: ReadingTraits = {}): PracticeActions {
  const { state, readStatus, sections, isLast } = practice
  if (readStatus === 'read') {
    return {
      main: { text: '开始朗读', icon: microphoneIcon, run: () => practice.start() },
      side: { text: '朗读排行', icon: rankIcon, run: openRank, tag: state.homeworkId ? { src: classTag, alt: '班级' } : rankTag },
    }
  }
  if (readStatus === 'reading') {
    return {
      main: finishPart(practice),
      side: { text: '字体大小', icon: fontIcon, run: () => { state.modal = 'font' } },
    }
  }
  if (isLast && state.homeworkId) return handIn(practice)
  const side = repeatPart(practice)
  if (!isLast) return { main: { text: '朗读下一段', icon: nextIcon, run: () => practice.next() }, side }
  return {
    main: { text: '生成朗读报告', icon: checkIcon, run: () => practice.createReport() },
    side: repeatsLast && sections.length > 1 ? side : undefined,
  }
}

/** Whether the pupil may show and hide the pinyin: only where a text with pinyin stands. */
export function offersPinyin({ article, readStatus, state, isLast }: ReadingPractice): boolean {
  if (!article?.text_py?.length) return false
  if (readStatus === 'read') return !!article.is_short_article
  return !(readStatus === 'readed' && state.homeworkId && isLast)
}
