/*
 * Taps through the mounted panel and checks which page or mini program a tap leads to and when the
 * panel emits `close`. The router and the opener are spied on, so a tap ends in a recorded call
 * and not in real navigation. The panel gets its pupil and the list of apps as props, and its rows
 * are found by the titles of the app table.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ExternalOpener } from '@/core/external/opener'
import { appRouter } from '@/core/router/router'
import ToolkitPanel from './ToolkitPanel.vue'

beforeEach(() => setActivePinia(createPinia()))

/**
 * With `offered` null and no partner, the steps hold the whole app table, so a row can be looked
 * up by any title in it.
 */
const openPanel = (avatar = '') => mount(ToolkitPanel, { props: { user: { userid: 7, nickname: '小满', avatar }, isPartner: false, offered: null, top: 96 } })
/**
 * A button's text goes on after the title, hence the match on its beginning. A title that isn't
 * there gives undefined, and the tap on it then fails the test.
 */
const row = (panel: ReturnType<typeof openPanel>, title: string) => panel.findAll('.apps button').find(button => button.text().startsWith(title))!

test.each([
  ['', '/pkgStudy/pages/avatar/index'],
  ['/images/default_user_logo.png', '/pkgStudy/pages/avatar/index'],
  ['https://pictures.example/xiaoman.png', '/pages/user/index'],
])('a pupil with the avatar "%s" gets to %s', async (avatar, url) => {
  const navigate = vi.spyOn(appRouter, 'navigate').mockResolvedValue({ status: 'success', url })
  const panel = openPanel(avatar)
  await panel.get('.pupil').trigger('click')
  expect(navigate).toHaveBeenCalledExactlyOnceWith('navigateTo', { url })
  expect(panel.emitted('close')).toHaveLength(1)
})

test('the sums open where the panel says that they are practised', async () => {
  const navigate = vi.spyOn(appRouter, 'navigate').mockResolvedValue({ status: 'success', url: '' })
  const sums = row(openPanel(), '口算')
  expect(sums.text()).toContain('在“全科”里练')
  await sums.trigger('click')
  expect(navigate).toHaveBeenCalledExactlyOnceWith('navigateTo', { url: '/pages/olvo/index' })
})

test('one app opens at a time, and the panel stays until one did', async () => {
  // The first opening fails and later ones succeed, so the same panel lives through both outcomes.
  const open = vi.spyOn(ExternalOpener, 'openMiniProgram').mockRejectedValueOnce(new Error('not installed')).mockResolvedValue()
  const panel = openPanel()
  // Both taps fall before the first opening has settled, so the second one has to be ignored.
  await Promise.all([row(panel, '每日练字').trigger('click'), row(panel, '英语').trigger('click')])
  await vi.waitFor(() => expect(open).toHaveBeenCalledOnce())
  expect(panel.emitted('close')).toBeUndefined()
  await row(panel, '英语').trigger('click')
  await vi.waitFor(() => expect(panel.emitted('close')).toHaveLength(1))
  // Two calls in all: the failed one and the repeated one. The ignored tap was not queued for
  // later.
  expect(open.mock.calls.map(([{ path }]) => path)).toEqual(['/pages/index/index', '/pages/index/index'])

  // This app's own row has no `appId`: the opener stays at two calls while the closings rise from
  // one to two.
  await row(panel, 'Voxbell').trigger('click')
  expect([open.mock.calls.length, panel.emitted('close')!.length]).toEqual([2, 2])
})
