/*
 * Checks the texts of the poem note and the choice of progress message, with scores at or near the
 * limits where the outcome changes.
 */
import { expect, test } from 'vitest'
import { buildPoemNote } from './poemNote'
import { progressFeedback } from './progress'

/**
 * Good apart from its tone score, so a word is weak only through that or through what is added.
 */
const word = (Word: string, toneScore: number, more = {}) => ({ Word, SuggestedScore: 90, toneScore, toneRef: 3, ...more })

// 59 is weak, while 60 and 85 just reach the next rhythm remark. In the fifth row the fluency of
// 59 stands in for the missing sense.
test.each([
  ['one weak tone', [word('霜', 59), word('月', 95)], { sense: 85 }, 0, '“霜”字声调需再准一点，整首诗停顿自然，节奏感很棒！'],
  ['two weak ones', [word('霜', 59), word('月', 95, { type: 'replace' }), word('霜', 20)], { sense: 60 }, 0, '“霜、月”字声调需加强，注意标点处稍作停顿，放慢一点更美！'],
  ['many weak ones', [word('霜', 1), word('月', 2), word('光', 3)], {}, 0, '有几个字音声调需加强！'],
  ['the best tone, the first of equals', [word('床', 90), word('月', 95), word('光', 95), word('*', 1)], {}, 0, '“月”字三声读得准！'],
  ['good tones on the whole', [], { tone: 85 }, 59, '字音声调很到位，跟着示范音频多听听断句节奏吧！'],
  ['nothing', [], {}, 0, ''],
])('the note on a poem tells %s', (_, words, rhythm, fluency, text) => {
  expect(buildPoemNote(words, rhythm, fluency).text).toBe(text)
})

// A gain of 0.5 is too small, so the weak characters decide: 5 to 3 is enough, 5 to 4 isn't.
test.each([
  ['a better score', 92, { previous_score: 80 }, { type: 'score', previousScore: 80, currentScore: 92, gain: 12 }],
  ['fewer weak characters', 80.5, { previous_score: 80, previous_low_score_count: 5, current_low_score_count: 3 }, { type: 'error', fewer: 2 }],
  ['nothing worth a word', 80.5, { previous_score: 80, previous_low_score_count: 5, current_low_score_count: 4 }, null],
  ['nothing after a first reading', 92, null, null],
])('the progress is %s', (_, score, progress, expected) => {
  expect(progressFeedback(score, progress)).toEqual(expected)
})
