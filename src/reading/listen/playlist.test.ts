/*
 * Checks which text follows the current one in each group and loop mode, and how a plain list of
 * texts becomes a single unit. The two lists above the cases are shared and not changed by them.
 */
import { expect, test } from 'vitest'
import type { ChapterItem } from '@/core/learning/chapterItem'
import { nextInPlaylist, toUnits } from './playlist'

const units: ChapterItem[] = [
  { id: 1, children: [{ id: 11, aid: 511 }, { id: 12, state: 'disable' }, { id: 13, children: [{ id: 131 }, { id: 132 }] }] },
  { id: 2, children: [{ id: 21, state: 'disable' }] },
  { id: 3, aid: 503 },
  { id: 4, children: [{ id: 41 }] },
]
const flat = toUnits([{ id: 501, title: '春晓' }, { id: 502, name: '咏柳' }])

// Loop 2 goes round the whole list, 3 round the unit. After 132, the last of unit 1, loop 2 passes
// over unit 2, which has nothing playable, to 3; loop 3 returns to 11.
test.each([
  ['the next one that can be played', units, 11, 'textbook', 2, 131],
  ['from the unit\'s last to the next unit', units, 132, 'textbook', 2, 3],
  ['from the last to the first', units, 41, 'textbook', 2, 11],
  ['round the unit', units, 132, 'textbook', 3, 11],
  ['the same again in a unit of one', units, 41, 'textbook', 3, 41],
  ['by the article\'s id outside the textbook', units, 511, 'extra', 2, 131],
  ['nothing after a text that is not in the list', units, 511, 'textbook', 2, undefined],
  ['through a book without units', flat, 502, 'extra', 2, 501],
])('the playlist plays %s', (_, list, id, group, loop, next) => {
  expect(nextInPlaylist(list, { id, group }, loop)?.id).toBe(next)
})

test('a book without units lists its texts by their titles, as extra articles', () => {
  expect(flat[0]!.children).toMatchObject([{ name: '春晓', catalog: 'unit' }, { name: '咏柳', catalog: 'unit' }])
})
