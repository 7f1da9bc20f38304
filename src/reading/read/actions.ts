import nextIcon from '@/artwork/icons/arrow-right.svg?raw'
import checkIcon from '@/artwork/icons/check.svg?raw'
import fontIcon from '@/artwork/icons/font-size.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import replayIcon from '@/artwork/icons/replay.svg?raw'
import rankIcon from '@/artwork/icons/trophy.svg?raw'
import type { ReadingPractice } from '../practice/practice'
import type { PracticeActions } from '../practice/view/actions'
import classTag from './class.svg'

export function chooseActions(practice: ReadingPractice, openRank: () => unknown): PracticeActions {
  const { state, readStatus, article, sections, isLast } = practice
  if (readStatus === 'read') {
    return {
      main: { text: '开始朗读', icon: microphoneIcon, run: () => practice.start() },
      side: { text: '朗读排行', icon: rankIcon, run: openRank, tag: state.homeworkId ? { src: classTag, alt: '班级' } : undefined },
    }
  }
  if (readStatus === 'reading') {
    return {
      main: { text: article?.is_short_article ? '读完了' : '本段读完了', icon: checkIcon, run: () => practice.finish(), isWaiting: state.phase === 'assessing' },
      side: { text: '字体大小', icon: fontIcon, run: () => { state.modal = 'font' } },
    }
  }
  if (isLast && state.homeworkId) {
    return {
      main: { text: '提交班级练习', icon: checkIcon, run: () => { state.modal = 'score' } },
      side: { text: '重新朗读', icon: replayIcon, run: () => practice.reset() },
    }
  }
  if (isLast || sections.length < 2) return { main: { text: '生成朗读报告', icon: checkIcon, run: () => practice.createReport() } }
  return {
    main: { text: '朗读下一段', icon: nextIcon, run: () => practice.next() },
    side: { text: '重读本段', icon: replayIcon, run: () => practice.next(true) },
  }
}

/** Whether the pupil may show and hide the pinyin: only where a text with pinyin stands. */
export function offersPinyin({ article, readStatus, state, isLast }: ReadingPractice): boolean {
  if (!article?.text_py?.length) return false
  if (readStatus === 'read') return !!article.is_short_article
  return !(readStatus === 'readed' && state.homeworkId && isLast)
}
