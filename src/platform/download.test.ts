// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { downloadFile } from './download'
import { readFile } from './files'

/**
 * Both are set when the stubbed `fetch` is called, so a download must have got that far before a
 * test uses them.
 */
let send: (part: string) => void
let finish: () => void

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => new Response(new ReadableStream({
    start(body) {
      send = part => body.enqueue(new TextEncoder().encode(part))
      finish = () => body.close()
      // A hand-made response knows nothing of the signal, so the stream has to fail by itself when
      // the download is aborted.
      signal!.addEventListener('abort', () => body.error(signal!.reason))
    },
  })))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a large file may take long, as long as something comes', async () => {
  const download = downloadFile('/large')
  for (const part of ['one ', 'two ', 'three']) {
    // Three pauses of 50 seconds make 150 in all, but none reaches the 60 seconds of silence that
    // end a download.
    await vi.advanceTimersByTimeAsync(50_000)
    send(part)
  }
  await vi.advanceTimersByTimeAsync(0)
  finish()
  expect(new TextDecoder().decode(await readFile((await download).path))).toBe('one two three')
})

test.each([
  ['nothing comes any more', {}, 60_000],
  ['the whole file takes longer than it may', { timeout: 10_000 }, 10_000],
])('a download ends when %s', async (_, options, time) => {
  // The rejection comes while the timers advance, so it is caught here already, before anybody
  // awaits it.
  const outcome = downloadFile('/lost', options).catch(error => error)
  await vi.advanceTimersByTimeAsync(0)
  send('one ')
  await vi.advanceTimersByTimeAsync(time)
  expect(await outcome).toEqual({ errMsg: 'downloadFile:fail timeout' })
})
