import { copyFileSync, existsSync, linkSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { join, resolve, sep } from 'node:path'
import Database from 'libsql'
import { UNFINISHED } from './blobs.ts'
import { BLOBS, DATABASE, databaseFile, dataFolder } from './dataFolder.ts'

// npm run backup -- FOLDER copies everything that the server remembers into this new folder, also while it runs.

const LIVE = ['', '-wal', '-shm'].map(end => join(dataFolder, DATABASE + end))

function copyDatabase(source: string, target: string): void {
  const live = new Database(source)
  live.exec('PRAGMA busy_timeout = 5000')
  live.prepare('VACUUM INTO ?').run(target)
  live.close()
}

/** Where files with several names lie in the copy, by their numbers on the disk. */
const copied = new Map<bigint, string>()

function copyFile(source: string, target: string): void {
  const { ino, nlink, atime, mtime } = statSync(source, { bigint: true })
  copyFileSync(source, target)
  // What older recordings are worth goes by their dates.
  utimesSync(target, atime, mtime)
  if (nlink > 1n) copied.set(ino, target)
}

/** What lies among the blobs is never written again. So on the same disk another name will do, and on another one equal files are copied once. */
function copyBlob(source: string, target: string): void {
  try {
    linkSync(copied.get(statSync(source, { bigint: true }).ino) ?? source, target)
  }
  catch {
    copyFile(source, target)
  }
}

function copyFolder(from: string, to: string, copy = copyFile): void {
  mkdirSync(to, { recursive: true, mode: 0o700 })
  for (const name of readdirSync(from)) {
    const [source, target] = [join(from, name), join(to, name)]
    // Over the good copy of the database, the live one would be worth nothing.
    if (UNFINISHED.test(name) || LIVE.includes(source)) continue
    const found = statSync(source, { throwIfNoEntry: false })
    if (found?.isDirectory()) copyFolder(source, target, source === join(dataFolder, BLOBS) ? copyBlob : copy)
    else if (found) copy(source, target)
  }
}

function whyNot(folder: string | undefined): string | undefined {
  if (!folder) return 'Say which new folder is to be the copy: npm run backup -- FOLDER'
  if (existsSync(folder)) return `${folder} exists already: each copy is a new folder.`
  if (resolve(folder).startsWith(resolve(dataFolder) + sep)) return `${folder} lies in the data folder itself, and each copy would hold all earlier ones.`
}

function backUp(database: string, folder: string): void {
  const unfinished = `${resolve(folder)}.unfinished`
  rmSync(unfinished, { recursive: true, force: true })
  try {
    mkdirSync(unfinished, { mode: 0o700 })
    // First: whatever it names lies among the files by then.
    copyDatabase(database, join(unfinished, DATABASE))
    copyFolder(dataFolder, unfinished)
    renameSync(unfinished, folder)
  }
  catch (error) {
    rmSync(unfinished, { recursive: true, force: true })
    throw error
  }
}

const [folder] = process.argv.slice(2)
try {
  const reason = whyNot(folder)
  if (reason) throw new Error(reason)
  backUp(databaseFile(), folder!)
  console.log(`All data of ${resolve(dataFolder)} was copied to ${resolve(folder!)}`)
}
catch (error) {
  console.error(`There is no copy. ${(error as Error).message}`)
  process.exitCode = 1
}
