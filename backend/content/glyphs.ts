import { readFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'

interface Glyph { strokes: string[], medians: number[][][], radStrokes?: number[] }

/** The package with the outline of every stroke, beside the licence that goes with it. */
export const glyphFolder = dirname(fileURLToPath(import.meta.resolve('hanzi-writer-data/package.json')))

// In these characters the package has two neighbours in the wrong order: the place of the first, counted from 0.
const swapped = { 盖: 4, 滚: 5, 肠: 4 }

const exchange = <T>(items: T[], at: number) => [...items.slice(0, at), items[at + 1], items[at], ...items.slice(at + 2)]

export function glyph(character: string): Glyph {
  const glyph = JSON.parse(readFileSync(`${glyphFolder}/${character}.json`, 'utf8')) as Glyph
  const at = swapped[character as keyof typeof swapped]
  return at === undefined ? glyph : { ...glyph, strokes: exchange(glyph.strokes, at), medians: exchange(glyph.medians, at) }
}

export const mendedGlyphs = Object.keys(swapped)
