/*
 * Takes a panel that is fetched on demand through a page's life: tapped open, left while still
 * fetching, failed, tapped again. openPage mounts it with a fetch that stays pending until the
 * test settles it, and hands back the actions plus one reading of text and loading title. A test
 * awaits tap before it settles a fetch, as the fetch only starts once the panel's watcher has run.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, shallowRef } from 'vue'
import { dialogs } from '@/platform/dialogs'
import { emitPage, type Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import { openedLater } from './openedLater'

const Sheet = { props: { show: Boolean }, render(this: { show: boolean }) { return this.show ? h('p', '选择教材') : null } }

function openPage() {
  const page = { id: 1, query: {}, listeners: {} } as unknown as Page
  const answers: { come(part: { default: typeof Sheet }): void, fail(error: Error): void }[] = []
  const fetchPanel = vi.fn(() => new Promise<{ default: typeof Sheet }>((come, fail) => answers.push({ come, fail })))
  const Panel = openedLater(fetchPanel)
  const isWanted = shallowRef(false)
  const view = mount(() => h(Panel, { show: isWanted.value, onClose: () => { isWanted.value = false } }), { global: { provide: { [pageKey as symbol]: page } } })
  const tap = async () => {
    isWanted.value = true
    await flushPromises()
    return answers.at(-1)!
  }
  const seen = async () => {
    await flushPromises()
    return [view.text(), dialogs.loading?.title]
  }
  return { tap, seen, leave: () => emitPage(page, 'hide') }
}

test('what a tap asks for opens once it is there, but not after the page was left', async () => {
  const { tap, seen, leave } = openPage()
  const panel = await tap()
  expect(await seen()).toEqual(['', '加载中'])
  // The panel's own hide handler emits close, which sets isWanted back to false.
  leave()
  expect(await seen()).toEqual(['', undefined])
  // The late part is still kept, so the next tap opens it without a second fetch.
  panel.come({ default: Sheet })
  expect(await seen()).toEqual(['', undefined])
  await tap()
  expect(await seen()).toEqual(['选择教材', undefined])
  // Nothing is awaited any more, so hide leaves the open panel alone.
  leave()
  expect(await seen()).toEqual(['选择教材', undefined])
})

test('what couldn\'t be fetched is said once, and tried again with the next tap', async () => {
  const { tap, seen } = openPage()
  const panel = await tap()
  panel.fail(new Error('offline'))
  expect(await seen()).toEqual(['', undefined])
  expect(dialogs.toast?.title).toBe('网络不太好，请稍后再试')
  // The failure closed the panel and left it empty, so show turns true anew and a second fetch
  // starts.
  const again = await tap()
  again.come({ default: Sheet })
  expect(await seen()).toEqual(['选择教材', undefined])
})
