import { expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { storage } from '@/core/services'
import { HomeDataService } from './homeDataService'

test('a guest\'s invitation is told of once somebody has signed in, until the server has heard it', async () => {
  const request = vi.fn(async (_path: string, _params: object) => ({ data: null }))
  const data = new HomeDataService({ request } as never, undefined, storage)
  const pupil = { userid: 7, datetime: '2026-07-01' }
  await data.handleEntry({ invite_user: '9', pv_uid: '3' }, null)
  expect(request).not.toHaveBeenCalled()

  request.mockRejectedValueOnce({ errMsg: 'request:fail' }).mockRejectedValueOnce(new ApiError('已经被邀请过', 400))
  for (let visit = 0; visit < 3; visit++) await data.handleEntry({}, pupil)
  expect(request.mock.calls.map(([, params]) => params)).toEqual(Array.from({ length: 2 }, () => ({ pv_uid: '3', invite_user_id: '9', invited_user_id: 7, invited_user_created_at: '2026-07-01' })))
})
