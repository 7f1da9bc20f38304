// Draws the little film of 咏鹅: a goose swims while the poem is read, one line after the other.
//
//   node scripts/pictures/goose-film.mjs
//
// Needs ffmpeg and a Chinese font; the result is committed.
import { spawnSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import { drawing } from './drawing.mjs'

const FRAMES_A_SECOND = 12
/**
 * Resolved from the place of this script, so it can be started from any directory.
 */
const at = path => fileURLToPath(new URL(`../../backend/content/${path}`, import.meta.url))
const json = path => JSON.parse(readFileSync(at(path), 'utf8'))

/**
 * Only one mark at the very end is removed; punctuation within a line stays.
 */
const lines = json('texts/yong-e.json').paragraphs.map(([words]) => words.replace(/[，。]$/, ''))
const { length, starts } = json('readings/yong-e.json')['ling-lan']
const goose = drawing('goose')

/**
 * One swell is 80 wide and nine of them make 720. Shifts from 0 to 80 always cover the 480 of the
 * picture, and wrapping at 80 does not show.
 */
const wave = (y, shift, colour) => `<path d="M${-80 + shift} ${y}${'q20-9 40 0t40 0'.repeat(9)}V270H-80Z" fill="${colour}"/>`

function swimming(t) {
  const neck = `rotate(${Math.sin(t * 2.2) * 5} 146 116)`
  const feet = `rotate(${Math.sin(t * 6) * 16} 110 150)`
  return goose.replace(/<\/?svg[^>]*>/g, '').replace('id="neck"', `transform="${neck}"`).replace('id="feet"', `transform="${feet}"`)
}

function frame(t) {
  // A line appears 100 ms before it is spoken: a start of 2000 shows from 1.9 s. Before the first
  // start the index is -1, which finds nothing and leaves the title. Starts and lines must match
  // by position.
  const line = lines[starts.findLastIndex(([start]) => start <= t * 1000 + 100)] ?? '咏鹅'
  const x = 60 + t / (length / 1000) * 170
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 480 270">
    <rect width="480" height="270" fill="#cdeffb"/><circle cx="410" cy="52" r="26" fill="#ffc53d"/>
    <path d="M0 150c70-50 150-44 220-14s180 20 260-16v80H0Z" fill="#8fe0b9"/>
    ${wave(168, (t * 14) % 80, '#5bbdf0')}
    <g transform="translate(${x} ${78 + Math.sin(t * 2) * 3}) scale(.78)">${swimming(t)}</g>
    ${wave(192, (t * 22) % 80, '#4fb3ef').replace('/>', ' opacity=".72"/>')}
    <rect x="120" y="218" width="240" height="40" rx="20" fill="#fff" opacity=".92"/>
    <text x="240" y="246" font-family="Noto Serif CJK SC" font-weight="bold" font-size="24" text-anchor="middle" fill="#007a60">${line}</text>
  </svg>`
}

const frames = mkdtempSync(`${tmpdir()}/voxbell-film-`)
for (let i = 0; i < length / 1000 * FRAMES_A_SECOND; i++) {
  // Four digits counted from 0, as the %04d in the ffmpeg call expects.
  writeFileSync(`${frames}/${String(i).padStart(4, '0')}.png`, new Resvg(frame(i / FRAMES_A_SECOND), { fitTo: { mode: 'width', value: 480 }, font: { loadSystemFonts: true } }).render().asPng())
}
// ffmpeg does not create missing directories.
mkdirSync(at('files/yw-static/videos'), { recursive: true })
const film = ['-v', 'error', '-y', '-framerate', `${FRAMES_A_SECOND}`, '-i', `${frames}/%04d.png`, '-i', at('files/yw-static/readings/yong-e/ling-lan.mp3'),
  '-c:v', 'libx264', '-pix_fmt', 'yuv420p', '-preset', 'veryslow', '-crf', '27', '-c:a', 'aac', '-b:a', '40k', '-movflags', '+faststart', at('files/yw-static/videos/yong-e.mp4')]
/**
 * A failing ffmpeg gives a status instead of throwing, so the frames are removed before the
 * failure becomes the exit code.
 */
const { status } = spawnSync('ffmpeg', film, { stdio: 'inherit' })
rmSync(frames, { recursive: true })
process.exitCode = status
