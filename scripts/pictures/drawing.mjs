// What the scripts share that draw pictures as PNG. Chinese letters need a Chinese font (fonts-noto-cjk).
import { spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'

const at = path => new URL(path, import.meta.url)

/** For pictures whose letters are all written in the school's font, "Voxbell Kai". */
export const KAI = { fontFiles: [fileURLToPath(at('../../backend/assets/fonts/VoxbellKai.ttf'))], loadSystemFonts: false }

export const colours = {
  green: { soft: '#dcf5ee', mid: '#a9e6d6', deep: '#007a60' },
  sun: { soft: '#fff0c7', mid: '#ffdf8f', deep: '#8a5200' },
  sky: { soft: '#dcf0fc', mid: '#aedcf7', deep: '#1f6391' },
  grape: { soft: '#eae3fc', mid: '#cbbcf5', deep: '#5b3fb0' },
  coral: { soft: '#ffe6e0', mid: '#ffc5b8', deep: '#a8402f' },
}

/** A drawing of the app, as `mascot/hello`. */
export const artwork = name => readFileSync(at(`../../src/artwork/${name}.svg`), 'utf8')

/** A drawing that only these scripts need, as `readers/ling-lan`. */
export const drawing = name => readFileSync(at(`drawings/${name}.svg`), 'utf8')

/** What a drawing consists of, to be put into another one. */
export const inside = svg => svg.replace(/^<svg[^>]*>|<\/svg>\s*$/g, '')

/** A whole drawing as part of another one, `size` high and wide. */
export const placed = (svg, x, y, size) =>
  svg.replace(/^<svg[^>]*>/, tag => `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="${/viewBox="([^"]*)"/.exec(tag)[1]}">`)

export const mascot = (mood, x, y, scale) => `<g transform="translate(${x} ${y}) scale(${scale})">${inside(artwork(`mascot/${mood}`))}</g>`

export const text = (x, y, size, colour, words, { anchor = 'middle', weight = 'bold', family = 'Noto Sans CJK SC' } = {}) =>
  `<text x="${x}" y="${y}" font-family="${family}" font-weight="${weight}" font-size="${size}" fill="${colour}" text-anchor="${anchor}">${words}</text>`

/** The picture of a card in a chat, five to four. */
export const card = ({ colour, title, mood }) => {
  const { soft, mid, deep } = colours[colour]
  return [750, 600, `
    <rect width="750" height="600" fill="${soft}"/>
    <circle cx="112" cy="250" r="36" fill="${mid}"/><circle cx="654" cy="196" r="54" fill="${mid}"/><circle cx="596" cy="290" r="16" fill="${mid}"/>
    <path d="M0 470c220-60 520-60 750 0v130H0Z" fill="${mid}"/>
    ${mascot(mood, 183, 176, 1.6)}
    <rect x="${375 - title.length * 30 - 44}" y="48" width="${title.length * 60 + 88}" height="104" rx="52" fill="#fff"/>
    ${text(375, 121, 60, deep, title)}`]
}

/** Paths count from the back end's folder. */
export function savePng(svg, width, path, font = {}) {
  const file = at(`../../backend/${path}.png`)
  mkdirSync(new URL('.', file), { recursive: true })
  writeFileSync(file, new Resvg(svg, { fitTo: { mode: 'width', value: width }, font }).render().asPng())
  // 255 colours look the same in half the bytes. Without Debian's pngquant the picture stays large.
  spawnSync('pngquant', ['--force', '--ext', '.png', '--skip-if-larger', '--quality', '90-100', '255', fileURLToPath(file)])
}
