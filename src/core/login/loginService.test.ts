/*
 * Drives LoginService with a fake api and authorizer whose promises stay open until the test
 * settles them. `login` builds a fresh set for each test and gathers the resolvers in the order of
 * the calls, so that a test decides what comes first: the code, the answer, a cancellation or a
 * change of the session.
 */
import { expect, test, vi } from 'vitest'
import type { Cancellable } from '../step/awaitStep'
import { LoginService } from './loginService'

function login() {
  const session = { revision: 3, acceptLogin: vi.fn((user: unknown, _revision: number) => user as never) }
  const codes: ((code: string) => void)[] = []
  const answers: ((data: unknown) => void)[] = []
  const request = vi.fn(() => new Promise(resolve => answers.push(data => resolve({ data }))))
  const authorize = vi.fn((_: string, token: Cancellable) => new Promise<string>((resolve, reject) => {
    codes.push(resolve)
    // `cancel` ends the wait for a code only through the token. Without this the cancelled login
    // would hang until a code came.
    token.register(() => reject(new Error('登录已取消')))
  }))
  const service = new LoginService({ request } as never, session as never, { authorize })
  return { service, session, request, authorize, codes, answers }
}

/**
 * A timeout runs after the pending promise callbacks: by then the service has gone from the code
 * to its request, and `answers` holds the resolver.
 */
const settle = () => new Promise(resolve => setTimeout(resolve))

test('a second tap joins the running login, and the code is exchanged once', async () => {
  const { service, session, request, authorize, codes, answers } = login()
  const first = service.login('weixin')
  expect(service.login('weixin')).toBe(first)
  codes[0]!('abc')
  await settle()
  answers[0]!({ userid: 1, token: 't' })
  expect(await first).toEqual({ userid: 1, token: 't' })
  expect(authorize).toHaveBeenCalledOnce()
  expect(request.mock.calls).toEqual([['/api/product/login', { code: 'abc' }, { authRetries: 0 }]])
  expect(session.acceptLogin).toHaveBeenCalledWith({ userid: 1, token: 't' }, 3)
})

test('nothing that arrives after the cancellation signs anybody in', async () => {
  const { service, session, request, codes, answers } = login()
  const waitingForCode = service.login('weixin')
  service.cancel()
  await expect(waitingForCode).rejects.toThrow('登录已取消')
  codes[0]!('late')

  const exchanging = service.login('weixin')
  codes[1]!('abc')
  await settle()
  service.cancel()
  // The answer does come through, but the second login runs as attempt 3 and the cancellation has
  // raised the count to 4, so `run` throws before `acceptLogin`.
  answers[0]!({ userid: 1, token: 't' })
  await expect(exchanging).rejects.toThrow('登录已取消')
  expect(request).toHaveBeenCalledOnce()
  expect(session.acceptLogin).not.toHaveBeenCalled()
})

test('a code for a session that has changed is not used up', async () => {
  const { service, session, request, codes } = login()
  const pending = service.login('weixin')
  // `run` has read revision 3 within the call of `login`. It finds 4 when the code comes, and
  // throws before the request.
  session.revision++
  codes[0]!('abc')
  await expect(pending).rejects.toThrow('登录已取消，请重试')
  expect(request).not.toHaveBeenCalled()
})

test('a code image without its scene is refused', async () => {
  const { service, answers } = login()
  const code = service.createQr()
  answers[0]!({ qrcode_image: 'data:' })
  await expect(code).rejects.toThrow('二维码数据不完整')
})
