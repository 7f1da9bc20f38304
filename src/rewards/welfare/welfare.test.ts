/*
 * Tests the list of welfare materials and the page of a single one, with services passed in and
 * navigation and textbook history mocked. The tests show the models as a page would, then read the
 * last navigation or toast to see what the pupil gets.
 */
import { expect, test, vi } from 'vitest'
import { readBookHistory } from '@/core/books/history'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createWelfareCentre } from './welfareCentre'
import { createWelfareDetail } from './welfareDetail'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })) }))
// Gives no textbook until a test sets one; the first test then expects grade 1 to be asked for.
vi.mock('@/core/books/history', () => ({ readBookHistory: vi.fn() }))

const user = () => ({ userid: 7, unionid: 'union-7' })
const told = () => dialogs.toast?.title
const opened = () => vi.mocked(navigate).mock.lastCall?.[1]

test('materials are those for the grade of the textbook, and fetched anew only for another grade', async () => {
  const service = { welfare: vi.fn(async (grade: number | string) => [{ id: Number(grade) }]), tasks: vi.fn(async () => [{ title: '读一读' }]) }
  const model = createWelfareCentre({ service, user })
  const comeBack = () => {
    model.hide()
    return model.show()
  }
  await model.show()
  await comeBack()
  vi.mocked(readBookHistory).mockReturnValue({ book_id: 3, grade_id: 2 })
  await comeBack()
  // Three visits ask for materials twice, for grades 1 and 2, but for the tasks each time.
  expect([service.welfare.mock.calls, service.tasks.mock.calls.length]).toEqual([[[1], [2]], 3])
  expect(model.state).toMatchObject({ list: [{ id: 2 }], tasks: [{ title: '读一读' }], failure: '' })

  model.jump('')
  expect(opened()).toBeUndefined()
  model.jump('/pages/index/index')
  expect(opened()).toEqual({ url: '/pages/index/index' })
  // A web address is passed on as the parameter `pageUrl`, unlike a path of the app.
  model.jump('https://voxbell.example/a')
  expect(opened()).toMatchObject({ params: { pageUrl: 'https://voxbell.example/a' } })
})

// Reaching the number is enough, as 4 of 4 shows, and without counts nothing is required.
test.each([
  [{ invite_count: 3, user_amount: 4 }, false],
  [{ invite_count: 4, user_amount: 4 }, true],
  [{}, true],
])('with %o the material can be claimed: %s', async (counts, isFree) => {
  // The mock is shared by all tests here, so an earlier call would otherwise pass for this one's.
  vi.mocked(navigate).mockClear()
  dialogs.toast = null
  const model = createWelfareDetail({ service: { detail: async () => ({ id: 2, ...counts }) }, user })
  model.load({ id: '2' })
  await model.show()
  model.claim()
  expect([!!opened(), told()]).toEqual([isFree, isFree ? undefined : '邀请人数还不够，赶紧分享页面到微信群，邀请好友助力吧~'])
})
