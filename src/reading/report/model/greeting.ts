import { urlBases } from '@/core/config/settings'

const SENIOR_SCHOOL = 3
const ENCOURAGED_FROM = 80
/** From these scores on the spoken tip is a praise, by level of difficulty. */
const praisedFrom = (level: number) => level >= 2 ? 85 : 90

/** What is said about a new score. */
export const spokenTip = (score = 0, level = 1): string => `${urlBases.cos}/yw-static/mp3/read-tips-00${score >= praisedFrom(level) ? 1 : 2}.mp3`

/** The picture that greets it; seniors are too old for one. */
export function encouragementFor(score = 0, stage: unknown): '' | 'high' | 'low' {
  if (Number(stage) === SENIOR_SCHOOL) return ''
  return score >= ENCOURAGED_FROM ? 'high' : 'low'
}
