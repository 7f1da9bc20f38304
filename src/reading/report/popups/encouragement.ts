import { urlBases } from '@/core/config/settings'
import type { ReportKind } from '../records'

const JUNIOR_SCHOOL = 2
const MIDDLING_FROM = 70

/** For each range of scores the lowest share of readers, in hundredths of a percent, and how many values follow. */
const shares = [
  { upTo: 84, lowest: 8099, count: 500 },
  { upTo: 89, lowest: 8599, count: 500 },
  { upTo: 94, lowest: 9099, count: 500 },
  { upTo: 99, lowest: 9599, count: 401 },
]

const praises: Record<ReportKind, [string, string, string]> = {
  read: ['发音自然，字字清晰！', '发音标准，字正腔圆！', '发音完美，无可挑剔！'],
  recite: ['背诵小能手，偶有停顿！', '背诵达人，记忆超群！', '完美背诵，一字不差！'],
}

const chance = (count: number, random: () => number) => Math.min(count - 1, Math.floor(random() * count))

/** The share of readers that a pupil with this score has surpassed. */
export function surpassedShare(score: number, random = Math.random): string {
  const range = shares.find(({ upTo }) => score <= upTo)
  return range ? `${(range.lowest + chance(range.count, random)) / 100}%` : '100%'
}

export const praise = (mode: ReportKind, score: number): string => praises[mode][score <= 89 ? 0 : score <= 99 ? 1 : 2]

/** Low scores are only greeted for a moment and needn't be shown to anybody. */
export const isMiddling = (score: number): boolean => score >= MIDDLING_FROM

/** One of the pictures that cheer a pupil up. Their sentences stand in `scripts/pictures/reports.mjs`. */
export function encouragementPicture(score: number, stage: number, random = Math.random): string {
  const [set, number, count] = stage === JUNIOR_SCHOOL ? ['middle', 2, 4] as const : ['primary', 1, 5] as const
  return `${urlBases.cos}/yw-static/images/report/${set}/${number}_${isMiddling(score) ? 'm' : 'p'}_${1 + chance(count, random)}.png`
}
