import { randomInt } from 'node:crypto'
import { accessSync, constants, existsSync, mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import Database from 'libsql'

type Key = string | number
type Field<T> = keyof T & string
type Row = [key: string, document: string]

/** One field, or several that are asked for together: the first ones or all, and of the last one asked for a range will do. */
type Index<T> = Field<T> | Field<T>[]
type Wanted<T> = { [F in Field<T>]?: T[F] | Between }

class Between { constructor(readonly from: unknown, readonly to: unknown) {} }
/** Both ends belong to it. */
export const between = <V extends number | string>(from: V, to: V) => new Between(from, to)

const matches = <T>(document: T, wanted: Wanted<T>) => Object.entries(wanted).every(([field, value]) => {
  const own = document[field as Field<T>]
  return value instanceof Between ? own >= (value.from as typeof own) && own <= (value.to as typeof own) : own === value
})

interface Where<T> {
  <F extends Field<T>>(field: F, value: T[F]): T[]
  (wanted: Wanted<T>): T[]
}
const asWanted = <T>(wanted: Field<T> | Wanted<T>, value: unknown) => (typeof wanted === 'string' ? { [wanted]: value } : wanted) as Wanted<T>

/** In documents, SQLite takes true for 1. libsql ends the whole process if it is given a boolean. */
const bindable = (value: unknown) => typeof value === 'boolean' ? Number(value) : value ?? null

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const LONGEST_STEP = 10 ** 6

const quoted = (name: string) => `"${name}"`
const member = (field: string) => `document ->> '$.${field}'`
const newTable = (name: string) => `CREATE TABLE IF NOT EXISTS ${quoted(name)} (place INTEGER PRIMARY KEY, key TEXT NOT NULL UNIQUE, document TEXT NOT NULL)`

/** Pages of the database are damaged. A transaction that met them can store nothing more. */
export const isDamage = (error: unknown) => !!(error as NodeJS.ErrnoException).code?.startsWith('SQLITE_CORRUPT')

/** Not for use in a transaction. */
function unlessDamaged(work: () => void): void {
  try {
    work()
  }
  catch (error) {
    if (!isDamage(error)) throw error
  }
}

interface Kind {
  indexes: readonly string[][]
  /** What a damaged disk has made unreadable counts as missing. Elsewhere that would show private things to others, or pay twice. */
  mayMissRows: boolean
}

/** The key of a row that can't be read begins with it. */
const PUT_ASIDE = 'unreadable '
/** The document of a row that only keeps a place. */
const NOTHING = 'null'
/** More rows than a page of the database has. */
const A_PAGE = 1000

/** Documents of one kind under keys of their own, in the order in which they first came. What goes in and out are copies. */
class Collection<T> {
  private statements = new Map<string, Database.Statement>()
  private indexes: Kind['indexes']
  private mayMissRows: boolean
  /** They would have to be kept up with every document. A damaged one can't be dropped; the former version worked with it, too. */
  readonly dropFormerIndexes: () => void

  /** `name` and `indexes` are words of the program, never text from outside. */
  constructor(private store: Store, private name: string, { indexes, mayMissRows }: Kind) {
    this.indexes = indexes
    this.mayMissRows = mayMissRows
    const table = quoted(name)
    store.database.exec(newTable(name))
    const wanted = new Map(indexes.map(fields => [`${name} by ${fields.join(' and ')}`, fields.map(member).join(', ')]))
    const createIndexes = () => {
      for (const [index, members] of wanted) store.database.exec(`CREATE INDEX IF NOT EXISTS ${quoted(index)} ON ${table} (${members})`)
    }
    const dropIndexes = (isMeant: (name: string) => boolean) => {
      const created = store.database.prepare("SELECT name FROM pragma_index_list(?) WHERE origin = 'c'").all(name) as { name: string }[]
      for (const index of created.filter(({ name }) => isMeant(name))) store.database.exec(`DROP INDEX ${quoted(index.name)}`)
    }
    try {
      createIndexes()
    }
    catch (error) {
      if (!mayMissRows) throw error
      // A damaged row stands in the way of a new index, and can't be changed as long as there is any.
      dropIndexes(() => true)
      store.database.exec(`UPDATE ${table} SET key = '${PUT_ASIDE}' || key, document = json_object('damaged', document) WHERE NOT json_valid(document)`)
      createIndexes()
    }
    this.dropFormerIndexes = () => dropIndexes(name => !wanted.has(name))
  }

  /** A new row gets the place behind the last one. If the disk has damaged that, it may be the place of an old row, and whoever asks for the new one would get somebody else's. */
  secureEnd(): void {
    const table = quoted(this.name)
    const highest = `(SELECT max(place) FROM (SELECT place FROM ${table} ORDER BY place DESC LIMIT ${A_PAGE}))`
    const [[isSound]] = this.statement(`SELECT max(place) IS ${highest} FROM ${table}`).all() as [[number]]
    if (isSound) return
    console.error(`The last rows of "${this.name}" in the database are damaged: bring back a copy, if there is one.`)
    const free = `${highest} + ${A_PAGE}`
    this.store.database.exec(`INSERT INTO ${table} VALUES (${free}, '${PUT_ASIDE}' || (${free}), '${NOTHING}')`)
  }

  get(key: Key): T | undefined {
    return this.entriesOf(this.rows('WHERE key = ?', String(key)))[0]?.[1]
  }

  has(key: Key): boolean {
    return !!this.statement(`SELECT place FROM ${quoted(this.name)} WHERE key = ?`).get(String(key))
  }

  put(key: Key, document: T): T {
    // A damaged row can't be written over where there is an index. Looking for it puts it aside.
    if (this.mayMissRows) this.get(key)
    this.statement(`INSERT INTO ${quoted(this.name)} (key, document) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET document = excluded.document`)
      .run(String(key), JSON.stringify(document))
    return document
  }

  delete(key: Key): boolean {
    return this.statement(`DELETE FROM ${quoted(this.name)} WHERE key = ?`).run(String(key)).changes > 0
  }

  /**
   * The documents with this value in an indexed field, or with all of these values in the first fields of one index.
   * It takes as long as there are such documents, however many others there are.
   */
  where: Where<T> = (wanted: Field<T> | Wanted<T>, value?: unknown) => this.entriesWhere(asWanted(wanted, value)).map(([, document]) => document)

  entriesWhere(wanted: Wanted<T>): [string, T][] {
    const { condition, values } = this.conditionFor(wanted)
    return this.entriesOf(this.rows(`${condition} ORDER BY place`, ...values))
  }

  /** The last ones that came, the newest first. */
  newest(wanted: Wanted<T>, most: number): T[] {
    const { condition, values } = this.conditionFor(wanted)
    return this.entriesOf(this.rows(`${condition} ORDER BY place DESC LIMIT ${most}`, ...values)).map(([, document]) => document)
  }

  countWhere(wanted: Wanted<T>): number {
    const { condition, values } = this.conditionFor(wanted)
    const [[count]] = this.statement(`SELECT count(*) FROM ${quoted(this.name)} ${condition}`).all(...values) as [[number]]
    return count
  }

  /**
   * The numbers of the days on which the moments in this field lie, by today's time zone. Documents without it are passed over.
   * If an index holds all these fields, it takes a fraction of reading the documents.
   */
  daysWhere(wanted: Wanted<T>, field: Field<T>): number[] {
    const { condition, values } = this.conditionFor(wanted)
    const toLocal = new Date().getTimezoneOffset() * MINUTE
    const select = `SELECT DISTINCT CAST((${member(field)} - ?) / ${DAY} AS INTEGER) FROM ${quoted(this.name)} ${condition}`
    return (this.statement(select).all(toLocal, ...values) as [number | null][]).flatMap(([day]) => day ?? [])
  }

  /** The documents with this value in a list. There is no index for that, but to look through some thousand takes only a millisecond. */
  entriesHolding(field: Field<T>, value: unknown): [string, T][] {
    return this.entriesOf(this.rows(`WHERE EXISTS (SELECT 1 FROM json_each(document, '$.${field}') WHERE value = ?) ORDER BY place`, value))
  }

  /** One after the other, for kinds of which there may be more than fits into the memory. */
  * each(): Generator<T> {
    const next = this.statement(`SELECT place, key, document FROM ${quoted(this.name)} WHERE place > ? ORDER BY place LIMIT 1`)
    for (let row = next.get(0) as [number, ...Row] | undefined; row; row = next.get(row[0]) as typeof row) {
      const [, ...found] = row
      yield* this.entriesOf([found]).map(([, document]) => document)
    }
  }

  /** Everything, so only for kinds of which there are never many. */
  list(): T[] {
    return this.entries().map(([, document]) => document)
  }

  entries(): [string, T][] {
    return this.entriesOf(this.rows('ORDER BY place'))
  }

  /**
   * A whole number above `after` that no document of this kind has or had as its key.
   * It is never simply the next one: after a backup was brought back, devices still name what was stored since, and must not mean what somebody else gets now.
   */
  nextId(after = 0): number {
    return this.store.together(() => {
      const last = this.store.lastIds.get(this.name) ?? Math.max(0, ...this.rows('').map(([key]) => Number(key) || 0))
      return this.store.lastIds.put(this.name, Math.max(last, after) + randomInt(1, LONGEST_STEP))
    })
  }

  clear(): void {
    this.statement(`DELETE FROM ${quoted(this.name)}`).run()
  }

  /** A damaged table can't be emptied or dropped, only crossed out. Under another name it would keep the database from being copied. */
  beginAnew(): void {
    console.error(`The table "${this.name}" in the database is damaged, and an empty one takes its place. The disk may be failing.`)
    const { database } = this.store
    // Also when it fails: what the connection knows of its tables isn't rolled back.
    const lookAnew = () => database.exec('PRAGMA writable_schema = RESET')
    try {
      this.store.together(() => {
        database.exec('PRAGMA writable_schema = ON')
        database.exec(`DELETE FROM sqlite_schema WHERE tbl_name = '${this.name}'`)
        lookAnew()
        database.exec(newTable(this.name))
      })
    }
    finally {
      lookAnew()
    }
  }

  private conditionFor(wanted: Wanted<T>) {
    const fields = Object.keys(wanted)
    if (!this.indexes.some(index => fields.every(field => index.slice(0, fields.length).includes(field)))) {
      throw new Error(`The collection "${this.name}" has no index for ${fields.join(' and ')}`)
    }
    const asked = Object.entries(wanted).map(([field, value]) => value instanceof Between
      ? { condition: `${member(field)} BETWEEN ? AND ?`, values: [value.from, value.to].map(bindable) }
      : { condition: `${member(field)} = ?`, values: [bindable(value)] })
    return { condition: `WHERE ${asked.map(({ condition }) => condition).join(' AND ')}`, values: asked.flatMap(({ values }) => values) }
  }

  private entriesOf(rows: Row[]): [string, T][] {
    return rows.flatMap(([key, document]) => {
      if (document === NOTHING || this.mayMissRows && key.startsWith(PUT_ASIDE)) return []
      try {
        return [[key, JSON.parse(document)]]
      }
      catch (error) {
        this.putAside(key)
        if (this.mayMissRows) return []
        throw error
      }
    })
  }

  private putAside(key: string): void {
    console.error(`The row "${key}" of "${this.name}" in the database is damaged: bring back a copy, if there is one.`)
    // Only its key makes room: whatever touches the document of a damaged row is refused where there is an index.
    if (this.mayMissRows) this.statement(`UPDATE ${quoted(this.name)} SET key = ? WHERE key = ?`).run(PUT_ASIDE + key, key)
  }

  private rows(condition: string, ...values: unknown[]): Row[] {
    return this.statement(`SELECT key, document FROM ${quoted(this.name)} ${condition}`).all(...values) as Row[]
  }

  private statement(sql: string): Database.Statement {
    let statement = this.statements.get(sql)
    if (!statement) {
      statement = this.store.database.prepare(sql)
      if (sql.startsWith('SELECT')) statement.raw()
      this.statements.set(sql, statement)
    }
    return statement
  }
}

/** Whoever went on in spite of this would lose what pupils did. */
export class UnusableData extends Error {
  constructor(file: string, cause: unknown) {
    super(`${file} can't be used. If it or its folder can't be written, mend that. If it is damaged, move it away together with its -wal and -shm, then put a copy there. Without a copy, Voxbell begins anew.`, { cause })
  }
}

const defined = new Map<string, Kind>()

/** Everything the back end remembers, in one database. What was stored is on the disk before anybody hears of it. */
export class Store {
  readonly isNew: boolean
  readonly database: Database.Database
  readonly lastIds: Collection<number>
  readonly collections = new Map<string, Collection<unknown>>()

  constructor(file: string) {
    this.isNew = !existsSync(file)
    try {
      // What children read and recorded is nobody else's on this computer.
      mkdirSync(dirname(file), { recursive: true, mode: 0o700 })
      accessSync(dirname(file), constants.W_OK)
      this.database = new Database(file)
      this.database.exec('PRAGMA busy_timeout = 5000; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL')
      // All tables at once: one that a call creates would be gone again if that call were refused.
      this.lastIds = this.together(() => {
        for (const [name, kind] of defined) this.collections.set(name, new Collection(this, name, kind))
        return new Collection<number>(this, 'last-ids', { indexes: [], mayMissRows: false })
      })
      for (const collection of this.collections.values()) {
        unlessDamaged(collection.dropFormerIndexes)
        unlessDamaged(() => collection.secureEnd())
      }
      // A file that can only be read opens without complaint.
      this.lastIds.delete('')
    }
    catch (error) {
      throw new UnusableData(file, error)
    }
  }

  collection<T>(name: string): Collection<T> {
    const collection = this.collections.get(name)
    if (!collection) throw new Error(`The collection "${name}" was defined after the store was opened`)
    return collection as Collection<T>
  }

  /** Whatever `work` stores is stored together, or not at all if it throws. It must not wait for anything in between. */
  together<R>(work: () => R): R {
    // Calls that still wait for something outlive the server, and libsql ends the process if it is asked for a transaction then.
    if (!this.database.open) throw new Error('The store is closed')
    if (this.database.inTransaction) return work()
    this.database.exec('BEGIN IMMEDIATE')
    try {
      const result = work()
      // If this can't be stored, nobody waits any more for what comes after an `await`, and a failure there would end the process.
      if (result instanceof Promise) result.catch(() => {})
      this.database.exec('COMMIT')
      return result
    }
    catch (error) {
      if (this.database.inTransaction) this.database.exec('ROLLBACK')
      throw error
    }
  }

  clear(): void {
    this.together(() => {
      for (const collection of [...this.collections.values(), this.lastIds]) collection.clear()
    })
  }

  /** Whoever copies the file alone has everything: what is newest otherwise lies beside it. */
  close(): void {
    try {
      this.database.exec('PRAGMA wal_checkpoint(TRUNCATE)')
    }
    catch (error) {
      console.error(`What is newest stays in the -wal beside the database: ${(error as Error).message}`)
    }
    this.database.close()
  }
}

/**
 * Names a kind of documents and gives the way to them: `things(world).get(id)`.
 * A name is given once, so whatever reads or writes these documents is found from one place.
 * `where` asks by the fields that have an index.
 */
export function defineCollection<T>(name: string, indexes: Index<T>[] = [], { mayMissRows = false } = {}): (world: { store: Store }) => Collection<T> {
  if (defined.has(name)) throw new Error(`Two places open the collection "${name}"`)
  defined.set(name, { indexes: indexes.map(index => [index].flat()), mayMissRows })
  return ({ store }) => store.collection<T>(name)
}

/** Documents of which some are there from the start. Once changed, a document is kept like any other. */
export function defineSeededCollection<T>(name: string, seeds: [key: Key, document: T][], indexes: Index<T>[] = []) {
  const kept = defineCollection<T>(name, indexes)
  const first = new Map(seeds.map(([key, document]) => [String(key), document]))
  const lastSeed = Math.max(0, ...seeds.map(([key]) => Number(key) || 0))

  /** What was found among the kept documents, and the seeds that fit and were never changed. */
  function withSeeds(world: { store: Store }, entries: [string, T][], fits: (seed: T) => boolean): T[] {
    const found = new Map(entries)
    const fromSeeds = [...first].filter(([key, seed]) => found.has(key) || fits(seed) && !kept(world).has(key))
    return [...new Map([...structuredClone(fromSeeds), ...found]).values()]
  }

  return (world: { store: Store }) => ({
    get: (key: Key) => kept(world).get(key) ?? structuredClone(first.get(String(key))),
    list: () => withSeeds(world, kept(world).entries(), () => true),
    where: ((asked: Field<T> | Wanted<T>, value?: unknown) => {
      const wanted = asWanted(asked, value)
      return withSeeds(world, kept(world).entriesWhere(wanted), seed => matches(seed, wanted))
    }) as Where<T>,
    /** The documents with this value in a list. */
    holding: <F extends Field<T>>(field: F, value: T[F] extends (infer Item)[] ? Item : never) =>
      withSeeds(world, kept(world).entriesHolding(field, value), seed => (seed[field] as unknown[]).includes(value)),
    newest(wanted: Wanted<T>, most: number): T[] {
      const seeds = [...first].filter(([key, seed]) => matches(seed, wanted) && !kept(world).has(key)).map(([, seed]) => seed)
      return [...kept(world).newest(wanted, most), ...structuredClone(seeds).reverse()].slice(0, most)
    },
    put: (key: Key, document: T) => kept(world).put(key, document),
    nextId: (after = 0) => kept(world).nextId(Math.max(lastSeed, after)),
  })
}
