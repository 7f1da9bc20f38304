/*
 * Runs `MicrophonePermission` with the real runtime over a device made of plain variables and two
 * mocks: `open` for the microphone, `ask` for both dialogs. Unless a test says otherwise, the
 * microphone isn't given and the pupil declines. Tests change the page, the user or the foreground
 * while a check is waiting, and fake timers carry it to its limits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emitApp } from '@/platform/appEvents'
import type { Page } from '@/platform/page'
import { MicrophonePermission } from './permission'
import { createMicrophoneRuntime } from './runtime'
import type { MicrophoneDevice } from './runtime'

const reading = { route: 'reading' } as Page
const yes = { confirm: true, cancel: false }
const no = { confirm: false, cancel: true }
const refused = { name: 'RecordPermissionError', message: '拒绝授权，您将无法使用录音功能哟', reason: 'denied' }
const failed = { name: 'RecordPermissionError', message: '录音授权失败', reason: 'failed' }

let page: Page
let user: number
let foreground: boolean
const open = vi.fn<MicrophoneDevice['openMicrophone']>()
const ask = vi.fn<MicrophoneDevice['showModal']>()

const device: MicrophoneDevice = {
  silence() {},
  keepMicrophoneOpen: vi.fn(() => false),
  openMicrophone: open,
  showModal: ask,
  // These are functions so that the runtime, comparing with what `noteAsker` kept, sees a change
  // made in the middle of a check.
  topPage: () => page,
  userId: () => user,
  inForeground: () => foreground,
  isAndroid: () => true,
}
const createPermission = (guard?: () => boolean) => new MicrophonePermission(createMicrophoneRuntime(guard, device).runtime)

beforeEach(() => {
  vi.useFakeTimers()
  page = reading
  user = 7
  foreground = true
  open.mockReset().mockResolvedValue(false)
  ask.mockReset().mockResolvedValue(no)
})
afterEach(() => { vi.useRealTimers() })

test('two who ask at once share one question; the next one asks anew', async () => {
  const permission = createPermission()
  open.mockResolvedValue(true)
  const first = permission.ensure()
  // `toBe` holds because `ensure` hands out the pending promise itself. Once that settles it is
  // dropped, so the later call opens the microphone again.
  expect(permission.ensure()).toBe(first)
  await first
  expect(open).toHaveBeenCalledOnce()
  await permission.ensure()
  expect(open).toHaveBeenCalledTimes(2)
  expect(ask).not.toHaveBeenCalled()
})

test.each([['nobody', false], ['the next text', true]])('whoever leaves while a slow line keeps them waiting leaves the microphone to %s', async (_, isWanted) => {
  const permission = createPermission()
  open.mockImplementation(async (stillWanted) => {
    await new Promise(resolve => setTimeout(resolve, 9000))
    return stillWanted()
  })
  const opened = permission.ensure().then(() => true, () => false)
  await vi.advanceTimersByTimeAsync(5000)
  page = { route: 'elsewhere' } as Page
  // This call joins the pending question, but its `noteAsker` notes the new page. At 9000 ms
  // `stillWanted` then compares with that page and passes; without the call it still holds the old
  // one and fails.
  if (isWanted) void permission.ensure()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await opened).toBe(isWanted)
})

test('a refusal can be changed in the settings', async () => {
  // The first `open` is the check, the second follows the confirmed instructions in
  // `openSettings`.
  open.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  ask.mockResolvedValue(yes)
  await createPermission().ensure()
  expect(ask.mock.calls.map(([{ title }]) => title)).toEqual(['录音权限未开启', '打开麦克风'])
})

// The last number counts the dialogs. Leaving the page gives 0, because `isValid` fails before the
// question; a change of user gives 1, because it is checked again after the yes. An error of the
// microphone itself is thrown on without a question.
test.each<[string, () => void, object, number]>([
  ['the pupil does not want to change it', () => {}, refused, 1],
  ['the settings were not changed', () => ask.mockResolvedValue(yes), failed, 2],
  ['the pupil left the page meanwhile', () => open.mockImplementation(async () => {
    page = { route: 'elsewhere' } as Page
    return false
  }), refused, 0],
  ['another pupil signed in during the dialog', () => ask.mockImplementation(async () => {
    user = 8
    return yes
  }), refused, 1],
  ['there is no microphone', () => open.mockRejectedValue(new Error('没有找到麦克风，请接上后重试')), { ...failed, message: '没有找到麦克风，请接上后重试' }, 0],
  ['the dialog can not be shown', () => ask.mockRejectedValue({ errMsg: 'fail' }), { ...failed, cause: { errMsg: 'fail' } }, 1],
])('refused, and %s', async (_, arrange, error, questions) => {
  arrange()
  await expect(createPermission().ensure()).rejects.toMatchObject(error)
  expect(ask).toHaveBeenCalledTimes(questions)
})

// Silence of the system ends as "failed", an unanswered dialog as a no. Either way `pending` must
// settle, or the last `ensure` would join the stuck check.
test.each<[string, () => void, number, object]>([
  ['the system', () => open.mockReturnValue(new Promise(() => {})), 60_000, { ...failed, message: '录音授权超时，请重试' }],
  ['the pupil', () => ask.mockReturnValue(new Promise(() => {})), 60_000, refused],
])('a question that %s never answers does not block later recordings', async (_, arrange, wait, error) => {
  const permission = createPermission()
  arrange()
  const stuck = expect(permission.ensure()).rejects.toMatchObject(error)
  await vi.advanceTimersByTimeAsync(wait)
  await stuck
  open.mockResolvedValue(true)
  await permission.ensure()
})

// The runtime waits at most 1000 ms for the app to return. After 500 the question can still be
// asked; by 1500 the wait has ended in the background, which counts as refused without a dialog.
test.each([[500, 1], [1500, 0]])('the system dialog hid the app for %i ms', async (away, questions) => {
  foreground = false
  const answer = expect(createPermission().ensure()).rejects.toMatchObject(refused)
  await vi.advanceTimersByTimeAsync(away)
  foreground = true
  emitApp('show')
  await answer
  expect(ask).toHaveBeenCalledTimes(questions)
})

test('the microphone may be granted a moment before the app is back in front', async () => {
  foreground = false
  open.mockResolvedValue(true)
  const granted = vi.fn()
  void createPermission().ensure().then(granted)
  await vi.advanceTimersByTimeAsync(500)
  expect(granted).not.toHaveBeenCalled()
  // `foreground` is still false here: once the microphone is given, the event alone ends the wait.
  emitApp('show')
  await vi.advanceTimersByTimeAsync(0)
  expect(granted).toHaveBeenCalled()
})

test('a recording that was given up asks nobody', async () => {
  await expect(createPermission(() => false).ensure()).rejects.toMatchObject({ message: '录音已取消', reason: 'denied' })
  expect(open).not.toHaveBeenCalled()
})
