import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Family } from './family.ts'
import { UnusableData } from './store.ts'
import type { World } from './world.ts'

/** Former versions wrote every kind of documents into a JSON file of its own. A new database begins with them; the files stay as they are. */
export function takeOverFiles(world: World, families: Family[]): void {
  const { database, collections } = world.store
  const folder = join(world.data, 'store')
  world.store.together(() => {
    const [{ user_version: version }] = database.pragma('user_version') as [{ user_version: number }]
    if (version) return
    database.exec('PRAGMA user_version = 1')
    if (!existsSync(folder)) return
    for (const [name, collection] of collections) {
      for (const [key, document] of Object.entries(readDocuments(join(folder, `${name}.json`)))) collection.put(key, document)
    }
    for (const family of families) family.takeOver?.(world)
  })
}

function readDocuments(file: string): object {
  if (!existsSync(file)) return {}
  try {
    const documents = JSON.parse(readFileSync(file, 'utf8'))
    if (typeof documents !== 'object' || documents === null || Array.isArray(documents)) throw new TypeError('Not a table of documents')
    return documents
  }
  catch (error) {
    throw new UnusableData(file, error)
  }
}
