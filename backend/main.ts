/*
 * Starts the server from the environment and keeps it running until a signal closes it. The
 * signing key and the address are checked first, so a wrong setting ends the process before any
 * data is opened. Failures to start that are known get a plain message and exit code 1; others are
 * thrown on.
 */
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { loadEnv } from 'vite'
import { dataFolder } from './dataFolder.ts'
import { startServer } from './server.ts'
import { UnusableData } from './store.ts'

const root = fileURLToPath(new URL('..', import.meta.url))
/**
 * The empty prefix lets in names without VITE_ as well. `PORT` and the VOXBELL_ settings are read
 * from `process.env`, not from here.
 */
const settings = loadEnv('production', root, '')
const port = Number(process.env.PORT || 8100)
const dist = `${root}/dist`
const address = process.env.VOXBELL_ADDRESS?.replace(/\/$/, '')
/** What a terminal shows at a glance. */
const LINE = 300

if (!settings.VITE_SIGN_SECRET) {
  console.error('The signing key is missing: set VITE_SIGN_SECRET in the environment or in .env.')
  process.exit(1)
}

if (address && !/^https?:\/\/[^/]+$/.test(address)) {
  console.error(`VOXBELL_ADDRESS has to look like https://voxbell.example, not like ${address}`)
  process.exit(1)
}

try {
  const server = await startServer({
    port,
    address,
    data: dataFolder,
    signSecret: settings.VITE_SIGN_SECRET ?? '',
    speechElsewhere: !!settings.VITE_SPEECH_HOST,
    tell: process.env.VOXBELL_TELL ? line => console.log(line.replace(/\s+/g, ' ').slice(0, LINE)) : undefined,
    controls: process.env.VOXBELL_CONTROLS === '1',
    dist: existsSync(dist) ? dist : undefined,
  })
  console.log(`\nVoxbell is ready: ${server.url}/phone\n`)
  // `once` removes the handler, so a second Ctrl+C ends a close that hangs.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close().then(() => process.exit()))
}
catch (error) {
  // This has to come before the test for `UnusableData`, whose cause may be just such a lock.
  const isLocked = [error, (error as Error).cause].some(met => (met as NodeJS.ErrnoException | undefined)?.code?.startsWith('SQLITE_BUSY'))
  if (isLocked) console.error(`Another Voxbell is using the data in ${dataFolder}, and may be bringing it up to date. Wait until it says that it is ready, and leave that folder as it is.`)
  else if (error instanceof UnusableData) console.error(`${error.message}\n${error.cause}`)
  else if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') console.error(`Port ${port} is taken. Choose another one, for example: PORT=${port + 10} npm start`)
  else throw error
  process.exit(1)
}
