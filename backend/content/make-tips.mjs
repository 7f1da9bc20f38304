// Records the tips: a praise and a hint to practise, which follow a reading, and what to do with a textbook's words. Each begins with the bell's chime.
//
//   node backend/content/make-tips.mjs
//
// Needs espeak-ng, ffmpeg and python3. The results are committed.
import { POLISH, readers, record } from './voice.mjs'

/** Notes of a struck bell, one after the other: pitch in hertz and start in seconds. */
const chime = notes => notes.map(([pitch, start]) =>
  `gte(t,${start})*exp(-5*(t-${start}))*(0.22*sin(2*PI*${pitch}*t)+0.09*sin(2*PI*${pitch * 2.76}*t)*exp(-6*(t-${start})))`).join('+')

function tip(number, notes, phrases) {
  const mixed = `[1]${POLISH},aresample=22050,adelay=700[voice];[0][voice]amix=inputs=2:duration=longest:normalize=0,alimiter=limit=0.85:level=0`
  record(`mp3/read-tips-00${number}.mp3`, readers[0], 165, phrases.map(say => ({ say, rest: 0.15 })), {
    before: ['-f', 'lavfi', '-i', `aevalsrc='${chime(notes)}':s=22050:d=1.6`],
    filters: ['-filter_complex', mixed],
    rate: '32k',
  })
}

// 太棒了！快把好成绩分享给同学吧！
tip(1, [[784, 0], [988, .14], [1175, .28], [1568, .42]], ['tai4 bang4 le5', 'kuai4 ba3 hao3 cheng2 ji4 fen1 xiang3 gei3 tong2 xue2 ba5'])
// 读完啦！标出来的字，再练一练吧！
tip(2, [[784, 0], [1047, .22]], ['du2 wan2 la5', 'biao1 chu1 lai2 de5 zi4', 'zai4 lian4 yi5 lian4 ba5'])

// 点一点，听一听！
tip(3, [[1175, 0], [988, .14]], ['dian3 yi4 dian3', 'ting1 yi4 ting1'])
