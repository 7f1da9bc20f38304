import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '@/core/session/stores'
import { runAfterSession } from './runAfterSession'

const task = vi.fn()
beforeEach(() => {
  task.mockReset()
  setActivePinia(createPinia())
})

test('a known session is enough to begin', async () => {
  useSessionStore().ready('token', { userid: 7 })
  await runAfterSession(Promise.reject(new Error('offline')), task, () => true)
  expect(task).toHaveBeenCalledOnce()
})

test('without a session the start decides, and whether the page still wants it', async () => {
  await expect(runAfterSession(Promise.reject(new Error('offline')), task, () => true)).rejects.toThrow('offline')
  await runAfterSession(Promise.resolve(), task, () => false)
  expect(task).not.toHaveBeenCalled()
})
