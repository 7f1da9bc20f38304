/*
 * Runs the real opener, bridge, operation and dialogs against a messaging app whose calls are
 * replaced by spies. Fake timers stand for the waiting, emitted app events for leaving and
 * returning, and the dialog queue shows what the pupil got to read. The last test checks the
 * choice of study group with a client of its own.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { emitApp } from '@/platform/appEvents'
import { dialogs } from '@/platform/dialogs'
import { messagingApp } from '@/platform/messaging'
import type { Page } from '@/platform/page'
import { pageStack } from '@/platform/pages'
import { groupLinkBase, miniPrograms } from '../config/settings'
import { showWeChatError } from './dialogs'
import { ExternalOpener } from './opener'
import { CustomerGroupResolver, validateGroupLink } from './studyGroups'

const { appId, name, userName } = miniPrograms.english
/**
 * A promise that stays open, for a messaging app that doesn't answer.
 */
const never = () => new Promise<never>(() => {})
/**
 * Lets pending promise callbacks run without moving the clock, so the availability check is over
 * and the handoff has happened.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)
const told = () => dialogs.queue.map(dialog => `${dialog.title}: ${dialog.content}`)

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  // The queue belongs to the module and would otherwise carry dialogs from one test into the next.
  dialogs.queue.length = 0
  pageStack.value = [{ id: 1 } as Page]
  vi.spyOn(messagingApp, 'shareProviders').mockResolvedValue([{ id: 'weixin' }])
  vi.spyOn(messagingApp, 'launchMiniProgram').mockResolvedValue()
})

function leaveApp(): void {
  emitApp('hide')
}

/**
 * The hide has to come first: a show ends the operation only if the app was away after the
 * handoff.
 */
function comeBack(): void {
  emitApp('hide')
  emitApp('show')
}

test('a mini program opens by its user name, at a path without a slash', async () => {
  await ExternalOpener.openMiniProgram({ appId, path: '/pages/words/index?id=1', version: 'trial' })
  expect(messagingApp.launchMiniProgram).toHaveBeenCalledWith({ id: userName, name, path: 'pages/words/index?id=1', type: 2 })
})

// Each row gives the case, what is prepared, what happens after the start, the message of the
// rejected error and the dialogs shown. Cancellations and departures reject as well, but with no
// dialog.
test.each<[string, () => void, () => void, string, string[]]>([
  ['a refusal', () => vi.mocked(messagingApp.launchMiniProgram).mockRejectedValue({ errMsg: '网络异常' }), () => {}, '网络异常', ['微信服务: 网络异常']],
  ['an exception', () => vi.mocked(messagingApp.launchMiniProgram).mockImplementation(() => { throw new Error('no such plugin') }), () => {}, '无法打开微信，请重试', ['微信服务: 无法打开微信，请重试']],
  ['silence', () => vi.mocked(messagingApp.launchMiniProgram).mockImplementation(never), () => {}, '微信响应超时，请重试', ['微信服务: 微信响应超时，请重试']],
  ['a return without an answer', () => vi.mocked(messagingApp.launchMiniProgram).mockImplementation(never), comeBack, '微信操作已取消', []],
  ['leaving the app before the other one opens', () => vi.mocked(messagingApp.shareProviders).mockImplementation(never), leaveApp, '操作已取消', []],
  ['leaving the page before the other app opens', () => vi.mocked(messagingApp.shareProviders).mockImplementation(async () => {
    // The operation compares the top page with the one it started on, so a new page object during
    // the availability check is enough to end it before the handoff.
    pageStack.value = [{ id: 2 } as Page]
    return [{ id: 'weixin' }]
  }), () => {}, '操作已取消', []],
  ['no messaging app', () => vi.mocked(messagingApp.shareProviders).mockResolvedValue([{ id: 'weixin', installed: false }]), () => {}, '请先安装微信后再打开小程序', ['微信服务: 请先安装微信后再打开小程序']],
])('after %s the pupil reads what they need to know, once', async (_, prepare, happen, message, dialogsShown) => {
  prepare()
  const opening = ExternalOpener.openMiniProgram({ appId }).catch((error: Error) => error)
  await settle()
  happen()
  // Exactly the time limit of the operation, so silence ends in the timeout. In the other rows the
  // operation is over by then.
  await vi.advanceTimersByTimeAsync(20_000)
  const error = await opening
  expect(error).toMatchObject({ message })
  // Plays the page that passes the same error on; a failure already told, or marked as quiet, must
  // not add a second dialog.
  showWeChatError(error)
  expect(told()).toEqual(dialogsShown)
  // Whatever the ending, finish has to clear the timeout.
  expect(vi.getTimerCount()).toBe(0)
})

test('a second tap changes nothing and says nothing', async () => {
  vi.mocked(messagingApp.launchMiniProgram).mockImplementation(never)
  const first = ExternalOpener.openMiniProgram({ appId }).catch(() => {})
  // The first call marks the operation as running before it first waits, so this one is refused at
  // once.
  const second = await ExternalOpener.openMiniProgram({ appId }).catch((error: Error) => error)
  showWeChatError(second)
  expect([second, told(), dialogs.toast]).toEqual([new Error('微信操作正在进行，请稍后重试'), [], null])
  await settle()
  // Ends the first operation, since the running mark is shared by the module and would block later
  // ones.
  comeBack()
  await first
})

test('an unknown mini program is told once, though the page tells it again', async () => {
  const error = await ExternalOpener.openMiniProgram({ appId: 'wx-unknown' }).catch((error: Error) => error)
  showWeChatError(error)
  expect(told()).toEqual(['微信服务: 此小程序尚未配置 App 跳转，请联系客服'])
  // An empty appId is refused by the opener itself, before the bridge looks for the program.
  await expect(ExternalOpener.openMiniProgram({ appId: '' })).rejects.toThrow('小程序 appId 不能为空')
})

test('the study group is that of the pupil\'s province, else the common one', async () => {
  const groupOf = async (province?: string) => CustomerGroupResolver.query({ request: vi.fn(async () => ({ code: 200, data: { province } })) as never })
  const failing = { request: vi.fn().mockRejectedValue(new Error('offline')) }
  const common = await CustomerGroupResolver.query(failing)
  const northern = await groupOf('黑龙江省')
  // '黑龙江省' contains the listed '黑龙', so it must not fall back to the common group.
  expect(northern).not.toBe(common)
  expect([await groupOf(''), await groupOf(undefined), await groupOf('火星')]).toEqual([common, common, common])
  expect(groupLinkBase + validateGroupLink(northern)).toBe(northern)
  expect(validateGroupLink(common)).toMatch(/^[\da-f]{32}$/)
  // The right form isn't enough: the code must be one of the listed ones.
  expect(validateGroupLink(groupLinkBase + '0'.repeat(32))).toBe('')
})
