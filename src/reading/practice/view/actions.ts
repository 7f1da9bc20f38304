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
