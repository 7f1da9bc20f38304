import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { UnusableData } from './store.ts'
import type { World } from './world.ts'

/** Former versions wrote every kind of documents into a JSON file of its own; the files stay as they are. True when there are any. */
export function takeOverFiles({ store, data }: World): boolean {
  const folder = join(data, 'store')
  if (!existsSync(folder)) return false
  for (const [name, collection] of store.collections) {
    for (const [key, document] of Object.entries(readDocuments(join(folder, `${name}.json`)))) collection.put(key, document)
  }
  return true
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
