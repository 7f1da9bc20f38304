/*
 * Drives the toolbox through the calls that its page makes, while the Pinia stores change the
 * pupil and the channel underneath it. The start of the app and both server calls are mocks, reset
 * before each test, which then gets a toolbox of its own. One test builds a separate ToolboxApi to
 * check how the real load treats odd answers.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useDistributionStore } from '@/core/entry/distribution'
import { WeChatBridge } from '@/core/external/bridge'
import { ExternalOpener } from '@/core/external/opener'
import { appRouter } from '@/core/router/router'
import { analytics } from '@/core/services'
import { useMembershipStore } from '@/core/session/stores'
import { ToolboxApi } from './toolboxApi'
import type { ToolboxPayload } from './answers'
import { useToolbox } from './useToolbox'

const payload = (name: string): ToolboxPayload => ({ data: { list: [{ name }] }, icons: [] })
/**
 * A timer fires only after the promise callbacks already queued, so a load whose answer is there
 * has finished by then.
 */
const settle = () => new Promise(resolve => setTimeout(resolve))

const api = new ToolboxApi()
const start = vi.fn()
const load = vi.fn<ToolboxApi['load']>()
const invite = vi.fn<ToolboxApi['invite']>()
let toolbox: ReturnType<typeof useToolbox>

/**
 * The mocks are put on this one instance; the class keeps its own load for the test that needs it.
 */
const open = () => useToolbox({ api: Object.assign(api, { load, invite }), start, entryPath: () => 'pages/index/index' })
const shownTools = () => toolbox.view.value.list.map(tool => tool.name)

beforeEach(() => {
  setActivePinia(createPinia())
  useMembershipStore().syncUser({ userid: 7 })
  // Makes the entry known. Until then the audience isn't ready, and load() returns without asking.
  useDistributionStore().complete(null)
  start.mockReset().mockResolvedValue(undefined)
  load.mockReset().mockImplementation(async channel => payload(`tool of ${channel}`))
  invite.mockReset().mockResolvedValue(undefined)
  toolbox = open()
})

test('a pupil without a distributor gets the common tools, once', async () => {
  await toolbox.onShow()
  toolbox.onHide()
  // The payload is still there, so this showing asks for nothing.
  await toolbox.onShow()
  expect([load.mock.calls, shownTools(), toolbox.loading.value]).toEqual([[['dalvo']], ['tool of dalvo'], false])
})

test('a late answer for the old channel does not replace the tools of the new one', async () => {
  let arrive = (_: ToolboxPayload) => {}
  load.mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }))
  void toolbox.onShow()
  // The first request must be on its way before the channel changes, or only the new channel would
  // be asked for.
  await settle()
  useDistributionStore().complete({ channel: 'bookshop' })
  await settle()
  // By now the second load has finished. The first is no longer the current run, so its answer is
  // dropped.
  arrive(payload('late'))
  await settle()
  expect([load.mock.calls, shownTools(), toolbox.loading.value]).toEqual([[['dalvo'], ['bookshop']], ['tool of bookshop'], false])
})

test('coming back to the app keeps the tools while the entry is processed again; another pupil does not get them', async () => {
  await toolbox.onShow()
  // Neither the pupil, the readiness nor the channel changes here, so the watcher doesn't empty
  // the payload.
  useDistributionStore().begin('', '')
  expect(shownTools()).toEqual(['tool of dalvo'])
  useDistributionStore().complete(null)
  await settle()
  expect(load).toHaveBeenCalledOnce()
  useDistributionStore().$reset()
  useMembershipStore().syncUser({ userid: 8 })
  // Nothing is awaited before this check: the watcher runs synchronously, so the old tools are
  // gone at once.
  expect(shownTools()).toEqual([])
})

// The number is how often load has been called after the retry: a failed start never reaches it,
// so only the retry counts there.
test.each([
  ['the list', () => load.mockRejectedValueOnce(new Error('offline')), 2, '加载失败'],
  ['the network', () => load.mockRejectedValueOnce({ errMsg: 'request:fail timeout' }), 2, '网络不太好，请稍后再试'],
  ['the start of the app', () => start.mockRejectedValueOnce(new Error('offline')), 1, '加载失败'],
])('after a failure of %s the pupil can try again', async (_, prepare, loads, reason) => {
  // The failure is queued here because the reset before each test would discard an earlier one.
  prepare()
  await toolbox.onShow()
  expect([toolbox.error.value, toolbox.loading.value]).toEqual([reason, false])
  // A retry runs the start again too, so it also recovers from a start that failed.
  await toolbox.retry()
  expect([toolbox.error.value, shownTools(), load.mock.calls.length]).toEqual(['', ['tool of dalvo'], loads])
})

test('an answer without a list is an error, missing icons are none', async () => {
  // The icons fail in all three cases, yet only the missing list is an error.
  const ask = (data: unknown) => new ToolboxApi({ request: vi.fn().mockResolvedValue({ code: 200, data }) }, async () => { throw new Error('404') }).load('dalvo')
  await expect(ask({ title: '工具' })).rejects.toThrow('工具清单无效')
  await expect(ask(null)).rejects.toThrow('工具清单无效')
  expect(await ask({ list: [] })).toEqual({ data: { list: [] }, icons: [] })
})

const program = { name: 'english', appid: 'wx1', target: 'pages/index/index' }

// The own app's name is checked before its target, so it leads home despite the web address. An
// icon's path replaces the row's target, while wx1 still comes from the row.
test.each([
  ['the own app', { name: 'vxbl', target: 'https://a.example/' }, undefined, ['home']],
  ['a web address in capitals', { name: 'maths', target: 'HTTPS://a.example/' }, undefined, ['web HTTPS://a.example/']],
  ['a mini program', program, undefined, ['program wx1 pages/index/index']],
  ['an icon with a page of its own', program, { path: 'pages/words' }, ['program wx1 pages/words']],
  ['a tool that leads nowhere', { name: 'later' }, undefined, []],
])('a tap on %s opens what belongs to it', (_, row, icon, expected) => {
  // The mocks write here synchronously, so the list is complete as soon as tap() returns.
  const opened: string[] = []
  vi.spyOn(appRouter, 'navigate').mockImplementation(async (_, { url }) => {
    opened.push('home')
    return { status: 'success', url }
  })
  vi.spyOn(ExternalOpener, 'openWebview').mockImplementation(async (url) => {
    opened.push(`web ${url}`)
    return { status: 'success', url }
  })
  vi.spyOn(WeChatBridge, 'openMiniProgram').mockImplementation(async ({ appId, path }) => void opened.push(`program ${appId} ${path}`))
  toolbox.tap(row, icon)
  // The second tap comes while the mini program is still opening.
  if (row === program) toolbox.tap(row, icon)
  expect(opened).toEqual(expected)
})

test('for a pupil without a distributor taps are reported under the unknown one', async () => {
  const report = vi.spyOn(analytics, 'report')
  load.mockResolvedValue({ data: { list: [{ name: 'vxbl' }] }, icons: [{ name: 'vxbl', event_key: 'tools' }] })
  // Coming by a shared card keeps the own app in the list, and only then is its event key used.
  await toolbox.onLoad({ from_share: '1' })
  await toolbox.onShow()
  // This tool leads nowhere, but a tap is reported before its destination is looked at.
  toolbox.tap({ name: 'later', title: '以后' })
  expect(report).toHaveBeenCalledWith('tools', { 'mini-program_name': '以后', 'distributor_id': '000000' }, { sourcePage: 'current' })
})

test('the inviter is told of, and nothing comes of a failure', async () => {
  invite.mockRejectedValue(new Error('offline'))
  // Without an inviter nothing is sent, so the one call expected below belongs to the second load.
  await toolbox.onLoad({})
  await toolbox.onLoad({ invite_user: '5' })
  expect(invite).toHaveBeenCalledExactlyOnceWith({ invite_user: '5' }, expect.objectContaining({ userid: 7 }))
})

// With two pages a row 400 wide moves at most 400 - 200 = 200. The dot lights at half of that,
// 100, or earlier if the fixed distance is shorter on this screen; moving back to 0 puts it out.
test('the second dot lights up when a row has been moved far enough', () => {
  const dots = [0, 90, 100, 300, 0].map((scrollLeft) => {
    toolbox.scroll('science', { scrollLeft, scrollWidth: 400 })
    // An app has no entry until its dot first changes, hence the 0.
    return toolbox.tabs.value.science ?? 0
  })
  expect(dots).toEqual([0, 0, 1, 1, 0])
  // A row without width can't be moved, so its dot stays unlit even though 0 would reach a
  // threshold of 0.
  toolbox.scroll('short', { scrollLeft: 0, scrollWidth: 0 })
  expect(toolbox.tabs.value.short).toBeUndefined()
})
