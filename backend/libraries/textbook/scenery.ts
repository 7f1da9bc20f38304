import { readFileSync } from 'node:fs'
import { sceneOf } from '../../content/poemPictures.ts'
import type { Text } from '../../content/texts.ts'
import { mascot } from '../documents/drawing.ts'
import { CENTRE, FOOT, HEIGHT, type Sheet, speak, WIDTH } from './sheet.ts'

const drawn = (name: string) => readFileSync(new URL(`../../content/covers/${name}.svg`, import.meta.url), 'utf8').replace(/^<svg[^>]*>|<\/svg>\s*$/g, '')

const landscapes = [1, 2, 3, 4, 5, 6].map(grade => drawn(`grade-${grade}`))
const seasons = [drawn('autumn'), drawn('spring')]
const junior = drawn('junior')

const [LOWEST, HIGHEST] = [250, 420]

/** How much is left of a page below its text, if it is enough for a picture. */
function roomBelow(top: number): number {
  const height = Math.min(FOOT - top - 20, HIGHEST)
  return height < LOWEST ? 0 : height
}

/** Puts a picture that goes with the text below it. It can be tapped, but has nothing to say. */
export function withScenery(sheet: Sheet, text: Text, top: number): void {
  const [name, side] = [sceneOf(text), roomBelow(top)]
  if (!name || !side) return
  const [x, y] = [CENTRE - side / 2, FOOT - side]
  sheet.drawing += `<clipPath id="frame"><rect x="${x}" y="${y}" width="${side}" height="${side}" rx="36"/></clipPath>
    <g clip-path="url(#frame)"><svg x="${x}" y="${y}" width="${side}" height="${side}" viewBox="0 0 300 300">${drawn(`theme-${name}`)}</svg></g>`
  speak(sheet, '', '插图', { x1: x, y1: y, x2: x + side, y2: FOOT })
}

/** The bell learns along. */
export function withMascot(sheet: Sheet, top: number): void {
  if (roomBelow(top)) sheet.drawing += mascot('writing', CENTRE - 130, FOOT - 260, 260)
}

/** What stands behind the title on a book's cover. */
export const coverScenery = ({ stage_id, grade_id, term }: { stage_id: number, grade_id: number, term: number }) =>
  `<svg width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 300 420">${stage_id === 1 ? landscapes[grade_id - 1] : junior}${seasons[term - 1] ?? ''}</svg>`
