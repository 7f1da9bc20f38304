/*
 * Checks what a tap on the share button hands to the share service, and what happens without a
 * page that offers something to share. The first test provides a page object by hand, so that it
 * can hide and show it; the second mounts the button alone and reads the toast from the shared
 * dialogs state.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { shareService } from '@/core/share/instances'
import { usePageShare } from '@/core/share/usePageShare'
import { dialogs } from '@/platform/dialogs'
import { emitPage, type Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import ShareButton from './ShareButton.vue'

beforeEach(() => setActivePinia(createPinia()))

const picture = () => h('img', { alt: '分享' })

test('a tap on the picture shares with the data of the button, and only while the page is in view', async () => {
  const open = vi.spyOn(shareService, 'open').mockResolvedValue(true)
  const page = { id: 1, listeners: {} } as Page
  const shared: unknown[] = []
  const view = mount(defineComponent(() => {
    // Keeps a copy of the button's data as the page's share callback sees it.
    usePageShare((event) => {
      shared.push({ ...event?.target?.dataset })
      return { title: '一起读', path: '/pages/index/index' }
    })
    return () => h(ShareButton, { 'data-pk_share': '1' }, picture)
  }), { global: { provide: { [pageKey as symbol]: page } } })

  // The tap lands on the picture inside, yet the callback has to get the data set on the button
  // around it.
  await view.get('img').trigger('click')
  const [build, valid] = open.mock.lastCall!
  expect(build()).toMatchObject({ title: '一起读', path: '/pages/index/index?puid=' })
  expect([shared, valid()]).toEqual([[{ pk_share: '1' }], true])
  emitPage(page, 'hide')
  emitPage(page, 'show')
  // Showing the page again doesn't revive a share that was started before it was hidden.
  expect(valid()).toBe(false)
})

test('a page that offers nothing says so; a disabled button only reports its tap', async () => {
  const button = mount(ShareButton, { props: { suppressShareTap: true }, slots: { default: '分享' } })
  await button.trigger('click')
  expect([button.emitted('tap'), dialogs.toast?.title]).toEqual([undefined, '当前页面暂无可分享内容'])
  // The toast is shared state, so it's cleared to tell whether the second tap raises one.
  dialogs.toast = null
  await button.setProps({ enabled: false })
  await button.trigger('click')
  expect([button.emitted('tap')?.length, dialogs.toast]).toEqual([1, null])
})
