/*
 * Checks the ebook service without a network: httpRequest is replaced by a spy for the publisher's
 * answers, and a fake client stands in for our own server. The cases follow a request from its
 * address and token to the content or the thrown message.
 */
import { expect, test, vi } from 'vitest'
import * as http from '@/platform/http'
import { EbookService, fetchProviderContent } from './ebookService'

const answer = (statusCode: number, data: unknown) => vi.spyOn(http, 'httpRequest').mockResolvedValue({ statusCode, data })

test('the publisher is asked with the token of the book', async () => {
  const request = answer(200, { code: 0, data: 'text' })
  expect(await new EbookService({ request: vi.fn() }).auth({ host: 'HTTPS://books.example/', token: 't', rid: 'R1' }, 123)).toBe('text')
  const { url, header } = request.mock.calls[0]![0]
  // The host's last slash is cut before the path is added, and a scheme in capitals passes.
  // Without an outUserId, pupil 123 is named yw123.
  expect(url).toMatch(/^HTTPS:\/\/books.example\/api\/reader\/book-auth\?userId=yw123&/)
  expect(header).toEqual({ token: 't' })
})

// The body's own msg wins over the general text. A string such as '<html>' has no code, so it
// fails like a wrong code.
test.each([
  [200, { code: 0, data: null }, '内容加载失败'],
  [200, { code: 0, msg: '没有这一页' }, '没有这一页'],
  [200, { code: 1, data: {} }, '内容加载失败'],
  [500, { code: 0, data: {} }, '内容加载失败'],
  [200, '<html>', '内容加载失败'],
])('status %s with %j is a failure', async (status, body, message) => {
  answer(status, body)
  await expect(fetchProviderContent({ host: 'http://books.example' }, '/a', {})).rejects.toThrow(message)
})

test('an empty answer of our own server is a failure that a pupil can read', async () => {
  const service = new EbookService({ request: vi.fn(async () => ({ data: null })) as never })
  await expect(service.access(1, { userid: 7 })).rejects.toThrow('内容加载失败')
  // A third_party of 1 sends the page request to the fake client, not to the publisher.
  await expect(service.page({ third_party: 1 }, 1, 7)).rejects.toThrow('内容加载失败')
})

test.each(['', undefined, 'ftp://books.example'])('nothing is sent to %j', async (host) => {
  const request = answer(200, {})
  await expect(fetchProviderContent({ host }, '/a', {})).rejects.toThrow('内容服务地址无效')
  expect(request).not.toHaveBeenCalled()
})
