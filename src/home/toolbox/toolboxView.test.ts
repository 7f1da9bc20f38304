/*
 * Checks how a payload and a viewer become the list of tools: who sees which tool, when taps have
 * a name to be reported under, and how icons are split into pages. The tests need no store, since
 * the view is built from its arguments alone.
 */
import { expect, test } from 'vitest'
import type { ToolboxIconEntry } from './answers'
import { buildToolboxView } from './toolboxView'

const names = ['vxbl', 'english', 'lessons', 'papers', 'teacher']
const viewer = { isPartner: false, needsHomework: false, isExternal: false }
const show = (icons: ToolboxIconEntry[], who = {}) => buildToolboxView({ data: { list: names.map(name => ({ name })) }, icons }, { ...viewer, ...who })

// Without icons the rows are still filtered. The partner's case relies on the settings hiding
// lessons and papers.
test.each([
  ['an ordinary pupil', {}, ['english', 'lessons', 'papers']],
  ['a class whose channel sets homework', { needsHomework: true }, ['english', 'lessons', 'papers', 'teacher']],
  ['a pupil for whom a partner pays', { isPartner: true }, ['english']],
  ['somebody who comes by a shared card', { isExternal: true }, ['vxbl', 'english', 'lessons', 'papers']],
])('%s sees the tools meant for them', (_, who, expected) => {
  expect(show([], who).list.map(tool => tool.name)).toEqual(expected)
})

test('taps are reported only where the own app is offered', () => {
  const icons = [{ name: 'vxbl', event_key: 'tools' }]
  // An ordinary pupil isn't shown the own app, and without an icon entry there is no event key;
  // either way the name is empty.
  expect([show(icons).reportClickName, show(icons, { isExternal: true }).reportClickName, show([], { isExternal: true }).reportClickName]).toEqual(['', 'tools', ''])
})

const nine = Array.from({ length: 9 }, (_, index) => ({ title: `${index}` }))

// Only type 1 is paged: nine icons give ceil(9 / 4) = 3 pages of 4, 4 and 1. The type may come as
// text, and one that is no number becomes 0.
test.each<[string, ToolboxIconEntry['modules'], type: number, icons: number, pages: number[]]>([
  ['nine icons to turn', [{ type: '1', items: nine }], 1, 9, [4, 4, 1]],
  ['nine icons in a line', [{ type: 3, items: nine }], 3, 9, []],
  ['a type that is no number', [{ type: 'pager', items: nine }], 0, 9, []],
  ['no icons', [{ type: 1 }], 1, 0, []],
  ['no module', [], 0, 0, []],
  ['nothing at all', undefined, 0, 0, []],
])('%s', (_, modules, type, icons, pages) => {
  const [tool] = show([{ name: 'english', modules }]).list
  expect([tool!.type, tool!.icons.length, tool!.pages.map(page => page.length)]).toEqual([type, icons, pages])
})
