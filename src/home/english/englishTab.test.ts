/*
 * Plays sequences of leaving, returning and answers from the messaging app against a fresh tab,
 * and counts how often the pupil is led home and handed over. The tab is already shown before each
 * case, so one hand-over is under way when the first step runs. `settle` ends the latest hand-over
 * from outside.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ExternalOpener } from '@/core/external/opener'
import { WeChatCancelledError } from '@/core/external/operation'
import type { Page } from '@/platform/page'
import { pageStack } from '@/platform/pages'
import { createEnglishTab } from './englishTab'

const goHome = vi.fn()
const openMiniProgram = vi.fn()
let settle: { resolve(): void, reject(error: Error): void }
let tab: ReturnType<typeof createEnglishTab>

beforeEach(() => {
  vi.clearAllMocks()
  pageStack.value = [{ id: 1 } as Page]
  openMiniProgram.mockImplementation(() => new Promise<void>((resolve, reject) => { settle = { resolve, reject } }))
  tab = createEnglishTab({ goHome, opener: { ...ExternalOpener, openMiniProgram } })
  tab.show()
})

const succeed = () => settle.resolve()
const fail = (message: string) => () => settle.reject(new Error(message))
const cancel = () => settle.reject(new WeChatCancelledError())
const openOtherPage = () => { pageStack.value = [{ id: 2 } as Page] }

// The numbers are the calls of `goHome` and of `openMiniProgram`, the first hand-over included.
// With a silent messaging app, the first return uses up `pending` and the second finds `opening`
// still set, so both lead home and no second hand-over starts: 2 and 1.
test.each<[string, (() => void)[], home: number, handOvers: number]>([
  ['learning English and coming back', [succeed, leave, comeBack], 1, 1],
  ['coming back before the hand-over is reported', [leave, comeBack, cancel], 1, 1],
  ['a return that the messaging app tells of first', [leave, cancel, comeBack], 1, 1],
  ['learning English while no answer comes', [leave, fail('微信响应超时，请重试'), comeBack], 1, 1],
  ['no messaging app', [fail('请先安装微信后再打开小程序')], 1, 1],
  ['leaving the app before the other one opens', [leave, fail('操作已取消'), comeBack], 0, 2],
  ['trying again while the messaging app is silent', [leave, comeBack, leave, comeBack], 2, 1],
  ['another page on top at the cancellation', [openOtherPage, leave, cancel], 0, 1],
  ['the end of the page', [() => tab.dispose(), fail('网络异常')], 0, 1],
])('after %s', async (_, steps, home, handOvers) => {
  for (const step of steps) {
    step()
    // A timer runs after the pending promise callbacks, so the tab has dealt with one answer
    // before the next step begins.
    await new Promise(resolve => setTimeout(resolve))
  }
  expect([goHome.mock.calls.length, openMiniProgram.mock.calls.length]).toEqual([home, handOvers])
})

function comeBack() {
  tab.show()
}

function leave() {
  tab.hide()
}
