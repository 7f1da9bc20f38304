// Records the two tips that follow a reading: a praise, and a hint to practise. Each begins with the bell's chime.
//
//   node backend/content/make-tips.mjs
//
// Needs espeak-ng, ffmpeg and python3. The results are committed.
import { spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { fileURLToPath } from 'node:url'

const here = path => fileURLToPath(new URL(path, import.meta.url))
const [reader] = JSON.parse(readFileSync(here('readers.json'), 'utf8'))

function run(program, args, input) {
  const { status, stderr } = spawnSync(program, args, { input, encoding: 'utf8' })
  if (status !== 0) throw new Error(`${program}: ${stderr}`)
}

/** Notes of a struck bell, one after the other: pitch in hertz and start in seconds. */
const chime = notes => notes.map(([pitch, start]) =>
  `gte(t,${start})*exp(-5*(t-${start}))*(0.22*sin(2*PI*${pitch}*t)+0.09*sin(2*PI*${pitch * 2.76}*t)*exp(-6*(t-${start})))`).join('+')

function record(number, notes, phrases) {
  const wav = `${tmpdir()}/voxbell-tip-${process.pid}.wav`
  const { voice, pitch, range } = reader
  run('python3', [here('speak.py')], JSON.stringify({ voice, pitch, range, speed: 165, file: wav, phrases: phrases.map(say => ({ say, rest: .15 })) }))
  const folder = here('files/yw-static/mp3')
  mkdirSync(folder, { recursive: true })
  const polish = 'highpass=f=80,treble=g=-3:f=5000,aecho=0.9:0.9:19|37:0.14|0.08,volume=3dB,aresample=22050,adelay=700'
  run('ffmpeg', ['-v', 'error', '-y', '-f', 'lavfi', '-i', `aevalsrc='${chime(notes)}':s=22050:d=1.6`, '-i', wav,
    '-filter_complex', `[1]${polish}[voice];[0][voice]amix=inputs=2:duration=longest:normalize=0,alimiter=limit=0.85:level=0`,
    '-ac', '1', '-b:a', '32k', '-map_metadata', '-1', `${folder}/read-tips-00${number}.mp3`])
  rmSync(wav)
}

// 太棒了！快把好成绩分享给同学吧！
record(1, [[784, 0], [988, .14], [1175, .28], [1568, .42]], ['tai4 bang4 le5', 'kuai4 ba3 hao3 cheng2 ji4 fen1 xiang3 gei3 tong2 xue2 ba5'])
// 读完啦！标出来的字，再练一练吧！
record(2, [[784, 0], [1047, .22]], ['du2 wan2 la5', 'biao1 chu1 lai2 de5 zi4', 'zai4 lian4 yi5 lian4 ba5'])
