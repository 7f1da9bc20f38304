/*
 * Mounts the navigation bar and the settings sheet of the game page by themselves. The bar is
 * checked for the room it leaves beside the platform's menu button, the sheet for asking its
 * parent by events instead of changing anything itself.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { useAppStore } from '@/core/appStore'
import type { DeviceSnapshot, MenuButtonRect } from '@/core/config/device'
import { backHandlers } from '@/core/page/backHandlers'
import type { Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import GameNav from './GameNav.vue'
import GameSettings from './GameSettings.vue'

beforeEach(() => setActivePinia(createPinia()))

// With a known rectangle the bar ends 8 pixels below it (80 + 8 = 88), and the right padding is
// its width and 4 more (87 + 4 = 91).
test.each([
  ['an unknown menu button', undefined, 64, '24px', '91px'],
  ['a menu button', { top: 48, height: 32, bottom: 80, width: 87 }, 88, '48px', '91px'],
  ['a browser, which has none', { top: 0, height: 44, bottom: 44, width: 0 }, 52, '0px', '4px'],
])('the bar leaves room for %s', (_, menuButtonRect?: MenuButtonRect, height?: number, top?: string, right?: string) => {
  useAppStore().recordDevice({ menuButtonRect } as DeviceSnapshot)
  const bar = mount(GameNav, { props: { title: '打地鼠' } })
  expect(bar.emitted('height')).toEqual([[height]])
  expect([bar.get<HTMLElement>('.bar').element.style.paddingTop, bar.get<HTMLElement>('.right').element.style.paddingRight]).toEqual([top, right])
})

test('a switch only asks for the change, and each way out of the settings closes them once', async () => {
  const page = { id: 1 } as Page
  const items = [{ key: 'music' as const, label: '背景音乐', description: '游戏时播放', enabled: true }]
  const sheet = mount(GameSettings, { props: { visible: true, items }, global: { provide: { [pageKey as symbol]: page } } })
  const toggle = sheet.get('[role=switch]')
  await toggle.trigger('click')
  // The label still says 开, because the parent hasn't changed the items.
  expect([sheet.emitted('change'), toggle.text()]).toEqual([[['music', false]], '开'])

  await sheet.get('.mask').trigger('click')
  // A tap beside the sheet is none of the ways out.
  expect(sheet.emitted('close')).toBeUndefined()
  backHandlers.back(page)
  await sheet.get('[aria-label=关闭设置]').trigger('click')
  await sheet.get('.button').trigger('click')
  expect(sheet.emitted('close')).toHaveLength(3)
  await sheet.setProps({ visible: false })
  // Once hidden, the sheet no longer takes the back press.
  expect([backHandlers.back(page), sheet.text()]).toEqual([false, ''])
})
