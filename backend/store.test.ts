// @vitest-environment node
import { copyFileSync, mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { between, defineCollection, defineSeededCollection, Store } from './store.ts'

interface Thing { owner: number, name?: string, isNew?: boolean }

/**
 * Collections must be defined before a store is opened, because its constructor creates the tables
 * of all that are defined by then.
 */
const thingsOf = defineCollection<Thing>('things', ['owner', ['owner', 'name'], 'isNew'])
const toysOf = defineSeededCollection<Thing>('toys', [[7, { owner: 1, name: 'ball' }], [8, { owner: 2, name: 'kite' }], [9, { owner: 1, name: 'doll' }]], ['owner'])
/**
 * Its rows may go missing, while those of "things" may not. The tests of damage run both to
 * compare what happens.
 */
const shellsOf = defineCollection<Thing>('shells', ['owner'], { mayMissRows: true })

let folder: string
/**
 * Tests that open the store again put the new one here. A collection belongs to the store it was
 * asked from, so it has to be fetched again afterwards.
 */
let store: Store
const open = () => new Store(join(folder, 'voxbell.db'))

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'voxbell-'))
  store = open()
})

test('documents are found by key and by an indexed field, in the order in which they came', () => {
  const things = thingsOf({ store })
  things.put('b', { owner: 1 })
  // Plain objects inherit "constructor" and "toString". As keys they must be like any others:
  // found when stored, undefined when not.
  things.put('constructor', { owner: 2 })
  things.put('a', { owner: 1 })
  // Writing to an existing key updates its row, which keeps its place, so "b" still comes before
  // "a".
  things.put('b', { owner: 1, name: 'changed' })
  expect(things.where('owner', 1)).toEqual([{ owner: 1, name: 'changed' }, { owner: 1 }])
  expect([things.get('constructor'), things.get('toString')]).toEqual([{ owner: 2 }, undefined])
  // The range is on the last field asked for. "changed" lies between "a" and "d"; the other
  // document has no name and so fits no range.
  expect(things.where({ owner: 1, name: between('a', 'd') })).toEqual([{ owner: 1, name: 'changed' }])
  expect([things.countWhere({ owner: 1 }), things.countWhere({ owner: 3 })]).toEqual([2, 0])
  things.put('a', { owner: 1, isNew: true })
  expect(things.where('isNew', true)).toEqual([{ owner: 1, isNew: true }])
  // "name" is only the second field of its index, and conditionFor accepts only the first fields
  // of one.
  expect(() => things.where('name', 'changed')).toThrow('no index')
  expect([things.delete('a'), things.delete('a'), things.list().length]).toEqual([true, false, 2])
})

test('an index that nobody asks by any more is gone', () => {
  store.database.exec('CREATE INDEX "things by colour" ON things (document)')
  store.close()
  store = open()
  // Origin "c" means made by CREATE INDEX, which leaves out the index that SQLite keeps for the
  // unique key.
  expect(store.database.prepare("SELECT name FROM pragma_index_list('things') WHERE origin = 'c' ORDER BY name").raw().all())
    .toEqual([['things by isNew'], ['things by owner'], ['things by owner and name']])
})

test('seeds are asked like what was stored, and a changed one keeps its place', () => {
  const toys = toysOf({ store })
  toys.put(7, { owner: 1, name: 'red ball' })
  // The seed 9 belonged to owner 1. Once a changed document is kept under its key, the seed must
  // not answer for the former owner any more.
  toys.put(9, { owner: 2, name: 'doll' })
  const drum = toys.nextId()
  toys.put(drum, { owner: 1, name: 'drum' })
  expect(toys.where('owner', 1).map(({ name }) => name)).toEqual(['red ball', 'drum'])
  expect(toys.where({ owner: 2 }).map(({ name }) => name)).toEqual(['kite', 'doll'])
  expect(toys.get(drum)).toMatchObject({ name: 'drum' })
})

test('what belongs together is stored together or not at all', () => {
  const things = thingsOf({ store })
  expect(() => store.together(() => {
    things.put(1, { owner: 1 })
    // Within a transaction, together() just runs the work, so the outer one decides: its error
    // takes back both documents.
    store.together(() => things.put(2, { owner: 1 }))
    throw new Error('broke off')
  })).toThrow('broke off')
  expect(things.list()).toEqual([])
  // As when the disk is full. Nobody hears any more what becomes of the rest, so it may not end the process.
  expect(() => store.together(async () => {
    // An async function runs at once up to its first await, so the transaction is already gone
    // when together() comes to COMMIT. That is what throws, and no second ROLLBACK is tried.
    store.database.exec('ROLLBACK')
    await Promise.reject(new Error('no room for the rest'))
  })).toThrow('no transaction')
  store.together(() => things.put(3, { owner: 1 }))
  store.close()
  expect(() => store.together(() => 'too late')).toThrow('closed')
  store = open()
  expect(thingsOf({ store }).list()).toEqual([{ owner: 1 }])
})

test('what a full disk has taken back in the midst of a call is not stored in part', () => {
  const shells = shellsOf({ store })
  const name = 'x'.repeat(50_000)
  const [{ page_count }] = store.database.pragma('page_count') as [{ page_count: number }]
  // With pages of 4096 bytes a document takes about 13, so 20 more are enough for one and too few
  // for two.
  store.database.exec(`PRAGMA max_page_count = ${page_count + 20}`)
  // Only one of them has room.
  expect(() => store.together(() => {
    shells.put(1, { owner: 1, name })
    shells.put(2, { owner: 1, name })
  })).toThrow()
  expect(shells.list()).toEqual([])
})

test('a copy of the closed database file alone holds everything', () => {
  thingsOf({ store }).put(1, { owner: 1 })
  store.close()
  // Only the main file is copied, so close() must have brought in what was still in the -wal.
  copyFileSync(join(folder, 'voxbell.db'), join(folder, 'copy.db'))
  store = new Store(join(folder, 'copy.db'))
  expect(thingsOf({ store }).list()).toEqual([{ owner: 1 }])
})

test.skipIf(process.platform === 'win32')('no other account of the computer can look into a new data folder', () => {
  new Store(join(folder, 'data', 'voxbell.db')).close()
  // The mask keeps the rights of the group and of all others. The folder "data" must not exist
  // before, as mkdir gives its mode only to what it creates.
  expect(statSync(join(folder, 'data')).mode & 0o077).toBe(0)
})

test('an id is given out once, also after its document is gone, and not again by a copy that was brought back', () => {
  const things = thingsOf({ store })
  // This key didn't come from nextId(), so the first call has to find it among the rows. Later
  // calls go by the last id given out, which is why deleting 41 changes nothing.
  things.put(41, { owner: 1 })
  const first = things.nextId()
  expect(first).toBeGreaterThan(41)
  things.delete(41)
  expect(things.nextId()).toBeGreaterThan(first)
  expect(things.nextId(10 ** 9)).toBeGreaterThan(10 ** 9)

  store.close()
  copyFileSync(join(folder, 'voxbell.db'), join(folder, 'copy.db'))
  const idsOf = (file: string) => {
    store = new Store(join(folder, file))
    return Array.from({ length: 5 }, () => thingsOf({ store }).nextId())
  }
  const given = idsOf('voxbell.db')
  // Both files go on from the same last id. With steps of one they would give out the same five
  // ids; the random steps of up to a million keep them apart.
  expect(idsOf('copy.db').filter(id => given.includes(id))).toEqual([])
})

/** Opens the store again after the disk has damaged what is called "damaged". */
function damage(): void {
  store.close()
  const file = join(folder, 'voxbell.db')
  // latin1 turns each byte into one character and back, so the rest of the file survives. The
  // replacement is as long as what it replaces: only the closing brace of the JSON is lost, and
  // the database's own structure stays whole.
  writeFileSync(file, readFileSync(file, 'latin1').replaceAll('"damaged"}', '"damaged"!'), 'latin1')
  store = open()
}

test('a row that the disk has damaged is missing where work may go on without it, and makes room for another one', () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const of of [shellsOf, thingsOf]) {
    of({ store }).put(1, { owner: 1, name: 'damaged' })
    of({ store }).put(2, { owner: 1, name: 'whole' })
    of({ store }).put(3, { owner: 2, name: 'damaged' })
  }
  damage()

  const shells = shellsOf({ store })
  // get(1) puts the damaged row aside under another key, so where() passes over it without a
  // second message.
  expect([shells.get(1), shells.where('owner', 1)]).toEqual([undefined, [{ owner: 1, name: 'whole' }]])
  shells.put(1, { owner: 1, name: 'new' })
  // Nobody has read row 3 yet. put() looks for it first, which moves the damaged row out of the
  // way.
  shells.put(3, { owner: 2, name: 'written without a look' })
  // The new rows come behind "whole", since the damaged ones still hold the old places.
  expect([...shells.each()].map(({ name }) => name)).toEqual(['whole', 'new', 'written without a look'])
  expect(told.mock.calls).toEqual([1, 3].map(key => [expect.stringContaining(`"${key}" of "shells"`)]))
  expect(() => thingsOf({ store }).get(1)).toThrow()
  expect(told).toHaveBeenLastCalledWith(expect.stringContaining('"1" of "things"'))
})

// The offsets count from the key's first byte, the second one exclusive. The row's place is the
// byte at -5, and from 0 to 16 come the five bytes of the key and the eleven of its document. So
// the first case wipes the whole row, and the second turns its place 3 into 1.
test.each([
  ['emptied', [-6, 16], 0],
  ['given the place of another one', [-5, -4], 1],
] as const)('behind a last row that the disk has %s, new ones are found, and not somebody else\'s in their place', (_, [from, to], value) => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const of of [shellsOf, thingsOf]) for (const owner of [1, 2, 3]) of({ store }).put(`key ${owner}`, { owner })
  store.close()
  const file = join(folder, 'voxbell.db')
  // The brace in the search finds the rows of the tables, where the document follows the key, and
  // not the entries of the index on the key.
  const bytes = readFileSync(file)
  // Before its key stands the row's place.
  for (let at = 0; (at = bytes.indexOf('key 3{', at + 1)) > 0;) bytes.fill(value, at + from, at + to)
  writeFileSync(file, bytes)
  store = open()
  for (const of of [shellsOf, thingsOf]) {
    of({ store }).put('key 4', { owner: 4 })
    // The new row must be found by its key and by its owner alike, as both ways lead through the
    // row's place.
    expect([of({ store }).get('key 4'), ...of({ store }).where('owner', 4)]).toEqual([{ owner: 4 }, { owner: 4 }])
  }
  // secureEnd() tells of each table once, on opening, in the order in which the collections were
  // defined.
  expect(told.mock.calls).toEqual(['things', 'shells'].map(name => [expect.stringContaining(`"${name}"`)]))
})

test('a damaged table that a full disk doesn\'t let begin anew can do so when there is room', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const shells = shellsOf({ store })
  shells.put(1, { owner: 1 })
  const [{ page_count }] = store.database.pragma('page_count') as [{ page_count: number }]
  // The limit is the present size, so no page can be added for the new table.
  store.database.exec(`PRAGMA max_page_count = ${page_count}`)
  expect(() => shells.beginAnew()).toThrow('full')
  // The old table has to be usable again: the transaction brings back its schema, and the
  // connection must read that anew.
  expect(shells.list()).toEqual([{ owner: 1 }])
  store.database.exec(`PRAGMA max_page_count = ${2 * page_count}`)
  shells.beginAnew()
  shells.put(2, { owner: 2 })
  expect(shells.list()).toEqual([{ owner: 2 }])
})

test('a damaged row keeps no newer version from starting that asks by other fields', () => {
  const shells = () => shellsOf({ store })
  shells().put(1, { owner: 1, name: 'damaged' })
  shells().put(2, { owner: 1, name: 'whole' })
  // This leaves the table as a version would that asks by name. Opening it must build the index by
  // owner, which fails at the damaged row until the constructor has dropped the other index and
  // put that row aside.
  store.database.exec('DROP INDEX "shells by owner"; CREATE INDEX "shells by name" ON shells (document ->> \'$.name\')')
  damage()
  expect([shells().get(1), shells().where('owner', 1), shells().list()]).toEqual([undefined, [{ owner: 1, name: 'whole' }], [{ owner: 1, name: 'whole' }]])
  shells().put(1, { owner: 1, name: 'new' })
  expect(shells().get(1)).toEqual({ owner: 1, name: 'new' })
})
