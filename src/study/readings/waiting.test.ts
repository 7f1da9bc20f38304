import { expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { placeOfReadings } from '../drafts/draft'
import './waiting'

vi.mock('@/platform/database', async () => (await import('../drafts/testing')).databaseInMemory())
vi.mock('@/core/session/currentUser', () => ({ currentUser: () => ({ userid: 7 }) }))

const readings = vi.hoisted(() => ({ wakeAll: vi.fn() }))
vi.mock('.', () => ({ readings }))

test('what was read without a network goes on as soon as that is back, in any window that is still open', async () => {
  await database.put({ key: `${placeOfReadings(7)}text/paper/` })
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(readings.wakeAll).toHaveBeenCalledOnce())
})
