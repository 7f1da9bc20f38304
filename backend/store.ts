import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const WRITE_DELAY = 50

/** Documents of one kind under keys of their own. What goes in and out are copies. */
export class Collection<T> {
  private documents: Map<string, T>
  private timer: NodeJS.Timeout | null = null
  private unsaved = false

  constructor(private file: string) {
    this.documents = new Map(Object.entries(readDocuments<T>(file)))
  }

  get(key: string | number): T | undefined {
    return structuredClone(this.documents.get(String(key)))
  }

  put(key: string | number, document: T): T {
    this.documents.set(String(key), structuredClone(document))
    this.saveSoon()
    return document
  }

  delete(key: string | number): boolean {
    const existed = this.documents.delete(String(key))
    if (existed) this.saveSoon()
    return existed
  }

  list(): T[] {
    return structuredClone([...this.documents.values()])
  }

  entries(): [string, T][] {
    return structuredClone([...this.documents.entries()])
  }

  clear(): void {
    this.documents.clear()
    this.saveSoon()
  }

  flush(): void {
    if (this.timer) clearTimeout(this.timer)
    this.timer = null
    if (!this.unsaved) return
    try {
      // A half-written file never takes the place of a whole one.
      writeFileSync(`${this.file}.new`, JSON.stringify(Object.fromEntries(this.documents)))
      renameSync(`${this.file}.new`, this.file)
      this.unsaved = false
    }
    catch (error) {
      // The documents are still in memory; the next change or the end of the server writes them again.
      console.error(`${this.file} can't be written:`, error)
    }
  }

  private saveSoon(): void {
    this.unsaved = true
    this.timer ??= setTimeout(() => this.flush(), WRITE_DELAY)
  }
}

function readDocuments<T>(file: string): Record<string, T> {
  if (!existsSync(file)) return {}
  try {
    const documents = JSON.parse(readFileSync(file, 'utf8'))
    if (typeof documents !== 'object' || documents === null || Array.isArray(documents)) throw new TypeError('Not a table of documents')
    return documents
  }
  catch {
    const aside = `${file}.damaged-${Date.now()}`
    renameSync(file, aside)
    console.error(`The data file ${file} can't be read. It is kept as ${aside}, and a new one begins.`)
    return {}
  }
}

/** Everything the back end remembers, as one JSON file for each kind of document. */
export class Store {
  private collections = new Map<string, Collection<unknown>>()

  constructor(private folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  /** `name` is a word of the program, never text from outside. */
  collection<T>(name: string): Collection<T> {
    let collection = this.collections.get(name)
    if (!collection) {
      collection = new Collection(join(this.folder, `${name}.json`))
      this.collections.set(name, collection)
    }
    return collection as Collection<T>
  }

  flush(): void {
    for (const collection of this.collections.values()) collection.flush()
  }

  clear(): void {
    for (const collection of this.collections.values()) collection.clear()
  }
}

const names = new Set<string>()

/**
 * Names a kind of documents and gives the way to them: `things(world).get(id)`.
 * A name is given once, so whatever reads or writes these documents is found from one place.
 */
export function defineCollection<T>(name: string): (world: { store: Store }) => Collection<T> {
  if (names.has(name)) throw new Error(`Two places open the collection "${name}"`)
  names.add(name)
  return ({ store }) => store.collection<T>(name)
}

/** Documents of which some are there from the start. Once changed, a document is kept like any other. */
export function defineSeededCollection<T>(name: string, seeds: [key: string | number, document: T][]) {
  const kept = defineCollection<T>(name)
  const first = new Map(seeds.map(([key, document]) => [String(key), document]))
  return (world: { store: Store }) => ({
    get: (key: string | number) => kept(world).get(key) ?? structuredClone(first.get(String(key))),
    list: () => [...structuredClone(new Map([...first, ...kept(world).entries()])).values()],
    put: (key: string | number, document: T) => kept(world).put(key, document),
  })
}
