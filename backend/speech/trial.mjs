// How well the service tells a good reading from none: voices from 70 to 350 Hz read texts well, badly, and not at all.
// Needs espeak-ng, ffmpeg and python3, which nothing else in the service does.
//
//   npx tsx backend/speech/trial.mjs           the table
//   npx tsx backend/speech/trial.mjs --each    and every voice by itself
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { fileURLToPath } from 'node:url'
import { toneDigits } from '../content/pinyin.ts'
import { cells, isHanzi, texts } from '../content/texts.ts'
import { assess } from './assessment.ts'

/** `size` makes the head smaller: pitch and vowels rise together, as they do from a father to a child. */
const voices = [
  { name: 'grandfather', voice: 'm7', pitch: 10, size: 0.85 },
  { name: 'father', voice: 'm3', pitch: 30, size: 0.95 },
  { name: 'uncle', voice: 'm1', pitch: 50, size: 1 },
  { name: 'brother', voice: 'm3', pitch: 80, size: 1.1 },
  { name: 'teacher', voice: 'f2', pitch: 60, size: 1 },
  { name: 'mother', voice: 'f5', pitch: 50, size: 1 },
  { name: 'older girl', voice: 'f2', pitch: 60, size: 1.2 },
  { name: 'boy', voice: 'm1', pitch: 95, size: 1.3 },
  { name: 'girl', voice: 'f3', pitch: 70, size: 1.3 },
  { name: 'small child', voice: 'f2', pitch: 85, size: 1.42 },
]

const CLAUSE = /[，、；：。！？]/

/** The syllables of a text, clause by clause. */
function clausesOf(name, paragraphs) {
  const text = texts.find(text => text.name === name)
  const clauses = [[]]
  for (const { text: char, py } of text.paragraphs.slice(0, paragraphs).flatMap(cells)) {
    if (isHanzi(char)) clauses.at(-1).push(toneDigits(py))
    else if (CLAUSE.test(char) && clauses.at(-1).length) clauses.push([])
  }
  return clauses.filter(clause => clause.length)
}
const refText = (name, paragraphs) => texts.find(text => text.name === name).paragraphs.slice(0, paragraphs).map(([words]) => words).join('')

export const readings = { 'min-nong': '悯农', 'wang-tian-men-shan': '望天门山', 'hui-chang-ge-de-xin-xiang': '会唱歌的信箱' }
const lengths = { 'hui-chang-ge-de-xin-xiang': 2 }
const others = { 'min-nong': 'jing-ye-si', 'wang-tian-men-shan': 'feng-qiao-ye-bo', 'hui-chang-ge-de-xin-xiang': 'xing-xing-de-bei-zi' }

const wrongTone = syllable => syllable.slice(0, -1) + { 1: 3, 2: 4, 3: 1, 4: 2, 5: 5 }[syllable.at(-1)]
const change = (clauses, how) => {
  let at = 0
  return clauses.map(clause => clause.map(syllable => how(syllable, at++)))
}

/** What is heard instead of the text. A number is a pause in seconds. */
const kinds = {
  'a good reading': clauses => clauses,
  'good, with a restart and a pause of 6 s': ([first, ...rest]) => [first.slice(0, 3), first, 6, ...rest],
  'another text': (_, other) => other,
  'every third character "en", all other tones wrong': clauses => change(clauses, (syllable, i) => i % 3 === 2 ? 'en5' : wrongTone(syllable)),
  'all tones wrong': clauses => change(clauses, wrongTone),
  'one tone throughout': clauses => change(clauses, syllable => `${syllable.slice(0, -1)}1`),
  'la la la': clauses => change(clauses, () => 'la1'),
}

const folder = `${tmpdir()}/voxbell-trial`
mkdirSync(folder, { recursive: true })

function run(program, args, input) {
  const { status, stderr } = spawnSync(program, args, { input, encoding: 'utf8' })
  if (status !== 0) throw new Error(`${program}: ${stderr}`)
}

const fileFor = (...parts) => `${folder}/${createHash('sha1').update(JSON.stringify(parts)).digest('hex').slice(0, 16)}`

/** The reading as the app sends it: an MP3 with 16 kHz. */
export function speak(clauses, { voice, pitch, size }, speed = 110, filters = []) {
  const file = fileFor(clauses, voice, pitch, size, speed, filters)
  if (!existsSync(`${file}.mp3`)) {
    const phrases = []
    for (const clause of clauses) {
      if (typeof clause === 'number') phrases.at(-1).rest += clause
      else phrases.push({ say: clause.join(' '), rest: 0.4 })
    }
    run('python3', [fileURLToPath(new URL('../content/speak.py', import.meta.url))],
      JSON.stringify({ voice: `cmn-latn-pinyin+${voice}`, pitch, range: 80, speed: Math.round(speed / size), file: `${file}.wav`, phrases }))
    const polish = [`asetrate=${Math.round(22050 * size)}`, 'aresample=16000', 'aecho=0.9:0.9:19|37:0.14|0.08', 'volume=3dB', 'alimiter=limit=0.85:level=0', ...filters]
    run('ffmpeg', ['-v', 'error', '-y', '-i', `${file}.wav`, '-af', polish.join(','), '-ac', '1', '-ar', '16000', '-b:a', '32k', `${file}.mp3`])
  }
  return readFileSync(`${file}.mp3`)
}

/** Sounds that nobody reads. */
export function noise(source) {
  const file = fileFor(source)
  if (!existsSync(`${file}.mp3`)) run('ffmpeg', ['-v', 'error', '-y', '-f', 'lavfi', '-i', source, '-ac', '1', '-ar', '16000', '-b:a', '32k', `${file}.mp3`])
  return readFileSync(`${file}.mp3`)
}
export { clausesOf, refText, voices, kinds, others, lengths, change, wrongTone }

async function main() {
const noises = {
  'beeps, 3 a second': 'aevalsrc=0.4*sin(2*PI*700*t)*lt(mod(t\\,0.333)\\,0.15):s=16000:d=12',
  'pink noise': 'anoisesrc=color=pink:amplitude=0.3:duration=12:sample_rate=16000',
}

const score = async (recording, name) => {
  try {
    return (await assess({ mode: 'chapter', refText: refText(name, lengths[name]), looseness: 9 }, recording)).overall
  }
  catch (error) {
    if (!error.status) throw error
    return error.status
  }
}
for (const [kind, say] of Object.entries(kinds)) {
  const row = []
  for (const name of Object.keys(readings)) {
    const scores = []
    for (const voice of voices) scores.push(await score(speak(say(clausesOf(name, lengths[name]), clausesOf(others[name], lengths[name])), voice), name))
    row.push(scores.join(' '))
  }
  console.log(kind.padEnd(52), row.join(' | '))
}
for (const [kind, source] of Object.entries(noises)) console.log(kind.padEnd(52), (await Promise.all(Object.keys(readings).map(name => score(noise(source), name)))).join(' | '))
}
if (process.argv[1].endsWith('trial.mjs')) await main()
