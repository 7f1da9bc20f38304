// Synthetic pupils, parents and teachers who read whatever they are given. Needs espeak-ng, ffmpeg and python3.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { fileURLToPath } from 'node:url'
import { toneDigits } from '../../content/pinyin.ts'
import { cells, isHanzi, texts } from '../../content/texts.ts'
import { twisters } from '../../content/twisters.ts'

/** `hertz` is the middle of the voice. A smaller `size` makes pitch and vowels deeper together, as a larger head does. */
export const voices = [
  { name: 'grandfather', hertz: 67, voice: 'm7', pitch: 10, size: 0.85 },
  { name: 'father', hertz: 83, voice: 'm3', pitch: 30, size: 0.95 },
  { name: 'uncle', hertz: 92, voice: 'm1', pitch: 50, size: 1 },
  { name: 'brother', hertz: 152, voice: 'm3', pitch: 80, size: 1.1 },
  { name: 'boy', hertz: 190, voice: 'm1', pitch: 95, size: 1.3 },
  { name: 'mother', hertz: 196, voice: 'f5', pitch: 50, size: 1 },
  { name: 'teacher', hertz: 205, voice: 'f2', pitch: 60, size: 1 },
  { name: 'older girl', hertz: 244, voice: 'f2', pitch: 60, size: 1.2 },
  { name: 'girl', hertz: 306, voice: 'f3', pitch: 70, size: 1.3 },
  { name: 'small child', hertz: 378, voice: 'f2', pitch: 85, size: 1.42 },
]

const CLAUSE_END = /[，、；：。！？]/
const paragraphsOf = (name, count) => (texts.find(text => text.name === name)?.paragraphs ?? twisters.find(({ title }) => title === name).lines).slice(0, count)

/** A text of the textbooks, or a tongue twister, as the service gets it, and its syllables clause by clause. */
export function textbookText(name, paragraphs) {
  const clauses = [[]]
  for (const { text, py } of paragraphsOf(name, paragraphs).flatMap(cells)) {
    if (isHanzi(text)) clauses.at(-1).push(toneDigits(py))
    else if (CLAUSE_END.test(text)) clauses.push([])
  }
  return { refText: paragraphsOf(name, paragraphs).map(([words]) => words).join(''), clauses: clauses.filter(clause => clause.length) }
}

const folder = `${tmpdir()}/voxbell-voices`
mkdirSync(folder, { recursive: true })

function run(program, args, input) {
  const { status, stderr } = spawnSync(program, args, { input, encoding: 'utf8' })
  if (status !== 0) throw new Error(`${program}: ${stderr}`)
}

/** What was spoken once is kept, as a trial is usually run many times. Another run beside this one finds it only when it's whole. */
function kept(name, make) {
  const file = `${folder}/${createHash('sha1').update(name).digest('hex')}.mp3`
  if (!existsSync(file)) {
    const unfinished = `${folder}/${process.pid}.mp3`
    make(unfinished)
    renameSync(unfinished, file)
  }
  return readFileSync(file)
}

const AS_THE_APP_SENDS_IT = ['-ac', '1', '-ar', '16000', '-b:a', '24k', '-map_metadata', '-1']

/** The clauses in that voice, in a small room. A number among them is a pause in seconds; `filters` are those of ffmpeg. */
export function speak(clauses, { voice, pitch, size }, { speed = 110, filters = [] } = {}) {
  return kept(JSON.stringify([clauses, voice, pitch, size, speed, filters]), (file) => {
    const phrases = []
    for (const clause of clauses) {
      if (typeof clause === 'number') phrases.at(-1).rest += clause
      else phrases.push({ say: clause.join(' '), rest: 0.4 })
    }
    const order = { voice: `cmn-latn-pinyin+${voice}`, pitch, range: 80, speed: Math.round(speed / size), file: `${file}.wav`, phrases }
    run('python3', [fileURLToPath(new URL('../../content/speak.py', import.meta.url))], JSON.stringify(order))
    const chain = [`asetrate=${Math.round(22050 * size)}`, 'aresample=16000', 'aecho=0.9:0.9:19|37:0.14|0.08', 'volume=3dB', 'alimiter=limit=0.85:level=0', ...filters]
    run('ffmpeg', ['-v', 'error', '-y', '-i', `${file}.wav`, '-af', chain.join(','), ...AS_THE_APP_SENDS_IT, file])
  })
}

/** What somebody said in a file, as the app would have recorded it. */
export const record = (path, filters) =>
  kept(JSON.stringify([path, filters]), file => run('ffmpeg', ['-v', 'error', '-y', '-i', path, '-af', ['aresample=16000', 'adelay=350', 'apad=pad_dur=0.35', ...filters].join(','), ...AS_THE_APP_SENDS_IT, file]))

/** A sound that nobody makes, as a source of ffmpeg. */
export const play = source =>
  kept(source, file => run('ffmpeg', ['-v', 'error', '-y', '-f', 'lavfi', '-i', source, ...AS_THE_APP_SENDS_IT, file]))

/** A file's sound, 16,000 values a second. Some files have a constant offset, with which each cut would click. */
export function samplesOf(path) {
  const samples = new Float32Array(new Uint8Array(kept(`${path} as samples`, file => run('ffmpeg', ['-v', 'error', '-y', '-i', path, '-ac', '1', '-ar', '16000', '-f', 'f32le', file]))).buffer)
  const offset = samples.reduce((sum, value) => sum + value, 0) / (samples.length || 1)
  return samples.map(value => value - offset)
}
