import { readFileSync } from 'node:fs'
import { illustrationOf } from '../../content/illustrations/index.ts'
import { HEIGHT as ILLUSTRATION_HEIGHT, WIDTH as ILLUSTRATION_WIDTH } from '../../content/illustrations/kit/ink.ts'
import { sceneOf } from '../../content/poemPictures.ts'
import type { Text } from '../../content/texts.ts'
import { mascot } from '../documents/drawing.ts'
import { CENTRE, FOOT, HEIGHT, type Sheet, speak, WIDTH } from './sheet.ts'

const drawn = (name: string) => readFileSync(new URL(`../../content/covers/${name}.svg`, import.meta.url), 'utf8').replace(/^<svg[^>]*>|<\/svg>\s*$/g, '')

const landscapes = [1, 2, 3, 4, 5, 6].map(grade => drawn(`grade-${grade}`))
const seasons = [drawn('autumn'), drawn('spring')]
const junior = drawn('junior')

const [LOWEST, HIGHEST] = [220, 420]
const GAP = 20
/** What the lowest picture takes of a page. */
export const LOWEST_PICTURE = LOWEST + GAP

/** How much is left of a page below its text, if it is enough for a picture. */
function roomBelow(top: number): number {
  const height = Math.min(FOOT - top - GAP, HIGHEST)
  return height < LOWEST ? 0 : height
}

interface Picture { drawing: string, width: number, height: number }

/** The text's own picture, or else that of its theme at the end. */
function pictureFor(text: Text, paragraph: number): Picture | undefined {
  const own = illustrationOf(text, paragraph)
  if (own) return { drawing: own, width: ILLUSTRATION_WIDTH, height: ILLUSTRATION_HEIGHT }
  const theme = paragraph === text.paragraphs.length && sceneOf(text)
  return theme ? { drawing: drawn(`theme-${theme}`), width: 300, height: 300 } : undefined
}

/** A picture can be tapped, but has nothing to say. */
function show(sheet: Sheet, { drawing, width, height }: Picture, y: number, high: number): void {
  const wide = high * width / height
  const x = CENTRE - wide / 2
  sheet.drawing += `<clipPath id="frame"><rect x="${x}" y="${y}" width="${wide}" height="${high}" rx="36"/></clipPath>
    <g clip-path="url(#frame)"><svg x="${x}" y="${y}" width="${wide}" height="${high}" viewBox="0 0 ${width} ${height}">${drawing}</svg></g>`
  speak(sheet, '', '插图', { x1: x, y1: y, x2: x + wide, y2: y + high })
}

/** How high the picture gets that stands below a paragraph, if there is one and room for it. */
export const sceneryBelow = (text: Text, paragraph: number, top: number): number => pictureFor(text, paragraph) ? roomBelow(top) : 0

/** Puts the picture that goes with a text, or with the paragraph that stands last on a page, right below it. */
export function withScenery(sheet: Sheet, text: Text, top: number, paragraph: number): void {
  const [picture, high] = [pictureFor(text, paragraph), roomBelow(top)]
  if (picture && high) show(sheet, picture, top + GAP, high)
}

/** The bell learns along. */
export function withMascot(sheet: Sheet, top: number): void {
  if (roomBelow(top)) sheet.drawing += mascot('writing', CENTRE - 130, FOOT - 260, 260)
}

/** What stands behind the title on a book's cover. */
export const coverScenery = ({ stage_id, grade_id, term }: { stage_id: number, grade_id: number, term: number }) =>
  `<svg width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 300 420">${stage_id === 1 ? landscapes[grade_id - 1] : junior}${seasons[term - 1] ?? ''}</svg>`
