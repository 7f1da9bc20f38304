import { expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { Draft, dropDraft } from './draft'

vi.mock('@/platform/database', async () => (await import('./testing')).databaseInMemory())

const DAY = 24 * 60 * 60 * 1000

// The first one, for old drafts are looked through once a start.
test('what is handed in while an old film is dated anew doesn\'t come back', async () => {
  vi.useFakeTimers()
  const [film, photo] = ['7/homework/8115/7001/', '7/homework/8116/7001/']
  for (const place of [film, photo]) await new Draft<{ of: string }>(place).keep('1', { of: place })
  vi.setSystemTime(Date.now() + 40 * DAY)
  const { put } = database
  const writing = vi.spyOn(database, 'put').mockImplementation(async (entry) => {
    await new Promise(resolve => setTimeout(resolve, 3000))
    await put(entry)
  })
  await new Draft('7/homework/8117/7001/').pieces()
  await vi.advanceTimersByTimeAsync(2500)
  expect(writing).toHaveBeenCalled()
  await dropDraft(photo)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await database.keys('7/')).toEqual([`${film}1/`])
  writing.mockRestore()
  vi.useRealTimers()
})

test('a piece that is removed takes none along whose id begins alike', async () => {
  const draft = new Draft<{ word: number }>('7/homework/8117/7001/words/')
  for (const word of [12, 120]) await draft.keep(String(word), { word })
  draft.remove('12')
  expect(await draft.pieces()).toEqual([{ word: 120 }])
})

test('a clock that was wrong costs no work, and time does in the end', async () => {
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
