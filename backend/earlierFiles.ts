import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { UnusableData } from './store.ts'
import type { World } from './world.ts'

const folderOf = ({ data }: World) => join(data, 'store')

export const hasFiles = (world: World): boolean => existsSync(folderOf(world))

/** Former versions wrote every kind of documents into a JSON file of its own; the files stay as they are. True when there are any. */
export function takeOverFiles(world: World): boolean {
  if (!hasFiles(world)) return false
  for (const [name, collection] of world.store.collections) {
    for (const [key, document] of Object.entries(readDocuments(join(folderOf(world), `${name}.json`)))) collection.put(key, document)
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
