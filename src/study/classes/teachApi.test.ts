/*
 * Checks that the calls which change a child or a class clear the signed-in user's stored homework
 * announcement, with a stubbed client and the app's own storage.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { storage } from '@/core/services'
import { useMembershipStore } from '@/core/session/stores'
import { latestHomeworkKey } from './latestHomework'
import { TeachApi } from './teachApi'

test('who joins, leaves or is renamed isn\'t announced as before on the home page, even if no answer arrives', async () => {
  setActivePinia(createPinia())
  useMembershipStore().syncUser({ userid: 7 })
  const key = latestHomeworkKey(7)
  // Only joining meets the rejection; the other two get an answer, so both ways through `finally`
  // are covered.
  const request = vi.fn(async () => ({ data: {} })).mockRejectedValueOnce({ errMsg: 'request:fail' })
  const api = new TeachApi({ request } as never)
  for (const change of [api.joinClassroomWithReview, api.leaveClassroom, api.renameStudent]) {
    storage.setCache(key, { is_student: true }, 600_000)
    await change({}).catch(() => {})
    expect(storage.getCache(key)).toBeNull()
  }
})
