/*
 * Mounts the guard in a bare component and leaves in the three ways it knows: the page's own
 * button, the system's back press and the house, which goes through `page.guard`. Reactive
 * switches stand for the state of the game, and `told` records the callbacks in order. Answers are
 * given straight to the queue of dialogs, which is emptied before each test.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { reactive } from 'vue'
import { backHandlers } from '@/core/page/backHandlers'
import { dialogs, dismissDialog } from '@/platform/dialogs'
import type { Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import { type PracticeExitGuard, usePracticeExitGuard } from './practiceExitGuard'

/**
 * The guard writes itself onto this object, so each mount replaces the one before.
 */
const page = { id: 1 } as Page

beforeEach(() => {
  dialogs.queue = []
})

function play(more = {}) {
  const game = reactive({ enabled: true, active: true, nativeBackEnabled: true, ...more })
  const told: string[] = []
  let guard!: PracticeExitGuard
  const view = mount({
    setup() {
      guard = usePracticeExitGuard({
        enabled: () => game.enabled,
        active: () => game.active,
        nativeBackEnabled: () => game.nativeBackEnabled,
        intercept: () => void told.push('intercept'),
        continue: () => void told.push('continue'),
        exit: () => void told.push('exit'),
      })
      return () => null
    },
  }, { global: { provide: { [pageKey as symbol]: page } } })
  return { game, told, view, requestLeave: guard.requestLeave, pressBack: () => backHandlers.back(page) }
}

/**
 * The guard goes on only after its awaited dialog resolves; a timer lets those promises finish
 * first.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

function answer(index: number) {
  dialogs.queue[0]!.answer(index)
  return settled()
}

test('the house asks what the arrow asks, and then leads home', async () => {
  const { game, told, view } = play()
  const goHome = () => void told.push('home')
  expect([page.guard!.asksFirst(goHome), page.guard!.holdsWork()]).toEqual([true, true])
  // Button 0 is the one that quits. It runs the function given to `asksFirst` in place of `exit`,
  // so 'exit' isn't told.
  await answer(0)
  expect(told).toEqual(['intercept', 'home'])
  game.enabled = false
  expect(page.guard!.asksFirst(goHome)).toBe(false)
  view.unmount()
})

test('every back press asks; only who chooses to quit leaves', async () => {
  const { told, requestLeave, pressBack, view } = play()
  // All three attempts are held back, but while a question is open `ask` returns early: one
  // dialog, one 'intercept'.
  expect([requestLeave(), requestLeave(), pressBack(), dialogs.queue.length]).toEqual([true, true, true, 1])
  // Closing without an answer counts as staying, as button 1 does.
  dismissDialog()
  await settled()
  expect(pressBack()).toBe(true)
  await answer(1)
  expect(pressBack()).toBe(true)
  await answer(0)
  expect(told).toEqual(['intercept', 'continue', 'intercept', 'continue', 'intercept', 'exit'])
  view.unmount()
  expect(pressBack()).toBe(false)
})

test('there is nothing to ask before and after a game, and a question left from it is over', async () => {
  const { game, told, requestLeave, pressBack } = play({ enabled: false })
  expect([requestLeave(), pressBack(), dialogs.queue.length]).toEqual([false, false, 0])
  game.enabled = true
  requestLeave()
  // The watcher is synchronous: it aborts the question and tells 'continue' at once. When the
  // dialog then resolves, its question is no longer the current one, so nothing is told twice.
  game.enabled = false
  await settled()
  expect([told, dialogs.queue.length]).toEqual([['intercept', 'continue'], 0])
  // Without `nativeBackEnabled` the system's press passes through, while the page's own button
  // still asks.
  Object.assign(game, { enabled: true, nativeBackEnabled: false })
  expect([pressBack(), requestLeave()]).toEqual([false, true])
})
