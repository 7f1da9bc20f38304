/*
 * Puts drafts through old age, removal, a wrong clock and a full device, on a database held in
 * memory. Each test works on homework ids of its own, because that database, the pieces still
 * waiting in `unkept` and the one sweep per start are shared by the whole module. Failing writes
 * are made by replacing `database.put`, and `startAnewOn` is a mock, so that a restart can be
 * counted instead of happening.
 */
import { expect, test, vi } from 'vitest'
import { startAnewOn } from '@/platform/address'
import { emitApp } from '@/platform/appEvents'
import { database } from '@/platform/database'
import { keepFile, resolveLocalFile } from '@/platform/files'
import { takeNewVersionWith } from '@/platform/newVersion'
import { Draft, dropDraft, isOnlyHere } from './draft'

vi.mock('@/platform/database', async () => (await import('./testing')).databaseInMemory())
vi.mock('@/platform/address', async original => ({ ...await original<object>(), startAnewOn: vi.fn() }))
vi.mock('@/platform/parts', async original => ({ ...await original<object>(), isAppOutdated: () => true }))

const DAY = 24 * 60 * 60 * 1000

// The first one, for old drafts are looked through once a start.
test('what is handed in while an old film is dated anew doesn\'t come back', async () => {
  vi.useFakeTimers()
  const [film, photo] = ['7/homework/8115/7001/', '7/homework/8116/7001/']
  for (const place of [film, photo]) await new Draft<{ of: string }>(place).keep('1', { of: place })
  // 40 days exceed the month of 30, so the sweep gives both entries a `doubtedAt` and writes them
  // again.
  vi.setSystemTime(Date.now() + 40 * DAY)
  const { put } = database
  const writing = vi.spyOn(database, 'put').mockImplementation(async (entry) => {
    await new Promise(resolve => setTimeout(resolve, 3000))
    await put(entry)
  })
  // Reading any draft starts the sweep, here through a homework that has no pieces.
  await new Draft('7/homework/8117/7001/').pieces()
  await vi.advanceTimersByTimeAsync(2500)
  expect(writing).toHaveBeenCalled()
  // The film's write takes 3 seconds and is still pending. The sweep reads the photo only when its
  // turn comes, so it finds nothing to write back.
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
  // Only the date is faked: timers and promises run on as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  await draft.keep('1', { photo: 1 })
  // The steps add up. On day 40 the piece seems too old and gets `doubtedAt` 40; back on day 0 it
  // is young again but keeps that mark. On day 69 the doubt is 29 days old, within the 30; on day
  // 71 it is 31, and the piece is removed.
  expect(await piecesAfter(40)).toHaveLength(1)
  expect(await piecesAfter(-40)).toHaveLength(1)
  expect(await piecesAfter(69)).toHaveLength(1)
  expect(await piecesAfter(2)).toEqual([])
  vi.useRealTimers()
})

test('what a full device doesn\'t take in stands in its place until it is removed, and holds a newer version of the app back', async () => {
  const draft = new Draft<{ tempPath: string }>('7/homework/8119/7001/photo/')
  const photo = (text: string) => ({ tempPath: keepFile(new Blob([text])) })
  await draft.keep('2', photo('on the device'))
  vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
  vi.spyOn(console, 'warn').mockReturnValue()
  expect([await draft.keep('1', photo('first')), await draft.keep('2', photo('newer'))]).toEqual([false, false])
  // The database still holds the older piece 2. The one in `unkept` has the same key and hides it,
  // and sorting by key puts piece 1 first.
  const pieces = await draft.pieces()
  expect(await Promise.all(pieces.map(({ tempPath }) => resolveLocalFile(tempPath)!.text()))).toEqual(['first', 'newer'])

  await takeNewVersionWith('/', [])
  expect(startAnewOn).not.toHaveBeenCalled()
  // The place stops before the member id, so it covers every child's pieces of this homework, in
  // `unkept` as well as in the database.
  await dropDraft('7/homework/8119/')
  expect(await draft.pieces()).toEqual([])
  void takeNewVersionWith('/', [])
  expect(startAnewOn).toHaveBeenCalled()
})

test('what a full device didn\'t take in is written down when the app is shown again and there is room, unless it was removed', async () => {
  const place = '7/homework/8120/7001/photo/'
  const draft = new Draft<{ of: string }>(place)
  const full = vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
  for (const id of ['1', '2']) await draft.keep(id, { of: id })
  // Showing the app runs `keepRest`, which tries both pieces again; they fail and stay in
  // `unkept`.
  emitApp('show')
  await vi.waitFor(() => expect(full).toHaveBeenCalledTimes(4))
  expect(isOnlyHere(place)).toBe(true)

  // This takes piece 1 out of `unkept`, so the next retry has only piece 2 to write.
  await draft.remove('1')
  full.mockRestore()
  emitApp('show')
  await vi.waitFor(() => expect(isOnlyHere(place)).toBe(false))
  expect(await database.keys(place)).toEqual([`${place}2/`])
})
