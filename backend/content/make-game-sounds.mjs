// Plays the music of the word games and their signals: right, wrong, and the tick of a countdown. Also how a challenge between pupils ended.
//
//   node backend/content/make-game-sounds.mjs
//
// Needs ffmpeg. The results are committed.
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { here, run } from './voice.mjs'

const RATE = 22050
const BEAT = 60 / 116

const STEPS = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }
const pitch = note => 440 * 2 ** ((STEPS[note[0]] + 12 * (Number(note[1]) + 1) - 69) / 12)

/** Instruments: loudness after `t` seconds of a note. */
const marimba = (hertz, t) => Math.exp(-7 * t) * (Math.sin(2 * Math.PI * hertz * t) + 0.35 * Math.exp(-18 * t) * Math.sin(8 * Math.PI * hertz * t))
const bass = (hertz, t) => Math.exp(-3.5 * t) * (Math.sin(2 * Math.PI * hertz * t) + 0.2 * Math.sin(4 * Math.PI * hertz * t))
const bell = (hertz, t) => Math.exp(-5 * t) * (Math.sin(2 * Math.PI * hertz * t) + 0.3 * Math.exp(-6 * t) * Math.sin(2 * Math.PI * 2.76 * hertz * t))
const shaker = (_, t) => Math.exp(-60 * t) * (Math.random() * 2 - 1)

/** Mixes [instrument, hertz, start, volume] notes. What rings on beyond the end sounds at the beginning, so that the music can go round. */
function mix(notes, seconds, goesRound) {
  const samples = new Float32Array(Math.round(seconds * RATE))
  for (const [instrument, hertz, start, volume] of notes) {
    const first = Math.round(start * RATE)
    for (let i = 0; i < 1.5 * RATE; i++) {
      if (first + i >= samples.length && !goesRound) break
      samples[(first + i) % samples.length] += volume * instrument(hertz, i / RATE)
    }
  }
  return samples
}

function save(name, samples, bitrate, folder = 'files/yw-static/mp3/games') {
  const raw = `${tmpdir()}/voxbell-${process.pid}.pcm`
  writeFileSync(raw, Buffer.from(samples.buffer))
  mkdirSync(here(folder), { recursive: true })
  run('ffmpeg', ['-v', 'error', '-y', '-f', 'f32le', '-ar', RATE, '-ac', 1, '-i', raw, '-af', 'alimiter=limit=0.8:level=0', '-b:a', bitrate, '-map_metadata', -1, here(`${folder}/${name}.mp3`)])
  rmSync(raw)
}

// A bar has eight places for the melody; a dot is a rest.
const tune = `
  E5 . G5 . E5 D5 C5 .   D5 . G5 . D5 . B4 .   C5 . E5 . A5 G5 E5 .   F5 . A5 . G5 F5 D5 .
  E5 . G5 . C6 . G5 .    A5 . G5 . E5 . D5 .   F5 E5 D5 . A4 . D5 .   G5 . D5 . G4 . . .
  E5 . G5 . E5 D5 C5 .   D5 . G5 . D5 . B4 .   C5 . E5 . A5 G5 E5 .   F5 . A5 . C6 A5 F5 .
  G5 . E5 . C5 . E5 .    G5 A5 G5 . E5 . C5 .  D5 . F5 . E5 . D5 .    C5 . G4 . C5 . . .`.trim().split(/\s+/)
const chords = ['C3 G3', 'G2 D3', 'A2 E3', 'F2 C3', 'C3 G3', 'A2 E3', 'D3 A3', 'G2 D3', 'C3 G3', 'G2 D3', 'A2 E3', 'F2 C3', 'C3 G3', 'A2 E3', 'G2 D3', 'C3 G3']

save('music', mix([
  ...tune.flatMap((note, i) => note === '.' ? [] : [[marimba, pitch(note), i * BEAT / 2, 0.24]]),
  ...chords.flatMap((chord, bar) => chord.split(' ').map((note, half) => [bass, pitch(note), (4 * bar + 2 * half) * BEAT, 0.26])),
  ...chords.flatMap((_, bar) => [1, 3].map(beat => [shaker, 0, (4 * bar + beat) * BEAT, 0.07])),
], chords.length * 4 * BEAT, true), '48k')
save('match', mix([[bell, pitch('G5'), 0, 0.3], [bell, pitch('C6'), 0.07, 0.3], [bell, pitch('E6'), 0.14, 0.3]], 0.7), '32k')
save('miss', mix([[marimba, pitch('E3'), 0, 0.6], [marimba, pitch('C3'), 0.11, 0.6]], 0.45), '32k')
save('tick', mix([[marimba, pitch('C6'), 0, 0.5], [shaker, 0, 0, 0.12]], 0.25), '32k')

const ending = (name, notes, seconds) => save(name, mix(notes.split(' ').map((note, i) => [bell, pitch(note), i * 0.16, 0.3]), seconds), '32k', '../assets/pk')
ending('win', 'C5 E5 G5 C6 G5 C6', 1.9)
ending('draw', 'E5 G5 E5 G5', 1.4)
ending('lose', 'G5 E5 D5 C5', 1.5)
