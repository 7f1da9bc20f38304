/*
 * Paints a character on a sheet and returns the path of the exported file. The bounding box of the
 * glyph decides how far it is scaled and where it is moved, so that it fills the middle whatever
 * its shape. Canvas and background are made once and shared by later drawings, and disposing
 * cancels the token that both waiting steps are given.
 */
import { sharedPictures } from '@/core/config/settings'
import { loadPicture } from '@/core/poster/media'
import { awaitPosterStep } from '@/core/poster/steps'
import { CancelToken } from '@/core/step/cancelToken'
import { GLYPH_SIZE, type GlyphData } from '@/literacy/strokes/glyphs'
import { createCanvas } from '@/platform/canvas'

const WIDTH = 500
const HEIGHT = 400
const ROOM = { width: 400, height: 320 }
const DARK = '#1f1f1f'
const GREY = '#949aa8'

/** Where a character lies in its own coordinates. */
export function glyphBox({ strokes, medians }: GlyphData): { centerX: number, centerY: number, width: number, height: number } {
  // Reads the coordinates as a flat list of x and y in turn, so control points of curves widen the
  // box too.
  const numbers = strokes.flatMap(outline => outline.match(/[-+]?\d+(?:\.\d+)?/g) ?? []).map(Number)
  const points = numbers.length ? numbers : medians.flat(2)
  if (!points.length) return { centerX: GLYPH_SIZE / 2, centerY: GLYPH_SIZE / 2, width: GLYPH_SIZE, height: GLYPH_SIZE }
  // Axis 0 takes the even places, 1 the odd ones. A size of at least 1 keeps the scale finite for
  // a perfectly straight line.
  const extent = (axis: number) => {
    const along = points.filter((_, index) => index % 2 === axis)
    const [low, high] = [Math.min(...along), Math.max(...along)]
    return { center: (low + high) / 2, size: Math.max(1, high - low) }
  }
  const [x, y] = [extent(0), extent(1)]
  return { centerX: x.center, centerY: y.center, width: x.size, height: y.size }
}

/** Draws the character of a level for the cards that friends get. What the pupil has found out about it is dark. */
export function createChaiziPoster() {
  const token = CancelToken()
  let sheet: ReturnType<typeof createCanvas> | undefined
  let background: HTMLImageElement | undefined

  return {
    /** Path of the picture's file; empty when there can't be one. */
    async draw(glyph: GlyphData, selected: readonly number[], isCompleted: boolean): Promise<string> {
      // Without the background the picture is still drawn; since the variable stays undefined, the
      // next drawing tries to load it again.
      background ??= await loadPicture(`${sharedPictures}game/czyx_share_bg.png`, token).catch(() => undefined)
      if (token.cancelled) return ''
      sheet ??= createCanvas(WIDTH, HEIGHT, { destWidth: 2 * WIDTH, destHeight: 2 * HEIGHT })
      const { context, toFile } = sheet
      context.fillStyle = '#f5f7fa'
      context.fillRect(0, 0, WIDTH, HEIGHT)
      // The sheet is reused: without the restore below, the next drawing would start moved and
      // scaled.
      context.save()
      if (background) {
        context.globalAlpha = 0.65
        context.drawImage(background, 0, 0, WIDTH, HEIGHT)
        context.globalAlpha = 1
      }
      const { centerX, centerY, width, height } = glyphBox(glyph)
      // The tighter side decides: a box of 200 by 200.5 allows 2 across but about 1.6 down, so 1.6
      // it is.
      const scale = Math.min(ROOM.width / width, ROOM.height / height)
      // Works on points from the last call back: the box's centre goes to the origin, is scaled
      // with y turned over, as glyphs count upwards, and lands mid-sheet.
      context.translate(WIDTH / 2, HEIGHT / 2)
      context.scale(scale, -scale)
      context.translate(-centerX, -centerY)
      glyph.strokes.forEach((outline, index) => {
        context.fillStyle = isCompleted || selected.includes(index) ? DARK : GREY
        context.fill(new Path2D(outline))
      })
      context.restore()
      return awaitPosterStep(toFile, token).catch(() => '')
    },

    dispose: () => token.cancel(),
  }
}
