/*
 * Checks which text a failed start shows, with the choice between TOO_OLD and the error made
 * before messageOf words it. The stubbed `CSS.supports` decides whether the browser counts as old.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { isTooOldFor, TOO_OLD } from '@/platform/oldBrowser'
import { messageOf } from './messageOf'

// Otherwise the stubbed `CSS` would stay for whatever runs next.
afterEach(() => void vi.unstubAllGlobals())

test.each([
  ['what an old browser lacks', true, new TypeError('Object.hasOwn is not a function'), '浏览器版本太旧，请更新浏览器后重新打开'],
  ['what the server has against it', true, new Error('会话失败'), '会话失败'],
  ['a missing network', true, { errMsg: 'request:fail timeout' }, '网络不太好，请稍后再试'],
  ['a fault of ours', false, new TypeError('list is undefined'), '启动失败，请重试'],
])('a start that fails tells of %s', (_, isOld, error, told) => {
  vi.stubGlobal('CSS', { supports: () => !isOld })
  expect(messageOf(isTooOldFor(error) ? TOO_OLD : error, '启动失败，请重试')).toBe(told)
})
