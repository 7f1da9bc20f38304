import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { auth } from '@/core/services'
import { dialogs, dismissDialog } from '@/platform/dialogs'
import AppAccount from './AppAccount.vue'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

const signIn = (userid: number) => auth.saveUser({ userid }, `token-${userid}`)
const confirm = () => dialogs.queue[0]!.answer(dialogs.queue[0]!.buttons.indexOf('确定'))

test.each<[string, (view: ReturnType<typeof mount>) => void, string]>([
  ['signs out when confirmed', confirm, ''],
  ['keeps the session when dismissed', dismissDialog, 'token-7'],
  ['leaves alone who signed in meanwhile', () => (signIn(8), confirm()), 'token-8'],
  ['does nothing once its page is gone', view => (view.unmount(), confirm()), 'token-7'],
])('one question, however often it is tapped, which %s', async (_, happen, token) => {
  setActivePinia(createPinia())
  vi.mocked(navigate).mockReset()
  signIn(7)
  const view = mount(AppAccount, { props: { user: { userid: 7 } } })
  await view.get('button').trigger('click')
  await view.get('button').trigger('click')
  expect(dialogs.queue).toHaveLength(1)
  happen(view)
  await flushPromises()
  expect(auth.getToken()).toBe(token)
  expect(navigate).toHaveBeenCalledTimes(token ? 0 : 1)
})
