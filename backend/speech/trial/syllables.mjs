// How many right syllables the service doubts, and how many others it notices, on a speaker whom the ear has never heard:
//
//   npm install --prefix /tmp/voice cnchar-data
//   npx tsx backend/speech/trial/syllables.mjs /tmp/voice/node_modules/cnchar-data/voice      a folder with hao3.mp3 and the like
import { readdirSync, statSync } from 'node:fs'
import { assess } from '../assessment.ts'
import { record } from './voices.mjs'

const [folder] = process.argv.slice(2)
// Some files of that package hold no sound.
const names = readdirSync(folder)
  .filter(file => /^[a-zü]*[aeiouü][a-z]*[1-4]\.mp3$/.test(file) && statSync(`${folder}/${file}`).size > 1000)
  .map(file => file.replace('.mp3', ''))

const higher = factor => [`asetrate=${16000 * factor}`, 'aresample=16000', `atempo=${1 / factor}`]
const ways = {
  'plain': [],
  'as a child': higher(1.2),
  'as a small child': higher(1.4),
  'by telephone': ['highpass=300', 'lowpass=3400', 'lowpass=3400'],
}

/** Every 5th syllable, and the one that lies half the alphabet away. */
const STEP = 5

async function outcome(recording, refText) {
  const { overall, syllables: [{ phonemes }] } = await assess({ mode: 'phoneme', refText, looseness: 9 }, recording)
  return { isLow: overall <= 60, isWeak: phonemes.some(({ score }) => score < 85) }
}

const share = (outcomes, name) => Math.round(1000 * outcomes.filter(one => one[name]).length / outcomes.length) / 10
const summary = outcomes => `${share(outcomes, 'isLow')} / ${share(outcomes, 'isWeak')}`

console.log('| in 100: 60 points or less / marked weak | right | another syllable |\n| --- | --- | --- |')
for (const [way, filters] of Object.entries(ways)) {
  const [right, other] = [[], []]
  for (let i = 0; i < names.length; i += STEP) {
    const recording = record(`${folder}/${names[i]}.mp3`, filters)
    right.push(await outcome(recording, names[i]))
    other.push(await outcome(recording, names[(i + (names.length >> 1)) % names.length]))
  }
  console.log(`| ${way} | ${summary(right)} | ${summary(other)} |`)
}
