/*
 * Drives the model with two stubbed calls, one that reads a request and one that answers it, and
 * checks toasts, the disabled state and page changes. `open` loads request 9601 and waits until it
 * was read with the given status, and its `pass` lets pending promises settle.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createJoinFamilyModel } from './joinFamily'

// The model reads `status` from the result, so the stub must resolve to an object.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })) }))

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(navigate).mockClear()
  dialogs.toast = null
})

async function open(status: string) {
  const teach = { getStudentShareInfo: vi.fn(async () => ({ status })), handleStudentShare: vi.fn(async (_: object): Promise<unknown> => ({})) }
  const model = createJoinFamilyModel({ teach: teach as never })
  model.load({ apply_id: '9601' })
  await model.show()
  return { model, ...teach, pass: () => new Promise(resolve => setTimeout(resolve)) }
}

test('a request is answered once', async () => {
  const { model, handleStudentShare, pass } = await open('pending')
  handleStudentShare.mockRejectedValueOnce(new Error('请稍后再试'))
  model.handle('approved')
  await pass()
  expect([dialogs.toast?.title, model.disabled.value]).toEqual(['请稍后再试', false])
  // A failed answer may be repeated. The second tap comes in the same tick and finds `saving`
  // already set, so 'rejected' is never sent.
  model.handle('approved')
  model.handle('rejected')
  await pass()
  expect([dialogs.toast?.title, model.disabled.value]).toEqual(['操作成功', true])
  expect(handleStudentShare.mock.calls).toEqual([[{ apply_id: '9601', status: 'approved' }], [{ apply_id: '9601', status: 'approved' }]])
})

test.each([
  ['rejected', '已被拒绝加入', 0],
  ['approved', undefined, 1],
  ['', '共享申请不存在', 0],
])('a request that is "%s" can\'t be answered', async (status, told, moves) => {
  const { model } = await open(status)
  expect([dialogs.toast?.title, model.disabled.value, vi.mocked(navigate).mock.calls.length]).toEqual([told, true, moves])
})

test('whoever comes back while the answer is on its way sees what became of it', async () => {
  const { model, getStudentShareInfo, handleStudentShare, pass } = await open('pending')
  let arrive = (_: unknown) => {}
  handleStudentShare.mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }))
  model.handle('approved')
  model.hide()
  const shown = model.show()
  await pass()
  // Still one read, that of `open`: the new `show` waits for the answer, because reading sooner
  // could bring the old status.
  expect(getStudentShareInfo).toHaveBeenCalledTimes(1)
  arrive({})
  await shown
  expect(getStudentShareInfo).toHaveBeenCalledTimes(2)
})
