import { expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { photoDraft, type UploadedPhoto } from './photoDraft'
import { createUploadList } from './uploadList'

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())
const device = vi.hoisted(() => ({ hearOfLosses() {} }))
vi.mock('@/platform/claim', () => ({ claimed: async () => device.hearOfLosses() }))

test('a window that stood still while a photo was sent brings back nothing that was removed in another one', async () => {
  const list = createUploadList<UploadedPhoto>({ folder: 'photo/', idOf: ({ key }) => key, isUsedHere: () => true, mustArrive: false, failure: '' })
  await list.open('7/homework/', Promise.resolve())
  const photos = list.add([{ url: '', key: 'a', tempPath: 'blob:a' }])
  await list.keep(photos)
  device.hearOfLosses = () => list.clear(false)
  await list.send(photos, {
    async send() {
      await photoDraft('7/homework/').remove('a')
      return 'https://cos/a'
    },
  })
  await new Promise(resolve => setTimeout(resolve))
  expect(await database.keys('')).toEqual([])
})
