/*
 * Counts the calls of `more` to check when useListEnd asks for further rows: on changed rows and
 * on the page's show event, but not after a failure.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import { emitPage, type Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import { useListEnd } from './useListEnd'

test('the end of a list is looked for whenever other rows stand there, though as many, and when the page comes back', async () => {
  vi.useFakeTimers()
  const page = { id: 1, query: {}, listeners: {} } as unknown as Page
  const rows = shallowRef(['春晓', '静夜思'])
  const more = vi.fn()
  let hasFailed = false
  const setup = () => { useListEnd(() => document.body, () => rows.value, more, () => hasFailed) }
  const view = mount({ setup, render: () => null }, { global: { provide: { [pageKey as symbol]: page } } })
  const asked = async (change: () => void) => {
    change()
    await nextTick()
    // The end is measured only after painted(), so timers and promises have to run before the
    // calls are counted.
    await vi.runAllTimersAsync()
    return more.mock.calls.length
  }

  // Two rows replace two rows: a getter that returned the length would give 2 both times, and the
  // watcher would stay silent.
  expect(await asked(() => { rows.value = ['江雪', '悯农'] })).toBe(1)
  expect(await asked(() => emitPage(page, 'show'))).toBe(2)
  hasFailed = true
  expect(await asked(() => emitPage(page, 'show'))).toBe(2)
  view.unmount()
})
