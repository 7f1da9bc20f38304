/*
 * Checks who may change the one loading indicator that all owners share, and which failures to
 * hide something are reported. The tests read the indicator from the state of the dialogs module,
 * so that is emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import * as dialogs from '@/platform/dialogs'
import { reporter } from '../services'
import { callUiQuietly } from './callUiQuietly'
import { useLoadingToast } from './useLoadingToast'
import { useLoadingWatch } from './useLoadingWatch'

const title = () => dialogs.dialogs.loading?.title

beforeEach(() => {
  dialogs.dialogs.loading = null
})

test('an older owner leaves the indicator of a newer one alone', () => {
  const page = useLoadingToast()
  const poster = useLoadingToast()
  page.show('加载中')
  poster.show('正在生成...')
  page.clear()
  expect(title()).toBe('正在生成...')
  poster.clear()
  expect(title()).toBeUndefined()
})

test('an indicator that could not be shown is tried again', () => {
  const showLoading = vi.spyOn(dialogs, 'showLoading').mockImplementationOnce(options => options?.fail?.({ errMsg: 'showLoading:fail' }))
  const page = useLoadingToast()
  page.show('加载中')
  page.show('加载中')
  page.show('加载中')
  // The first call fails and the second tries again; the third finds the indicator shown and asks
  // for nothing.
  expect(showLoading).toHaveBeenCalledTimes(2)
  page.clear()
})

test('the watched indicator follows its page and goes with it', () => {
  const state = reactive({ active: true, busy: false, title: undefined as string | undefined })
  const scope = effectScope()
  // Spreading the state reads each property inside the getter, so a change to any of them is
  // noticed. The checks below don't wait for a tick, so the indicator has to follow at once.
  scope.run(() => useLoadingWatch(() => ({ ...state })))
  expect(title()).toBeUndefined()
  state.busy = true
  expect(dialogs.dialogs.loading).toEqual({ title: '加载中', mask: true })
  state.title = '准备中...'
  expect(title()).toBe('准备中...')
  state.active = false
  expect(title()).toBeUndefined()
  state.active = true
  // The page is active and busy again here, so only the end of the scope can take the indicator
  // away.
  scope.stop()
  expect(title()).toBeUndefined()
})

test('only a real failure to hide something reaches the log', () => {
  const report = vi.spyOn(reporter, 'report').mockResolvedValue(undefined)
  callUiQuietly('hideLoading')
  callUiQuietly('hideToast')
  expect(report).not.toHaveBeenCalled()
  // This message lacks the "toast can't be found" ending that `callUiQuietly` passes over, so it
  // is reported.
  vi.spyOn(dialogs, 'hideToast').mockImplementation(options => options?.fail?.({ errMsg: 'hideToast:fail busy' }))
  callUiQuietly('hideToast')
  expect(report).toHaveBeenCalledWith({ error: { errMsg: 'hideToast:fail busy' }, data: 'hideToast' })
})
