import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { messagingApp } from '@/platform/messaging'
import { checkWeChatAvailable, shareRuntime } from './runtime'

test.each([
  ['分享', [], '当前版本未配置微信分享，请联系管理员'],
  ['联系客服', [{ id: 'qq' }], '当前版本未配置微信服务，请联系管理员'],
  ['打开小程序', [{ id: 'weixin', installed: false }], '请先安装微信后再打开小程序'],
  ['分享', null, '无法检查微信分享，请重试'],
  ['联系客服', null, '无法检查微信服务，请重试'],
])('for "%s" with the providers %j the pupil reads: %s', async (purpose, providers, text) => {
  const shareProviders = async () => providers ?? Promise.reject({ errMsg: 'no list' })
  await expect(checkWeChatAvailable(purpose, { ...messagingApp, shareProviders })).rejects.toThrow(text)
})

test('an app of which nothing is known counts as installed', async () => {
  await checkWeChatAvailable('分享', { ...messagingApp, shareProviders: async () => [{ id: 'weixin' }] })
})

test.each([
  ['share:fail cancel', 'cancelled'],
  ['用户已取消', 'cancelled'],
  ['WeChat is not installed', 'error', '请先安装微信后再分享'],
  ['网络异常', 'error', '网络异常'],
  ['', 'error', '微信分享失败'],
])('the messaging app\'s failure "%s" means %s', async (errMsg, ...expected) => {
  vi.spyOn(messagingApp, 'share').mockRejectedValue({ errMsg })
  const answer = vi.fn()
  shareRuntime.open({ provider: 'weixin', scene: 'WXSceneSession', type: 2, imageUrl: '/a.png' }, answer)
  await vi.waitFor(() => expect(answer).toHaveBeenCalledWith(...expected))
})

test('a missing app is worth a dialog', () => {
  shareRuntime.feedback('请先安装微信后再分享')
  expect(dialogs.queue.at(-1)).toMatchObject({ title: '未安装微信', buttons: ['知道了'] })
  shareRuntime.feedback('分享失败，请重试')
  expect(dialogs.toast?.title).toBe('分享失败，请重试')
})
