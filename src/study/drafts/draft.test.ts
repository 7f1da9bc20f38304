import { expect, test, vi } from 'vitest'
import { Draft } from './draft'

vi.mock('@/platform/database', async () => (await import('./testing')).databaseInMemory())

test('a piece that is removed takes none along whose id begins alike', async () => {
  const draft = new Draft<{ word: number }>('7/homework/8117/7001/words/')
  for (const word of [12, 120]) await draft.keep(String(word), { word })
  draft.remove('12')
  expect(await draft.pieces()).toEqual([{ word: 120 }])
})

test('a clock that was wrong costs no work, and time does in the end', async () => {
  const DAY = 24 * 60 * 60 * 1000
  const draft = new Draft<{ photo: number }>('7/homework/8118/7001/photo/')
  const piecesAfter = (days: number) => {
    vi.setSystemTime(Date.now() + days * DAY)
    return draft.pieces()
  }
  vi.useFakeTimers({ toFake: ['Date'] })
  await draft.keep('1', { photo: 1 })
  expect(await piecesAfter(40)).toHaveLength(1)
  expect(await piecesAfter(-40)).toHaveLength(1)
  expect(await piecesAfter(69)).toHaveLength(1)
  expect(await piecesAfter(2)).toEqual([])
  vi.useRealTimers()
})
