/*
 * Checks what happens to readings left on the device: that a returning network wakes them, and
 * which homework will reach a class without another tap. Importing `./waiting` is enough to
 * register the network listener, so the first test only sends the event.
 */
import { expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { Draft, placeOfReadings } from '../drafts/draft'
import { HAND_IN_HOMEWORK } from '../outbox/paths'
import { unscoredHomework } from './waiting'

vi.mock('@/platform/database', async () => (await import('../drafts/testing')).databaseInMemory())
vi.mock('@/core/session/currentUser', () => ({ currentUser: () => ({ userid: 7 }) }))

/**
 * Hoisted because the mock below moves above the imports and needs it there.
 */
const readings = vi.hoisted(() => ({ wakeAll: vi.fn() }))
vi.mock('.', () => ({ readings }))

test('what was read without a network goes on as soon as that is back, in any window that is still open', async () => {
  // A key is enough, since `wakeReadings` looks only at keys before it loads the readings.
  await database.put({ key: `${placeOfReadings(7)}text/paper/` })
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(readings.wakeAll).toHaveBeenCalledOnce())
})

test.each([
  ['a homework that was read to its end', { recording: {}, recipients: [{ path: HAND_IN_HOMEWORK, body: { homework_id: 1 } }] }, [{ homework_id: 1 }]],
  ['one that broke off', { recording: {}, recipients: [{ path: HAND_IN_HOMEWORK }], isCutOff: true }, []],
  ['a part before the last one, or a text for nobody', { recording: {}, recipients: [] }, []],
  ['one that is stored', undefined, []],
])('%s: whether a class gets it without another tap', async (_, latest, expected) => {
  await database.remove('')
  // `latest` alone decides: it needs a recording or a result, mustn't be cut off, and must name
  // the homework path.
  await new Draft<{ latest?: object }>(`${placeOfReadings(7)}text/`).keep('paper', { latest })
  expect(await unscoredHomework()).toEqual(expected)
})
