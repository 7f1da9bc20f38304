/*
 * Checks when the StaticChart component draws, and what it offers after a failure. The drawing
 * function, the size watcher and the canvas surface are all replaced, so the tests count calls and
 * look for the retry button instead of looking at pixels.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import * as canvases from '@/platform/canvas'
import * as view from './chartView'
import StaticChart from './StaticChart.vue'

const surface = { context: {}, isShown: true, fit: () => true }
let draw = vi.spyOn(view, 'drawChart')

beforeEach(() => {
  surface.isShown = true
  draw = vi.spyOn(view, 'drawChart').mockImplementation(() => {})
  // Reports a size at once, as no layout happens here that would set off the first drawing.
  vi.spyOn(canvases, 'watchSize').mockImplementation((_, changed) => {
    changed()
    return () => {}
  })
  // A plain function, since an arrow function can't be called with new. The object it returns
  // takes the place of the new instance.
  vi.spyOn(canvases, 'CanvasSurface').mockImplementation(function () { return surface as unknown as canvases.CanvasSurface })
})

test('a chart is drawn again when a number changes, not when the page renders again', async () => {
  const values = reactive([80, 60])
  const chart = mount(StaticChart, { props: { kind: 'ability', values } })
  // Another array with equal numbers must not cause a second drawing.
  await chart.setProps({ values: [80, 60] })
  expect(draw).toHaveBeenCalledOnce()
  await chart.setProps({ values })
  values[1] = 70
  await flushPromises()
  expect(draw).toHaveBeenCalledTimes(2)
  await chart.setProps({ active: false })
  expect(draw).toHaveBeenCalledTimes(2)
})

test('a failed chart can be drawn again, and one on a closed tab has not failed', async () => {
  draw.mockImplementationOnce(() => { throw new Error('no canvas') })
  const chart = mount(StaticChart, { props: { kind: 'review', values: [40] } })
  await flushPromises()
  await chart.get('button').trigger('click')
  expect(chart.find('button').exists()).toBe(false)
  surface.isShown = false
  await chart.setProps({ values: [50] })
  expect([draw.mock.calls.length, chart.find('button').exists()]).toEqual([2, false])
})
