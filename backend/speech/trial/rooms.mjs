// What a room makes of characters, words and poems that are read rightly, of others read in their place, and of nobody:
//
//   npm install --prefix /tmp/voice cnchar-data
//   npx tsx backend/speech/trial/rooms.mjs /tmp/voice/node_modules/cnchar-data/voice      a folder with hao3.mp3 and the like
//
// Behind it may stand other versions' folders backend/speech: each recording is heard by all in turn, so their times compare.
// ONLY='talk.*: words' leaves out all other rows.
import { readdirSync, statSync } from 'node:fs'
import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { createMp3Encoder } from 'wasm-media-encoders'
import { toneDigits } from '../../content/pinyin.ts'
import { isPoem } from '../../content/poems.ts'
import { soundOf } from '../../content/sounds.ts'
import { texts } from '../../content/texts.ts'
import { wordsOf } from '../../content/vocabulary.ts'
import { lessonsWithWords } from '../../content/wordChapters.ts'
import { samplesOf, textbookText } from './voices.mjs'

const [folder, ...others] = process.argv.slice(2)
const here = fileURLToPath(new URL('..', import.meta.url))
const versions = await Promise.all([here, ...others].map(async path => (await import(resolve(path, 'assessment.ts'))).assess))

const RATE = 16000
const FILES = fileURLToPath(new URL('../../content/files', import.meta.url))
let seed = 1
const chance = () => (seed = seed * 48271 % 2147483647) / 2147483647
const seconds = (length, valueAt) => Float32Array.from({ length: length * RATE }, (_, i) => valueAt(i))

/** The power of each fiftieth of a second. */
const powersOf = samples => Array.from({ length: samples.length / 320 }, (_, i) => samples.subarray(i * 320, i * 320 + 320).reduce((sum, value) => sum + value ** 2, 0))

/** The power of its loud moments. */
function loudness(samples) {
  const powers = powersOf(samples).sort((a, b) => a - b)
  return powers[Math.floor(powers.length * 0.9)]
}

/** Without the silence before and after, in which some files hiss. */
function voiced(samples) {
  const [powers, least] = [powersOf(samples), loudness(samples) / 150]
  return samples.subarray(320 * powers.findIndex(power => power > least), 320 * (powers.findLastIndex(power => power > least) + 1))
}

// What sounds beside the reader.
const readers = ['jing-ye-si/ling-lan', 'bai-mei/ling-lan'].map(name => samplesOf(`${FILES}/yw-static/readings/${name}.mp3`))
const talk = (...voices) => (length) => {
  const starts = voices.map(voice => Math.floor(chance() * voice.length))
  return seconds(length, i => voices.reduce((sum, voice, k) => sum + voice[(starts[k] + i) % voice.length], 0))
}
function fan(length) {
  let low = 0
  return seconds(length, () => low = 0.98 * low + chance() - 0.5)
}
const rain = length => seconds(length, () => (chance() - 0.5) * (chance() < 0.01 ? 5 : 1))
function traffic(length) {
  const [noise, start] = [fan(length), 20 * chance()]
  return noise.map((value, i) => value * 10 ** (0.3 * Math.sin(start + 1.5 * i / RATE)))
}
function clatter(length) {
  const sound = seconds(length, () => 0)
  for (let at = 0; at < length; at += 0.2 + 0.7 * chance()) {
    const [hertz, fade] = [[1, 1, 1].map(() => 800 + 4500 * chance()), 15 + 40 * chance()]
    for (let i = 0; i < 0.3 * RATE; i++) sound[Math.floor(at * RATE) + i] += Math.exp(-fade * i / RATE) * hertz.reduce((sum, value) => sum + Math.sin(2 * Math.PI * value * i / RATE), chance() - 0.5)
  }
  return sound
}

const below = (name, sound, ...decibels) => decibels.map(down => [`${name} ${down} dB below`, { sound, down }])
const rooms = Object.fromEntries([
  ['quiet', {}],
  ['quiet, after "嗯…"', { first: `${folder}/en1.mp3` }],
  ...below('fan', fan, 25, 15, 10),
  ...below('rain', rain, 15),
  ...below('traffic', traffic, 25, 15, 10),
  ...below('one talks', talk(readers[0]), 20, 16, 10),
  ...below('two talk', talk(...readers), 20, 16, 10),
  ...below('clatter', clatter, 6),
  ...[['quiet', {}], ...below('fan', fan, 25, 15), ...below('traffic', traffic, 15), ...below('one talks', talk(readers[0]), 16), ...below('two talk', talk(...readers), 16), ...below('clatter', clatter, 6)]
    .map(([name, room]) => [`${name}, runs on to 10 s`, { ...room, runsOn: true }]),
])

function inRoom(reading, { first, sound, down, runsOn }, voice = 1) {
  const samples = first ? together([voiced(samplesOf(first)), reading], 0.4) : reading
  const length = Math.max(runsOn ? 10 : 0, samples.length / RATE + 1.6)
  const noise = sound?.(length) ?? seconds(length, () => 0)
  const share = sound ? Math.sqrt(loudness(samples) / loudness(noise)) * 10 ** (-down / 20) : 0
  return noise.map((value, i) => share * value + voice * (samples[i - 0.8 * RATE] ?? 0) + 0.001 * (chance() - 0.5))
}

const encoder = await createMp3Encoder()
/** As the app sends it. */
function recorded(samples) {
  encoder.configure({ sampleRate: RATE, channels: 1, bitrate: 32 })
  return Buffer.concat([Buffer.from(encoder.encode([samples])), Buffer.from(encoder.finalize())])
}

// Who reads what.
const some = (all, count) => all.filter((_, i) => Math.floor(i * count / all.length) !== Math.floor((i - 1) * count / all.length))
const together = (parts, pause) => Float32Array.from(parts.flatMap((part, i) => [...i ? new Float32Array(pause * RATE) : [], ...part]))
// Some files hold no sound.
const exists = file => statSync(file, { throwIfNoEntry: false })?.size > 1000
const isHeard = ([, , samples]) => samples.length > 0
const theirs = syllable => `${folder}/${syllable.replace('v', 'ü')}.mp3`

const words = [...new Map(lessonsWithWords.flatMap(({ tables }) => wordsOf(tables)).map(word => [word.value, word])).values()]
  .filter(({ value, syllables }) => /^\p{Script=Han}{2,4}$/u.test(value) && exists(FILES + soundOf(syllables)) && syllables.map(toneDigits).every(syllable => exists(theirs(syllable))))
const chosen = [...words.filter(({ value }) => ['太阳', '礼物', '家谱', '妈妈'].includes(value)), ...some(words, 14)]
const long = some(words.filter(({ syllables }) => syllables.length > 2), 18)
const characters = some(readdirSync(folder).filter(file => /^[a-zü]*[aeiouü][a-z]*[1-4]\.mp3$/.test(file) && exists(`${folder}/${file}`)).map(file => file.replace('.mp3', '')), 40)
const own = some(readdirSync(`${FILES}/yw-static/mp3/syllables`).filter(file => /[1-4]\.mp3$/.test(file)).map(file => file.replace('.mp3', '')), 20)

const spell = (syllables, pause) => together(syllables.map(syllable => voiced(samplesOf(theirs(syllable)))), pause)
const spelled = (word, pause) => ['word', word.value, spell(word.syllables.map(toneDigits), pause)]
const poems = some(texts.filter(isPoem).map(({ name }) => textbookText(name)).filter(({ clauses }) => clauses.flat().length < 30 && clauses.flat().every(syllable => exists(theirs(syllable)))), 16)
const readings = {
  'characters': [
    ...characters.map(name => ['phoneme', name, samplesOf(`${folder}/${name}.mp3`)]),
    ...own.map(name => ['phoneme', name.replace('v', 'ü'), samplesOf(`${FILES}/yw-static/mp3/syllables/${name}.mp3`)]),
  ].filter(isHeard),
  'words': [
    ...chosen.map(word => spelled(word, 0.05)),
    ...chosen.map(({ value, syllables }) => ['word', value, samplesOf(FILES + soundOf(syllables))]),
  ],
  'words, said twice': chosen.map((word) => {
    const [mode, refText, samples] = spelled(word, 0.05)
    return [mode, refText, together([samples, samples], 0.5)]
  }),
  'long words, one character at a time': long.map(word => spelled(word, 0.5)),
  'poems, one character at a time': poems.map(({ refText, clauses }) => ['chapter', refText, spell(clauses.flat(), 0.5)]),
}

/** Whoever is refused has no points. */
async function pointsOf(assess, mode, refText, recording) {
  try {
    return (await assess({ mode, refText, looseness: 9 }, recording)).overall
  }
  catch (error) {
    if (error.status) return 0
    throw error
  }
}

console.log('| room | read | right: below 80 / 0 points | others: 60 or less | nobody: any points | ms of a core |\n| --- | --- | --- | --- | --- | --- |')
for (const [room, how] of Object.entries(rooms)) {
  for (const [kind, all] of Object.entries(readings).filter(([kind]) => new RegExp(process.env.ONLY ?? '').test(`${room}: ${kind}`))) {
    const counts = versions.map(() => ({ low: 0, none: 0, noticed: 0, imagined: 0, time: 0 }))
    for (const [i, [mode, refText, samples]] of all.entries()) {
      seed = i + 1
      const recording = recorded(inRoom(samples, how))
      const empty = recorded(inRoom(samples, how, 0))
      const unread = all.filter(([, text]) => text !== refText)
      const [, other] = unread[(i + (unread.length >> 1)) % unread.length]
      for (const [k, assess] of versions.entries()) {
        const before = process.cpuUsage()
        const points = await pointsOf(assess, mode, refText, recording)
        const { user, system } = process.cpuUsage(before)
        counts[k].time += (user + system) / 1000
        counts[k].low += points < 80
        counts[k].none += points === 0
        counts[k].noticed += await pointsOf(assess, mode, other, recording) <= 60
        counts[k].imagined += await pointsOf(assess, mode, refText, empty) > 0
      }
    }
    const cells = value => counts.map(value).join(', ')
    console.log(`| ${room} | ${all.length} ${kind} | ${cells(({ low, none }) => `${low} / ${none}`)} | ${cells(({ noticed }) => noticed)} | ${cells(({ imagined }) => imagined)} | ${cells(({ time }) => Math.round(time / all.length))} |`)
  }
}
