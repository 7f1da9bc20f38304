import { expect, test, vi } from 'vitest'
import { Draft } from './draft'

vi.mock('@/platform/database', async () => (await import('./testing')).databaseInMemory())

test('a piece that is removed takes none along whose id begins alike', async () => {
  const draft = new Draft<{ word: number }>('7/homework/8117/7001/words/')
  for (const word of [12, 120]) await draft.keep(String(word), { word })
  draft.remove('12')
  expect(await draft.pieces()).toEqual([{ word: 120 }])
})
