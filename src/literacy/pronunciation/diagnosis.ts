import type { SpeechPhoneme } from '@/study/speech/payload'
import { splitPinyin, toneName } from '@/study/text/tones'
import type { WordAssessmentInfo } from './wordResult'

type Part = 'initial' | 'final' | 'tone'
export type Rating = 'success' | 'weak' | 'retry'

interface DiagnosticItem { key: Part, title: string, label: string, state: Rating }

/** What a pupil learns about one syllable. */
export interface SyllableDiagnostic {
  /** Initial, final and tone, as far as they were heard. */
  items: DiagnosticItem[]
  /** One line of advice. */
  tip: string
  /** Why the recording itself is of no use. */
  audioTip: string
  audioOnly: boolean
  /** All three parts were read well. */
  allCorrect: boolean
}

const AUDIO_TIPS: Record<string, string> = {
  90003: '太轻啦，凑近一点再读。',
  90005: '声音不太清楚，换个安静地方试试。',
  90007: '没听到声音，再读一次吧。',
}

const FlatRetroflexInitials: readonly string[] = ['z', 'c', 's', 'zh', 'ch', 'sh', 'r']
const isFlatOrRetroflex = (phoneme = '') => FlatRetroflexInitials.includes(phoneme.toLowerCase())

const PRAISE = '发音干脆饱满，非常标准！'

/** By tone, from the neutral one. */
const toneFaults = ['轻声要轻短 ✕', '一声要平高 ✕', '二声要上扬 ✕', '三声要拐弯 ✕', '四声要干脆 ✕']
const toneAdvice = ['轻声读得轻短些。', '一声平：声音高而平尾音不掉', '二声扬：像爬山坡，声音往上提', '三声拐弯：先降到底再提起来', '四声降：像下滑梯，干脆往下沉']

type Tone = WordAssessmentInfo['toneRef']

const byTone = (texts: readonly string[], tone: Tone, other: string) => (isKnown(tone) && texts[Number(tone)]) || other
const isKnown = (tone: Tone): tone is number | string => tone !== undefined && tone !== null && tone !== ''

function scoreBand(score: unknown): Rating | undefined {
  if (typeof score !== 'number' || !(score >= 0)) return undefined
  return score >= 85 ? 'success' : score >= 60 ? 'weak' : 'retry'
}

function diagnosticLabel(part: Part, state: Rating, tone?: Tone, phoneme?: string): string {
  if (part === 'tone') return state === 'success' ? '准确 ✓' : byTone(toneFaults, tone, '声调偏误 ✕')
  if (part === 'final') return state === 'success' ? '饱满 ✓' : '稍欠饱满 ⚠'
  if (state === 'success') return '读准了 ✓'
  return state === 'retry' && isFlatOrRetroflex(phoneme) ? '平翘舌注意 ✕' : '发音偏弱 ⚠'
}

/** The service doesn't always say how each phoneme was read; the syllable's own score then stands for what is missing. */
function knownPhonemes({ phonemes = [], rawPinyin, pinyin, phn, overall }: WordAssessmentInfo): SpeechPhoneme[] {
  const score = [phn, overall].find(score => score > 0)
  const syllable = splitPinyin(rawPinyin || pinyin)
  const missing = ([[0, syllable.initial], [1, syllable.final]] as const)
    .filter(([irphone, phoneme]) => phoneme && !phonemes.some(known => known.irphone === irphone))
  return score === undefined ? phonemes : [...phonemes, ...missing.map(([irphone, phoneme]) => ({ irphone, phoneme, score }))]
}

function phonemeItem(part: 'initial' | 'final', phonemes: SpeechPhoneme[]): DiagnosticItem[] {
  const heard = phonemes.find(({ irphone, score }) => irphone === (part === 'initial' ? 0 : 1) && scoreBand(score))
  if (!heard) return []
  const state = scoreBand(heard.score)!
  const letters = (heard.phoneme ?? '').replace('v', 'ü')
  return [{ key: part, title: `【${part === 'initial' ? '声母' : '韵母'} ${letters}】`, label: diagnosticLabel(part, state, undefined, heard.phoneme), state }]
}

function toneItem({ toneRef, toneSoundLike, toneScore }: WordAssessmentInfo): DiagnosticItem[] {
  // Either may be a number or a text.
  const state = isKnown(toneRef) && isKnown(toneSoundLike)
    ? Number(toneRef) === Number(toneSoundLike) ? 'success' : 'retry'
    : scoreBand(toneScore)
  return state ? [{ key: 'tone', title: `【声调 ${toneName(toneRef)}】`, label: diagnosticLabel('tone', state, toneRef), state }] : []
}

/** A wrong tone is what others notice first, so its advice comes first. Who said another syllable has to hear the right one. */
function advise(items: DiagnosticItem[], { type, toneRef }: WordAssessmentInfo): string {
  const fault = (part: Part) => items.find(({ key, state }) => key === part && state !== 'success')
  if (fault('tone')) return byTone(toneAdvice, toneRef, '听示范，声调再读一读')
  const initial = fault('initial')
  if (type === 'replace' && (initial || fault('final'))) return '听听示范再试试。'
  if (initial) return initial.label === '平翘舌注意 ✕' ? '注意平翘舌：舌尖别放错位置哦' : '发音可以再响亮干脆一点'
  return fault('final') ? '嘴巴张开，注意口型滑动到位' : PRAISE
}

export function diagnoseSyllable(info?: WordAssessmentInfo | null): SyllableDiagnostic {
  const audioTip = AUDIO_TIPS[String(info?.audioInfo?.tipId)] ?? ''
  if (!info || audioTip) return { items: [], tip: audioTip, audioTip, audioOnly: !!audioTip, allCorrect: false }

  const phonemes = knownPhonemes(info)
  const items = [...phonemeItem('initial', phonemes), ...phonemeItem('final', phonemes), ...toneItem(info)]
  return {
    items,
    tip: items.length ? advise(items, info) : '',
    audioTip: '',
    audioOnly: false,
    allCorrect: items.length === 3 && items.every(({ state }) => state === 'success'),
  }
}
