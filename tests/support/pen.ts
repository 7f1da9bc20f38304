import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Locator, Page } from '@playwright/test'

const { resolve } = createRequire(import.meta.url)

type Point = [x: number, y: number]

/** The middle line of each stroke, in the character's own units: 0 to 1024, upwards from -124 to 900. */
const strokesOf = (character: string): Point[][] => JSON.parse(readFileSync(resolve(`hanzi-writer-data/${character}.json`), 'utf8')).medians

const SIZE = 1024
const TOP = 900
/** Share of the box that stays free on each side. */
const MARGIN = 0.08

async function draw(page: Page, box: Locator, lines: Point[][]): Promise<void> {
  const { x: left, y: top, width } = (await box.boundingBox())!
  const unit = width * (1 - 2 * MARGIN) / SIZE
  const place = ([x, y]: Point): Point => [left + width * MARGIN + x * unit, top + width * MARGIN + (TOP - y) * unit]
  for (const [start, ...way] of lines) {
    await page.mouse.move(...place(start!))
    await page.mouse.down()
    for (const point of way) await page.mouse.move(...place(point))
    await page.mouse.up()
  }
}

/** Writes a character, or some of its strokes, with the mouse. Every second point is enough to be understood. */
export const writeCharacter = (page: Page, box: Locator, character: string, from = 0, to?: number) =>
  draw(page, box, strokesOf(character).slice(from, to).map(line => line.filter((_, index) => index % 2 === 0 || index === line.length - 1)))

/** A small line in a corner, which is a stroke of no character. */
export const scribble = (page: Page, box: Locator) => draw(page, box, [[[100, 100], [150, 90], [200, 100]]])
