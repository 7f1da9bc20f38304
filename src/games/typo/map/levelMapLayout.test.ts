/*
 * Checks the map's geometry against exact numbers, then which levels open for the different shapes
 * of the status answer, and last the map without levels. All cases use pure calls of the layout
 * function, so they share nothing but the three sample levels.
 */
import { expect, test } from 'vitest'
import { layoutTypoLevelMap } from './levelMapLayout'

const levels = [{ id: 301 }, { id: 302, level_no: 2 }, { id: 303 }]
const openOnes = (answer: object, list = levels) => layoutTypoLevelMap(list, answer as never).levels.filter(({ status }) => status === 'unlocked').map(({ id }) => id)

test('three levels without any result', () => {
  const map = layoutTypoLevelMap(levels)
  expect(map.levels.map(({ name, x, y, status }) => [name, x, y, status])).toEqual([['第1关', 65, 300, 'unlocked'], ['第2关', 53, 620, 'locked'], ['第3关', 41, 940, 'locked']])
  // The second piece is the entry from (56, 92) to (68, 220): 12 per cent make 90 units across and
  // 128 up, hence length 156 and angle 35.1.
  expect(map.connectors.map(({ x, bottomY, length, angle }) => [x, bottomY, length, angle])).toEqual([
    [66.5, 219, 83, -15.7], [62, 78, 156, 35.1], [59, 294, 332, -15.7], [47, 614, 332, -15.7], [38, 937, 166, -15.7],
  ])
  // 300 + 2 * 320 + 200 = 1140, and with the first level open at 300 the scroll is 1140 - 300 -
  // 200 = 640.
  expect([map.containerHeight, map.scrollTop]).toEqual([1140, 640])
})

test('a level opens with its own stars or once the one before it is passed', () => {
  const passed = { level_id: 302, stars: 2 }
  for (const answer of [[passed], { statuses: [passed] }, { list: [{ id: '302', stars: '2' }] }, { 302: { stars: 2 } }]) {
    expect(openOnes(answer)).toEqual([301, 302, 303])
  }
  // Without stars, one of these marks is enough to open the following level.
  for (const mark of [{ status: '1' }, { is_passed: true }, { is_done: 1 }]) expect(openOnes({ 301: { stars: 0, ...mark } })).toEqual([301, 302])
  expect(openOnes({ 302: { stars: 0, status: 0 } })).toEqual([301])
  expect(layoutTypoLevelMap(levels, [passed]).scrollTop).toBe(0)
})

test('no levels make an empty map', () => {
  expect(layoutTypoLevelMap([])).toEqual({ levels: [], connectors: [], containerHeight: 500, scrollTop: 300 })
})
