// Speaks what the word and pinyin pages play: an MP3 for each syllable, longer word and kind of stroke, and what a pupil
// hears before, during and after a dictation. Who adds characters or words runs this again; the results are committed.
//
//   npx tsx backend/content/make-sounds.mjs        what is missing
//   npx tsx backend/content/make-sounds.mjs all    everything anew
//
// Needs espeak-ng, ffmpeg and python3.
import { existsSync } from 'node:fs'
import { chaiziSyllables } from '../games/chaiziLevels.ts'
import { phonemes, spellingWords } from './phonemes.ts'
import { toneDigits } from './pinyin.ts'
import { cueOf, soundOf } from './sounds.ts'
import { texts } from './texts.ts'
import { exampleOf, knownWords, strokeNames, wordsOf } from './vocabulary.ts'
import { here, readers, recordEach, run } from './voice.mjs'
import { wordTables } from './words.ts'

const WORD = 95
const CUE = 120
const TALK = 155
// The clips of a character follow each other every one and a half seconds.
const STROKE = 215
const STROKES = { 横: 'heng2', 竖: 'shu4', 撇: 'pie3', 捺: 'na4', 点: 'dian3', 提: 'ti2', 折: 'zhe2', 钩: 'gou1', 弯: 'wan1', 斜: 'xie2', 卧: 'wo4' }

const anew = process.argv[2] === 'all'
const isWanted = path => anew || !existsSync(here(`files${path}`))

const BATCH = 60

/** Speaks the files that are missing, [path, phrases] each. */
function speak(speed, sounds) {
  const missing = [...new Map(sounds)].filter(([path]) => isWanted(path)).map(([path, phrases]) => [path.replace('/yw-static/', ''), phrases])
  while (missing.length) recordEach(readers[0], speed, missing.splice(0, BATCH))
}

/** 目，目光的目 */
function cue(word) {
  const example = exampleOf(word)
  if (!example) return []
  const [syllable, phrase] = [word.syllables, example.syllables].map(syllables => syllables.map(toneDigits).join(' '))
  return [[cueOf(example.syllables, example.value.indexOf(word.value)), [syllable, `${phrase} de5 ${syllable}`]]]
}

const word = syllables => [soundOf(syllables), [syllables.map(toneDigits).join(' ')]]
const syllable = path => [path, [/(\w+)\.mp3/.exec(path)[1]]]
const stepsOf = ({ title2_audio, title3_audio, audio }) => [title2_audio, title3_audio, audio].filter(Boolean)

const lessonWords = texts.flatMap(text => wordsOf(wordTables([text])))
speak(WORD, [...lessonWords, ...knownWords].flatMap(({ syllables }) => [word(syllables), ...syllables.map(one => word([one]))]))
speak(CUE, lessonWords.flatMap(cue))
speak(WORD, phonemes.flatMap(({ id, audio, tones }) => [audio, ...tones.map(tone => tone.audio), ...spellingWords(id).flatMap(stepsOf)]).map(syllable))
speak(WORD, chaiziSyllables.map(syllable => word([syllable])))
speak(STROKE, strokeNames.map(name => [`/yw-static/mp3/strokes/${name}.mp3`, [[...name].map(part => STROKES[part]).join(' ')]]))
speak(TALK, [
  // 小朋友，准备好了吗？我们要开始听写啦！
  ['/yw-static/mp3/ready_online.mp3', ['xiao3 peng2 you5', 'zhun3 bei4 hao3 le5 ma5', 'wo3 men5 yao4 kai1 shi3 ting1 xie3 la5']],
  // 小朋友，准备好纸和笔，坐端正，我们要开始听写啦！
  ['/yw-static/mp3/ready_offline.mp3', ['xiao3 peng2 you5', 'zhun3 bei4 hao3 zhi3 he2 bi3', 'zuo4 duan1 zheng4', 'wo3 men5 yao4 kai1 shi3 ting1 xie3 la5']],
  // 听写完成啦，和爸爸妈妈一起检查一下吧！
  ['/yw-static/mp3/finished.mp3', ['ting1 xie3 wan2 cheng2 la5', 'he2 ba4 ba5 ma1 ma5 yi4 qi3 jian3 cha2 yi2 xia4 ba5']],
])

const RIGHT = '/yw-static/mp3/correct.mp3'
const twoNotes = '0.3*exp(-9*t)*sin(2*PI*1047*t)+gte(t,0.11)*0.3*exp(-8*(t-0.11))*sin(2*PI*1568*t)'
if (isWanted(RIGHT)) run('ffmpeg', ['-v', 'error', '-y', '-f', 'lavfi', '-i', `aevalsrc='${twoNotes}':s=22050:d=0.7`, '-b:a', '32k', '-map_metadata', '-1', here(`files${RIGHT}`)])
