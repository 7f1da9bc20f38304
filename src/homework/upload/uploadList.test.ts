/*
 * Checks that a finished upload doesn't write a photo back into the draft once its entry is gone.
 * The mocked uploader deletes the entry before it answers, so the removal falls in the middle of
 * the sending.
 */
import { expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { storageUploader } from '@/core/upload'
import { photoDraft, type UploadedPhoto } from './photoDraft'
import { createUploadList } from './uploadList'

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

test('what was removed in another window while it was sent from here does not come back', async () => {
  const list = createUploadList<UploadedPhoto>({ folder: 'photo/', idOf: ({ key }) => key, failure: '' })
  await list.open('7/homework/', Promise.resolve())
  const photos = list.add([{ url: '', key: 'a', tempPath: 'blob:a' }])
  // Without this the removal during the upload would have no entry to delete.
  await list.keep(photos)
  vi.spyOn(storageUploader, 'upload').mockImplementation(async (key) => {
    await photoDraft('7/homework/').remove('a')
    return { url: `https://cos/${key}` }
  })
  await list.send(photos)
  expect(photos[0]!.url).toBe('https://cos/a')
  expect(await database.keys('')).toEqual([])
})
