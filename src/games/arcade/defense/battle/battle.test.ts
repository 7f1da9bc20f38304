/*
 * Plays whole battles without any picture and checks single rules of building and aiming. `fight`
 * drives a battle step by step with seeded dice, so a level's outcome depends on nothing but its
 * numbers and the speed of spelling. A change to the numbers of the rules can therefore turn a win
 * into a loss here.
 */
import { describe, expect, it } from 'vitest'
import { Battle } from './battle'
import { DefenseTower } from './defenseTower'
import { defenseDifficulties, LIVES, STEPS, TOWER_PLACES } from './rules'

/** The same battle every time. */
function dice(seed: number) {
  return () => {
    // The modulus is prime, so a seed between 1 and 2147483646 never becomes 0, and each roll lies
    // strictly between 0 and 1.
    seed = (seed * 48271) % 2147483647
    return seed / 2147483647
  }
}

/**
 * In seconds. It ends a battle that is neither won nor lost after 36000 steps.
 */
const LONGEST = 600

function fight(level: keyof typeof defenseDifficulties, secondsPerWord: number): Battle {
  const battle = new Battle(defenseDifficulties[level], dice(7))
  while (!battle.won && !battle.lost && battle.step < LONGEST * STEPS) {
    battle.tick()
    // With `Infinity` the remainder is the step itself, which is at least 1 here, so no word is
    // ever spelled.
    if (battle.step % (secondsPerWord * STEPS) === 0) battle.spelled(3)
  }
  return battle
}

describe.each(['easy', 'normal', 'hard'] as const)('a battle on the level %s', (level) => {
  it.each([4, 1])('is won by whoever spells a word in %i seconds', seconds => expect(fight(level, seconds)).toMatchObject({ won: true, wave: 5 }))
  it('is lost without a right word', () => expect(fight(level, Infinity)).toMatchObject({ lost: true, wave: 2, score: 0 }))
})

// Eight words fill the eight places, eight more raise each tower from 4 to 8 letters, past the 7
// of a golden one, and the 17th finds nothing to improve.
it('builds on every place, then feeds the towers until all are golden', () => {
  const battle = new Battle(defenseDifficulties.easy, dice(3))
  const gains = Array.from({ length: 17 }, () => battle.spelled(4))
  expect(gains).toEqual([...Array(8).fill('built'), ...Array(8).fill('fed'), 'fired'])
  expect(battle.towers.map(({ x }) => x).sort((a, b) => a - b)).toEqual(TOWER_PLACES.map(({ x }) => x))
  expect(battle.towers.every(({ splash }) => splash)).toBe(true)
  expect(battle.lives).toBe(LIVES)
})

it.each([
  [4, { damage: 1.5, fireRate: 45, splash: false, range: 256 }],
  [5, { damage: 3, fireRate: 55, splash: false, range: 280 }],
  [7, { damage: 5, fireRate: 70, splash: true, range: 328 }],
])('gives a tower of %i letters its class', (letters, expected) => {
  expect(new DefenseTower(0, 0, letters, 1)).toMatchObject(expected)
})

// Two letters at scale 1 reach (80 + 24) * 2 = 208 points, so a monster at exactly 208 is out of
// range. The angle then stays as it was last aimed.
it('aims at the nearest monster that is still on its way and nearer than the range', () => {
  const tower = new DefenseTower(0, 0, 2, 1)
  const monster = (x: number, y: number, about = {}) => ({ x, y, alive: true, reached: false, ...about })
  const far = monster(0, 100)
  expect(tower.findTarget([monster(1, 0, { reached: true }), monster(2, 0, { alive: false }), far, monster(150, 0)])).toBe(far)
  expect(tower.angle).toBeCloseTo(Math.PI / 2)
  expect(tower.findTarget([monster(208, 0)])).toBeUndefined()
  expect(tower).toMatchObject({ target: undefined, angle: Math.PI / 2 })
})
