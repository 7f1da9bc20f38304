// How the sounds of this folder are made: the synthesiser speaks pinyin into a WAV file, and ffmpeg makes an MP3 of it.
import { spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'

export const here = path => fileURLToPath(new URL(path, import.meta.url))
export const readers = JSON.parse(readFileSync(here('readers.json'), 'utf8'))

/** A little room around the voice and less of the synthesiser's edge. */
export const POLISH = 'highpass=f=80,treble=g=-3:f=5000,aecho=0.9:0.9:19|37:0.14|0.08,volume=3dB'

export function run(program, args, input) {
  const { status, stdout, stderr } = spawnSync(program, args, { input, encoding: 'utf8', maxBuffer: 1 << 26 })
  if (status !== 0) throw new Error(`${program}: ${stderr}`)
  return stdout
}

/** Speaks phrases of numbered pinyin; `use` gets the sound and when each syllable began. */
function speak({ voice, pitch, range }, speed, phrases, use) {
  const wav = `${tmpdir()}/voxbell-${process.pid}.wav`
  const timing = JSON.parse(run('python3', [here('speak.py')], JSON.stringify({ voice, pitch, range, speed, file: wav, phrases })))
  use(wav, timing)
  rmSync(wav)
  return timing
}

/** The address of a sound below files/yw-static, with its folder. */
function fileFor(path) {
  const file = here(`files/yw-static/${path}`)
  mkdirSync(dirname(file), { recursive: true })
  return file
}

// By itself the encoder drops all above 6 kHz, and with it what tells z from zh.
const asMp3 = rate => ['-ac', '1', '-ar', '22050', '-b:a', rate, '-cutoff', '9000', '-map_metadata', '-1']
const POLISHED = ['-af', `${POLISH},alimiter=limit=0.85:level=0`]

/** Makes one recording of all phrases. */
export const record = (path, reader, speed, phrases, { before = [], filters = POLISHED, rate = '24k' } = {}) =>
  speak(reader, speed, phrases, wav => run('ffmpeg', ['-v', 'error', '-y', ...before, '-i', wav, ...filters, ...asMp3(rate), fileFor(path)]))

/** Makes many short recordings at once, [path, phrases] each. They begin with the voice. */
export function recordEach(reader, speed, sounds) {
  const rest = 0.3
  speak(reader, speed, sounds.flatMap(([, phrases]) => phrases.map(say => ({ say, rest }))), (wav, { spoken }) => {
    const cuts = sounds.flatMap(([path, phrases]) => {
      const times = spoken.splice(0, phrases.length)
      const [from, to] = [times[0].starts[0] / 1000 - 0.04, times.at(-1).end / 1000 + 0.12]
      return ['-ss', from.toFixed(3), '-to', to.toFixed(3), ...POLISHED, ...asMp3('24k'), fileFor(path)]
    })
    run('ffmpeg', ['-v', 'error', '-y', '-i', wav, ...cuts])
  })
}
