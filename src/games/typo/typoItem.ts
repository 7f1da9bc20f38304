/** A character that was written wrongly, as the service names it. */
export interface TypoChar {
  /** Its place in the article. */
  index: number
  typo?: string
  correct?: string
  analysis?: string
}

export interface TypoItem { wrong: string, correct: string, explanation: string }

export const toTypoItem = ({ typo = '', correct = '', analysis = '' }: TypoChar): TypoItem => ({ wrong: typo, correct, explanation: analysis })
