/*
 * Checks the life of a poster, from painting through saving to closing, with stubs in place of the
 * painter and the album. The page's two callbacks are shared mocks and the toast is global state,
 * so all three are cleared before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { createPoster } from './poster'

const [failed, closed] = [vi.fn(), vi.fn()]
beforeEach(() => {
  failed.mockReset()
  closed.mockReset()
  dialogs.toast = null
})

// The second call starts before the first has finished, and returns because `busy` is set before
// anything is awaited.
test('one request makes one poster, however often it is tapped', async () => {
  const poster = createPoster({ failed, closed })
  const paint = vi.fn(async () => 'poster.png')
  await Promise.all([poster.create(paint), poster.create(paint)])
  expect(paint).toHaveBeenCalledOnce()
  expect(poster.state).toEqual({ busy: false, open: true, image: 'poster.png' })
})

// The reset comes while the painting is still awaited, so neither its result nor its error may
// touch the state afterwards.
test.each([['a finished picture', async () => 'late.png'], ['a failure', async () => { throw new Error('海报生成已取消') }]])('after the page was hidden %s comes without a word', async (_, paint) => {
  const poster = createPoster({ failed, closed })
  const painting = poster.create(paint)
  poster.reset()
  await painting
  expect(poster.state).toEqual({ busy: false, open: false, image: '' })
  expect(failed).not.toHaveBeenCalled()
})

// A save that answers false is no error: nothing is told and the poster stays open. Only a real
// success closes it and calls `closed` once.
test.each([
  ['saved', async () => true, '保存成功', false],
  ['not allowed', async () => false, undefined, true],
  ['broken', async () => { throw new Error('no space') }, '保存失败，请重试', true],
])('a picture that is %s', async (_, save, told, open) => {
  const poster = createPoster({ failed, closed }, { save })
  await poster.create(async () => 'poster.png')
  await poster.save()
  expect([dialogs.toast?.title, poster.state.open, closed.mock.calls.length]).toEqual([told, open, open ? 0 : 1])
})

// The poster is closed in the middle of saving, so the error that follows must not raise a toast.
test('closing gives up the saving', async () => {
  let isWanted = () => true
  const poster = createPoster({ failed, closed }, { save: async (_, wanted) => {
    isWanted = wanted
    poster.close()
    throw new Error('cancelled')
  } })
  await poster.create(async () => 'poster.png')
  await poster.save()
  expect([isWanted(), dialogs.toast]).toEqual([false, null])
})
