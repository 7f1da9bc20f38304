// Plays the music of the games and their signals: right, wrong, and the tick of a countdown. Also how a game or a challenge between pupils ended.
//
//   node backend/content/make-game-sounds.mjs
//
// Needs ffmpeg. The results are committed.
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { here, run } from './voice.mjs'

/**
 * Samples per second. The raw file has no header, so save tells ffmpeg the same number; a mismatch
 * would change pitch and speed.
 */
const RATE = 22050
const BEAT = 60 / 116

/**
 * Semitones above C within an octave.
 */
const STEPS = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }
/**
 * Takes one letter and one octave digit, with no sharps or flats. A4 gives 9 + 12 * 5 = 69, so 440
 * Hz; C5 gives 72, three semitones higher, about 523 Hz.
 */
const pitch = note => 440 * 2 ** ((STEPS[note[0]] + 12 * (Number(note[1]) + 1) - 69) / 12)

/** Instruments: loudness after `t` seconds of a note. */
const marimba = (hertz, t) => Math.exp(-7 * t) * (Math.sin(2 * Math.PI * hertz * t) + 0.35 * Math.exp(-18 * t) * Math.sin(8 * Math.PI * hertz * t))
const bass = (hertz, t) => Math.exp(-3.5 * t) * (Math.sin(2 * Math.PI * hertz * t) + 0.2 * Math.sin(4 * Math.PI * hertz * t))
/**
 * The overtone at 2.76 times the pitch is not a whole multiple, which makes the sound metallic. It
 * fades faster than the base tone.
 */
const bell = (hertz, t) => Math.exp(-5 * t) * (Math.sin(2 * Math.PI * hertz * t) + 0.3 * Math.exp(-6 * t) * Math.sin(2 * Math.PI * 2.76 * hertz * t))
/**
 * Noise without a pitch, so callers pass 0 hertz. Being random, it makes the samples differ from
 * run to run.
 */
const shaker = (_, t) => Math.exp(-60 * t) * (Math.random() * 2 - 1)
/**
 * Five harmonics, each quieter and shorter than the one below: the decay rises from 4 to 16 per
 * second, so a plucked note starts bright and ends soft.
 */
const string = (hertz, t) => [1, 0.55, 0.3, 0.16, 0.1].reduce((sum, volume, i) => sum + volume * Math.exp(-(4 + 3 * i) * t) * Math.sin(2 * Math.PI * (i + 1) * hertz * t), 0)
/**
 * The volume climbs for 1/18 of a second instead of starting at once, like breath. The inner sine
 * adds a vibrato of about five swings a second.
 */
const flute = (hertz, t) => Math.min(1, 18 * t) * Math.exp(-2.6 * t) * (Math.sin(2 * Math.PI * hertz * t + 0.25 * Math.sin(33 * t)) + 0.18 * Math.sin(4 * Math.PI * hertz * t))
/** Its pitch falls while it sounds. */
const drum = (hertz, t) => Math.exp(-9 * t) * Math.sin(2 * Math.PI * hertz * (t + 0.05 * (1 - Math.exp(-30 * t))))

/** Mixes [instrument, hertz, start, volume] notes. What rings on beyond the end sounds at the beginning, so that the music can go round. */
function mix(notes, seconds, goesRound) {
  const samples = new Float32Array(Math.round(seconds * RATE))
  for (const [instrument, hertz, start, volume] of notes) {
    const first = Math.round(start * RATE)
    // A note is cut after one and a half seconds, when the instruments have almost died away. A
    // slower decay would need a longer limit, or notes would end with a click.
    for (let i = 0; i < 1.5 * RATE; i++) {
      // A signal that is played once loses what lies beyond its end, so its length must leave the
      // last note time to fade.
      if (first + i >= samples.length && !goesRound) break
      // Notes are added up without a check, so the sum may exceed 1; the limiter in save catches
      // that.
      samples[(first + i) % samples.length] += volume * instrument(hertz, i / RATE)
    }
  }
  return samples
}

function save(name, samples, bitrate, folder = 'files/yw-static/mp3/games') {
  // The process id keeps two runs at the same time from overwriting each other's samples.
  const raw = `${tmpdir()}/voxbell-${process.pid}.pcm`
  writeFileSync(raw, Buffer.from(samples.buffer))
  mkdirSync(here(folder), { recursive: true })
  // Format, rate and channel count describe the headerless input and so stand before -i. With
  // level=0 the limiter only holds peaks down and doesn't raise quiet sounds afterwards, so the
  // volumes chosen in the mixes keep their meaning.
  run('ffmpeg', ['-v', 'error', '-y', '-f', 'f32le', '-ar', RATE, '-ac', 1, '-i', raw, '-af', 'alimiter=limit=0.8:level=0', '-b:a', bitrate, '-map_metadata', -1, here(`${folder}/${name}.mp3`)])
  rmSync(raw)
}

// A bar has eight places for the melody; a dot is a rest.
const tune = `
  E5 . G5 . E5 D5 C5 .   D5 . G5 . D5 . B4 .   C5 . E5 . A5 G5 E5 .   F5 . A5 . G5 F5 D5 .
  E5 . G5 . C6 . G5 .    A5 . G5 . E5 . D5 .   F5 E5 D5 . A4 . D5 .   G5 . D5 . G4 . . .
  E5 . G5 . E5 D5 C5 .   D5 . G5 . D5 . B4 .   C5 . E5 . A5 G5 E5 .   F5 . A5 . C6 A5 F5 .
  G5 . E5 . C5 . E5 .    G5 A5 G5 . E5 . C5 .  D5 . F5 . E5 . D5 .    C5 . G4 . C5 . . .`.trim().split(/\s+/)
/**
 * One entry for each bar of the tune: 16 here, and 16 * 8 = 128 places above. Each has two bass
 * notes, for the first and third beat.
 */
const chords = ['C3 G3', 'G2 D3', 'A2 E3', 'F2 C3', 'C3 G3', 'A2 E3', 'D3 A3', 'G2 D3', 'C3 G3', 'G2 D3', 'A2 E3', 'F2 C3', 'C3 G3', 'A2 E3', 'G2 D3', 'C3 G3']

// A place in the tune lasts half a beat. The length comes from the chords, 16 * 4 beats or about
// 33 seconds; a longer tune would wrap round and sound over its own beginning.
save('music', mix([
  ...tune.flatMap((note, i) => note === '.' ? [] : [[marimba, pitch(note), i * BEAT / 2, 0.24]]),
  ...chords.flatMap((chord, bar) => chord.split(' ').map((note, half) => [bass, pitch(note), (4 * bar + 2 * half) * BEAT, 0.26])),
  ...chords.flatMap((_, bar) => [1, 3].map(beat => [shaker, 0, (4 * bar + beat) * BEAT, 0.07])),
], chords.length * 4 * BEAT, true), '48k')
// What is right rings out; what is wrong is only mentioned.
save('match', mix([[bell, pitch('G5'), 0, 0.45], [bell, pitch('C6'), 0.07, 0.45], [bell, pitch('E6'), 0.14, 0.45]], 0.7), '32k')
save('miss', mix([[marimba, pitch('E4'), 0, 0.26], [marimba, pitch('C4'), 0.11, 0.26]], 0.45), '32k')
save('tick', mix([[marimba, pitch('C6'), 0, 0.5], [shaker, 0, 0, 0.12]], 0.25), '32k')

/**
 * Notes follow each other every 0.16 seconds. The sixth note of win starts at 0.8, which leaves it
 * 1.1 of the 1.9 seconds to ring.
 */
const ending = (name, notes, seconds) => save(name, mix(notes.split(' ').map((note, i) => [bell, pitch(note), i * 0.16, 0.3]), seconds), '32k', '../assets/pk')
ending('win', 'C5 E5 G5 C6 G5 C6', 1.9)
ending('draw', 'E5 G5 E5 G5', 1.4)
ending('lose', 'G5 E5 D5 C5', 1.5)

const ARCADE = '../assets/arcade/sounds'

/** Two rows of eighths for each bar; a dot is a rest. */
const melody = (instrument, notes, beat, volume) =>
  notes.trim().split(/\s+/).flatMap((note, i) => note === '.' ? [] : [[instrument, pitch(note), i * beat / 2, volume]])

/**
 * Notes in the order a downward stroke meets the strings. Chord names used in a song must be keys
 * here.
 */
const CHORDS = { C: 'G4 C4 E4 C5', G: 'G4 D4 G4 B4', Am: 'A4 C4 E4 A4', F: 'A4 C4 F4 A4', Dm: 'A4 D4 F4 A4', Em: 'G4 E4 G4 B4' }
/** Where in a bar the strings are struck, and whether downwards. */
const STRUM = [[0, true], [1, true], [1.5, false], [2.5, false], [3, true], [3.5, false]]
/**
 * The strings sound 11 ms apart, so the fourth comes 33 ms after the first and the ear hears a
 * stroke, not a block. Upward strokes take the strings in reverse and are softer.
 */
const strummed = (chords, beat) => chords.split(' ').flatMap((chord, bar) => STRUM.flatMap(([at, isDown]) => {
  const strings = CHORDS[chord].split(' ')
  return (isDown ? strings : strings.toReversed()).map((note, i) => [string, pitch(note), (4 * bar + at) * beat + i * 0.011, isDown ? 0.085 : 0.055])
}))

const STROLL = 60 / 108
/**
 * One chord a bar; the 16 must match the 16 bars in the length below, and the rows of the flute.
 */
const strollChords = 'C Am F G C Am F G F C Dm G F G C C'
save('happy-ukulele', mix([
  ...strummed(strollChords, STROLL),
  ...melody(flute, `
    . . . . . . . .        . . . . . . G4 A4      C5 . C5 A4 . A4 C5 .   D5 . . B4 . . G4 .
    E5 . . D5 C5 . G4 .    A4 . C5 . E5 . . .     F5 . E5 C5 . A4 C5 .   B4 . D5 . G5 . . .
    A5 . . G5 F5 . C5 .    G5 . . E5 C5 . G4 .    F4 . A4 . D5 . F5 .    E5 . D5 . B4 . G4 .
    A4 . C5 . F5 . A5 .    G5 . F5 . D5 . B4 .    C5 . G4 . E5 . D5 .    C5 . . . . . . .`, STROLL, 0.12),
  ...strollChords.split(' ').flatMap((_, bar) => [1, 3].map(at => [shaker, 0, (4 * bar + at) * STROLL, 0.06])),
], 16 * 4 * STROLL, true), '40k', ARCADE)

// Other music is turned down by the games; this one plays as it is.
const QUIET = 0.3
const MARCH = 60 / 112
// String and flute have 16 bars of eight places each. The drum is struck four times a bar, the
// shaker on every second beat: half 0 falls on beat 1, half 1 on beat 3. All of it loops after 64
// beats, about 34 seconds.
save('zcrz_bgm_01', mix([
  ...melody(string, `
    A3 . E4 . A4 . E4 .   A3 . E4 . G4 . E4 .   F3 . C4 . A4 . C4 .   G3 . D4 . G4 . D4 .
    A3 . E4 . A4 . E4 .   A3 . E4 . C5 . E4 .   F3 . C4 . A4 . C4 .   E3 . B3 . E4 . G4 .
    D4 . A4 . D5 . A4 .   A3 . E4 . A4 . E4 .   F3 . C4 . A4 . C4 .   G3 . D4 . B4 . D4 .
    A3 . E4 . A4 . E4 .   F3 . C4 . A4 . C4 .   G3 . D4 . G4 . D4 .   A3 . E4 . A4 . . .`, MARCH, 0.2 * QUIET),
  ...melody(flute, `
    . . . . . . . .       . . . . E5 . G5 .     A5 . . G5 E5 . D5 .   E5 . . . D5 . C5 .
    A4 . C5 . D5 . E5 .   . . G5 . E5 . D5 .    C5 . . D5 C5 . A4 .   E5 . . . . . . .
    D5 . . E5 G5 . A5 .   E5 . . . C5 . D5 .    C5 . . A4 C5 . D5 .   D5 . E5 . G5 . . .
    A5 . . G5 E5 . D5 .   C5 . D5 . E5 . G5 .   E5 . . D5 C5 . G4 .   A4 . . . . . . .`, MARCH, 0.2 * QUIET),
  ...Array.from({ length: 16 }, (_, bar) => [[0, 0.5], [1.5, 0.3], [2, 0.45], [3.5, 0.25]].map(([at, volume]) => [drum, 82, (4 * bar + at) * MARCH, volume * QUIET])).flat(),
  ...Array.from({ length: 32 }, (_, half) => [shaker, 0, (2 * half + 1) * MARCH, 0.12 * QUIET]),
], 16 * 4 * MARCH, true), '40k', ARCADE)

/**
 * A plus joins notes that start together: C6+G5+E5 is one step with three bells. Unlike melody, it
 * knows no dot for a rest, and step is the full distance between entries.
 */
const fanfare = (notes, step) => notes.split(' ').flatMap((chord, i) => chord.split('+').map(note => [bell, pitch(note), i * step, 0.24]))
save('xmgh_win', mix(fanfare('G4 C5 E5 G5+E5 E5+C5 C6+G5+E5', 0.15), 2.1), '32k', ARCADE)
// Because melody halves the beat, notes come every 0.14 seconds. The drum falls on the first,
// third and fifth note of the marimba.
save('zhfs_end', mix([...melody(marimba, 'C5 E5 G5 E5 C6', 0.28, 0.4), ...melody(drum, 'C3 . C3 . C3', 0.28, 0.5)], 1.4), '32k', ARCADE)

save('xxl_right', mix([[bell, pitch('G5'), 0, 0.55], [bell, pitch('C6'), 0.06, 0.55]], 0.55), '32k', 'files/yy-static/mp3/game')
save('xxl_error_new', mix([[marimba, pitch('E4'), 0, 0.26], [marimba, pitch('C4'), 0.1, 0.26]], 0.4), '32k', 'files/yy-static/mp3/game')
