import Database from 'libsql'
import { asDateTime } from './accounts.ts'
import { databaseFile } from './dataFolder.ts'

// npm run look -- COLLECTION [ID] shows the latest documents of a collection, or those of an account, also while the server runs.

const SHOWN = 9

/** An account is named in its documents, or at the beginning of their keys. */
const OWN = "WHERE key || ' ' LIKE ?1 || ' %' OR document ->> '$.userid' = CAST(?1 AS INTEGER)"

/** A quotation mark within a text has a backslash before it. */
const withDates = (document: string) => document.replace(/(?<="at":)\d{13}/g, at => `"${asDateTime(Number(at))}"`)

const [collection, id] = process.argv.slice(2)
try {
  if (!collection) throw new Error('Say what to look into: npm run look -- COLLECTION [ID]')
  const database = new Database(databaseFile())
  database.exec('PRAGMA query_only = ON')
  const latest = database.prepare(`SELECT key, document FROM "${collection}" ${id ? OWN : ''} ORDER BY place DESC LIMIT ${SHOWN}`)
  const found = latest.raw().all(...id ? [id] : []) as [string, string][]
  console.log(found.map(([key, document]) => `${key}  ${withDates(document)}`).join('\n') || 'There is nothing.')
}
catch (error) {
  console.error((error as Error).message)
  process.exitCode = 1
}
