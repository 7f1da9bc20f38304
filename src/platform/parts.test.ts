// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => {
  vi.useFakeTimers()
  // Must stand before './parts' is imported, which looks for links and scripts while it loads. The
  // empty list means that no file counts as already there.
  vi.stubGlobal('document', { baseURI: 'http://localhost/', querySelectorAll: () => [] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('asks once more for a file that hung in the middle if it was asked for again meanwhile, and not for one that came', async () => {
  const { openPart } = await import('./parts')
  const fetch = vi.fn(async () => new Response('all of it'))
  fetch.mockImplementationOnce(async (_?: string, { signal }: RequestInit = {}) => new Response(new ReadableStream({
    start(body) {
      body.enqueue(new TextEncoder().encode('a part'))
      signal!.addEventListener('abort', () => body.error(signal!.reason))
    },
  })))
  vi.stubGlobal('fetch', fetch)
  const open = () => openPart(async () => 'page', ['app/page.js'])

  const hanging = open().catch(error => error.message)
  await vi.advanceTimersByTimeAsync(10_000)
  // Joins the request that is still pending after 10 seconds. When that fails at 15, only this
  // call asks again, which makes the second fetch; the last `open` shares its result.
  const tapped = open()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await hanging).toBe('request:fail timeout')
  expect(await tapped).toBe('page')
  expect(await open()).toBe('page')
  expect(fetch).toHaveBeenCalledTimes(2)
})
