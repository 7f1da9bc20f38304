import type { EbookClip } from '../../../src/libraries/reader/answers.ts'
import { type Cell, isHanzi } from '../../content/texts.ts'
import type { Whole } from '../../family.ts'
import { syllable } from '../documents/drawing.ts'

// A printed page in units of its own. What is drawn on it also says where it can be tapped.

export const WIDTH = 1000
export const HEIGHT = 1400
const MARGIN = 80
export const ROOM = WIDTH - 2 * MARGIN
export const CENTRE = WIDTH / 2
/** Below it stands the page's number. */
export const FOOT = 1300

export type Clip = Whole<EbookClip>
export interface Box { x1: number, y1: number, x2: number, y2: number }

export interface Sheet {
  drawing: string
  clips: Clip[]
  regions: (Box & { pcno: number })[]
}

export const newSheet = (drawing = ''): Sheet => ({ drawing, clips: [], regions: [] })

/** Lets an area speak. Without an address it can be tapped and stays silent. */
export function speak(sheet: Sheet, zurl: string, zc: string, box: Box): void {
  sheet.regions.push({ ...box, pcno: sheet.clips.length })
  sheet.clips.push({ zurl, zc })
}

export const words = (x: number, y: number, size: number, text: string, colour = '#333') =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}" text-anchor="middle">${text}</text>`

export interface RowStyle { size: number, pitch: number, pinyin: boolean, colour?: string }

/** How high letters stand above their line, with their pinyin. */
export const heightOf = ({ size, pinyin }: RowStyle) => pinyin ? size * 1.45 : size * 0.9
export const pinyinSize = (size: number) => Math.max(34, size * 0.46)

/** Quotation marks stand beside what they enclose. */
const MARKS = new Map([['“', 0.25], ['‘', 0.25], ['”', -0.25], ['’', -0.25]])

/** Characters side by side, each in the middle of its own place. `x` is where the first place begins. */
export function row(cells: Cell[], x: number, y: number, { size, pitch, pinyin, colour = '#333' }: RowStyle): string {
  const middle = (place: number) => x + (place + 0.5) * pitch
  const characters = `<text y="${y}" x="${cells.map(({ text }, place) => middle(place + (MARKS.get(text) ?? 0))).join(' ')}" font-size="${size}" fill="${colour}" text-anchor="middle">${cells.map(({ text }) => text).join('')}</text>`
  if (!pinyin) return characters
  return characters + cells.map(({ text, py }, place) => isHanzi(text) ? syllable(middle(place), y - size, py, pitch, { size: pinyinSize(size), fill: '#6b7a75' }) : '').join('')
}
