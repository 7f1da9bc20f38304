// How well the tones of single characters are heard, on recordings of people:
//
//   apt-get download gcin-voice && dpkg -x gcin-voice_*.deb voices
//   npx tsx backend/speech/trial/tones.mjs voices/usr/share/gcin-voice/ogg/*/5.ogg
//
// A recording's tone stands in its name (hao3.mp3) or in that of its folder (ㄏㄠ3). Needs ffmpeg.
import { spawnSync } from 'node:child_process'
import { OTHER_TONE } from '../limits.ts'
import { spectrumOf } from '../spectrum.ts'
import { hearSyllables } from '../syllables.ts'
import { heardTone } from '../tones.ts'

const TONES = [1, 2, 3, 4]

/** Zhuyin marks no first tone, and 1 is the neutral one. */
function toneOf(file) {
  const zhuyin = /[ㄅ-ㄩ](\d?)\/[^/]+$/.exec(file)
  return zhuyin ? { '': 1, '1': 0 }[zhuyin[1]] ?? Number(zhuyin[1]) : Number(/(\d)\.\w+$/.exec(file)?.[1]) % 5
}

function melodyIn(file) {
  // The room is measured in the silence around a voice.
  const { stdout } = spawnSync('ffmpeg', ['-v', 'error', '-i', file, '-af', 'adelay=350,apad=pad_dur=0.45', '-ac', '1', '-ar', '16000', '-f', 'f32le', '-'], { maxBuffer: 2 ** 26 })
  const samples = new Float32Array(new Uint8Array(stdout).buffer)
  const { syllables } = hearSyllables(samples, spectrumOf(samples), 1)
  return syllables.sort((one, other) => other.level - one.level)[0]?.melody
}

const share = (all, test) => `${Math.round(100 * all.filter(test).length / all.length)} in 100`
const middle = values => [0.16, 0.5, 0.84].map(part => values.sort((a, b) => a - b)[Math.floor(part * values.length)]?.toFixed(1)).join(' / ')

const recordings = process.argv.slice(2).map(file => ({ tone: toneOf(file), file })).filter(({ tone }) => tone).map(({ tone, file }) => ({ tone, melody: melodyIn(file) }))
for (const tone of TONES) {
  const said = recordings.filter(recording => recording.tone === tone)
  const isDoubted = expected => ({ melody }) => heardTone(melody, { text: '', tone: expected }).off > OTHER_TONE
  const known = said.flatMap(({ melody }) => melody ?? [])
  console.log(`tone ${tone}: ${said.length} recordings, right ones doubted ${share(said, isDoubted(tone))}, taken for another tone than`,
    TONES.filter(other => other !== tone).map(other => `${other}: ${share(said, isDoubted(other))}`).join(', '),
    `(slope ${middle(known.map(({ slope }) => slope))}, bend ${middle(known.map(({ bend }) => bend))})`)
}
