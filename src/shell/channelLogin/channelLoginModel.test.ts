/*
 * Exercises the partner login under fake timers, with storage, server check, toast and navigation
 * replaced. The page helper builds one model per test; passed sets the server's answer and stored
 * what the cache holds from before. Its enter fills in both fields and runs login, so a test can
 * go on to check what was sent, stored and shown.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createChannelLoginPage } from './channelLoginModel'

beforeEach(() => { vi.useFakeTimers() })

const DAY = 24 * 60 * 60 * 1000

function page({ passed = true, stored = null as unknown } = {}) {
  const parts = {
    storage: { getCache: vi.fn(() => stored), setMark: vi.fn() },
    check: vi.fn(async () => passed),
    toast: vi.fn(),
    navigate: vi.fn(async () => ({ status: 'success', url: '' })),
    openHome: vi.fn(async () => true),
  }
  const model = createChannelLoginPage(parts as never)
  const enter = (username: string, password: string) => {
    Object.assign(model.state, { username, password })
    return model.login()
  }
  return { parts, model, enter }
}

test('a right pair, blanks around it or not, passes for seven days and leads home', async () => {
  const { parts, model, enter } = page()
  model.load()
  expect(model.state.visible).toBe(true)
  await enter(' 13900000000 ', ' abc1234 ')
  expect(parts.check).toHaveBeenCalledWith({ account: '13900000000', password: 'abc1234' })
  // 7 * DAY is 604,800,000 milliseconds, the lifetime that the model gives the mark.
  expect(parts.storage.setMark).toHaveBeenCalledWith('pmwq_go_login', 1, 7 * DAY)
  // pending is still true while the success message stands, so this second login returns at once
  // and check remains at one call.
  await model.login()
  // 500 ms is the model's pause before it goes home; its timer navigates and then clears pending.
  await vi.advanceTimersByTimeAsync(500)
  expect(parts.check).toHaveBeenCalledOnce()
  expect(parts.navigate).toHaveBeenCalledExactlyOnceWith('switchTab', { url: '/pages/index/index' })
  expect(model.state.pending).toBe(false)
})

test.each([
  ['a missing password', '13900000000', ' ', '请输入账号密码登录~'],
  ['a wrong pair', '13900000000', 'wrong', '账号或密码错误~'],
])('%s only says so', async (_, username, password, title) => {
  // The blank password is trimmed to nothing and stops login before the check, so the refusal set
  // here matters to the wrong pair alone.
  const { parts, model, enter } = page({ passed: false })
  await enter(username, password)
  expect(parts.toast).toHaveBeenCalledExactlyOnceWith({ title })
  expect(parts.storage.setMark).not.toHaveBeenCalled()
  expect(model.state.pending).toBe(false)
})

test('who passed before goes straight home, or hears that it didn\'t open', async () => {
  const { parts, model } = page({ stored: 1 })
  parts.openHome.mockResolvedValueOnce(false)
  // The first load uses up the single false, the second gets the default true; load passes on what
  // openHome answers.
  expect([await model.load(), await model.load()]).toEqual([false, true])
  expect(model.state.visible).toBe(false)
})

test('a page that was left changes nothing any more and forgets the password', async () => {
  const { parts, model, enter } = page()
  await enter('13900000000', 'abc1234')
  // Hiding stops the timer of the first login, which would have navigated, and frees pending so
  // that a second login can begin.
  model.hide()
  const late = model.login()
  // The second check is still out. dispose raises showing, so its answer is dropped, and the one
  // setMark call counted below is that of the first login.
  model.dispose()
  await late
  await vi.advanceTimersByTimeAsync(1000)
  expect(parts.navigate).not.toHaveBeenCalled()
  expect(parts.storage.setMark).toHaveBeenCalledOnce()
  expect(model.state.password).toBe('')
})
