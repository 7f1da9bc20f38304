/*
 * Builds the buttons around the play button and the further actions as plain data. Labels and isOn
 * are read from the controller's state when the lists are built, so they must be built again when
 * that state changes, while run looks at the live state at the moment of the tap.
 */
import clockIcon from '@/artwork/icons/clock.svg?raw'
import fontIcon from '@/artwork/icons/font-size.svg?raw'
import listIcon from '@/artwork/icons/list.svg?raw'
import loopListIcon from '@/artwork/icons/loop-list.svg?raw'
import loopOffIcon from '@/artwork/icons/loop-once.svg?raw'
import loopLessonIcon from '@/artwork/icons/loop-single.svg?raw'
import microphoneIcon from '@/artwork/icons/microphone.svg?raw'
import pencilIcon from '@/artwork/icons/pencil.svg?raw'
import bookIcon from '@/artwork/icons/book.svg?raw'
import { type ListeningAction, loopModeLabels } from '../choices'
import type { ListeningController } from '../controller'
import loopUnitIcon from '../icons/loop-unit.svg?raw'
import moreIcon from '../icons/more.svg?raw'
import speedIcon from '../icons/speed.svg?raw'
import sunriseIcon from '../icons/sunrise.svg?raw'
import wordIcon from '../icons/word.svg?raw'
import type { ListeningModal } from '../state'

export interface Tool {
  icon: string
  label: string
  run(): void
  isOn?: boolean
  /** What the label is about, where it shows a value. */
  title?: string
}

/**
 * Indexed by state.loop, so the order must follow that of loopModeLabels: 0 is off, 2 the whole
 * list, 3 the unit. The ! below hides a gap from the type check.
 */
const loopIcons = [loopOffIcon, loopLessonIcon, loopListIcon, loopUnitIcon]

/** What stands left and right of the play button. A text without a book has neither a playlist nor exercises. */
export function playerTools(controller: ListeningController): { left: Tool[], right: Tool[] } {
  const { state, text } = controller
  // One field holds the open panel, so a second panel replaces the first, and a tap on the open
  // one's own button closes it.
  const toggle = (modal: ListeningModal) => () => { state.modal = state.modal === modal ? '' : modal }

  const speed: Tool = { icon: speedIcon, label: `${state.speed}倍`, title: '语速', run: toggle('speed') }
  const loop: Tool = { icon: loopIcons[state.loop]!, label: loopModeLabels[state.loop]!, title: '循环', isOn: state.loop > 0, run: () => controller.loop() }
  const timer: Tool = { icon: clockIcon, label: state.timerIndex ? state.countdown : '定时', title: '定时', isOn: state.timerIndex > 0, run: toggle('timer') }
  const font: Tool = { icon: fontIcon, label: '字体', run: toggle('font') }
  if (!state.bookId) return { left: [speed, loop], right: [timer, font] }

  // Without chapters the tap does nothing, which keeps an empty panel from opening.
  const list: Tool = { icon: listIcon, label: '列表', run: () => text.chapters.length && toggle('chapters')() }
  const more: Tool = { icon: moreIcon, label: '更多', isOn: state.more, run: () => { state.more = !state.more } }
  return { left: [speed, loop, timer], right: [font, list, more] }
}

const exercises: [ListeningAction, string, string][] = [
  ['study', '生字学习', wordIcon],
  ['write', '生字听写', pencilIcon],
  ['word-read', '生字跟读', microphoneIcon],
  ['morning', '337每日晨读', sunriseIcon],
  ['ebook', '课本点读', bookIcon],
]

/**
 * For a partner the ebook entry alone is left out; the order stays.
 */
export const furtherActions = (controller: ListeningController, isPartner: boolean): Tool[] => exercises
  .filter(([action]) => action !== 'ebook' || !isPartner)
  .map(([action, label, icon]) => ({ label, icon, run: () => controller.go(action) }))
