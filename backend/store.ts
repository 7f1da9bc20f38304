import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import Database from 'libsql'
import { takeOverFiles } from './earlierFiles.ts'

type Key = string | number
type Field<T> = keyof T & string
type Row = [key: string, document: string]

const quoted = (name: string) => `"${name}"`

/** Documents of one kind under keys of their own, in the order in which they first came. What goes in and out are copies. */
export class Collection<T> {
  private statements = new Map<string, Database.Statement>()

  /** `name` and `indexed` are words of the program, never text from outside. */
  constructor(private store: Store, private name: string, private indexed: readonly string[]) {
    const table = quoted(name)
    store.database.exec(`CREATE TABLE IF NOT EXISTS ${table} (place INTEGER PRIMARY KEY, key TEXT NOT NULL UNIQUE, document TEXT NOT NULL)`)
    for (const field of indexed) {
      store.database.exec(`CREATE INDEX IF NOT EXISTS ${quoted(`${name} by ${field}`)} ON ${table} (document ->> '$.${field}')`)
    }
  }

  get(key: Key): T | undefined {
    const [row] = this.rows('WHERE key = ?', String(key))
    return row && JSON.parse(row[1])
  }

  has(key: Key): boolean {
    return this.rows('WHERE key = ?', String(key)).length > 0
  }

  put(key: Key, document: T): T {
    this.statement(`INSERT INTO ${quoted(this.name)} (key, document) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET document = excluded.document`)
      .run(String(key), JSON.stringify(document))
    return document
  }

  delete(key: Key): boolean {
    return this.statement(`DELETE FROM ${quoted(this.name)} WHERE key = ?`).run(String(key)).changes > 0
  }

  /** The documents with this value in an indexed field. It takes as long as there are such documents, however many others there are. */
  where<F extends Field<T>>(field: F, value: T[F]): T[] {
    return this.entriesWhere(field, value).map(([, document]) => document)
  }

  entriesWhere<F extends Field<T>>(field: F, value: T[F]): [string, T][] {
    if (!this.indexed.includes(field)) throw new Error(`The collection "${this.name}" has no index for "${field}"`)
    return this.rows(`WHERE document ->> '$.${field}' = ? ORDER BY place`, value).map(parsed<T>)
  }

  /** Everything, so only for kinds of which there are never many. */
  list(): T[] {
    return this.entries().map(([, document]) => document)
  }

  entries(): [string, T][] {
    return this.rows('ORDER BY place').map(parsed<T>)
  }

  /** A whole number above `after` that no document of this kind has or had as its key. */
  nextId(after = 0): number {
    return this.store.together(() => {
      const last = this.store.lastIds.get(this.name) ?? Math.max(0, ...this.rows('').map(([key]) => Number(key) || 0))
      return this.store.lastIds.put(this.name, Math.max(last, after) + 1)
    })
  }

  clear(): void {
    this.statement(`DELETE FROM ${quoted(this.name)}`).run()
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

const parsed = <T>([key, document]: Row): [string, T] => [key, JSON.parse(document)]

const defined = new Map<string, readonly string[]>()

/** Everything the back end remembers, in one database. What was stored is on the disk before anybody hears of it. */
export class Store {
  readonly database: Database.Database
  readonly lastIds: Collection<number>
  private collections = new Map<string, Collection<unknown>>()

  /** `earlier` is the folder in which former versions kept their documents. */
  constructor(file: string, earlier?: string) {
    mkdirSync(dirname(file), { recursive: true })
    this.database = new Database(file)
    this.database.exec('PRAGMA busy_timeout = 5000; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL')
    // All tables at once: one that a call creates would be gone again if that call were refused.
    this.lastIds = this.together(() => {
      for (const [name, indexed] of defined) this.collections.set(name, new Collection(this, name, indexed))
      if (earlier) takeOverFiles(this.database, this.collections, earlier)
      return new Collection<number>(this, 'last-ids', [])
    })
  }

  collection<T>(name: string): Collection<T> {
    const collection = this.collections.get(name)
    if (!collection) throw new Error(`The collection "${name}" was defined after the store was opened`)
    return collection as Collection<T>
  }

  /** Whatever `work` stores is stored together, or not at all if it throws. It must not wait for anything in between. */
  together<R>(work: () => R): R {
    if (this.database.inTransaction) return work()
    this.database.exec('BEGIN IMMEDIATE')
    try {
      const result = work()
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

  close(): void {
    this.database.close()
  }
}

/**
 * Names a kind of documents and gives the way to them: `things(world).get(id)`.
 * A name is given once, so whatever reads or writes these documents is found from one place.
 * `where` asks by the fields that are listed in `indexed`.
 */
export function defineCollection<T>(name: string, indexed: Field<T>[] = []): (world: { store: Store }) => Collection<T> {
  if (defined.has(name)) throw new Error(`Two places open the collection "${name}"`)
  defined.set(name, indexed)
  return ({ store }) => store.collection<T>(name)
}

/** Documents of which some are there from the start. Once changed, a document is kept like any other. */
export function defineSeededCollection<T>(name: string, seeds: [key: Key, document: T][], indexed: Field<T>[] = []) {
  const kept = defineCollection<T>(name, indexed)
  const first = new Map(seeds.map(([key, document]) => [String(key), document]))
  const lastSeed = Math.max(0, ...seeds.map(([key]) => Number(key) || 0))
  return (world: { store: Store }) => ({
    get: (key: Key) => kept(world).get(key) ?? structuredClone(first.get(String(key))),
    list: () => [...structuredClone(new Map([...first, ...kept(world).entries()])).values()],
    where<F extends Field<T>>(field: F, value: T[F]): T[] {
      const found = new Map(kept(world).entriesWhere(field, value))
      const matching = [...first].filter(([key, seed]) => found.has(key) || seed[field] === value && !kept(world).has(key))
      return [...structuredClone(new Map([...matching, ...found])).values()]
    },
    put: (key: Key, document: T) => kept(world).put(key, document),
    nextId: (after = 0) => kept(world).nextId(Math.max(lastSeed, after)),
  })
}
