import type { PageSession } from '@/core/page/pageSession'
import type { navigate } from '@/core/router/router'
import type { StorageService } from '@/core/storage/service'
import type { showToast } from '@/platform/dialogs'
import type { painted } from '@/platform/idle'
import type { ModeTexts, PracticeMode } from './modes'
import type { PracticeOptions, PracticeProfile } from './options'
import type { PracticeState } from './state'
import type { PracticeText } from './text'

export interface PracticeDevice {
  storage: Pick<StorageService, 'getRaw' | 'setRaw' | 'remove'>
  /** What this pupil has chosen, not the device. */
  choices: Pick<StorageService, 'getRaw' | 'setRaw'>
  navigate: typeof navigate
  showToast: typeof showToast
  painted: typeof painted
}

/** What the steps of one practice share. */
export interface PracticeContext {
  options: PracticeOptions
  mode: PracticeMode
  texts: ModeTexts
  profile: PracticeProfile
  state: PracticeState
  text: PracticeText
  session: PageSession
  device: PracticeDevice
}

/** A page that nobody sees says nothing. */
export function tell({ session, device }: PracticeContext, title: string): void {
  if (session.visible) device.showToast({ title })
}

/** The member of a class who does the homework; a teacher may try it as one. */
export const memberOf = ({ trialMemberId, memberId }: PracticeState): string => trialMemberId || memberId

/** For whom homework is handed in. */
export const homeworkMember = ({ mode, state }: PracticeContext): string => mode === 'read' ? memberOf(state) : state.memberId || state.trialMemberId

/** Reciting is only homework for members of the class. What has no record of its own is nothing but homework. */
export const isHomework = ({ mode, state, options }: PracticeContext): boolean =>
  !!state.homeworkId && (mode === 'read' || !!memberOf(state) || !options.storePath)
