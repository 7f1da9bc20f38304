/*
 * Writes a remark of at most two coloured segments, and the same words as plain text. The tones
 * are judged word by word and the rhythm by a single score; either may have nothing to say, and
 * without both the note is empty.
 */
import { reportCommentColors } from '@/study/text/assessedText'
import { toneName } from '@/study/text/tones'
import type { PoemRhythm, ScoredWord } from '../records'

interface Segment { text: string, color: string }

export interface PoemNote { text: string, segments: Segment[] }

const WEAK_BELOW = 60
const GOOD_FROM = 85

const { good, fair, poor } = reportCommentColors
const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)
/**
 * A negative score isn't low, and neither is a missing one.
 */
const isLow = (score: unknown) => isNumber(score) && score >= 0 && score < WEAK_BELOW

function remarkOnTones(words: readonly ScoredWord[], tone?: number): Segment | null {
  // A character that fails twice is named once, at its first place.
  const weak = new Set<string>()
  let best: ScoredWord | undefined
  for (const word of words) {
    const text = word.Word?.trim()
    if (!text || text === '*' || word.isUnreached) continue
    // One reason is enough: a replaced word is weak even with a tone score of 95. Below, the
    // strict comparison keeps the first of equal bests.
    if (word.type === 'delete' || word.type === 'replace' || isLow(word.toneScore) || isLow(word.SuggestedScore)) weak.add(text)
    else if (isNumber(word.toneScore) && word.toneScore >= GOOD_FROM && word.toneScore > (best?.toneScore ?? 0)) best = word
  }
  // A third entry means three or more, too many to name.
  const [first, second, third] = weak
  if (third) return { text: '有几个字音声调需加强', color: poor }
  if (second) return { text: `“${first}、${second}”字声调需加强`, color: poor }
  if (first) return { text: `“${first}”字声调需再准一点`, color: poor }
  if (best) return { text: `“${best.Word}”字${toneName(best.toneRef)}读得准`, color: good }
  return isNumber(tone) && tone >= GOOD_FROM ? { text: '字音声调很到位', color: good } : null
}

function remarkOnRhythm(sense: number | undefined, fluency: number): Segment | null {
  // A sense of 0 counts, a fluency of 0 doesn't. NaN fails every comparison below and ends in
  // null.
  const score = isNumber(sense) ? sense : fluency > 0 ? fluency : NaN
  if (score >= GOOD_FROM) return { text: '整首诗停顿自然，节奏感很棒！', color: good }
  if (score >= WEAK_BELOW) return { text: '注意标点处稍作停顿，放慢一点更美！', color: fair }
  return score < WEAK_BELOW ? { text: '跟着示范音频多听听断句节奏吧！', color: poor } : null
}

/** A teacher's remark on how a poem was read: first the tones, then the rhythm. */
export function buildPoemNote(words: readonly ScoredWord[], rhythm: PoemRhythm = {}, fluency = 0): PoemNote {
  const tones = remarkOnTones(words, rhythm.tone)
  const pauses = remarkOnRhythm(rhythm.sense, fluency)
  // The comma leads over to the rhythm; the exclamation mark closes a remark that stands alone.
  const segments = tones ? [{ ...tones, text: tones.text + (pauses ? '，' : '！') }] : []
  if (pauses) segments.push(pauses)
  return { text: segments.map(({ text }) => text).join(''), segments }
}
