/*
 * Checks the choice and numbering of the steps as a plain function, and the opening and closing of
 * the panel through a small component. The component is needed because the composable watches
 * props and ends with its scope. The server's list and the panel's code come from two mocks handed
 * in as arguments, and what the composable reports is read from the `change` events.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { dialogs } from '@/platform/dialogs'
import type { OfferedTool } from '../shared/types'
import { toolkitSteps } from './toolkitApps'
import { useToolkit } from './useToolkit'

const named = (...names: string[]) => names.map(name => ({ name }))

test.each<[string, OfferedTool[] | null, boolean, string[][]]>([
  ['everything without a list', null, false, [['lessons'], ['english', 'vxbl'], ['maths', 'writing', 'science', 'papers']]],
  ['what the list names, and this app', named('lessons', 'maths', 'unknown'), false, [['lessons'], ['vxbl'], ['maths']]],
  ['a partner\'s pupil less', null, true, [['english', 'vxbl'], ['maths', 'writing', 'science']]],
])('the steps offer %s', (_, list, partner, expected) => {
  // In the second case the names become vxbl, lessons, maths and unknown. The table has no row for
  // the last, so it drops out, while this app is there although the list doesn't name it.
  const steps = toolkitSteps(list, partner)
  expect(steps.map(({ apps }) => apps.map(({ name }) => name))).toEqual(expected)
  // The first three characters are the number. For the partner's pupil the first step is empty, so
  // the step with english and vxbl is titled 第1步.
  expect(steps.map(({ title }) => title.slice(0, 3))).toEqual(['第1步', '第2步', '第3步'].slice(0, expected.length))
})

const toolkit = vi.fn()
const fetchPanel = vi.fn()

function openPage() {
  const Head = defineComponent({
    props: ['channel', 'isPartner', 'active'],
    emits: ['change'],
    // What `setup` returns is reachable on `page.vm` with its refs unwrapped, so the tests read
    // `isOpen` without `.value`.
    setup: (props, { emit }) => useToolkit(props as never, open => emit('change', open), fetchPanel, { toolkit }),
    template: '<i />',
  })
  return mount(Head, { props: { channel: '', isPartner: false, active: true } })
}

beforeEach(() => {
  setActivePinia(createPinia())
  toolkit.mockReset().mockResolvedValue([])
  fetchPanel.mockReset().mockResolvedValue({})
})

test('the server is asked once for each channel, and a change closes the panel', async () => {
  const page = openPage()
  // Opens, closes and opens again. The list outlives the closing, so the third tap needs no
  // request.
  for (let tap = 0; tap < 3; tap++) await page.vm.toggle()
  expect(page.emitted('change')).toEqual([[true], [false], [true]])
  expect(toolkit).toHaveBeenCalledOnce()
  await page.setProps({ channel: '晨光书店' })
  expect(page.emitted('change')?.at(-1)).toEqual([false])
  toolkit.mockRejectedValue(new Error('offline'))
  await page.vm.toggle()
  expect(toolkit).toHaveBeenLastCalledWith('晨光书店')
  // A failed list counts as an answer: `offered` is null and the panel opens all the same.
  expect([page.vm.isOpen, page.vm.offered]).toEqual([true, null])
})

test('who leaves while the list is on its way finds no panel', async () => {
  const page = openPage()
  const opening = page.vm.toggle()
  // This tap comes while the first is still loading and returns at once, so it neither closes
  // anything nor asks again.
  await page.vm.toggle()
  // Leaving raises the turn. By the time the list arrives the page is active again, so a look at
  // `active` alone would wrongly open the panel.
  await page.setProps({ active: false })
  await page.setProps({ active: true })
  await opening
  expect(page.vm.isOpen).toBe(false)
  expect(toolkit).toHaveBeenCalledOnce()
})

test('without the panel\'s code nothing opens, and the next tap tries again', async () => {
  const page = openPage()
  fetchPanel.mockRejectedValueOnce(new Error('offline'))
  await page.vm.toggle()
  // The failed fetch has to take its loading indicator away and leave just the toast.
  expect([page.emitted('change'), dialogs.loading, dialogs.toast?.title]).toEqual([undefined, null, '网络不太好，请稍后再试'])
  await page.vm.toggle()
  expect(page.emitted('change')).toEqual([[true]])
})
