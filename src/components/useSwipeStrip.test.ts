/*
 * Feeds useSwipeStrip wheel events with chosen times and checks which slide the page is told of.
 */
import { effectScope, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import { useSwipeStrip } from './useSwipeStrip'

test('a swipe on a touchpad turns one slide, however long it goes on and if it comes in jerks', async () => {
  const root = document.createElement('div')
  root.innerHTML = '<div><p></p><p></p><p></p><p></p></div>'
  const current = ref(0)
  const scope = effectScope()
  scope.run(() => useSwipeStrip({ root: () => root, current: () => current.value, swiped: (index) => { current.value = index } }))
  await nextTick()

  function wheel(timeStamp: number, deltaX: number, deltaY = 0): void {
    // timeStamp can't be set through the constructor, and the pauses between events decide where a
    // swipe ends.
    root.dispatchEvent(Object.defineProperty(new WheelEvent('wheel', { deltaX, deltaY }), 'timeStamp', { value: timeStamp }))
  }
  // A trembling finger that scrolls down turns nothing.
  wheel(1000, 8, 60)
  wheel(1010, 3)
  expect(current.value).toBe(0)
  // 15 is too little, 90 more makes 105 and turns the slide. The rest follows within 250 ms each
  // and is ignored.
  for (const [time, way] of [[2000, 15], [2010, 90], [2130, 60], [2300, 70], [2310, -2]] as const) wheel(time, way)
  expect(current.value).toBe(1)
  // 290 ms after the last event a new swipe begins.
  wheel(2600, 90)
  expect(current.value).toBe(2)
  wheel(3000, -90)
  expect(current.value).toBe(1)
  scope.stop()
})
