import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type Database from 'libsql'
import type { Collection } from './store.ts'

/** Former versions wrote every kind of documents into a JSON file of its own. A new database begins with them; the files stay as they are. */
export function takeOverFiles(database: Database.Database, collections: Map<string, Collection<unknown>>, folder: string): void {
  const [{ user_version: version }] = database.pragma('user_version') as [{ user_version: number }]
  if (version) return
  database.exec('PRAGMA user_version = 1')
  for (const [name, collection] of collections) {
    for (const [key, document] of Object.entries(readDocuments(join(folder, `${name}.json`)))) collection.put(key, document)
  }
}

function readDocuments(file: string): object {
  if (!existsSync(file)) return {}
  try {
    const documents = JSON.parse(readFileSync(file, 'utf8'))
    if (typeof documents !== 'object' || documents === null || Array.isArray(documents)) throw new TypeError('Not a table of documents')
    return documents
  }
  catch (error) {
    console.error(`The data file ${file} can't be read, so the database begins without it:`, error)
    return {}
  }
}
