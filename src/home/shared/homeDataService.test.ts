/*
 * Checks what the home page's data service keeps between calls: an invitation until it has been
 * told, the way to a class, and a reading book only if it is one. Requests are mocked through the
 * constructor.
 */
import { expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { storage } from '@/core/services'
import { HomeDataService } from './homeDataService'

test('a guest\'s invitation is told of once, when somebody has signed in', async () => {
  const leave = vi.fn(async (_path: string, _params: object) => {})
  const data = new HomeDataService(undefined, undefined, storage, leave)
  const pupil = { userid: 7, datetime: '2026-07-01' }
  await data.handleEntry({ invite_user: '9', pv_uid: '3' }, null)
  expect(leave).not.toHaveBeenCalled()

  // A refusal is swallowed and the invitation removed all the same, so the second visit finds
  // nothing to tell.
  leave.mockRejectedValueOnce(new ApiError('已经被邀请过', 400))
  for (let visit = 0; visit < 2; visit++) await data.handleEntry({}, pupil)
  expect(leave.mock.calls.map(([, params]) => params)).toEqual([{ pv_uid: '3', invite_user_id: '9', invited_user_id: 7, invited_user_created_at: '2026-07-01' }])
})

test('without a network the way to the class is known, but nothing there is called new', async () => {
  const announced = { is_student: true, homework: { class_id: 6001, notice: '读读背背', title: '朗读《静夜思》' } }
  const data = new HomeDataService({ request: vi.fn().mockResolvedValue({ data: announced }) })
  expect(await data.homework(7)).toEqual(announced)
  // Only the class survives; homework() had to run first, since it stores the answer read here.
  expect(data.knownHomework(7)).toEqual({ is_student: true, homework: { class_id: 6001 } })
})

test('a proxy\'s page is no reading book, and the next showing asks again', async () => {
  // The page is a string without a book_title, so reference() throws before anything is stored.
  const fetchFile = vi.fn().mockResolvedValueOnce('<html>请先登录网络</html>').mockResolvedValue({ book_title: '儿歌' })
  const data = new HomeDataService(undefined, fetchFile)
  await expect(data.reference()).rejects.toThrow()
  expect(await data.reference()).toMatchObject({ book_title: '儿歌' })
})
