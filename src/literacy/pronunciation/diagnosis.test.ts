import { expect, test } from 'vitest'
import { diagnoseSyllable } from './diagnosis'
import type { WordAssessmentInfo } from './wordResult'

const read = (info: Partial<WordAssessmentInfo>) => diagnoseSyllable({
  taskId: '', readText: '', overall: 90, phn: 90, toneScore: 90, pinyin: 'zhōng', refText: '中', audioUrl: '', toneRef: 1, ...info,
})
const labels = (info: Partial<WordAssessmentInfo>) => read(info).items.map(({ title, label }) => `${title}${label}`)
const zhong = (initial: number, final: number) => ({ phonemes: [{ phoneme: 'ong', irphone: 1 as const, score: final }, { phoneme: 'zh', irphone: 0 as const, score: initial }] })

test('a syllable that was read well is praised', () => {
  expect(read({ ...zhong(85, 92), toneSoundLike: 1 })).toMatchObject({ tip: '发音干脆饱满，非常标准！', allCorrect: true, audioOnly: false })
  expect(labels({ ...zhong(85, 92), toneSoundLike: 1 })).toEqual(['【声母 zh】读准了 ✓', '【韵母 ong】饱满 ✓', '【声调 一声】准确 ✓'])
})

test.each<[string, Partial<WordAssessmentInfo>, string[], string]>([
  ['60 is weak', zhong(60, 90), ['发音偏弱 ⚠', '饱满 ✓', '准确 ✓'], '发音可以再响亮干脆一点'],
  ['just below 60 is wrong', zhong(59.99, 90), ['平翘舌注意 ✕', '饱满 ✓', '准确 ✓'], '注意平翘舌：舌尖别放错位置哦'],
  ['another syllable needs its model', { ...zhong(60, 90), type: 'replace' }, ['发音偏弱 ⚠', '饱满 ✓', '准确 ✓'], '听听示范再试试。'],
  ['the final comes last', zhong(90, 20), ['读准了 ✓', '稍欠饱满 ⚠', '准确 ✓'], '嘴巴张开，注意口型滑动到位'],
  ['a wrong tone comes first', { ...zhong(20, 20), type: 'replace', toneRef: 3, toneSoundLike: 2 }, ['平翘舌注意 ✕', '稍欠饱满 ⚠', '三声要拐弯 ✕'], '三声拐弯：先降到底再提起来'],
  ['the same tone as number and text', { ...zhong(90, 90), toneRef: 3, toneSoundLike: '3' }, ['读准了 ✓', '饱满 ✓', '准确 ✓'], '发音干脆饱满，非常标准！'],
  ['phonemes from the pinyin, scored like the syllable', { phn: 72 }, ['发音偏弱 ⚠', '稍欠饱满 ⚠', '准确 ✓'], '发音可以再响亮干脆一点'],
  ['phonemes scored like the whole', { phn: 0, overall: 55 }, ['平翘舌注意 ✕', '稍欠饱满 ⚠', '准确 ✓'], '注意平翘舌：舌尖别放错位置哦'],
  ['a negative score says nothing', { ...zhong(-1, -1), toneScore: -1 }, [], ''],
])('%s', (_, info, expected, tip) => {
  expect(read(info).items.map(({ label }) => label)).toEqual(expected)
  expect(read(info).tip).toBe(tip)
})

test('a syllable without an initial has two parts, and ü its dots', () => {
  expect(read({ pinyin: 'ài', toneRef: 4 })).toMatchObject({ tip: '发音干脆饱满，非常标准！', allCorrect: false, items: [{ key: 'final' }, { key: 'tone' }] })
  expect(labels({ pinyin: 'nǚ', toneRef: 3 })[1]).toBe('【韵母 ü】饱满 ✓')
})

test('an unusable recording says only why', () => {
  expect(read({ audioInfo: { tipId: 90007 } })).toEqual({ items: [], tip: '没听到声音，再读一次吧。', audioTip: '没听到声音，再读一次吧。', audioOnly: true, allCorrect: false })
  expect(read({ audioInfo: { tipId: '1' } }).audioOnly).toBe(false)
  expect(diagnoseSyllable(null)).toMatchObject({ items: [], tip: '' })
})
