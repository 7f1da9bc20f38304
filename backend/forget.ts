import { dirname } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout } from 'node:timers/promises'
import { inspect } from 'node:util'
import { databaseFile } from './dataFolder.ts'
import { feedback } from './home/feedback.ts'
import { pupilsOf } from './homework/classes.ts'
import { forgetWays } from './homework/levels.ts'
import { takeOverHandIns } from './homework/records.ts'
import { messages } from './shell/web.ts'
import { RECORDINGS } from './speech/keptRecordings.ts'
import { isOwnKey } from './storage/rights.ts'
import { createWorld, type World } from './world.ts'

// npm run forget -- ID deletes all that an account has, npm run forget -- letter NUMBER [NUMBER ...] letters, also while the server runs.

const MOST_TRIES = 60

type Fields = Record<string, unknown>
const hasFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null

/** In any other field the same number means something else, such as a duration. */
const OWNERS = ['userid', 'owner', 'inviter']
const saysWhose = (value: unknown): value is Fields => hasFields(value) && OWNERS.some(field => field in value)

/** Tells what is left of a document without the account: nothing, a part, or the document itself. */
function leavingOut(userid: number) {
  const isOwn = (value: unknown) => saysWhose(value) && OWNERS.some(field => value[field] === userid)
  // In a word of nothing but these letters and digits it is a part of a digest. Many write "id" right before it.
  const id = new RegExp(`(?<!\\d|\\b[\\da-f]+)${userid}(?![\\da-f])`)
  const isNamedIn = (value: unknown): boolean => typeof value === 'string' ? id.test(value) : hasFields(value) && Object.values(value).some(isNamedIn)

  return (key: string, document: unknown): unknown => {
    if (saysWhose(document)) return isOwn(document) ? undefined : document
    if (hasFields(document) && Array.isArray(document.accounts)) {
      const accounts = document.accounts.filter(account => account !== userid)
      return accounts.length ? { ...document, accounts } : undefined
    }
    if (id.test(key)) return undefined
    const parts = Object.entries(hasFields(document) ? document : {})
    if (!parts.some(([, part]) => saysWhose(part))) return isNamedIn(document) ? undefined : document
    const others = parts.filter(([, part]) => !isOwn(part))
    return Array.isArray(document) ? others.map(([, part]) => part) : Object.fromEntries(others)
  }
}

/** Also those of former versions, which no collection names any more. */
const tablesIn = ({ store }: World) =>
  store.database.prepare("SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'").raw().all().flat() as string[]

/** All rows in which these digits stand. Damaged ones can't be changed. */
function* rowsWith(world: World, userid: number): Generator<{ table: string, key: string, text: string }> {
  for (const table of tablesIn(world)) {
    const found = world.store.database.prepare(`SELECT key, document FROM "${table}" WHERE (instr(key, ?1) OR instr(document, ?1)) AND json_valid(document)`).raw().all(String(userid))
    for (const [key, text] of found as [string, string][]) yield { table, key, text }
  }
}

async function forgetFiles({ blobs }: World, userid: number, addresses: Iterable<string>): Promise<void> {
  for (const address of addresses) {
    const key = address.replace(/^https?:\/\/[^/]+(?:\/cos\/)?|\?.*$/g, '')
    if (isOwnKey(userid, key) || key.startsWith(`${RECORDINGS}${userid}/`)) await blobs.delete(key)
  }
}

function forgetDocuments(world: World, userid: number): void {
  const { database, lastIds } = world.store
  const children = pupilsOf(world, { userid })
  const leftOf = leavingOut(userid)
  const readings = new Set<string>()
  for (const { table, key, text } of rowsWith(world, userid)) {
    const document: unknown = JSON.parse(text)
    // Letters have numbers of their own as keys.
    const left = leftOf(lastIds.has(table) && table !== 'accounts' ? '' : key, document)
    if (left === undefined) database.prepare(`DELETE FROM "${table}" WHERE key = ?`).run(key)
    else if (left !== document) database.prepare(`UPDATE "${table}" SET document = ? WHERE key = ?`).run(JSON.stringify(left), key)
    if (left === undefined && table === 'readings') readings.add(key)
  }
  // Duels with it, and who was invited to them, have the readings in their keys. The short ids of former versions may mean anything there.
  for (const table of tablesIn(world)) {
    const keys = database.prepare(`SELECT key FROM "${table}"`).raw().all().flat() as string[]
    for (const key of keys.filter(key => key.match(/\d{15}/g)?.some(id => readings.has(id)))) database.prepare(`DELETE FROM "${table}" WHERE key = ?`).run(key)
  }
  for (const { id, accounts } of children) if (accounts.length === 1) forgetWays(world, id)
  // What a child has handed in with the other parent's account may be its best again.
  if (children.some(({ accounts }) => accounts.length > 1)) takeOverHandIns(world)
  // The next id only has to be a higher one.
  for (const [name, last] of lastIds.entries()) if (last === userid) lastIds.put(name, last + 1)
}

/** Writes everything into the file of the database, and empties the one beside it. The server may just be doing the same, and then SQLite doesn't wait. */
async function settle({ store: { database } }: World): Promise<void> {
  const isSettled = () => (database.pragma('wal_checkpoint(TRUNCATE)') as [{ busy: number }])[0].busy === 0
  for (let tries = 0; !isSettled(); tries++) {
    if (tries === MOST_TRIES) throw new Error('the database is in use')
    await setTimeout(1000)
  }
}

async function writeAnew(world: World): Promise<void> {
  try {
    world.store.database.exec('VACUUM')
  }
  finally {
    // What it can't finish would leave no room for anybody.
    await settle(world)
  }
}

/** Until the database is written anew, what was deleted can still be read in its file. */
const wipe = (world: World) => writeAnew(world).catch((error: Error) => {
  throw new Error(`What was deleted can still be read in the file of the database: ${error.message}. Make room on the disk if there is none, then run: npm run forget`, { cause: error })
})

async function isMeant(question: string): Promise<boolean> {
  process.stdout.write(question)
  const lines = createInterface({ input: process.stdin })
  try {
    for await (const line of lines) return line.trim() === 'yes'
    return false
  }
  finally {
    // Or a terminal would be listened to for good, and the command never end.
    lines.close()
  }
}

const KEPT = 'Nothing was deleted.'

function refuse(why: string): never {
  throw new Error(`${why} If deleting it was broken off, run: npm run forget`)
}

/** What families write, and the mistakes that pupils report. */
async function forgetLetters(world: World, [first = 'NUMBER', ...others]: string[]): Promise<string> {
  const found = [first, ...others].map((key) => {
    const kind = [messages(world), feedback(world)].find(kind => kind.has(key)) ?? refuse(`There is no letter ${key}.`)
    return { key, kind, letter: kind.get(key)! }
  })
  // As they were written, they could look like the question about an account.
  const shown = inspect(Object.fromEntries(found.map(({ key, letter }) => [key, letter])))
  if (!await isMeant(`${shown}\nTo delete all that is shown here, write yes: `)) return KEPT
  // Before what names them: if this breaks off, they are found again.
  for (const { letter } of found) if ('image_urls' in letter) await forgetFiles(world, letter.userid, letter.image_urls)
  world.store.together(() => found.forEach(({ key, kind }) => kind.delete(key)))
  await wipe(world)
  return 'Deleted.'
}

async function forget(wanted?: string, ...numbers: string[]): Promise<string> {
  const world = createWorld(dirname(databaseFile()), false)
  // The server may be busy with a whole class.
  world.store.database.exec('PRAGMA busy_timeout = 60000')
  if (!wanted) {
    await wipe(world)
    return 'What was deleted before can\'t be read any more. To delete an account, give its ID: npm run forget -- ID'
  }
  if (wanted === 'letter') return forgetLetters(world, numbers)
  const account = world.accounts.find(wanted) ?? refuse(`Nobody has the ID ${wanted}.`)
  const { userid, nickname } = account
  const children = pupilsOf(world, account).map(({ name }) => name)
  const whose = [nickname, ...children.length ? [`who looks after ${children.join(', ')}`] : []].join(', ')
  const leftOf = leavingOut(userid)
  const letters = messages(world).entries().filter(([, letter]) => !leftOf('', letter))
  const shown = letters.length ? `${inspect(Object.fromEntries(letters))}\nThese letters name the ID, and are deleted along with it.\n` : ''
  if (!await isMeant(`${shown}${userid} is ${whose}. To delete all that this account has, write yes: `)) return KEPT

  world.accounts.revoke({ userid })
  await forgetFiles(world, userid, world.blobs.keys())
  // Files of former versions don't tell their keys, but most of them stand in a document.
  for (const { key, text } of rowsWith(world, userid)) await forgetFiles(world, userid, [key, ...text.split('"')])
  world.store.together(() => forgetDocuments(world, userid))
  // What was on its way to the server has arrived by now.
  await forgetFiles(world, userid, world.blobs.keys())
  await wipe(world)
  world.store.close()
  return `${nickname} is forgotten.`
}

try {
  console.log(await forget(...process.argv.slice(2)))
}
catch (error) {
  console.error((error as Error).message)
  process.exitCode = 1
}
