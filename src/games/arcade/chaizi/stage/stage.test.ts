/*
 * Pins the geometry of the stage with exact numbers: the box of a character with its fallbacks,
 * and where spot, hand and tip land on a small page.
 */
import { expect, it } from 'vitest'
import { glyphBox } from './poster'
import { buttonTarget, placeSpotlight, strokeTarget } from './spotlight'

it('measures a character by its outlines, without them by its lines', () => {
  expect(glyphBox({ strokes: ['M 100 -50.5 Q 200 0 300 150 Z'], medians: [] })).toEqual({ centerX: 200, centerY: 49.75, width: 200, height: 200.5 })
  // An outline without numbers hands over to the medians, and the width of the upright line is
  // raised from 0 to 1.
  expect(glyphBox({ strokes: [''], medians: [[[10, 20], [10, 40]]] })).toEqual({ centerX: 10, centerY: 30, width: 1, height: 20 })
  expect(glyphBox({ strokes: [], medians: [] })).toMatchObject({ centerX: 512, width: 1024 })
})

it('lights a stroke generously, and keeps everything on the page', () => {
  const target = strokeTarget({ points: [{ x: 10, y: 50 }, { x: 60, y: 50 }, { x: 90, y: 50 }] }, { left: 20, top: 200, width: 200, height: 200 }, { width: 100, height: 100 })
  // The stroke runs from 40 to 200 on the page: 160 + 36 makes 196. Its height of 0 + 36 is raised
  // to 54.
  expect(target).toEqual({ box: { left: 22, top: 273, width: 196, height: 54 }, hand: { x: 140, y: 300 } })
  const page = { width: 300, height: 500 }
  expect(placeSpotlight(target, page, 72)).toEqual({ spot: target.box, hand: { left: 110, top: 302 }, tip: { left: 16, top: 205, width: 268 } })
  // The box sticks out on both sides, so it moves to 300 - 250 - 8 = 42 and 500 - 44 - 8 = 448.
  expect(placeSpotlight(buttonTarget({ left: 100, top: 490, width: 250, height: 44 }), page, 72))
    .toEqual({ spot: { left: 42, top: 448, width: 250, height: 44 }, hand: { left: 195, top: 422 }, tip: { left: 16, top: 380, width: 268 } })
})
