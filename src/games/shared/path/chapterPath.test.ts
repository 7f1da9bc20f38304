/*
 * Checks how chapters and lessons become stretches of road, comparing names, heights, sides and
 * finished marks with small hand-made units.
 */
import { expect, test } from 'vitest'
import { buildChapterPathSections } from './chapterPath'

const lessons = Array.from({ length: 6 }, (_, i) => ({ id: 11 + i, name: `第${i + 1}课`, article_id: 70 + i }))

test('the road climbs in stretches of five stations, the last one on top', () => {
  // Seven stations make two stretches. Heights start at -2 and grow by 20, and finished ids match
  // as text or number.
  const sections = buildChapterPathSections([{ id: 1, name: '第一单元 春天', children: lessons }], ['12', 14])
  expect(sections.map(({ side, list }) => [side, list.map(({ name, bottom }) => `${name} ${bottom}`)])).toEqual([
    ['left', ['第6课 18', '第5课 -2']],
    ['right', ['第4课 78', '第3课 58', '第2课 38', '第1课 18', '第一单元 -2']],
  ])
  expect(sections.flatMap(({ list }) => list).filter(({ complete }) => complete).map(({ id }) => id)).toEqual([14, 12])
})

test('lessons may be finished under the ids of their articles, and a name may begin with a blank', () => {
  // The blank-led name has nothing before its blank, so the whole name is kept.
  const [section] = buildChapterPathSections([{ id: 1, name: ' 春', children: lessons.slice(0, 2) }], [71], 'article_id')
  expect(section!.list.map(({ name, complete }) => [name, complete])).toEqual([['第2课', true], ['第1课', false], [' 春', false]])
})
