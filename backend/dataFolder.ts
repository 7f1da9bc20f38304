import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Where the server remembers everything; the commands for its data look there, too. */
export const dataFolder = process.env.VOXBELL_DATA || fileURLToPath(new URL('../.data', import.meta.url))

/** What lies in it. */
export const DATABASE = 'voxbell.db'
export const BLOBS = 'blobs'

/** For the commands, which have nothing to do where there is no data. */
export function databaseFile(): string {
  const file = join(dataFolder, DATABASE)
  if (!existsSync(file)) throw new Error(`There is no data in ${dataFolder} that this account may read. VOXBELL_DATA says where it lies, here as for the server.`)
  return file
}
