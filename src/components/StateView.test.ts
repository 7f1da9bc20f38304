/*
 * Lets a page load fail and checks that the message appears in the page's error view and that no
 * toast repeats it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h, shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import { dialogs } from '@/platform/dialogs'
import StateView from './StateView.vue'

test('no toast says what the page says itself', async () => {
  const session = new PageSession(() => null)
  session.show()
  const state = shallowReactive({ failure: '' })
  // Renders nothing until `failure` is filled, so the text found later must have been put there by
  // `loadPage`.
  const page = mount(() => state.failure && h(StateView, { state: 'error', title: state.failure }))
  await loadPage(state, session, () => Promise.reject(new Error('服务器在休息')))
  await flushPromises()
  expect([page.text(), dialogs.toast]).toEqual([expect.stringContaining('服务器在休息'), null])
})
