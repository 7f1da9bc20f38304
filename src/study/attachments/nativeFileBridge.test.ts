/*
 * Runs the file bridge against a mocked plugin that answers as the test tells it to. `report`
 * speaks for the plugin through the callback of the latest `runFileTask` call, and fake timers let
 * the five minutes of a pick pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { FileTaskReport, NativeFiles } from '@/platform/nativeFiles'
import { createNativeFileBridge } from './nativeFileBridge'

const runFileTask = vi.fn<NativeFiles['runFileTask']>()
const plugin = { supportsNativeFiles: () => true, runFileTask, cancelFileTask: vi.fn(), discardPickedFile: vi.fn() }
const bridge = createNativeFileBridge(plugin)!
/**
 * Index 6 is the callback, after id, kind, source, name, count and maxBytes.
 */
const report = (...answer: Parameters<FileTaskReport>) => runFileTask.mock.lastCall![6](...answer)
const files = (...sizes: unknown[]) => JSON.stringify(sizes.map((size, i) => ({ path: `content:${i}`, name: `${i}.mp4`, size })))
/**
 * 200 * 1024 * 1024, the bridge's own limit, which is itself still allowed.
 */
const MOST = 209_715_200

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  // Clearing the mocks keeps what they return, so the `false` of the busy test would otherwise
  // last into the next one.
  runFileTask.mockReturnValue(true)
})
afterEach(() => { vi.useRealTimers() })

test.each([
  ['closed', '', []],
  ['files', files(3), [{ path: 'content:0', name: '0.mp4', size: 3 }]],
])('a picker that reports "%s" gives the files chosen', async (event, payload, chosen) => {
  const picked = bridge.choose(9)
  report(event, payload)
  expect(await picked).toEqual(chosen)
  // Nine files are asked for, but the bridge limits the count to between 1 and 5.
  expect(runFileTask.mock.lastCall!.slice(1, 6)).toEqual(['pick', '', '', 5, 0])
})

test.each([
  ['files', '[]', 'APP_FILE_FAILED', '文件处理失败，请重试'],
  ['files', files(-1), 'APP_FILE_FAILED', '文件处理失败，请重试'],
  ['files', files(1.5), 'APP_FILE_FAILED', '文件处理失败，请重试'],
  ['APP_FILE_SPACE', '', 'APP_FILE_SPACE', '设备剩余空间不足，请清理后重试'],
  ['APP_FILE_NEW', '', 'APP_FILE_NEW', '文件处理失败，请重试'],
])('"%s" with %s fails as %s', async (event, payload, code, message) => {
  const picked = bridge.choose(1)
  report(event, payload)
  await expect(picked).rejects.toMatchObject({ code, message })
})

test('one task at a time: the plugin refuses the second', async () => {
  runFileTask.mockReturnValue(false)
  await expect(bridge.open('content:1')).rejects.toMatchObject({ code: 'APP_FILE_BUSY' })
})

test('what is chosen too late, or for somebody who has left, is discarded', async () => {
  // The expectation is attached before the clock moves, so the rejection has a handler when the
  // timer fires.
  const late = expect(bridge.choose(1)).rejects.toMatchObject({ code: 'APP_FILE_TIMEOUT' })
  await vi.advanceTimersByTimeAsync(300_000)
  await late
  expect(plugin.cancelFileTask).toHaveBeenCalledWith(runFileTask.mock.lastCall![0])
  // The promise is long settled, yet the report still hands both files back for discarding.
  report('files', files(1, 2))
  expect(plugin.discardPickedFile).toHaveBeenCalledTimes(2)

  let isWanted = true
  const left = bridge.choose(1, () => isWanted)
  // Interest ends after the task has begun, so it is the check on arrival that discards the file
  // and raises the count from 2 to 3.
  isWanted = false
  report('files', files(1))
  await expect(left).rejects.toMatchObject({ errMsg: 'chooseFile:fail cancel' })
  expect(plugin.discardPickedFile).toHaveBeenCalledTimes(3)
})

test.each([
  ['content:0', MOST, ['stat', 'import']],
  ['content:0', MOST + 1, ['stat']],
  ['/videos/clip.mp4', 5, ['stat']],
])('a video at %s of %i bytes runs %j', async (path, size, kinds) => {
  // The holes skip six arguments to reach the callback, which answers only after `runFileTask` has
  // returned true.
  runFileTask.mockImplementation((...[,,,,,, answer]) => {
    queueMicrotask(() => answer('files', files(size)))
    return true
  })
  expect(await bridge.video(path)).toMatchObject({ size })
  expect(runFileTask.mock.calls.map(([, kind]) => kind)).toEqual(kinds)
})
