/*
 * Mounts the sign-in screen over a simulated server of 150 accounts and follows the list through
 * searching and a failed creation.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import AuthorizeScreen from './AuthorizeScreen.vue'

test('of a whole school the first hundred are shown, and everybody else is found by name, also if only the answer to a new one was lost', async () => {
  const school = Array.from({ length: 150 }, (_, id) => ({ id, name: `孩子 ${id}`, note: '' }))
  // Any request but GET stores the account and then fails, as when the connection breaks after the
  // server has done its work. The new name can therefore only show up if the screen reads the list
  // again.
  vi.stubGlobal('fetch', async (_: string, { method }: RequestInit) => {
    if (method === 'GET') return Response.json(school)
    school.unshift({ id: 150, name: '🐼Anna', note: '' })
    throw new TypeError('Failed to fetch')
  })
  const screen = mount(AuthorizeScreen, { props: { request: { provider: 'weixin' }, actions: { answer: vi.fn(), refuse: vi.fn(), leave: vi.fn() } } })
  const shown = () => screen.findAll('li b').map(name => name.text())
  await flushPromises()
  expect(shown()).toHaveLength(100)
  // Typed without the space that the name has; below, "anna" also ignores case and the leading
  // emoji.
  await screen.get('input').setValue('孩子149')
  expect(shown()).toEqual(['孩子 149'])

  await screen.get('input').setValue('anna')
  await screen.get('form').trigger('submit')
  await flushPromises()
  expect(screen.get('[role=alert]').text()).toBe('网络不太好，请稍后再试')
  expect(shown()).toEqual(['🐼Anna'])
  expect(screen.get('li i').text()).toBe('🐼')
})
