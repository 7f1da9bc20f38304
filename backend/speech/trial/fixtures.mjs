// Speaks the recordings that the tests listen to: npx tsx backend/speech/trial/fixtures.mjs
import { writeFileSync } from 'node:fs'
import { play, speak, textbookText, voices } from './voices.mjs'

const by = name => voices.find(voice => voice.name === name)
const { clauses } = textbookText('min-nong')
const quickly = { speed: 170 }

const recordings = {
  'girl': speak(clauses, by('girl'), quickly),
  'father': speak(clauses, by('father'), quickly),
  'one-tone': speak(clauses.map(clause => clause.map(syllable => syllable.replace(/\d/, '1'))), by('girl'), quickly),
  'hao3': speak([['hao3']], by('girl')),
  'beeps': play('aevalsrc=0.4*sin(2*PI*700*t)*lt(mod(t\\,0.333)\\,0.15):s=16000:d=6'),
  'noise': play('anoisesrc=color=pink:amplitude=0.3:duration=4:sample_rate=16000'),
}
for (const [name, recording] of Object.entries(recordings)) writeFileSync(new URL(`../fixtures/${name}.mp3`, import.meta.url), recording)
