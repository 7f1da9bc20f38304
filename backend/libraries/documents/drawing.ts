import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { renderAsync, Resvg } from '@resvg/resvg-js'

// Every page is drawn once, as SVG. Pictures, PDFs and slides are made from it, so what was looked at is what gets printed.

/** The Kai font, and nothing of the machine that draws. */
export const font = {
  loadSystemFonts: false,
  fontFiles: [fileURLToPath(new URL('../../assets/fonts/VoxbellKai.ttf', import.meta.url))],
  defaultFontFamily: 'LXGW WenKai',
}

export const colors = { ink: '#2f3a3a', soft: '#6b7676', green: '#00a07e', pale: '#e8f7f3', grid: '#8fcfc0', trace: '#c3cccc', paper: '#ffffff', sun: '#fff4d6' }

const escapes: Record<string, string> = { '<': '&lt;', '>': '&gt;', '&': '&amp;', '"': '&quot;' }

interface Writing { size?: number, fill?: string, anchor?: 'start' | 'middle' | 'end' }

export const write = (x: number, y: number, words: string, { size = 16, fill = colors.ink, anchor = 'start' }: Writing = {}) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" text-anchor="${anchor}" xml:space="preserve">${words.replace(/[<>&"]/g, mark => escapes[mark]!)}</text>`

const NARROW = /[fijlrt]/
/** Roughly, in the Kai font. */
const widthOf = (letters: string) => [...letters.normalize('NFD')].reduce((sum, letter) => sum + (letter >= '\u0300' ? 0 : NARROW.test(letter) ? 0.33 : 0.58), 0)

/** Pinyin over the middle of its character. Where it would touch its neighbours, it is set a little narrower. */
export function syllable(x: number, y: number, py: string, room: number, { size = 16, fill = colors.ink }: Omit<Writing, 'anchor'> = {}): string {
  if (!py) return ''
  const narrower = Math.min(1, (room / size - 0.4) / widthOf(py))
  return `<g transform="translate(${x} 0) scale(${narrower.toFixed(3)} 1)">${write(0, y, py, { size, fill, anchor: 'middle' })}</g>`
}

export const line = (x1: number, y1: number, x2: number, y2: number, stroke = colors.grid, width = 1) =>
  `<path d="M${x1} ${y1}L${x2} ${y2}" stroke="${stroke}" stroke-width="${width}"/>`

/** The square in which a character is written, with its two dashed guides. */
export const square = (x: number, y: number, size: number) => `<g fill="none" stroke="${colors.grid}">
  <path d="M${x} ${y + size / 2}h${size}M${x + size / 2} ${y}v${size}" stroke-width=".6" stroke-dasharray="3 2.5"/><rect x="${x}" y="${y}" width="${size}" height="${size}"/></g>`

const mascots = new URL('../../../src/artwork/mascot/', import.meta.url)

export const mascot = (name: 'reading' | 'writing' | 'cheering', x: number, y: number, size: number) =>
  readFileSync(new URL(`${name}.svg`, mascots), 'utf8').replace(/ width="\d+" height="\d+"/, ` x="${x}" y="${y}" width="${size}" height="${size}"`)

export const page = (width: number, height: number, content: string, background = colors.paper) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect width="${width}" height="${height}" fill="${background}"/>${content}</svg>`

export const picture = async (drawing: string, width: number): Promise<Buffer> =>
  (await renderAsync(drawing, { font, fitTo: { mode: 'width', value: width } })).asPng()

/** The same drawing in its simplest form: only paths and moved groups, and the letters as outlines. */
export const outlines = (drawing: string): string => new Resvg(drawing, { font }).toString()
