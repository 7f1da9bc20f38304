import { readFileSync } from 'node:fs'

/** Reads one of this folder's data files. */
export const readJson = (path: string) => JSON.parse(readFileSync(new URL(path, import.meta.url), 'utf8'))
