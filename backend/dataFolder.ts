import { fileURLToPath } from 'node:url'

/** Where the server remembers everything; the commands for its data look there, too. */
export const dataFolder = process.env.VOXBELL_DATA || fileURLToPath(new URL('../.data', import.meta.url))

/** What lies in it. */
export const DATABASE = 'voxbell.db'
export const BLOBS = 'blobs'
