import { expect, test, vi } from 'vitest'
import { createScanLoginPage } from './scanLoginModel'

function page(status: string) {
  const checkQr = vi.fn(async () => ({}))
  const parts = {
    login: () => ({ createQr: async () => ({ qrcode_image: 'picture', scene: 's' }), checkQr }),
    session: { revision: 0, acceptLogin: vi.fn(), onCleared: () => () => {} },
    openTarget: vi.fn(),
    findSession: async () => false,
    openLoginPage: async () => ({ status, url: '' }),
  }
  return { checkQr, model: createScanLoginPage(parts as never) }
}

test.each([
  ['failed', '返回失败，请重试'],
  ['deduplicated', '请使用微信扫码，并在微信中确认登录'],
])('a way back that %s leaves a page that still asks', async (status, message) => {
  const { checkQr, model } = page(status)
  model.show()
  await vi.waitFor(() => expect(checkQr).toHaveBeenCalledOnce())
  await model.back()
  expect(checkQr).toHaveBeenCalledTimes(2)
  expect(model.state).toMatchObject({ status: 'waiting', message })
  model.dispose()
})
