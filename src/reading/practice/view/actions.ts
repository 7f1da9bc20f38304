import checkIcon from '@/artwork/icons/check.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import replayIcon from '@/artwork/icons/replay.svg?raw'
import type { ReadingPractice } from '../practice'

interface PracticeAction {
  text: string
  icon: string
  run(): unknown
  isWaiting?: boolean
  /** Small picture on its icon. */
  tag?: { src: string, alt: string }
}

/** The one next step of the moment, and what else may be done beside it. */
export interface PracticeActions { main: PracticeAction, side?: PracticeAction }

const verbOf = ({ word }: ReadingPractice) => word === '背诵' ? '背' : '读'

/** The recording ends. Most texts are recorded in one go: a child that hears of a paragraph there would end after the first one. */
export const finishPart = (practice: ReadingPractice): PracticeAction => ({
  text: `${practice.sections.length > 1 ? '本段' : ''}${verbOf(practice)}完了`,
  icon: checkIcon,
  run: () => practice.finish(),
  isWaiting: practice.state.phase === 'assessing',
})

/** The part that was just scored is recorded once more. */
export const repeatPart = (practice: ReadingPractice): PracticeAction =>
  ({ text: `重${verbOf(practice)}本段`, icon: replayIcon, run: () => practice.next(true) })

/** Everything is read once more. */
export const beginAnew = (practice: ReadingPractice): PracticeAction =>
  ({ text: `重新${practice.word}`, icon: replayIcon, run: () => practice.beginAnew() })

/** Homework is read to its end. What its class wouldn't take is read again beside that, and only the last part if that is enough. */
export const handIn = (practice: ReadingPractice, anew = beginAnew(practice)): PracticeActions => ({
  main: { text: '提交班级练习', icon: checkIcon, run: () => { practice.state.modal = 'score' } },
  side: practice.state.remedy === 'part' ? repeatPart(practice) : anew,
})

/** A recording that broke off may be made again beside the usual next step. The good parts before it stay, unless that wouldn't help. */
export const orReadAgain = (practice: ReadingPractice, usual: PracticeActions): PracticeActions => {
  const isPartEnough = practice.sections.length > 1 && practice.state.remedy !== 'text'
  return { ...usual, side: isPartEnough ? repeatPart(practice) : usual.side ?? beginAnew(practice) }
}

/** While a result waits for the network, nothing else is to be done on the page. */
export function heldResult(practice: ReadingPractice, title?: string): { note: { title?: string, text?: string }, actions: PracticeActions } | undefined {
  const { isHandingIn, isOnlyHere, state: { phase, isBrokenOff } } = practice
  const retry = { icon: replayIcon, run: () => practice.resume() }
  const advice = (next: string) => {
    // Whoever leaves such a part has to read it again.
    if (isBrokenOff && !isHandingIn) return `录音中断了，不过前面的还在。网络恢复后会自动${next}，请先留在这一页。`
    if (isOnlyHere) return `请先不要关闭应用。网络恢复后会自动${next}。`
  }
  if (phase === 'unsaved') return { note: { title: isHandingIn ? title : undefined, text: advice('保存') }, actions: { main: { ...retry, text: '再存一次' } } }
  if (phase !== 'unscored') return
  return {
    note: { title: '还没有得到分数', text: advice('评分') ?? '别担心，录音还在。网络恢复后会自动评分，先离开也没关系。' },
    actions: {
      main: { ...retry, text: '再试一次' },
      side: practice.mustAwaitScore ? undefined : { ...practice.sections.length > 1 ? repeatPart(practice) : beginAnew(practice), icon: microphoneIcon, run: () => practice.repeatUnscored() },
    },
  }
}
