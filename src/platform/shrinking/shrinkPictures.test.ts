/*
 * Runs `shrinkPictures` against the real worker program, whose import sets `self.onmessage`;
 * `Beside` hands each message to it. A picture's name travels through decoding and canvas into the
 * text of the resulting file, which so tells whose copy it is.
 */
import { Blob as SentBlob } from 'node:buffer'
import { beforeEach, expect, test, vi } from 'vitest'
import { resolveLocalFile } from '../files'
import './shrink.worker'
import { shrinkPictures } from './shrinkPictures'

// Every picture counts as showable, so one that wasn't shrunk is kept instead of left out.
vi.mock('../images', () => ({ loadImage: async () => {} }))

/** Runs the worker's program beside the page, but in the same thread. */
class Beside {
  terminate(): void {}
  postMessage(data: File, ports: MessagePort[]): void {
    self.onmessage!({ data, ports } as unknown as MessageEvent)
  }
}

/** Paints nothing, and tells which picture it was given. */
class Canvas {
  private shown = ''
  getContext = () => ({ fillRect() {}, drawImage: ({ name }: { name: string }) => { this.shown = name } })
  convertToBlob = async () => new SentBlob([`small ${this.shown}`])
}

beforeEach(() => {
  // Only timers are faked; promises still settle by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  vi.stubGlobal('Worker', Beside)
  vi.stubGlobal('OffscreenCanvas', Canvas)
})

test('a photo that takes too long stays as it is, and never stands in the place of the next one', async () => {
  vi.stubGlobal('createImageBitmap', async ({ name }: File) => {
    // Red needs 25 s against a limit of 20 s, so its late answer falls into the 10 s in which
    // green is decoded.
    await new Promise(resolve => setTimeout(resolve, name === 'red' ? 25_000 : 10_000))
    return { name, close() {} }
  })
  const arrived = vi.fn()
  void shrinkPictures(['red', 'green', 'blue'].map(name => new File([name], name))).then(arrived)
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(1000)
    expect(arrived).toHaveBeenCalled()
  }, { interval: 1, timeout: 10_000 })
  const paths: string[] = arrived.mock.lastCall![0]
  expect(await Promise.all(paths.map(path => resolveLocalFile(path)!.text()))).toEqual(['red', 'small green', 'small blue'])
})

test('a phone that is locked meanwhile loses no time for it', async () => {
  let paint = (_: object) => {}
  // Decoding stays pending until the test calls `paint`.
  vi.stubGlobal('createImageBitmap', () => new Promise((resolve) => { paint = resolve }))
  const paths = shrinkPictures([new File(['red'], 'red')])
  // One timer means that the picture is with the worker and its time is running.
  await vi.waitFor(() => expect(vi.getTimerCount()).toBe(1))
  // Whatever was due during the sleep comes once, as soon as the phone wakes up.
  vi.advanceTimersToNextTimer()
  paint({ name: 'red', close() {} })
  expect(await resolveLocalFile((await paths)[0]!)!.text()).toBe('small red')
})
