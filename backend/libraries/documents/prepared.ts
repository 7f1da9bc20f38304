import { type StoredFile } from '../../blobs.ts'
import { defineCollection } from '../../store.ts'
import { typeOf } from '../../storage/objects.ts'
import type { World } from '../../world.ts'
import { keep } from '../textbook/kept.ts'
import { picture } from './drawing.ts'
import type { DocumentFile, StudyDocument } from './shelf.ts'

const UNPACKING = 3000

/** When the files of a document can be fetched, in epoch milliseconds. */
const prepared = defineCollection<number>('preparedDocuments')

/** These have been asked for so often that they stay ready. */
const isPopular = ({ id }: StudyDocument) => id < 500_000 && id % 10 === 0

export const isPrepared = (world: World, document: StudyDocument) =>
  isPopular(document) || (prepared(world).get(document.id) ?? Infinity) <= Date.now()

export function prepare(world: World, document: StudyDocument): void {
  if (!prepared(world).get(document.id)) prepared(world).put(document.id, Date.now() + UNPACKING)
}

const making = new WeakMap<World, Map<string, Promise<StoredFile>>>()

/** Made once for as long as the server runs, so that another version of the program makes its own. */
export function keptFile(world: World, { id }: StudyDocument, { filename, make }: DocumentFile): Promise<StoredFile> {
  const key = `/documents/${id}/${filename}`
  const files = making.get(world) ?? new Map<string, Promise<StoredFile>>()
  making.set(world, files)
  const made = files.get(key) ?? (async () => {
    world.blobs.put(key, await make(), typeOf(key))
    return world.blobs.find(key)!
  })()
  files.set(key, made)
  made.catch(() => files.delete(key))
  return made
}

export const keptDrawing = ({ blobs }: World, drawing: string, width: number) => keep(blobs, `${width} ${drawing}`, 'image/png', () => picture(drawing, width))
