/*
 * Boils the words of a report down to counts, the names of those that passed and the weakest one,
 * leaving out scores that are negative or not finite.
 */
import type { ReadWord } from './answers'

export interface WordReadReportSummary {
  total: number
  passed: number
  /** Names the words that were read well. */
  passedWordsText: string
  /** What to practise first; nothing when all went well. */
  weakest?: ReadWord
}

const PASS = 80

/**
 * Cuts instead of rounding, so 79.9 shows as 79 and no failed word seems to have reached 80.
 */
export const wholeScore = (score: number): string => `${Math.trunc(score)}分`

export function summarizeReport(words: readonly ReadWord[] = []): WordReadReportSummary | undefined {
  const scored = words.filter(({ score }) => Number.isFinite(score) && score >= 0)
  if (!scored.length) return undefined
  const passed = scored.filter(({ score }) => score >= PASS)
  const names = passed.filter(({ refText }) => refText).map(({ refText, score }) => `${refText}（${wholeScore(score)}）`)
  // Words with equal lowest scores are settled by position below: 70, 65, 65 gives the second.
  const lowest = Math.min(...scored.map(({ score }) => score))
  return {
    total: scored.length,
    passed: passed.length,
    passedWordsText: names.length ? `达标生字：${names.join('、')}` : '',
    weakest: lowest < PASS ? scored.find(({ score }) => score === lowest) : undefined,
  }
}
