import { readFileSync } from 'node:fs'
import { FOOT, HEIGHT, ROOM, type Sheet, speak, WIDTH } from './sheet.ts'

const drawn = (name: string) => readFileSync(new URL(`../../content/covers/${name}.svg`, import.meta.url), 'utf8').replace(/^<svg[^>]*>|<\/svg>\s*$/g, '')

const landscapes = [1, 2, 3, 4, 5, 6].map(grade => drawn(`grade-${grade}`))
const seasons = [drawn('autumn'), drawn('spring')]
const junior = drawn('junior')

const LOWEST = 250

/** Puts a landscape into what is left of a page below its text. It can be tapped, but has nothing to say. */
export function withScenery(sheet: Sheet, id: number, top: number): Sheet {
  const height = Math.min(FOOT - top - 20, 420)
  if (height < LOWEST) return sheet
  const [x1, y1] = [(WIDTH - ROOM) / 2, FOOT - height]
  // The sky of the covers holds their title; their lower half is the landscape.
  const shown = 300 * height / ROOM
  sheet.drawing += `<clipPath id="frame"><rect x="${x1}" y="${y1}" width="${ROOM}" height="${height}" rx="28"/></clipPath>
    <g clip-path="url(#frame)"><svg x="${x1}" y="${y1}" width="${ROOM}" height="${height}" viewBox="0 ${400 - shown} 300 ${shown}">${landscapes[id % landscapes.length]}</svg></g>`
  speak(sheet, '', '插图', { x1, y1, x2: x1 + ROOM, y2: FOOT })
  return sheet
}

/** What stands behind the title on a book's cover. */
export const coverScenery = ({ stage_id, grade_id, term }: { stage_id: number, grade_id: number, term: number }) =>
  `<svg width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 300 420">${stage_id === 1 ? landscapes[grade_id - 1] : junior}${seasons[term - 1] ?? ''}</svg>`
